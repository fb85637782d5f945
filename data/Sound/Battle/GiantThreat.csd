<CsoundSynthesizer>
<CsInstruments>
; A cave speaks.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.46 2.449 70 98 0.5 0.6
i "Voice" 0.42 0.72 2.449 98 52 0.9 0.15
i "Air" 0.1 1 0.857 420 240 0.9 0.4
</CsScore>
</CsoundSynthesizer>
