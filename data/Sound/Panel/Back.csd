<CsoundSynthesizer>
<CsInstruments>
; And back.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Wood" 0 0.05 0.5 880
i "Wood" 0.055 0.07 0.5 587
</CsScore>
</CsoundSynthesizer>
