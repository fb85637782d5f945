<CsoundSynthesizer>
<CsInstruments>
; It strikes, and jumps once.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Stone" 0 0.12 0.411 1450
i "Stone" 0.028 0.09 0.247 1390
i "Grit" 0 0.06 0.164 1800 6500 12
</CsScore>
</CsoundSynthesizer>
