<CsoundSynthesizer>
<CsInstruments>
; The last call, and the ground shakes.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 1 2.074 230 62 0.9 0.1
i "Hide" 0.9 0.5 0.444 62
i "Hide" 1.02 0.4 0.296 80
i "Grit" 0.9 0.6 0.444 500 2000 50
</CsScore>
</CsoundSynthesizer>
