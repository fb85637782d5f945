<CsoundSynthesizer>
<CsInstruments>
; Weapons drop one after the other, and a horn tells it.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Wood" 0 0.1 0.491 780
i "Bone" 0.07 0.1 0.368 1180
i "Wood" 0.13 0.1 0.429 590
i "Stone" 0.21 0.1 0.307 880
i "Voice" 0.3 0.34 1.225 660 663 0.9 0.1
i "Voice" 0.62 0.7 1.225 494 496 0.9 0.1
i "Tone" 0.62 0.7 0.123 988 0.1
</CsScore>
</CsoundSynthesizer>
