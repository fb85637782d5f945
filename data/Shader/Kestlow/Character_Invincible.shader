# A character that nothing can harm: it glows in its colour.
texture _MainTex black
color _Color 1 1 1 1
color _CampColor 0 0 0 0
color _ClothColor 0.97 0.91 0.76 1
color _TrimColor 0.98 0.74 0.23 1
color _HairColor 0.35 0.22 0.15 1
fragment
vec4 Fragment() {
    vec4 surface = vec4(Painted(color, texture(_MainTex, uv), _ClothColor, _TrimColor, _HairColor), 1);
    float glow = 0.35 + 0.65 * Rim(vec4(1)).r;
    return vec4(mix(Light(surface.rgb), _Color.rgb * 1.2, glow), surface.a);
}
pass Kestlow/Character
