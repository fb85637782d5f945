# A character that nothing can harm: its edges shine, and it is paler than the others.
texture _MainTex black
color _Color 1 1 1 1
color _CampColor 0 0 0 0
color _ClothColor 0.97 0.91 0.76 1
color _TrimColor 0.98 0.74 0.23 1
color _HairColor 0.35 0.22 0.15 1
fragment
vec4 Fragment() {
    vec4 surface = vec4(Painted(color, texture(_MainTex, uv), _ClothColor, _TrimColor, _HairColor), 1);
    vec3 shine = mix(_Color.rgb, vec3(1), 0.6);
    return vec4(mix(Light(surface.rgb, color.a), shine, 0.22) + shine * Rim(vec4(1)).r * 0.8, surface.a);
}
pass Kestlow/Character
