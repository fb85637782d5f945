<CsoundSynthesizer>
<CsInstruments>
; Feet in mud.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Gulp" 0 0.12 0.811 300 140
i "Gulp" 0.14 0.14 0.649 260 110
</CsScore>
</CsoundSynthesizer>
