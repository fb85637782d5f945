<CsoundSynthesizer>
<CsInstruments>
; Clay breaks, and flames leap out.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Clay" 0 0.12 0.416 1250
i "Grit" 0 0.08 0.166 1500 5200 10
i "Air" 0.02 0.11 0.374 230 700 0.9 0.3
i "Air" 0.083 0.11 0.314 290 700 0.9 0.3
i "Air" 0.145 0.11 0.264 350 700 0.9 0.3
i "Air" 0.207 0.11 0.222 410 700 0.9 0.3
i "Air" 0.27 0.11 0.186 470 700 0.9 0.3
i "Air" 0.333 0.11 0.156 530 700 0.9 0.3
i "Air" 0.395 0.11 0.131 590 700 0.9 0.3
i "Air" 0.458 0.11 0.111 650 700 0.9 0.3
</CsScore>
</CsoundSynthesizer>
