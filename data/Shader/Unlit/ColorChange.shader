# One colour over everything, for fades of the whole screen.
color _Color 0 0 0 1
queue 4000
blend alpha
cull off
depth off
fog off
fragment
vec4 Fragment() { return _Color; }
