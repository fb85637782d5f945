<CsoundSynthesizer>
<CsInstruments>
; A sigh that goes up and settles.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.3 4.089 330 520 0.5 0.7
i "Voice" 0.26 0.5 4.600 520 392 0.7 0.15
i "Tone" 0.26 0.5 0.511 784 0.3
</CsScore>
</CsoundSynthesizer>
