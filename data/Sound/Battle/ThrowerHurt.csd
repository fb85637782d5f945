<CsoundSynthesizer>
<CsInstruments>
; A yelp.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.16 2.844 820 520 1 0.15
</CsScore>
</CsoundSynthesizer>
