<CsoundSynthesizer>
<CsInstruments>
; It snorts.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.34 3.478 150 104 0.8 0.1
i "Air" 0.05 0.3 0.928 700 350 0.9 0.2
</CsScore>
</CsoundSynthesizer>
