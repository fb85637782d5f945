<CsoundSynthesizer>
<CsInstruments>
; Feet that hurry.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Bone" 0 0.12 0.3 880
i "Bone" 0.055 0.12 0.35 1047
i "Bone" 0.11 0.12 0.4 1319
i "Bone" 0.165 0.12 0.45 1568
i "Bone" 0.22 0.12 0.5 2093
</CsScore>
</CsoundSynthesizer>
