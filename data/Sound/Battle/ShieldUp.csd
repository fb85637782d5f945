<CsoundSynthesizer>
<CsInstruments>
; Woven twigs creak as they are raised.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Grit" 0 0.32 0.25 500 1700 34
i "Wood" 0.29 0.09 0.5 300
</CsScore>
</CsoundSynthesizer>
