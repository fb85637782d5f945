<CsoundSynthesizer>
<CsInstruments>
; Wide and slow.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Air" 0 0.26 0.953 260 780 0.9 0.6
</CsScore>
</CsoundSynthesizer>
