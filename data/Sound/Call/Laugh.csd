<CsoundSynthesizer>
<CsInstruments>
; Ha!
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.09 5.296 330 290 1 0.2
i "Voice" 0.13 0.09 4.661 312 272 1 0.2
i "Voice" 0.26 0.09 4.025 294 254 1 0.2
i "Voice" 0.39 0.09 3.39 276 236 1 0.2
i "Voice" 0.52 0.09 2.754 258 218 1 0.2
</CsScore>
</CsoundSynthesizer>
