<CsoundSynthesizer>
<CsInstruments>
; Help!
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.42 7.063 520 440 1 0.15
i "Voice" 0.46 0.4 6.356 520 415 1 0.15
</CsScore>
</CsoundSynthesizer>
