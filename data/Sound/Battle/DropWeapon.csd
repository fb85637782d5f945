<CsoundSynthesizer>
<CsInstruments>
; It falls on the ground.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Wood" 0 0.08 0.574 410
i "Wood" 0.09 0.07 0.344 455
i "Grit" 0 0.05 0.172 700 2200 7
</CsScore>
</CsoundSynthesizer>
