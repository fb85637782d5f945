<CsoundSynthesizer>
<CsInstruments>
; A grip closes on wood.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Wood" 0 0.07 0.5 620
i "Wood" 0.06 0.12 0.4 930
i "Grit" 0 0.05 0.15 900 2600 8
</CsScore>
</CsoundSynthesizer>
