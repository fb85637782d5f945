# Makes a camera's picture more or less colourful and light.
texture _MainTex black
float _Saturation 1
float _LightFactor 1
depth off
fog off
fragment
vec4 Fragment() { return vec4(Graded(texture(_MainTex, uv).rgb, _LightFactor, _Saturation, 1.0), 1); }
