<CsoundSynthesizer>
<CsInstruments>
; Here, to me!
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.2 3.707 262 392 0.8 0.5
i "Voice" 0.22 0.42 3.707 392 350 1 0.2
</CsScore>
</CsoundSynthesizer>
