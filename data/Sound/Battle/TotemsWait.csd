<CsoundSynthesizer>
<CsInstruments>
; Wood hums in two places.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Wood" 0 0.2 0.444 660
i "Tone" 0 0.9 0.296 440 0.5
i "Voice" 0 0.9 0.741 293 295 1 0.5
i "Wood" 0.7 0.2 0.444 880
i "Tone" 0.7 1 0.296 660 0.5
i "Voice" 0.7 1 0.741 440 443 1 0.5
</CsScore>
</CsoundSynthesizer>
