<CsoundSynthesizer>
<CsInstruments>
; Three beats call the friends.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Hide" 0 0.2 0.416 196
i "Hide" 0.12 0.2 0.374 262
i "Hide" 0.24 0.24 0.416 196
</CsScore>
</CsoundSynthesizer>
