<CsoundSynthesizer>
<CsInstruments>
; Six yaps.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Voice" 0 0.065 3.013 560 700 0.9 0.3
i "Voice" 0.1 0.065 3.013 585 725 0.9 0.3
i "Voice" 0.2 0.065 3.013 610 750 0.9 0.3
i "Voice" 0.3 0.065 3.013 635 775 0.9 0.3
i "Voice" 0.4 0.065 3.013 660 800 0.9 0.3
i "Voice" 0.5 0.065 3.013 685 825 0.9 0.3
</CsScore>
</CsoundSynthesizer>
