<CsoundSynthesizer>
<CsInstruments>
; I am.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Hide" 0 0.16 0.45 185
i "Voice" 0.01 0.29 0.5 330 150 1 0.08
</CsScore>
</CsoundSynthesizer>
