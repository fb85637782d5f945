<CsoundSynthesizer>
<CsInstruments>
; A great drum and a horn: it begins.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Hide" 0 0.5 0.357 98
i "Hide" 0.01 0.4 0.286 196
i "Voice" 0.1 0.9 0.25 220 222 0.7 0.2
i "Tone" 0.1 0.9 0.143 330 0.2
</CsScore>
</CsoundSynthesizer>
