<CsoundSynthesizer>
<CsInstruments>
; A squeal.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.2 0.714 420 300 0.9 0.2
i "Hide" 0 0.09 0.429 170
</CsScore>
</CsoundSynthesizer>
