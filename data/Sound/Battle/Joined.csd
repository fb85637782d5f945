<CsoundSynthesizer>
<CsInstruments>
; A companion joins: two voices go up.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.24 5.943 330 392 0.7 0.3
i "Voice" 0.2 0.28 5.943 392 520 0.9 0.3
</CsScore>
</CsoundSynthesizer>
