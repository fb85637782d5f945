<CsoundSynthesizer>
<CsInstruments>
; Light falls in: bones ring upwards, and tones open.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Bone" 0 0.5 0.429 880
i "Bone" 0.12 0.5 0.429 1175
i "Bone" 0.24 0.6 0.429 1760
i "Tone" 0.05 1.5 0.229 440 0.5
i "Tone" 0.25 1.4 0.229 660 0.5
i "Tone" 0.5 1.2 0.200 880 0.4
</CsScore>
</CsoundSynthesizer>
