# Matt and lit: characters and what stands around them. The first light from afar casts their shadow onto the ground
# plane, or a fire does.
texture _MainTex black
color _Color 1 1 1 1
color _CampColor 0 0 0 0
color _ClothColor 0.97 0.91 0.76 1
color _TrimColor 0.98 0.74 0.23 1
color _HairColor 0.35 0.22 0.15 1
color _ShadowColor 0 0 0.05 0.4
matrix _World2Ground
matrix _Ground2World
float _Sway 0
vertex
void Vertex() {
    position = Swayed(position, _Sway); // trees; people have none
}
fragment
vec4 Fragment() {
    vec4 surface = vec4(Painted(color, texture(_MainTex, uv), _ClothColor, _TrimColor, _HairColor), 1) * _Color;
    return vec4(Light(surface.rgb, color.a) + Rim(_CampColor), surface.a);
}
pass
queue 2400
blend alpha
cull off
overlap off
vertex
void Vertex() {
    vec3 place = (_World2Ground * vec4(position, 1)).xyz;
    bool isFire = ShadowLight.w > 0.0;
    vec3 light = (_World2Ground * vec4(ShadowLight.xyz, isFire ? 1.0 : 0.0)).xyz;
    color.a = light.y > 0.05 ? max(place.y, 0.0) : 0.0;
    color.r = 1.0;
    if (color.a > 0.0 && isFire) {
        // What stands as high as the fire would throw its shadow without end.
        float height = min(place.y, light.y * 0.8);
        vec2 way = (place.xz - light.xz) * (light.y / (light.y - height));
        place.xz = light.xz + way;
        float reach = min(length(way) * ShadowLight.w, 1.0);
        color.r = (1.0 - reach * reach) * (1.0 - reach * reach);
    } else if (color.a > 0.0) {
        place.xz -= light.xz * (place.y / light.y);
    }
    position = (_Ground2World * vec4(place.x, 0, place.z, 1)).xyz;
    // A little nearer to the eye, or small bumps in the ground would hide it.
    position += normalize(CameraPosition.xyz - position) * 0.2;
}
fragment
vec4 Fragment() {
    if (color.a < 0.001) // flat on the ground, or no light that casts shadows
        discard;
    return vec4(_ShadowColor.rgb, _ShadowColor.a * color.r);
}
