<CsoundSynthesizer>
<CsInstruments>
; It bites.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Wood" 0 0.04 0.315 2350
i "Wood" 0 0.16 0.315 520
i "Grit" 0.03 0.22 0.157 1200 4000 16
</CsScore>
</CsoundSynthesizer>
