<CsoundSynthesizer>
<CsInstruments>
; Drums run up, and many shout.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Hide" 0 0.14 0.276 262
i "Hide" 0.11 0.14 0.321 262
i "Hide" 0.22 0.2 0.413 330
i "Voice" 0.36 0.5 0.920 392 560 1 0.6
i "Voice" 0.38 0.5 0.920 494 700 1 0.6
i "Voice" 0.42 0.44 0.736 587 830 1 0.6
</CsScore>
</CsoundSynthesizer>
