<CsoundSynthesizer>
<CsInstruments>
; Three shells fall into a hand.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Bone" 0 0.06 0.5 3100
i "Bone" 0.03 0.06 0.4 3500
i "Bone" 0.065 0.07 0.45 4100
</CsScore>
</CsoundSynthesizer>
