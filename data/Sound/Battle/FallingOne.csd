<CsoundSynthesizer>
<CsInstruments>
; Something lands softly.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Hide" 0 0.1 0.426 210
i "Grit" 0 0.06 0.17 1500 4000 8
</CsScore>
</CsoundSynthesizer>
