<CsoundSynthesizer>
<CsInstruments>
; The mist closes in: the hide doesn't rest, and the tongues hurry.
#define BEATS #48#
#define LOUDNESS #1.1#
#include "Sound/Band.orc"

instr Piece
  Note "Hum", 0, $BEATS, 0.05, 110, 0.5
  iRoots[] fillarray 0, 0, 1, 0, 0, 0, 3, 2, 0, 0, 1, -1
  iSteps[] fillarray 0, 3, 5, 3, 0, 4, 5, 2
  iBar = 0
  while iBar < 12 do
    iEighth = 0
    while iEighth < 8 do
      Note "Tongue", iBar * 4 + iEighth / 2, 2, iEighth % 3 == 0 ? 0.08 : 0.045, \
        Pitch(iRoots[iBar] + iSteps[iEighth]), 0.2 + 0.08 * iEighth
      iEighth += 1
    od
    Note "Hide", iBar * 4, 1.5, 0.16, 110, 0.5
    Note "Hide", iBar * 4 + 1.5, 1, 0.09, 147, 0.4
    Note "Hide", iBar * 4 + 2, 1.5, 0.13, 110, 0.5
    Note "Hide", iBar * 4 + 3, 1, 0.08, 165, 0.6
    if iBar % 4 == 3 then
      Note "Hide", iBar * 4 + 3.5, 1, 0.11, 165, 0.6
      Echoed "Horn", iBar * 4, 3, 0.035, Pitch(iRoots[iBar]), 0.5
    endif
    iBar += 1
  od
  turnoff
endin
</CsInstruments>
<CsScore>
i "Piece" 0 0.1
</CsScore>
</CsoundSynthesizer>
