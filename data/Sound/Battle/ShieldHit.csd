<CsoundSynthesizer>
<CsInstruments>
; A blow on twigs.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Grit" 0 0.07 0.748 1800 5200 18
i "Wood" 0 0.06 0.374 420
</CsScore>
</CsoundSynthesizer>
