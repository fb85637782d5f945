<CsoundSynthesizer>
<CsInstruments>
; Horns go up.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.5 0.329 220 221.1 0.8 0.15
i "Tone" 0 0.5 0.144 220 0.15
i "Voice" 0.42 0.5 0.329 262 263.31 0.8 0.15
i "Tone" 0.42 0.5 0.144 262 0.15
i "Voice" 0.84 0.6 0.329 330 331.65 0.8 0.15
i "Tone" 0.84 0.6 0.144 330 0.15
i "Voice" 1.35 0.5 0.329 440 442.2 0.8 0.15
i "Tone" 1.35 0.5 0.144 440 0.15
i "Voice" 1.8 1.3 0.329 660 663.3 0.8 0.15
i "Tone" 1.8 1.3 0.144 660 0.15
i "Hide" 0 0.4 0.329 110
i "Hide" 0.84 0.4 0.329 110
i "Hide" 1.8 0.6 0.411 98
</CsScore>
</CsoundSynthesizer>
