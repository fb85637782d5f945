<CsoundSynthesizer>
<CsInstruments>
; The whole band goes down: many cry, and bodies and weapons fall.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.5 0.9 784 400 1 0.1
i "Voice" 0.08 0.55 0.8 660 330 1 0.1
i "Voice" 0.17 0.6 0.8 523 262 1 0.1
i "Hide" 0.4 0.2 0.15 262
i "Wood" 0.46 0.12 0.4 700
i "Bone" 0.6 0.12 0.3 1180
i "Wood" 0.7 0.12 0.4 520
i "Grit" 0.42 0.5 0.5 900 3200 30
i "Wood" 0.86 0.3 0.45 440
</CsScore>
</CsoundSynthesizer>
