<CsoundSynthesizer>
<CsInstruments>
; The victors' drum, two beats to a second as they dance, and a cry with each high leap: a loop.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Hide" 0 0.34 0.384 165
i "Hide" 0.5 0.26 0.31 208
i "Hide" 1 0.34 0.384 165
i "Hide" 1.25 0.2 0.223 208
i "Hide" 1.5 0.26 0.31 262
i "Hide" 1.75 0.2 0.186 208
i "Hide" 2 0.34 0.384 165
i "Hide" 2.5 0.26 0.31 208
i "Hide" 2.75 0.2 0.198 208
i "Hide" 3 0.34 0.384 165
i "Hide" 3.25 0.2 0.223 208
i "Hide" 3.375 0.16 0.174 208
i "Hide" 3.5 0.26 0.322 262
i "Hide" 3.75 0.2 0.211 233
i "Wood" 0.25 0.06 0.128 590
i "Wood" 0.75 0.06 0.16 786
i "Wood" 1.25 0.06 0.128 590
i "Wood" 1.5 0.06 0.176 786
i "Wood" 2.25 0.06 0.128 590
i "Wood" 2.75 0.06 0.16 786
i "Wood" 3.25 0.06 0.128 590
i "Wood" 3.5 0.06 0.176 786
i "Voice" 1.62 0.3 0.646 330 440 0.9 0.3
i "Voice" 1.64 0.3 0.494 247 330 0.8 0.3
i "Voice" 1.66 0.28 0.38 392 523 0.9 0.3
i "Voice" 3.62 0.32 0.684 330 440 0.9 0.3
i "Voice" 3.63 0.32 0.532 247 330 0.8 0.3
i "Voice" 3.65 0.3 0.418 392 523 0.9 0.3
f 0 4 ; as long as it goes round
</CsScore>
</CsoundSynthesizer>
