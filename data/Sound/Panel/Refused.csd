<CsoundSynthesizer>
<CsInstruments>
; Twice, and sour.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Wood" 0 0.06 0.349 330
i "Wood" 0 0.06 0.279 351
i "Wood" 0.08 0.07 0.349 330
i "Wood" 0.08 0.07 0.279 351
</CsScore>
</CsoundSynthesizer>
