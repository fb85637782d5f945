<CsoundSynthesizer>
<CsInstruments>
; One is lost.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.44 0.906 640 330 0.9 0.1
i "Tone" 0 0.44 0.121 1280 0.1
i "Hide" 0.42 0.14 0.201 195
i "Wood" 0.42 0.1 0.453 560
i "Grit" 0.43 0.12 0.403 900 2600 12
</CsScore>
</CsoundSynthesizer>
