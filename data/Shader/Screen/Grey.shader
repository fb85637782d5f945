# Takes the colours out of a camera's picture: all of them with _Grey 1.
texture _MainTex black
float _Grey 1
depth off
fog off
fragment
vec4 Fragment() { return vec4(Graded(texture(_MainTex, uv).rgb, 1.0, 1.0 - _Grey, 1.0), 1); }
