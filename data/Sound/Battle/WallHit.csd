<CsoundSynthesizer>
<CsInstruments>
; It splinters, and the pieces fall.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Stone" 0 0.09 0.3 690
i "Grit" 0 0.12 0.2 900 4200 12
i "Stone" 0.07 0.05 0.1 1240
i "Grit" 0.1 0.14 0.08 1500 5200 14
</CsScore>
</CsoundSynthesizer>
