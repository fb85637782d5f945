<CsoundSynthesizer>
<CsInstruments>
; Blood comes back: a heart beats, and three tones climb.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Hide" 0 0.12 0.333 220
i "Hide" 0.14 0.14 0.400 220
i "Bone" 0.3 0.3 0.333 880
i "Bone" 0.42 0.3 0.333 1320
i "Bone" 0.54 0.6 0.378 1760
i "Tone" 0.3 0.8 0.222 440 0.3
</CsScore>
</CsoundSynthesizer>
