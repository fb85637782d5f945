<CsoundSynthesizer>
<CsInstruments>
; Mine has hit.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Bone" 0 0.1 0.357 1568
i "Wood" 0 0.09 0.286 262
</CsScore>
</CsoundSynthesizer>
