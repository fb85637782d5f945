<CsoundSynthesizer>
<CsInstruments>
; A trumpet as long as an arm.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.3 1.913 170 240 0.5 0.5
i "Voice" 0.24 0.95 2.261 235 310 0.9 0.2
i "Voice" 0.3 0.9 1.130 118 150 0.8 0.3
i "Air" 0.2 1 0.435 900 500 0.8 0.3
</CsScore>
</CsoundSynthesizer>
