# Shallow water: its facets shimmer, and pale lines drift over them.
color _Color 1 1 1 1
color _GlintColor 0.78 0.92 0.95 1
fragment
vec4 Fragment() {
    float time = FogRange.w;
    vec2 place = position.xz;
    float facet = fract(color.r * 97.0 + color.g * 57.0 + color.b * 31.0) * 6.2832;
    vec3 surface = _Color.rgb * color.rgb * (1.0 + 0.07 * sin(time * 1.3 + facet));
    float wave = sin(place.x * 0.9 + place.y * 1.9 + time * 0.8 + 1.3 * sin(place.x * 0.5 - time * 0.35));
    float gaps = sin(place.x * 1.7 - place.y * 0.6 + time * 0.5 + sin(place.y * 1.1));
    float glint = smoothstep(0.93, 0.97, wave) * smoothstep(0.1, 0.5, gaps);
    return vec4(mix(Light(surface), _GlintColor.rgb, glint * 0.4), 1);
}
