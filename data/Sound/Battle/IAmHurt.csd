<CsoundSynthesizer>
<CsInstruments>
; A slap, and I cry out.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Air" 0 0.05 0.367 1500 900 0.7 0.05
i "Bone" 0 0.09 0.220 620
i "Voice" 0.01 0.3 1.029 470 250 1 0.08
</CsScore>
</CsoundSynthesizer>
