<CsoundSynthesizer>
<CsInstruments>
; Nobody near: a few wooden tongues, and a flute calls twice.
#define BEATS #32#
#define LOUDNESS #1.3#
#include "Sound/Band.orc"

instr Piece
  Note "Hum", 0, $BEATS, 0.05, 110, 0.5
  ; beat, step
  iTongues[] fillarray 0, 0, 1.5, 3, 3, 5, 8, 1, 9.5, 4, 11, 6, 12, 5, 16, 0, 17.5, 3, 19, 7, 24, 2, 25.5, 5, 27, 4, 28, 3
  iNote = 0
  while iNote < lenarray(iTongues) do
    Echoed "Tongue", iTongues[iNote], 3, 0.09, Pitch(iTongues[iNote + 1]), 0.3 + 0.4 * (iNote % 3) / 2
    iNote += 2
  od
  iCalls[] fillarray 5, 1.4, 8, 6.5, 0.4, 9, 7, 2.5, 7, 21, 1.4, 7, 22.5, 0.4, 6, 23, 2.5, 5
  iNote = 0
  while iNote < lenarray(iCalls) do
    Echoed "Flute", iCalls[iNote], iCalls[iNote + 1], 0.05, Pitch(iCalls[iNote + 2]), 0.6
    iNote += 3
  od
  Note "Hide", 0, 2, 0.1, 98, 0.5
  Note "Hide", 16, 2, 0.1, 98, 0.5
  turnoff
endin
</CsInstruments>
<CsScore>
i "Piece" 0 0.1
</CsScore>
</CsoundSynthesizer>
