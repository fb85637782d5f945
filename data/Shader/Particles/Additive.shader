# Light that adds to what lies behind: fire, sparks.
texture _MainTex white
color _Color 1 1 1 1
queue 3000
blend add
cull off
fragment
vec4 Fragment() { return texture(_MainTex, uv) * _Color * color; }
