<CsoundSynthesizer>
<CsInstruments>
; Cold closes round the band.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Air" 0 0.26 0.267 600 2600 0.5 0.85
i "Air" 0.26 0.5 0.178 3000 5200 0.35 0.1
i "Tone" 0.2 0.6 0.267 659 0.1
i "Tone" 0.2 0.6 0.267 698 0.1
</CsScore>
</CsoundSynthesizer>
