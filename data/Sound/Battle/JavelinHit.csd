<CsoundSynthesizer>
<CsInstruments>
; It sticks, and its shaft trembles.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Wood" 0 0.12 0.5 470
i "Wood" 0.02 0.08 0.25 1440
i "Wood" 0.068 0.08 0.18 523
i "Wood" 0.115 0.08 0.13 1440
i "Wood" 0.163 0.08 0.093 523
i "Wood" 0.21 0.08 0.067 1440
i "Wood" 0.258 0.08 0.049 523
i "Wood" 0.306 0.08 0.035 1440
</CsScore>
</CsoundSynthesizer>
