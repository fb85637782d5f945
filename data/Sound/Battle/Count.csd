<CsoundSynthesizer>
<CsInstruments>
; A hollow log, once for each second.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Wood" 0 0.16 0.386 440
i "Bone" 0 0.2 0.193 880
</CsScore>
</CsoundSynthesizer>
