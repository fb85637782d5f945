<CsoundSynthesizer>
<CsInstruments>
; A gift takes hold.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Bone" 0 0.2 0.35 660
i "Bone" 0.07 0.2 0.4 880
i "Bone" 0.14 0.3 0.5 1320
i "Tone" 0.14 0.4 0.25 660 0.2
</CsScore>
</CsoundSynthesizer>
