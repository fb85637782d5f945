<CsoundSynthesizer>
<CsInstruments>
; A last squeal, and it lies down.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.46 0.5 460 150 0.8 0.1
i "Hide" 0.44 0.18 0.4 195
</CsScore>
</CsoundSynthesizer>
