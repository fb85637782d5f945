<CsoundSynthesizer>
<CsInstruments>
; Two knocks, and it begins to hum.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Wood" 0 0.12 0.5 540
i "Wood" 0.14 0.12 0.45 540
i "Voice" 0.2 0.8 0.4 110 108 0.1 0.3
</CsScore>
</CsoundSynthesizer>
