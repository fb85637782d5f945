<CsoundSynthesizer>
<CsInstruments>
; Two flints touch.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Stone" 0 0.07 0.411 2150
i "Stone" 0.05 0.09 0.329 2500
</CsScore>
</CsoundSynthesizer>
