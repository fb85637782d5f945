<CsoundSynthesizer>
<CsInstruments>
; A hide is drawn aside.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Air" 0 0.16 0.5 700 2100 0.8 0.5
i "Wood" 0.1 0.06 0.3 700
</CsScore>
</CsoundSynthesizer>
