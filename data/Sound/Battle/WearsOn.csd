<CsoundSynthesizer>
<CsInstruments>
; A slow drum, and a band that breathes heavily.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Hide" 0 0.3 0.100 262
i "Wood" 0.01 0.2 0.119 440
i "Hide" 0.62 0.3 0.100 262
i "Wood" 0.63 0.2 0.119 370
i "Air" 0.1 0.45 0.358 2600 1100 0.5 0.25
i "Air" 0.72 0.6 0.358 2400 700 0.5 0.25
i "Voice" 0.72 0.6 0.199 294 220 0.6 0.2
</CsScore>
</CsoundSynthesizer>
