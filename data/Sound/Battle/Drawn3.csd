<CsoundSynthesizer>
<CsInstruments>
; and as far as it can be.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Grit" 0 0.12 0.25 1000 2600 16
i "Wood" 0.08 0.1 0.5 1110
i "Wood" 0.12 0.12 0.35 1660
</CsScore>
</CsoundSynthesizer>
