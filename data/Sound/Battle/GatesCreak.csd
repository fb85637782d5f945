<CsoundSynthesizer>
<CsInstruments>
; Beams bend, and one gives a crack.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.7 1.111 196 262 0 0.7
i "Voice" 0.6 0.6 1.000 330 247 0 0.4
i "Grit" 0.1 1 0.556 500 1800 50
i "Wood" 1.1 0.2 0.444 620
</CsScore>
</CsoundSynthesizer>
