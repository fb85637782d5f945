<CsoundSynthesizer>
<CsInstruments>
; Wood is laid together, and a flame takes it.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Wood" 0 0.09 0.462 520
i "Wood" 0.16 0.09 0.462 620
i "Wood" 0.3 0.1 0.462 740
i "Air" 0.42 0.7 0.555 420 1700 0.8 0.5
i "Grit" 0.5 0.6 0.370 1800 6000 30
</CsScore>
</CsoundSynthesizer>
