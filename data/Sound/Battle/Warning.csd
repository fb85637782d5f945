<CsoundSynthesizer>
<CsInstruments>
; Breath drawn in, which stops dead: something is about to strike.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Air" 0 0.27 0.326 900 3300 0.5 0.99
i "Voice" 0 0.27 0.228 390 780 0.5 0.99
</CsScore>
</CsoundSynthesizer>
