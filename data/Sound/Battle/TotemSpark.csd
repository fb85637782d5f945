<CsoundSynthesizer>
<CsInstruments>
; It spits.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Air" 0 0.19 0.25 5200 1900 0.4 0.05
i "Grit" 0 0.15 0.15 2200 6200 16
</CsScore>
</CsoundSynthesizer>
