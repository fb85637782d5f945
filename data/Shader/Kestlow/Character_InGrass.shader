# A character that hides in the grass, as its own side sees it.
texture _MainTex black
color _Color 1 1 1 1
color _CampColor 0 0 0 0
color _ClothColor 0.97 0.91 0.76 1
color _TrimColor 0.98 0.74 0.23 1
color _HairColor 0.35 0.22 0.15 1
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
    vec4 surface = vec4(Painted(color, texture(_MainTex, uv), _ClothColor, _TrimColor, _HairColor), 1) * _Color;
    vec3 lit = Light(surface.rgb, color.a) + Rim(_CampColor);
    return SeenInGrass(lit, surface.a, _Brightness, _Saturation, _Contrast);
}
