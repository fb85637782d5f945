<CsoundSynthesizer>
<CsInstruments>
; Ha, ha, ha, ha.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.1 5.556 420 370 1 0.15
i "Voice" 0.14 0.1 5.556 440 380 1 0.15
i "Voice" 0.28 0.1 5.000 400 350 1 0.15
i "Voice" 0.42 0.16 4.445 370 300 1 0.15
</CsScore>
</CsoundSynthesizer>
