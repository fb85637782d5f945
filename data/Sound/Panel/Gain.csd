<CsoundSynthesizer>
<CsInstruments>
; Something for me.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Bone" 0 0.16 0.4 1320
i "Bone" 0.08 0.16 0.45 1760
i "Bone" 0.16 0.36 0.5 2640
</CsScore>
</CsoundSynthesizer>
