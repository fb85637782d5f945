# Mist that lies on the ground: clouds in rows, light above and dark below, which drift.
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
vec4 Fragment() {
    vec2 place = position.xz / 2.6 + vec2(0.05, 0.012) * FogRange.w;
    vec2 cell = floor(place);
    vec4 c = _Color;
    for (int row = 1; row >= -1; --row) { // the nearer ones cover those behind
        for (int column = -1; column <= 1; ++column) {
            vec2 at = cell + vec2(column, row);
            vec2 stray = Stray(at);
            vec2 way = (place - at - 0.5 - stray * vec2(0.5, 0.8)) * vec2(0.8, 1.15);
            float radius = 0.56 + 0.16 * stray.x + 0.03 * sin(FogRange.w * 0.7 + stray.y * 20.0);
            float inside = smoothstep(radius, radius - 0.03, length(way));
            float light = clamp(way.y / radius * 0.7 + 0.25, 0.0, 1.0);
            c = mix(c, vec4(mix(_Color.rgb, _LightColor.rgb, light * light * 0.75), 0.9), inside * smoothstep(-0.6, 0.3, way.y / radius));
        }
    }
    return vec4(c.rgb, c.a * smoothstep(0.0, 0.02, uv.x));
}
