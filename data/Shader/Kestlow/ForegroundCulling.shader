# What stands between the camera and the player, and lets him through.
texture _MainTex white
color _Color 1 1 1 1
float _Alpha 1
queue 2900
blend alpha
depth write
fragment
vec4 Fragment() { return vec4(0); } // only its depth, or its inside would shine through
pass
queue 2901
blend alpha
fragment
vec4 Fragment() {
    vec4 surface = texture(_MainTex, uv) * _Color * vec4(color.rgb, 1);
    return vec4(Light(surface.rgb), surface.a * _Alpha);
}
