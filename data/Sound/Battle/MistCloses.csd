<CsoundSynthesizer>
<CsInstruments>
; It breathes in three times, nearer each time.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Air" 0 0.5 0.175 700 1500 0.5 0.9
i "Tone" 0 0.5 0.035 466 0.9
i "Air" 0.55 0.5 0.262 800 1800 0.5 0.9
i "Tone" 0.55 0.5 0.052 494 0.9
i "Air" 1.1 0.55 0.379 900 2200 0.5 0.9
i "Tone" 1.1 0.55 0.070 523 0.9
i "Tone" 1.1 0.55 0.070 554 0.9
</CsScore>
</CsoundSynthesizer>
