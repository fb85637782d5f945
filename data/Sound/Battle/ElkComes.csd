<CsoundSynthesizer>
<CsInstruments>
; An elk calls from afar: up, held, and down.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.3 4.000 392 880 0.6 0.9
i "Voice" 0.28 0.7 5.143 880 930 0.6 0.3
i "Voice" 0.9 0.4 3.429 900 440 0.6 0.1
i "Tone" 0.28 0.7 0.686 1760 0.3
</CsScore>
</CsoundSynthesizer>
