<CsoundSynthesizer>
<CsInstruments>
; Something walks off through the leaves.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Grit" 0 0.4 1.094 1800 6000 30
i "Hide" 0.05 0.08 0.438 160
i "Hide" 0.26 0.08 0.328 150
</CsScore>
</CsoundSynthesizer>
