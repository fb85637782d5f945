<CsoundSynthesizer>
<CsInstruments>
; Stone on stone.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Stone" 0 0.14 0.4 190
i "Voice" 0.02 0.3 0.5 92 70 0.6 0.15
</CsScore>
</CsoundSynthesizer>
