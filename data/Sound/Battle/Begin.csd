<CsoundSynthesizer>
<CsInstruments>
; Drums, seeds that rattle, and a horn that leaps up: it begins.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Hide" 0 0.4 0.105 196
i "Wood" 0 0.12 0.279 880
i "Grit" 0 0.3 0.418 2600 7000 40
i "Wood" 0.14 0.12 0.279 1175
i "Voice" 0.2 0.2 0.558 440 444 1 0.2
i "Voice" 0.36 0.6 0.697 660 668 1 0.15
i "Tone" 0.36 0.6 0.112 1320 0.15
i "Grit" 0.36 0.4 0.418 2600 7000 40
</CsScore>
</CsoundSynthesizer>
