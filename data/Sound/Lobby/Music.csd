<CsoundSynthesizer>
<CsInstruments>
; The camp's evening: a flute over a drum, 100 beats a minute, 64 beats that can go round.
sr = 44100
ksmps = 32
nchnls = 2
0dbfs = 1
seed 3
gaRoom init 0

instr Flute ; loudness, pitch
  iPitch = cpspch(p5)
  kLoud linseg 0, 0.06, 1, p3 * 0.5, 0.8, p3 * 0.5 - 0.06, 0
  kVibrato linseg 0, 0.25, 0, 0.3, 1
  kTremble oscili 0.006 * kVibrato, 5.2
  kTone = iPitch * (1 + kTremble)
  aTone oscili 0.7, kTone
  aSecond oscili 0.2, kTone * 2
  aThird oscili 0.07, kTone * 3
  aAir noise 1, 0
  aAir reson aAir, kTone * 2, kTone * 0.6, 1
  aFlute = (aTone + aSecond + aThird + aAir * 0.12) * kLoud * p4
  gaRoom += aFlute * 0.5
  outs aFlute * 0.85, aFlute
endin

instr Drum ; loudness, pitch
  kPitch expon p5 * 1.9, 0.06, p5
  kLoud expon 1, p3, 0.001
  aSkin oscili 1, kPitch
  aHit noise 1, 0
  aHit butterlp aHit, 900
  kHit expon 1, 0.03, 0.0001
  aDrum = (aSkin * kLoud + aHit * kHit * 0.5) * p4
  gaRoom += aDrum * 0.15
  outs aDrum, aDrum * 0.9
endin

instr Rattle ; loudness
  kLoud expon 1, p3, 0.001
  aSeeds noise 1, 0
  aSeeds butterhp aSeeds, 5500
  outs aSeeds * kLoud * p4 * 0.6, aSeeds * kLoud * p4
endin

instr Drone ; loudness, pitch
  kLoud linseg 0, 1.5, 1, p3 - 3, 1, 1.5, 0
  aLow oscili 0.5, cpspch(p5)
  aFifth oscili 0.25, cpspch(p5) * 1.5
  aSum = (aLow + aFifth) * kLoud * p4
  outs aSum, aSum
endin

instr Room ; what comes back from the trees
  aLeft, aRight reverbsc gaRoom, gaRoom, 0.72, 5000
  aEnd linseg 1, p3 - 0.5, 1, 0.5, 0
  outs aLeft * 0.35 * aEnd, aRight * 0.35 * aEnd
  gaRoom = 0
endin
</CsInstruments>
<CsScore>
t 0 100
i "Room" 0 64
i "Drone" 0 32 0.09 6.09
i "Drone" 32 32 0.09 6.09

; the drum, beat by beat
i "Drum" 0 0.6 0.5 62
i "Drum" 1 0.4 0.22 88
i "Drum" 2 0.6 0.4 62
i "Drum" 3 0.4 0.22 88
i "Rattle" 0.5 0.12 0.07
i "Rattle" 1.5 0.12 0.07
i "Rattle" 2.5 0.12 0.07
i "Rattle" 3.5 0.12 0.07
i "Drum" 4 0.6 0.5 62
i "Drum" 5 0.4 0.22 88
i "Drum" 6 0.6 0.4 62
i "Drum" 7 0.4 0.22 88
i "Drum" 7.5 0.3 0.18 88
i "Rattle" 4.5 0.12 0.07
i "Rattle" 5.5 0.12 0.07
i "Rattle" 6.5 0.12 0.07
i "Rattle" 7.5 0.12 0.07
i "Drum" 8 0.6 0.5 62
i "Drum" 9 0.4 0.22 88
i "Drum" 10 0.6 0.4 62
i "Drum" 11 0.4 0.22 88
i "Rattle" 8.5 0.12 0.07
i "Rattle" 9.5 0.12 0.07
i "Rattle" 10.5 0.12 0.07
i "Rattle" 11.5 0.12 0.07
i "Drum" 12 0.6 0.5 62
i "Drum" 13 0.4 0.22 88
i "Drum" 14 0.6 0.4 62
i "Drum" 15 0.4 0.22 88
i "Drum" 15.5 0.3 0.18 88
i "Rattle" 12.5 0.12 0.07
i "Rattle" 13.5 0.12 0.07
i "Rattle" 14.5 0.12 0.07
i "Rattle" 15.5 0.12 0.07
i "Drum" 16 0.6 0.5 62
i "Drum" 17 0.4 0.22 88
i "Drum" 18 0.6 0.4 62
i "Drum" 19 0.4 0.22 88
i "Rattle" 16.5 0.12 0.07
i "Rattle" 17.5 0.12 0.07
i "Rattle" 18.5 0.12 0.07
i "Rattle" 19.5 0.12 0.07
i "Drum" 20 0.6 0.5 62
i "Drum" 21 0.4 0.22 88
i "Drum" 22 0.6 0.4 62
i "Drum" 23 0.4 0.22 88
i "Drum" 23.5 0.3 0.18 88
i "Rattle" 20.5 0.12 0.07
i "Rattle" 21.5 0.12 0.07
i "Rattle" 22.5 0.12 0.07
i "Rattle" 23.5 0.12 0.07
i "Drum" 24 0.6 0.5 62
i "Drum" 25 0.4 0.22 88
i "Drum" 26 0.6 0.4 62
i "Drum" 27 0.4 0.22 88
i "Rattle" 24.5 0.12 0.07
i "Rattle" 25.5 0.12 0.07
i "Rattle" 26.5 0.12 0.07
i "Rattle" 27.5 0.12 0.07
i "Drum" 28 0.6 0.5 62
i "Drum" 29 0.4 0.22 88
i "Drum" 30 0.6 0.4 62
i "Drum" 31 0.4 0.22 88
i "Drum" 31.5 0.3 0.18 88
i "Rattle" 28.5 0.12 0.07
i "Rattle" 29.5 0.12 0.07
i "Rattle" 30.5 0.12 0.07
i "Rattle" 31.5 0.12 0.07
i "Drum" 32 0.6 0.5 62
i "Drum" 33 0.4 0.22 88
i "Drum" 34 0.6 0.4 62
i "Drum" 35 0.4 0.22 88
i "Rattle" 32.5 0.12 0.07
i "Rattle" 33.5 0.12 0.07
i "Rattle" 34.5 0.12 0.07
i "Rattle" 35.5 0.12 0.07
i "Drum" 36 0.6 0.5 62
i "Drum" 37 0.4 0.22 88
i "Drum" 38 0.6 0.4 62
i "Drum" 39 0.4 0.22 88
i "Drum" 39.5 0.3 0.18 88
i "Rattle" 36.5 0.12 0.07
i "Rattle" 37.5 0.12 0.07
i "Rattle" 38.5 0.12 0.07
i "Rattle" 39.5 0.12 0.07
i "Drum" 40 0.6 0.5 62
i "Drum" 41 0.4 0.22 88
i "Drum" 42 0.6 0.4 62
i "Drum" 43 0.4 0.22 88
i "Rattle" 40.5 0.12 0.07
i "Rattle" 41.5 0.12 0.07
i "Rattle" 42.5 0.12 0.07
i "Rattle" 43.5 0.12 0.07
i "Drum" 44 0.6 0.5 62
i "Drum" 45 0.4 0.22 88
i "Drum" 46 0.6 0.4 62
i "Drum" 47 0.4 0.22 88
i "Drum" 47.5 0.3 0.18 88
i "Rattle" 44.5 0.12 0.07
i "Rattle" 45.5 0.12 0.07
i "Rattle" 46.5 0.12 0.07
i "Rattle" 47.5 0.12 0.07
i "Drum" 48 0.6 0.5 62
i "Drum" 49 0.4 0.22 88
i "Drum" 50 0.6 0.4 62
i "Drum" 51 0.4 0.22 88
i "Rattle" 48.5 0.12 0.07
i "Rattle" 49.5 0.12 0.07
i "Rattle" 50.5 0.12 0.07
i "Rattle" 51.5 0.12 0.07
i "Drum" 52 0.6 0.5 62
i "Drum" 53 0.4 0.22 88
i "Drum" 54 0.6 0.4 62
i "Drum" 55 0.4 0.22 88
i "Drum" 55.5 0.3 0.18 88
i "Rattle" 52.5 0.12 0.07
i "Rattle" 53.5 0.12 0.07
i "Rattle" 54.5 0.12 0.07
i "Rattle" 55.5 0.12 0.07
i "Drum" 56 0.6 0.5 62
i "Drum" 57 0.4 0.22 88
i "Drum" 58 0.6 0.4 62
i "Drum" 59 0.4 0.22 88
i "Rattle" 56.5 0.12 0.07
i "Rattle" 57.5 0.12 0.07
i "Rattle" 58.5 0.12 0.07
i "Rattle" 59.5 0.12 0.07
i "Drum" 60 0.6 0.5 62
i "Drum" 61 0.4 0.22 88
i "Drum" 62 0.6 0.4 62
i "Drum" 63 0.4 0.22 88
i "Drum" 63.5 0.3 0.18 88
i "Rattle" 60.5 0.12 0.07
i "Rattle" 61.5 0.12 0.07
i "Rattle" 62.5 0.12 0.07
i "Rattle" 63.5 0.12 0.07

; the flute
i "Flute" 0 1.425 0.17 9.04
i "Flute" 1.5 0.475 0.17 9.07
i "Flute" 2 1.9 0.17 9.09
i "Flute" 4 0.95 0.17 9.07
i "Flute" 5 0.95 0.17 9.04
i "Flute" 6 1.9 0.17 9.02
i "Flute" 8 1.425 0.17 9.04
i "Flute" 9.5 0.475 0.17 9.02
i "Flute" 10 1.9 0.17 9.00
i "Flute" 12 2.85 0.17 8.09
i "Flute" 16 0.95 0.17 8.09
i "Flute" 17 0.95 0.17 9.00
i "Flute" 18 1.425 0.17 9.02
i "Flute" 19.5 0.475 0.17 9.04
i "Flute" 20 1.9 0.17 9.07
i "Flute" 22 1.9 0.17 9.04
i "Flute" 24 0.95 0.17 9.02
i "Flute" 25 0.95 0.17 9.00
i "Flute" 26 1.425 0.17 9.02
i "Flute" 27.5 0.475 0.17 9.00
i "Flute" 28 2.85 0.17 8.09
i "Flute" 32 1.425 0.17 9.09
i "Flute" 33.5 0.475 0.17 10.00
i "Flute" 34 1.9 0.17 10.02
i "Flute" 36 0.95 0.17 10.00
i "Flute" 37 0.95 0.17 9.09
i "Flute" 38 1.9 0.17 9.07
i "Flute" 40 1.425 0.17 9.09
i "Flute" 41.5 0.475 0.17 9.07
i "Flute" 42 1.9 0.17 9.04
i "Flute" 44 0.95 0.17 9.07
i "Flute" 45 0.95 0.17 9.04
i "Flute" 46 0.95 0.17 9.02
i "Flute" 48 0.95 0.17 8.09
i "Flute" 49 0.95 0.17 9.00
i "Flute" 50 1.425 0.17 9.02
i "Flute" 51.5 0.475 0.17 9.04
i "Flute" 52 1.9 0.17 9.07
i "Flute" 54 1.9 0.17 9.04
i "Flute" 56 0.95 0.17 9.02
i "Flute" 57 0.95 0.17 9.00
i "Flute" 58 1.425 0.17 9.02
i "Flute" 59.5 0.475 0.17 9.00
i "Flute" 60 2.85 0.17 8.09
</CsScore>
</CsoundSynthesizer>
