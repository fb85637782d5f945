<CsoundSynthesizer>
<CsInstruments>
; A log on a body.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Wood" 0 0.16 0.402 165
i "Wood" 0 0.09 0.281 760
i "Grit" 0 0.04 0.1 900 3000 8
</CsScore>
</CsoundSynthesizer>
