<CsoundSynthesizer>
<CsInstruments>
; A flame catches.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Air" 0 0.3 0.5 500 1900 0.8 0.4
i "Grit" 0.05 0.2 0.2 2500 6500 12
</CsScore>
</CsoundSynthesizer>
