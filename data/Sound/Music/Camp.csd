<CsoundSynthesizer>
<CsInstruments>
; Evening in the camp: a flute, wooden tongues and a soft hide.
#define BEATS #40#
#define LOUDNESS #1.3#
#include "Sound/Band.orc"

instr Piece
  Note "Hum", 0, $BEATS, 0.05, 110, 0.5

  ; tongues, bar by bar from another note
  iRoots[] fillarray 0, 0, 3, 1, 0, 0, 2, 3, 1, 0
  iSteps[] fillarray 0, 2, 4, 5, 4, 2, 3, 2
  iBar = 0
  while iBar < 10 do
    iEighth = 0
    while iEighth < 8 do
      iLoud = iEighth % 4 == 0 ? 0.1 : 0.06
      Echoed "Tongue", iBar * 4 + iEighth / 2, 3, iLoud, Pitch(iRoots[iBar] + iSteps[iEighth]), 0.25 + 0.07 * iEighth
      iEighth += 1
    od
    Note "Hide", iBar * 4, 1.5, 0.16, 98, 0.5
    Note "Hide", iBar * 4 + 2.5, 1, 0.08, 147, 0.6
    Note "Seeds", iBar * 4 + 1, 0.5, 0.02, 0, 0.7
    Note "Seeds", iBar * 4 + 3, 0.5, 0.025, 0, 0.7
    iBar += 1
  od

  ; the flute: beat, length, step
  iTune[] fillarray 4, 1.5, 7, 5.5, 0.5, 8, 6, 2, 9, 8, 1, 8, 9, 1, 7, 10, 2.5, 5, \
    16, 1.5, 7, 17.5, 0.5, 8, 18, 1, 9, 19, 1, 10, 20, 2, 9, 22, 1, 8, 23, 1, 7, 24, 3, 8, \
    30, 1, 7, 31, 1, 6, 32, 1.5, 5, 33.5, 0.5, 6, 34, 1, 7, 35, 1, 6, 36, 3, 5
  iNote = 0
  while iNote < lenarray(iTune) do
    Echoed "Flute", iTune[iNote], iTune[iNote + 1] * 0.95, 0.11, Pitch(iTune[iNote + 2]), 0.45
    iNote += 3
  od
  turnoff
endin
</CsInstruments>
<CsScore>
i "Piece" 0 0.1
</CsScore>
</CsoundSynthesizer>
