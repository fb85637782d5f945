# Matt and lit: characters and scenery.
texture _MainTex white
color _Color 1 1 1 1
fragment
vec4 Fragment() {
    vec4 surface = texture(_MainTex, uv) * _Color * color;
    return vec4(Light(surface.rgb), surface.a);
}
