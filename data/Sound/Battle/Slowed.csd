<CsoundSynthesizer>
<CsInstruments>
; Feet in mud.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Gulp" 0 0.12 0.730 620 240
i "Gulp" 0.14 0.14 0.657 520 190
i "Air" 0.02 0.1 0.438 900 600 0.7 0.4
i "Air" 0.16 0.12 0.438 800 500 0.7 0.4
</CsScore>
</CsoundSynthesizer>
