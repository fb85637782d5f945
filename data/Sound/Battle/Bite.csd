<CsoundSynthesizer>
<CsInstruments>
; Teeth.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Bone" 0 0.05 0.337 900
i "Wood" 0 0.06 0.236 380
i "Grit" 0 0.05 0.135 1200 3600 8
</CsScore>
</CsoundSynthesizer>
