<CsoundSynthesizer>
<CsInstruments>
; Warmth returns.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Tone" 0 0.4 0.942 440 0.3
i "Tone" 0.12 0.45 0.753 660 0.3
</CsScore>
</CsoundSynthesizer>
