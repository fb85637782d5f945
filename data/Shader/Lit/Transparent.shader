# Matt and lit, and lets through what lies behind.
texture _MainTex white
color _Color 1 1 1 1
queue 3000
blend alpha
fragment
vec4 Fragment() {
    vec4 surface = texture(_MainTex, uv) * _Color * color;
    return vec4(Light(surface.rgb), surface.a);
}
