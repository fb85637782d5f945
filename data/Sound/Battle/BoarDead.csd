<CsoundSynthesizer>
<CsInstruments>
; A last squeal, and it lies down.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.46 2.615 460 150 0.8 0.1
i "Hide" 0.44 0.18 0.419 195
</CsScore>
</CsoundSynthesizer>
