<CsoundSynthesizer>
<CsInstruments>
; A hill comes down.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.8 0.304 96 44 0.9 0.1
i "Grit" 0.5 0.9 0.213 240 1500 70
i "Hide" 0.78 0.4 0.213 98
i "Hide" 0.78 0.3 0.243 196
i "Stone" 0.8 0.3 0.152 150
</CsScore>
</CsoundSynthesizer>
