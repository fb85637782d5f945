# The interface's pictures and letters. What lies outside of their panel's area doesn't show.
texture _MainTex white
color _Color 1 1 1 1
float _Grey 0
vector _Area -1e9 -1e9 1e9 1e9
vector _AreaSoftness 0 0 0 0
queue 3000
blend alpha
cull off
fog off
fragment
vec4 Fragment() {
    vec4 c = texture(_MainTex, uv) * _Color * color;
    c.rgb = mix(c.rgb, vec3(dot(c.rgb, vec3(0.2126, 0.7152, 0.0722))), _Grey);
    return vec4(c.rgb, c.a * InArea(_Area, _AreaSoftness.xy));
}
