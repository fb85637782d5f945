<CsoundSynthesizer>
<CsInstruments>
; A gulp.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Gulp" 0 0.13 0.792 260 900
</CsScore>
</CsoundSynthesizer>
