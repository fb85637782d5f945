<CsoundSynthesizer>
<CsInstruments>
; Leaves, and a shoulder on the ground.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Grit" 0 0.32 0.213 2600 7500 34
i "Hide" 0.05 0.1 0.426 190
i "Hide" 0.23 0.1 0.34 170
</CsScore>
</CsoundSynthesizer>
