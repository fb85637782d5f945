<CsoundSynthesizer>
<CsInstruments>
; Oh!
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.24 2.881 300 640 0.2 0.8
i "Voice" 0.2 0.46 3.602 660 410 0.9 0.1
</CsScore>
</CsoundSynthesizer>
