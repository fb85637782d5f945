<CsoundSynthesizer>
<CsInstruments>
; Foes are found.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Hide" 0 0.2 0.414 196
i "Hide" 0.14 0.2 0.414 196
i "Voice" 0.28 0.6 1.994 330 332 0.8 0.2
i "Tone" 0.28 0.6 0.497 495 0.2
</CsScore>
</CsoundSynthesizer>
