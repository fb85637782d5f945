<CsoundSynthesizer>
<CsInstruments>
; A hummed fifth.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Tone" 0 0.84 0.644 330 0.3
i "Tone" 0 0.84 0.451 495 0.35
</CsScore>
</CsoundSynthesizer>
