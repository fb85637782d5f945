<CsoundSynthesizer>
<CsInstruments>
; A campfire: a low rush, a little hiss, and wood that cracks. Its end runs into its beginning.
sr = 32000
ksmps = 32
nchnls = 1
0dbfs = 1
seed 11

instr Rush
  aEdge linseg 0, 0.03, 1, p3 - 0.06, 1, 0.03, 0
  kFlicker randi 0.4, 5
  aNoise noise 1, 0
  aLow butterlp aNoise, 260
  aHigh butterhp aNoise, 4200
  out (aLow * (0.55 + kFlicker * 0.4) + aHigh * (0.012 + kFlicker * 0.008)) * aEdge
endin

instr Crack
  aNoise noise 1, 0
  aEnvelope expon 1, p3, 0.001
  aBody reson aNoise, p5, p5 * 0.4, 1
  out aBody * aEnvelope * p4
endin

instr Wood ; scatters its cracks over the whole time
  iCount = 0
  while iCount < 120 do
    iLoud random 0, 1
    iPitch random 700, 4200
    iStart random 0.05, 7.9
    iLength random 0.008, 0.045
    schedule "Crack", iStart, iLength, 0.05 + 0.5 * iLoud ^ 5, iPitch
    iCount += 1
  od
  turnoff
endin
</CsInstruments>
<CsScore>
i "Rush" 0 8
i "Wood" 0 0.01
</CsScore>
</CsoundSynthesizer>
