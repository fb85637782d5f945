<CsoundSynthesizer>
<CsInstruments>
; At them!
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.14 3.793 294 294 0.6 0.2
i "Voice" 0.16 0.14 3.793 294 294 0.6 0.2
i "Voice" 0.32 0.36 3.793 440 370 1 0.1
</CsScore>
</CsoundSynthesizer>
