<CsoundSynthesizer>
<CsInstruments>
; Stone on stone.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Stone" 0 0.14 0.262 190
i "Stone" 0 0.1 0.314 830
i "Grit" 0.01 0.12 0.314 700 2600 16
i "Voice" 0.02 0.34 3.138 92 62 0.7 0.15
</CsScore>
</CsoundSynthesizer>
