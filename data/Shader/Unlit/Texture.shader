# As bright as its picture, whatever the light.
texture _MainTex white
color _Color 1 1 1 1
fragment
vec4 Fragment() { return texture(_MainTex, uv) * _Color * color; }
