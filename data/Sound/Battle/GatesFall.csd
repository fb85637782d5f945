<CsoundSynthesizer>
<CsInstruments>
; Beams crack, and planks hit the ground.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Grit" 0 0.5 0.308 500 2600 40
i "Wood" 0.02 0.2 0.308 330
i "Wood" 0.34 0.25 0.359 250
i "Hide" 0.66 0.45 0.359 82
i "Wood" 0.68 0.3 0.359 180
i "Wood" 0.84 0.2 0.256 290
</CsScore>
</CsoundSynthesizer>
