<CsoundSynthesizer>
<CsInstruments>
; The fire is trodden out, and wood rolls away.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Air" 0 0.5 0.233 4200 900 0.6 0.05
i "Hide" 0 0.1 0.087 230
i "Wood" 0.2 0.09 0.116 620
i "Wood" 0.31 0.09 0.102 470
</CsScore>
</CsoundSynthesizer>
