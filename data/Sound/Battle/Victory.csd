<CsoundSynthesizer>
<CsInstruments>
; Horns go up.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.5 1.660 220 221.1 0.8 0.15
i "Tone" 0 0.5 0.554 220 0.15
i "Voice" 0.42 0.5 1.660 262 263.31 0.8 0.15
i "Tone" 0.42 0.5 0.554 262 0.15
i "Voice" 0.84 0.6 1.660 330 331.65 0.8 0.15
i "Tone" 0.84 0.6 0.554 330 0.15
i "Voice" 1.35 0.5 1.660 440 442.2 0.8 0.15
i "Tone" 1.35 0.5 0.554 440 0.15
i "Voice" 1.8 1.3 1.660 660 663.3 0.8 0.15
i "Tone" 1.8 1.3 0.554 660 0.15
i "Hide" 0 0.4 0.360 110
i "Hide" 0.84 0.4 0.360 110
i "Hide" 1.8 0.6 0.360 98
</CsScore>
</CsoundSynthesizer>
