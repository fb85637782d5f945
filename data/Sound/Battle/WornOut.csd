<CsoundSynthesizer>
<CsInstruments>
; A heart beats hard and slower each time, and a band groans as it sinks.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Hide" 0 0.16 0.30 330
i "Hide" 0.17 0.2 0.22 262
i "Hide" 0.55 0.16 0.30 330
i "Hide" 0.74 0.2 0.22 262
i "Hide" 1.2 0.18 0.30 330
i "Hide" 1.42 0.3 0.24 262
i "Voice" 0.5 0.9 0.55 392 196 0.5 0.2
i "Voice" 0.58 0.95 0.5 330 165 0.6 0.2
i "Air" 1.35 0.6 0.3 2200 700 0.5 0.2
</CsScore>
</CsoundSynthesizer>
