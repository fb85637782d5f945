<CsoundSynthesizer>
<CsInstruments>
; Beams crack, and planks hit the ground.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Grit" 0 0.5 0.43 700 3200 40
i "Wood" 0.02 0.2 0.31 620
i "Wood" 0.34 0.25 0.34 480
i "Hide" 0.66 0.45 0.2 165
i "Wood" 0.68 0.3 0.36 360
i "Wood" 0.84 0.2 0.26 560
</CsScore>
</CsoundSynthesizer>
