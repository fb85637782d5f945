<CsoundSynthesizer>
<CsInstruments>
; A growl between the teeth.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.5 0.971 118 168 0.4 0.7
i "Voice" 0 0.5 0.971 125 176 0.5 0.7
i "Air" 0 0.5 0.292 1500 2600 0.6 0.8
</CsScore>
</CsoundSynthesizer>
