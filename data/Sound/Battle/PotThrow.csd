<CsoundSynthesizer>
<CsInstruments>
; It gurgles while it flies.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Gulp" 0 0.07 0.798 520 1150
i "Gulp" 0.085 0.07 0.798 610 1260
i "Gulp" 0.17 0.07 0.798 700 1370
i "Gulp" 0.255 0.07 0.798 790 1480
</CsScore>
</CsoundSynthesizer>
