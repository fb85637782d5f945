<CsoundSynthesizer>
<CsInstruments>
; Three beats call the friends.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Hide" 0 0.2 0.303 196
i "Hide" 0.12 0.2 0.273 262
i "Hide" 0.24 0.24 0.303 196
i "Wood" 0 0.06 0.260 590
i "Wood" 0.12 0.06 0.260 786
i "Wood" 0.24 0.06 0.260 590
</CsScore>
</CsoundSynthesizer>
