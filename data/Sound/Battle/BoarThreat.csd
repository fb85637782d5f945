<CsoundSynthesizer>
<CsInstruments>
; Two grunts.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.2 3.707 104 88 0.3 0.2
i "Voice" 0.27 0.23 3.707 112 84 0.4 0.2
</CsScore>
</CsoundSynthesizer>
