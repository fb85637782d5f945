<CsoundSynthesizer>
<CsInstruments>
; Feet land together, and a band cries out.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Hide" 0 0.2 0.248 196
i "Air" 0 0.3 0.31 1800 700 0.7 0.1
i "Voice" 0.06 0.62 0.775 262 440 1 0.4
i "Voice" 0.1 0.6 0.651 196 330 1 0.4
i "Voice" 0.14 0.56 0.558 330 523 1 0.4
i "Wood" 0.42 0.06 0.186 786
</CsScore>
</CsoundSynthesizer>
