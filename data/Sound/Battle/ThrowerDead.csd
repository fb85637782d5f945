<CsoundSynthesizer>
<CsInstruments>
; It falls out of its anger.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.5 2.634 760 240 0.9 0.1
i "Hide" 0.47 0.14 0.422 205
</CsScore>
</CsoundSynthesizer>
