<CsoundSynthesizer>
<CsInstruments>
; Five teeth are bent back.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Wood" 0 0.03 0.35 1900
i "Wood" 0.052 0.03 0.38 2020
i "Wood" 0.104 0.03 0.41 2140
i "Wood" 0.156 0.03 0.44 2260
i "Wood" 0.208 0.03 0.47 2380
</CsScore>
</CsoundSynthesizer>
