# Rings and sectors on the ground, and on maps, where only what lies in their panel's area shows. Across the band
# uv.x leads from the inner edge to the outer one; the normal points outwards and so tells the way round.
# _Softness is the part of the band that fades at each edge. _Dashes go all round, 0 is a whole line.
texture _MainTex white
color _Color 1 1 1 1
float _Softness 0
float _Dashes 0
color _GapColor 0 0 0 0
vector _Area -1e9 -1e9 1e9 1e9
vector _AreaSoftness 0 0 0 0
queue 3000
blend alpha
cull off
fog off
fragment
const float ROUND = 6.2831853;
vec4 Fragment() {
    vec4 c = texture(_MainTex, uv) * _Color * color;
    if (_Dashes > 0.0) {
        vec2 way = vec2(normal.x, normal.y + normal.z); // y is 0 on the ground, z on a map
        float beyond = abs(fract(atan(way.y, way.x) / ROUND * _Dashes) - 0.5) - 0.3; // three fifths are filled
        float pixel = max(length(fwidth(way)) / ROUND * _Dashes, 1e-4);
        c = mix(_GapColor, c, clamp(0.5 - beyond / pixel, 0.0, 1.0));
    }
    float soft = max(_Softness, fwidth(uv.x));
    c.a *= clamp(min(uv.x, 1.0 - uv.x) / max(soft, 1e-4), 0.0, 1.0);
    return vec4(c.rgb, c.a * InArea(_Area, _AreaSoftness.xy));
}
