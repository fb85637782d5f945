# Letters, from a font's atlas.
texture _MainTex black
color _Color 1 1 1 1
queue 3000
blend alpha
cull off
fog off
fragment
vec4 Fragment() { return texture(_MainTex, uv) * _Color * color; }
