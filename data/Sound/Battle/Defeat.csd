<CsoundSynthesizer>
<CsInstruments>
; Voices go down.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 1 0.529 440 433.4 0.5 0.3
i "Voice" 0.85 1.1 0.529 392 386.12 0.5 0.3
i "Voice" 1.8 1.7 0.529 294 289.59 0.5 0.3
i "Voice" 1.8 1.7 0.529 147 144.795 0.5 0.3
i "Hide" 0 0.6 0.352 98
i "Hide" 1.8 0.8 0.411 82
</CsScore>
</CsoundSynthesizer>
