# A character with a line around it.
texture _MainTex white
color _Color 1 1 1 1
color _CampColor 0 0 0 0
color _OutlineColor 1 1 1 1
float _Outline 0.0015
fragment
vec4 Fragment() {
    vec4 surface = texture(_MainTex, uv) * _Color * color;
    return vec4(Light(surface.rgb) + Rim(_CampColor), surface.a);
}
pass
cull front
vertex
// As wide at every distance.
void Vertex() { position += normalize(normal) * (_Outline * 2.0 * distance(position, CameraPosition.xyz)); }
fragment
vec4 Fragment() { return _OutlineColor; }
pass Kestlow/Character
