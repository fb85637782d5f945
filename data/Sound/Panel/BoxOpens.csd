<CsoundSynthesizer>
<CsInstruments>
; A lid, and what shines below it.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Grit" 0 0.25 0.287 500 1800 26
i "Wood" 0.22 0.12 0.574 240
i "Bone" 0.3 0.4 0.344 1320
i "Bone" 0.37 0.4 0.344 1568
i "Bone" 0.44 0.4 0.344 1976
i "Bone" 0.51 0.4 0.344 2640
</CsScore>
</CsoundSynthesizer>
