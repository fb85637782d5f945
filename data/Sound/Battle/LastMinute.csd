<CsoundSynthesizer>
<CsInstruments>
; Sticks count faster and faster, and a horn calls.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Wood" 0 0.14 0.311 1175
i "Wood" 0.3 0.14 0.311 1175
i "Wood" 0.54 0.14 0.326 1175
i "Wood" 0.72 0.14 0.342 1175
i "Wood" 0.84 0.14 0.357 1175
i "Hide" 0 0.2 0.194 262
i "Hide" 0.54 0.2 0.194 262
i "Hide" 0.92 0.3 0.272 262
i "Voice" 0.92 0.6 0.699 587 587 0.9 0.1
</CsScore>
</CsoundSynthesizer>
