# A character that fades in or out.
texture _MainTex white
color _Color 1 1 1 1
color _CampColor 0 0 0 0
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
    return vec4(Light(surface.rgb) + Rim(_CampColor), surface.a);
}
