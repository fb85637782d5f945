<CsoundSynthesizer>
<CsInstruments>
; A slab is moved, and voices enter one by one.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Grit" 0 0.5 1.231 500 2200 60
i "Stone" 0.48 0.2 0.410 340
i "Voice" 0.45 1.45 2.052 220 220 0.8 0.25
i "Voice" 0.67 1.23 2.052 330 330 0.8 0.25
i "Voice" 0.89 1.01 2.052 440 440 0.8 0.25
i "Voice" 1.11 0.79 2.052 660 660 0.8 0.25
</CsScore>
</CsoundSynthesizer>
