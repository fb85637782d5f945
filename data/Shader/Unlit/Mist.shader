# Mist that lies on the ground: banks of two sizes, light above and dark below, which drift. It begins at the inner
# edge, where uv.x is 0.
color _Color 0.42 0.3 0.62 0.62
color _LightColor 0.7 0.58 0.9 1
queue 2990
blend alpha
cull off
fog off
vertex
void Vertex() {}
fragment
vec2 Stray(vec2 cell) {
    return fract(sin(vec2(dot(cell, vec2(127.1, 311.7)), dot(cell, vec2(269.5, 183.3)))) * 43.7585) - 0.5;
}
// Those so far apart; of the small ones half are left out. No bank reaches beyond the two nearest cells.
vec4 WithBanks(vec4 c, float apart, float most) {
    vec2 place = position.xz / apart + vec2(0.05, 0.012) * FogRange.w * (2.6 / apart);
    vec2 near = floor(place + 0.5);
    for (int row = 0; row >= -1; --row) { // the nearer ones cover those behind
        for (int column = -1; column <= 0; ++column) {
            vec2 cell = near + vec2(column, row);
            vec2 stray = Stray(cell);
            vec2 way = (place - cell - 0.5 - stray * vec2(0.4, 0.7)) * vec2(0.8, 1.3);
            float radius = 0.56 + 0.14 * stray.x + 0.02 * sin(FogRange.w * 0.7 + stray.y * 20.0);
            float inside = stray.y > most ? 0.0 : smoothstep(radius, radius - 0.04 / apart, length(way));
            float light = clamp(way.y / radius * 0.7 + 0.25, 0.0, 1.0);
            vec3 bank = mix(_Color.rgb, _LightColor.rgb, light * light * 0.75);
            c = mix(c, vec4(bank, 0.9), inside * smoothstep(-0.6, 0.3, way.y / radius));
        }
    }
    return c;
}
vec4 Fragment() {
    vec4 c = WithBanks(WithBanks(_Color, 5.4, 0.5), 3.1, 0.0);
    return vec4(c.rgb, c.a * mix(0.45, 1.0, smoothstep(0.0, 0.012, uv.x)));
}
