<CsoundSynthesizer>
<CsInstruments>
; A whisper comes up out of the ground.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Air" 0 1.9 0.205 320 2400 0.5 0.75
i "Air" 0.2 1.7 0.153 2600 5600 0.3 0.8
i "Tone" 0.1 1.8 0.061 440 0.7
i "Tone" 0.1 1.8 0.061 466 0.75
i "Tone" 0.5 1.4 0.051 880 0.75
</CsScore>
</CsoundSynthesizer>
