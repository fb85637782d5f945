<CsoundSynthesizer>
<CsInstruments>
; A stone leaves the hand.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Air" 0 0.09 0.879 760 330 0.7 0.3
</CsScore>
</CsoundSynthesizer>
