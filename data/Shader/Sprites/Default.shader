# A picture as it is, wherever it stands.
texture _MainTex white
color _Color 1 1 1 1
queue 3000
blend alpha
cull off
fog off
fragment
vec4 Fragment() { return texture(_MainTex, uv) * _Color * color; }
