# Grass and flowers, lit like the ground they grow on: two-sided, moved by the wind, without a shadow.
color _Color 1 1 1 1
float _Sway 1
cull off
vertex
void Vertex() {
    position = Swayed(position, _Sway);
    normal = vec3(0, 1, 0);
    color.rgb *= 0.72 + 0.4 * clamp(position.y, 0.0, 1.0); // darker where the blades stand close
}
fragment
vec4 Fragment() { return vec4(Light(_Color.rgb * color.rgb), 1); }
