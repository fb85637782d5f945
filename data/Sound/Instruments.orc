; What the game's sounds are made of: struck bodies, air, grit and voices. Every one begins with its loudness;
; lengths are seconds until it is gone, pitches are hertz.
sr = 32000
ksmps = 16
nchnls = 1
0dbfs = 1
seed 7

; How many times its pitch each part of a body sounds.
giWood  ftgen 0, 0, -4, -2, 1, 2.6, 4.9, 7.6
giStone ftgen 0, 0, -5, -2, 1, 1.4, 1.9, 2.7, 3.3
giBone  ftgen 0, 0, -3, -2, 1, 1.6, 2.9
giClay  ftgen 0, 0, -4, -2, 1, 1.2, 1.7, 2.4
giHide  ftgen 0, 0, -5, -2, 1, 1.6, 2.1, 2.7, 3.5

; A body's parts from one of them on; higher ones are softer and gone sooner.
opcode Struck, a, iiko
  iBody, iLoud, kPitch, iPart xin
  aLoud expon iLoud / (1 + iPart * 0.8), p3 / (1 + iPart * 0.7), iLoud * 0.001
  aPart oscili 1, kPitch * table(iPart, iBody)
  aRest = 0
  if iPart + 1 < ftlen(iBody) then
    aRest Struck iBody, iLoud, kPitch, iPart + 1
  endif
  xout aPart * aLoud + aRest
endop

; Rises until that part of the time, then falls.
opcode Swell, a, ii
  iLoud, iPeak xin
  iRise = max(p3 * iPeak, 0.002)
  aLoud transeg 0, iRise, 1.5, iLoud, max(p3 - iRise, 0.004), -4, 0
  xout aLoud
endop

instr Wood ; loudness, pitch
  aBody Struck giWood, p4, p5
  out aBody
endin
instr Stone
  aBody Struck giStone, p4, p5
  out aBody
endin
instr Bone
  aBody Struck giBone, p4, p5
  out aBody
endin
instr Clay
  aBody Struck giClay, p4, p5
  out aBody
endin
instr Hide ; it slackens after the blow
  kPitch transeg p5 * 1.4, 0.03, -2, p5, p3, 0, p5
  aBody Struck giHide, p4, kPitch
  out aBody
endin

instr Air ; loudness, middle at its begin and end, width as a part of that, part of the time until it is loudest
  kMiddle expon p5, p3, p6
  aNoise rand 1, 0.5 + rnd(0.4)
  aBand butterbp aNoise, kMiddle, kMiddle * p7
  aBand butterbp aBand, kMiddle, kMiddle * p7 * 1.5
  aLoud Swell p4 * 4 / sqrt(p7), p8
  out aBand * aLoud
endin

instr Grain ; loudness, pitch
  aNoise rand 1, 0.5 + rnd(0.4)
  aBand reson aNoise, p5, p5 * 0.25, 2
  aLoud expon 1, p3, 0.003
  out aBand * aLoud * p4
endin
instr Grit ; loudness, lowest and highest pitch, number of grains
  iCount = 0
  while iCount < p7 do
    iWhen = rnd(1)
    schedule "Grain", iWhen * iWhen * p3, 0.005 + rnd(0.01), p4 * (0.3 + rnd(0.7)) * (1 - iWhen * 0.6), p5 * (p6 / p5) ^ rnd(1)
    iCount += 1
  od
  turnoff
endin

instr Voice ; loudness, pitch at its begin and end, mouth from 0 (closed) to 1 (open), part of the time until it is loudest
  kPitch expon p5, p3, p6
  kTremble randi 0.02, 9
  aCords vco2 0.7, kPitch * (1 + kTremble)
  aBreath rand 0.25, 0.5 + rnd(0.4)
  aThroat = aCords + aBreath
  aFirst reson aThroat, 300 + 480 * p7, 90, 1
  aSecond reson aThroat, 800 + 500 * p7, 120, 1
  aThird reson aThroat, 2500, 200, 1
  aLoud Swell p4 * 0.6, p8
  out (aFirst + aSecond * 0.6 + aThird * 0.25) * aLoud
endin

instr Tone ; loudness, pitch, part of the time until it is loudest: a hummed or blown one
  kTremble oscili 0.004, 5.3
  aFirst oscili 0.7, p5 * (1 + kTremble)
  aSecond oscili 0.25, p5 * 2 * (1 + kTremble)
  aThird oscili 0.12, p5 * 3 * (1 + kTremble)
  aLoud Swell p4, p6
  out (aFirst + aSecond + aThird) * aLoud
endin

instr Gulp ; loudness, pitch at its begin and end
  kPitch expon p5, p3, p6
  aTone oscili 1, kPitch
  aLoud Swell p4, 0.3
  out aTone * aLoud
endin
