<CsoundSynthesizer>
<CsInstruments>
; It calls through its nose, and shells rattle.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.26 2.667 420 330 0.4 0.2
i "Bone" 0.06 0.09 0.370 1500
i "Bone" 0.13 0.09 0.326 1800
i "Bone" 0.2 0.08 0.267 1650
</CsScore>
</CsoundSynthesizer>
