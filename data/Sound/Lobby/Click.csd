<CsoundSynthesizer>
<CsInstruments>
; Two pieces of wood.
sr = 32000
ksmps = 16
nchnls = 1
0dbfs = 1

instr 1
  aEnvelope expon 1, p3, 0.001
  aTone oscili 0.4, p4
  aOver oscili 0.15, p4 * 2.76
  out (aTone + aOver) * aEnvelope
endin
</CsInstruments>
<CsScore>
i 1 0 0.09 920
i 1 0.015 0.07 1310
</CsScore>
</CsoundSynthesizer>
