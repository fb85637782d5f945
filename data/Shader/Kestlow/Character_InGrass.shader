# A character that hides in the grass, as its own side sees it.
texture _MainTex white
color _Color 1 1 1 1
color _CampColor 0 0 0 0
float _Brightness 1
float _Saturation 1
float _Contrast 1
queue 2900
blend alpha
depth write
fragment
vec4 Fragment() { return vec4(0); } // only its depth, or its inside would shine through
pass
queue 2901
blend alpha
fragment
vec4 Fragment() {
    vec4 surface = texture(_MainTex, uv) * _Color * color;
    vec3 lit = Light(surface.rgb) + Rim(_CampColor);
    return vec4(Graded(lit, _Brightness, _Saturation, _Contrast), surface.a);
}
