<CsoundSynthesizer>
<CsInstruments>
; Voices go down.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 1 2.494 440 433.4 0.8 0.3
i "Tone" 0 1 0.166 880 0.3
i "Voice" 0.85 1.1 2.494 392 386.12 0.8 0.3
i "Tone" 0.85 1.1 0.166 784 0.3
i "Voice" 1.8 1.7 2.494 294 289.59 0.8 0.3
i "Tone" 1.8 1.7 0.208 588 0.3
i "Voice" 1.8 1.7 1.039 147 144.795 0.8 0.3
i "Hide" 0 0.6 0.311 98
i "Hide" 1.8 0.8 0.415 82
</CsScore>
</CsoundSynthesizer>
