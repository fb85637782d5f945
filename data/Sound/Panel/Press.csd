<CsoundSynthesizer>
<CsInstruments>
; Wood on wood.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Wood" 0 0.035 0.568 1175
</CsScore>
</CsoundSynthesizer>
