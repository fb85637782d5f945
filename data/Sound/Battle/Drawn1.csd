<CsoundSynthesizer>
<CsInstruments>
; An arm is drawn back,
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Grit" 0 0.12 0.33 600 1500 12
i "Wood" 0.08 0.07 0.527 620
</CsScore>
</CsoundSynthesizer>
