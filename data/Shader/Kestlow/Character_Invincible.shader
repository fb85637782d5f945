# A character that nothing can harm: it glows in its colour.
texture _MainTex white
color _Color 1 1 1 1
color _CampColor 0 0 0 0
fragment
vec4 Fragment() {
    vec4 surface = texture(_MainTex, uv) * color;
    float glow = 0.35 + 0.65 * Rim(vec4(1)).r;
    return vec4(mix(Light(surface.rgb), _Color.rgb * 1.2, glow), surface.a);
}
pass Kestlow/Character
