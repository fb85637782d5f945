<CsoundSynthesizer>
<CsInstruments>
; Fists on shields, and a shout.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Wood" 0 0.09 0.585 310
i "Wood" 0.14 0.09 0.585 310
i "Wood" 0.28 0.09 0.585 310
i "Wood" 0.42 0.09 0.585 310
i "Voice" 0.56 0.34 0.731 240 300 1 0.2
</CsScore>
</CsoundSynthesizer>
