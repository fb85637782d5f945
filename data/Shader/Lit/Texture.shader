# Matt and lit, without a shadow: the ground.
texture _MainTex white
color _Color 1 1 1 1
fragment
vec4 Fragment() {
    vec4 surface = texture(_MainTex, uv) * _Color * color;
    return vec4(Light(surface.rgb), surface.a);
}
