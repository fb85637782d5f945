<CsoundSynthesizer>
<CsInstruments>
; Two notes, the second higher.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.45 2.259 220 224 0.7 0.2
i "Tone" 0 0.45 0.678 220 0.2
i "Voice" 0.42 0.62 2.259 325 330 0.8 0.2
i "Tone" 0.42 0.62 0.678 330 0.2
</CsScore>
</CsoundSynthesizer>
