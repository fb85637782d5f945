<CsoundSynthesizer>
<CsInstruments>
; The last call, and the ground shakes.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 1 2.074 330 120 0.9 0.1
i "Hide" 0.9 0.5 0.3 150
i "Hide" 1.02 0.4 0.2 190
i "Grit" 0.9 0.6 0.6 600 2600 50
</CsScore>
</CsoundSynthesizer>
