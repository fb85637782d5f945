<CsoundSynthesizer>
<CsInstruments>
; In through the nose, and out.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.5 0.488 82 96 0.1 0.8
i "Grit" 0 0.5 0.325 600 1800 50
i "Air" 0.6 0.6 0.406 1700 800 0.5 0.2
</CsScore>
</CsoundSynthesizer>
