<CsoundSynthesizer>
<CsInstruments>
; Three sticks are pulled out of a heap.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Grit" 0 0.34 0.2 900 4200 30
i "Wood" 0.02 0.1 0.5 520
i "Wood" 0.13 0.1 0.45 640
i "Wood" 0.25 0.1 0.5 450
</CsScore>
</CsoundSynthesizer>
