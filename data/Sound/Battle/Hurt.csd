<CsoundSynthesizer>
<CsInstruments>
; Somebody is hit.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Hide" 0 0.12 0.421 190
i "Voice" 0.01 0.2 0.601 300 170 0.8 0.1
</CsScore>
</CsoundSynthesizer>
