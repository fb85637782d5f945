<CsoundSynthesizer>
<CsInstruments>
; The mist breathes on me.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Air" 0 0.9 0.366 420 260 0.8 0.4
i "Air" 0.05 0.8 0.183 2600 4800 0.4 0.5
i "Tone" 0.05 0.85 0.128 440 0.4
i "Tone" 0.05 0.85 0.128 466 0.5
</CsScore>
</CsoundSynthesizer>
