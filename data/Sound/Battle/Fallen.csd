<CsoundSynthesizer>
<CsInstruments>
; One is lost.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.44 0.5 392 185 0.8 0.1
i "Hide" 0.42 0.14 0.45 195
i "Grit" 0.43 0.1 0.15 900 2600 9
</CsScore>
</CsoundSynthesizer>
