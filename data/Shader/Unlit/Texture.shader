# As bright as its picture, whatever the light.
texture _MainTex white
color _Color 1 1 1 1
vector _MainTex_ST 1 1 0 0
fragment
vec4 Fragment() { return texture(_MainTex, uv * _MainTex_ST.xy + _MainTex_ST.zw) * _Color * color; }
