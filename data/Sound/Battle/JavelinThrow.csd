<CsoundSynthesizer>
<CsInstruments>
; Thin and quick.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Air" 0 0.22 0.25 1700 6500 0.35 0.4
</CsScore>
</CsoundSynthesizer>
