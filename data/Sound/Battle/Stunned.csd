<CsoundSynthesizer>
<CsInstruments>
; Stars before the eyes.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Bone" 0 0.16 0.506 1760
i "Bone" 0.09 0.16 0.506 1480
i "Bone" 0.18 0.16 0.506 1760
i "Bone" 0.27 0.16 0.506 1480
i "Bone" 0.36 0.16 0.506 1320
</CsScore>
</CsoundSynthesizer>
