<CsoundSynthesizer>
<CsInstruments>
; A sob, and a longer one.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.22 2.164 560 470 0.3 0.2
i "Air" 0.24 0.1 0.406 1600 2400 0.5 0.8
i "Voice" 0.36 0.5 2.705 620 330 0.4 0.15
</CsScore>
</CsoundSynthesizer>
