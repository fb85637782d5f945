<CsoundSynthesizer>
<CsInstruments>
; A rock comes down.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Stone" 0 0.28 0.301 210
i "Stone" 0.03 0.12 0.307 640
i "Grit" 0 0.3 0.768 400 2400 34
</CsScore>
</CsoundSynthesizer>
