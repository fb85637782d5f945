<CsoundSynthesizer>
<CsInstruments>
; Breath returns, and a drum.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Air" 0 0.35 0.329 400 1500 0.7 0.8
i "Hide" 0.34 0.25 0.411 196
i "Tone" 0.34 0.5 0.247 392 0.2
</CsScore>
</CsoundSynthesizer>
