<CsoundSynthesizer>
<CsInstruments>
; A squeal.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.2 4.527 420 300 0.9 0.2
i "Hide" 0 0.09 0.433 170
</CsScore>
</CsoundSynthesizer>
