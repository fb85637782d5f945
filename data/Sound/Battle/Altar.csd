<CsoundSynthesizer>
<CsInstruments>
; A slab is moved, and voices enter one by one.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Grit" 0 0.5 0.426 260 1100 60
i "Stone" 0.48 0.2 0.426 170
i "Voice" 0.45 1.45 0.365 220 220 0.6 0.25
i "Voice" 0.67 1.23 0.365 330 330 0.6 0.25
i "Voice" 0.89 1.01 0.365 440 440 0.6 0.25
i "Voice" 1.11 0.79 0.365 660 660 0.6 0.25
</CsScore>
</CsoundSynthesizer>
