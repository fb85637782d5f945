<CsoundSynthesizer>
<CsInstruments>
; A long call, and sacks burst.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.6 1.617 440 210 0.6 0.1
i "Hide" 0.5 0.3 0.340 120
i "Bone" 0.54 0.1 0.255 1400
i "Bone" 0.6 0.1 0.255 1750
i "Bone" 0.67 0.1 0.221 1550
i "Grit" 0.5 0.5 0.426 1800 5200 40
</CsScore>
</CsoundSynthesizer>
