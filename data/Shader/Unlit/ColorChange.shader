# Lets a camera's picture sink into the dark.
texture _MainTex black
float _ColorParam 1
depth off
fog off
fragment
vec4 Fragment() { return vec4(texture(_MainTex, uv).rgb * _ColorParam, 1); }
