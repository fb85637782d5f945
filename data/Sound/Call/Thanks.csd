<CsoundSynthesizer>
<CsInstruments>
; Well done.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.22 3.54 262 247 0.6 0.3
i "Voice" 0.24 0.36 3.54 330 262 0.7 0.3
</CsScore>
</CsoundSynthesizer>
