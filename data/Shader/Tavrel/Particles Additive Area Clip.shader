# The same light within a panel of the interface, where only what lies in its area shows.
texture _MainTex white
color _Color 1 1 1 1
vector _Area -1e9 -1e9 1e9 1e9
queue 3000
blend add
cull off
fog off
fragment
vec4 Fragment() {
    vec4 c = texture(_MainTex, uv) * _Color * color;
    return vec4(c.rgb, c.a * InArea(_Area, vec2(0)));
}
