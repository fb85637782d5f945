<CsoundSynthesizer>
<CsInstruments>
; further,
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Grit" 0 0.12 0.25 800 2000 14
i "Wood" 0.08 0.08 0.45 830
</CsScore>
</CsoundSynthesizer>
