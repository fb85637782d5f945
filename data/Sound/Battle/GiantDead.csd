<CsoundSynthesizer>
<CsInstruments>
; A hill comes down.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.8 2.932 96 44 0.9 0.1
i "Grit" 0.5 0.9 0.734 500 2400 80
i "Hide" 0.78 0.4 0.293 98
i "Stone" 0.8 0.3 0.366 420
i "Stone" 0.93 0.2 0.293 560
</CsScore>
</CsoundSynthesizer>
