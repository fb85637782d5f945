<CsoundSynthesizer>
<CsInstruments>
; Three are left: three, three and two beats on the hide, seeds, and horns above.
#define BEATS #64#
#define LOUDNESS #0.93#
#include "Sound/Band.orc"

instr Piece
  Note "Hum", 0, $BEATS, 0.05, 110, 0.5
  iRoots[] fillarray 0, 0, 3, 2, 0, 0, 1, 3, 0, 0, 3, 2, 4, 3, 2, 1
  iBar = 0
  while iBar < 16 do
    iEighth = 0
    while iEighth < 8 do
      iIsBeat = (iEighth == 0 || iEighth == 3 || iEighth == 6) ? 1 : 0
      Note "Hide", iBar * 4 + iEighth / 2, 1.5, iIsBeat == 1 ? 0.17 : 0.04, iEighth == 6 ? 147 : 110, 0.5
      Note "Seeds", iBar * 4 + iEighth / 2, 0.5, iIsBeat == 1 ? 0.05 : 0.025, 0, 0.3 + 0.4 * (iEighth % 2)
      iEighth += 1
    od
    Note "Tongue", iBar * 4, 2, 0.07, Pitch(iRoots[iBar] + 5), 0.3
    Note "Tongue", iBar * 4 + 1.5, 2, 0.06, Pitch(iRoots[iBar] + 7), 0.7
    Note "Tongue", iBar * 4 + 3, 2, 0.06, Pitch(iRoots[iBar] + 8), 0.5
    iBar += 1
  od
  iHorns[] fillarray 0, 5, 0, 6, 2, 3, 8, 7, 2, 16, 5, 3, 22, 1, 4, 24, 7, 3, 32, 5, 5, 38, 2, 4, 40, 7, 3, 48, 3, 7, 52, 3, 6, \
    56, 3, 5, 60, 3, 3
  iNote = 0
  while iNote < lenarray(iHorns) do
    Echoed "Horn", iHorns[iNote], iHorns[iNote + 1], 0.05, Pitch(iHorns[iNote + 2]), 0.5
    iNote += 3
  od
  turnoff
endin
</CsInstruments>
<CsScore>
i "Piece" 0 0.1
</CsScore>
</CsoundSynthesizer>
