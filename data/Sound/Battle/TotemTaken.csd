<CsoundSynthesizer>
<CsInstruments>
; Three knocks rise, and a hum answers.
#include "Sound/Instruments.orc"
</CsInstruments>
<CsScore>
i "Wood" 0 0.12 0.430 420
i "Wood" 0.1 0.12 0.430 560
i "Wood" 0.2 0.14 0.473 700
i "Voice" 0.26 0.9 1.204 146 148 0.5 0.3
i "Tone" 0.26 0.9 0.430 293 0.3
</CsScore>
</CsoundSynthesizer>
