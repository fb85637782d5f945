; The band that plays the game's music, in A minor's five notes. A piece goes round without a seam: what sounds beyond
; its end goes on at its beginning. Before it includes this it names its number of beats as BEATS, all of which take
; 26.7 s, and its LOUDNESS.
sr = 32000
ksmps = 32
nchnls = 2
0dbfs = 1
seed 5

giLoop = 26667 * 32 / 32000 ; whole blocks of samples
giBeat = giLoop / $BEATS
giNotes ftgen 0, 0, -5, -2, 0, 3, 5, 7, 10 ; half notes above A

; The pitch of a step of the scale, from the A below middle C on.
opcode Pitch, i, i
  iStep xin
  iOctave = floor(iStep / 5)
  xout 220 * 2 ^ (iOctave + table(iStep - iOctave * 5, giNotes) / 12)
endop

; An instrument's note: its beat, length in beats, loudness, pitch in hertz, and place from 0 (left) to 1.
opcode Note, 0, Siiiii
  SName, iBeat, iBeats, iLoud, iPitch, iPlace xin
  iStart = (iBeat % $BEATS) * giBeat
  iLength = iBeats * giBeat
  iBefore = min(iLength, giLoop - iStart)
  schedule SName, iStart, iBefore, iLoud, iPitch, iPlace, iLength, 0
  if iBefore < iLength then
    schedule SName, 0, iLength - iBefore, iLoud, iPitch, iPlace, iLength, iBefore
  endif
endop

; The same with what comes back from the trees.
opcode Echoed, 0, Siiiii
  SName, iBeat, iBeats, iLoud, iPitch, iPlace xin
  Note SName, iBeat, iBeats, iLoud, iPitch, iPlace
  Note SName, iBeat + 0.75, iBeats, iLoud * 0.28, iPitch, 1 - iPlace
  Note SName, iBeat + 1.5, iBeats, iLoud * 0.12, iPitch, iPlace
endop

; Seconds since the note began; what follows is made from them alone, so that it can be taken up anywhere.
opcode Age, a, i
  iBefore xin
  aAge line iBefore, p3, iBefore + p3
  xout aAge
endop
opcode Place, 0, aii
  aSound, iLoud, iPlace xin
  aSound *= iLoud * $LOUDNESS
  outs aSound * sqrt(1 - iPlace), aSound * sqrt(iPlace)
endop
opcode Sine, a, ai
  aAge, iPitch xin
  xout sin(aAge * (iPitch * 2 * $M_PI))
endop

instr Tongue ; wood that rings
  aAge Age p8
  aFirst Sine aAge, p5
  aSecond Sine aAge, p5 * 2.76
  Place (aFirst * exp(aAge * -4.5) + aSecond * exp(aAge * -16) * 0.3) * (1 - exp(aAge * -700)), p4, p6
endin

instr Flute ; it breathes
  aAge Age p8
  aBend = sin(aAge * (5 * 2 * $M_PI)) * limit(aAge * 2 - 0.5, 0, 1) * 0.12
  aFirst = sin(aAge * (p5 * 2 * $M_PI) + aBend)
  aSecond = sin(aAge * (p5 * 4 * $M_PI) + aBend * 2)
  aAir rand 0.06, 0.3
  aAir butterbp aAir, p5 * 2, p5 * 0.5
  aLoud = limit(aAge * 14, 0, 1) * limit((p7 - aAge) * 7, 0, 1)
  Place (aFirst + aSecond * 0.2 + aAir * 3) * aLoud, p4, p6
endin

instr Horn ; rises slowly, and has many overtones
  aAge Age p8
  aFirst Sine aAge, p5
  aSecond Sine aAge, p5 * 2.003
  aThird Sine aAge, p5 * 2.998
  aFourth Sine aAge, p5 * 4.002
  aLoud = limit(aAge * 6, 0, 1) * limit((p7 - aAge) * 4, 0, 1)
  Place (aFirst + aSecond * 0.55 + aThird * 0.35 * aLoud + aFourth * 0.2 * aLoud) * aLoud * aLoud, p4, p6
endin

instr Hide
  aAge Age p8
  aSkin = sin(2 * $M_PI * p5 * (aAge - exp(aAge * -45) * 0.009)) * exp(aAge * -9)
  aRim Sine aAge, p5 * 2.1
  Place (aSkin + aRim * exp(aAge * -22) * 0.5) * (1 - exp(aAge * -900)), p4, p6
endin

instr Seeds ; shaken
  aAge Age p8
  aNoise rand 1, 0.7
  aNoise butterhp aNoise, 4200
  Place aNoise * exp(aAge * -38) * (1 - exp(aAge * -260)), p4, p6
endin

instr Hum ; below all of it; whole waves fit into the piece
  iPitch = round(p5 * giLoop) / giLoop
  aAge Age p8
  aTone Sine aAge, iPitch
  aFifth Sine aAge, round(p5 * 1.5 * giLoop) / giLoop
  aOctave Sine aAge, round(p5 * 2.004 * giLoop) / giLoop
  aSwell Sine aAge, 4 / giLoop
  Place (aTone * 0.5 + aFifth * 0.35 + aOctave * 0.35) * (aSwell * 0.3 + 0.7), p4, p6
endin
