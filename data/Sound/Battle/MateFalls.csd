<CsoundSynthesizer>
<CsInstruments>
; One of us goes down: a horn sinks, and a drum stops.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.34 1.212 660 587 1 0.1
i "Voice" 0.32 0.75 1.212 494 370 1 0.1
i "Tone" 0 0.34 0.145 1320 0.1
i "Hide" 0.32 0.3 0.182 262
i "Wood" 0.9 0.15 0.485 560
</CsScore>
</CsoundSynthesizer>
