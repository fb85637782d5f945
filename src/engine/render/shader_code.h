/*
 * Holds the GLSL text that surrounds a shader's own code: shared declarations, a vertex stage and
 * a fragment stage. The vertex stage brings the mesh into the world and hands on position, normal,
 * uv, colour and depth; the fragment stage calls the shader's Fragment() and finishes its colour.
 * In between, colours are linear: ToLinear converts the mesh's colours on the way in and ToSrgb
 * the result on the way out. Whoever fills the Frame block must keep to its order and types, and
 * SkyLight.w must not exceed MAX_LIGHTS, since the light loop runs up to it.
 */
#pragma once

namespace client {

// What stands before every shader's own code, and so what that code can use. The device fills in the block.

inline constexpr const char* SHADER_COMMON = R"(
precision highp float;
precision highp int;

const int MAX_LIGHTS = 8;

layout(std140) uniform Frame {
    mat4 ViewProjection;
    vec4 CameraPosition;
    vec4 CameraForward;
    vec4 FogColor;
    vec4 FogRange; // start, 1 / length, 1 if there is fog; w: seconds, for what moves by itself
    vec4 SkyLight; // w: number of lights
    vec4 GroundLight;
    vec4 ShadowLight; // like a light's position; all 0 if nothing throws shadows
    vec4 Circle; // x, z and radius of the ground where daylight is whole; w: 1 / the width of its edge
    vec4 Beyond; // what daylight is multiplied by outside
    vec4 Picture; // its middle, and 1 / half its width and height, in pixels
    vec4 Corners; // what they sink into; w: how far
    vec4 LightPositions[MAX_LIGHTS]; // w: 0 for a direction towards the light, else 1 / range
    vec4 LightColors[MAX_LIGHTS];
};

vec3 ToLinear(vec3 c) {
    return mix(pow((c + 0.055) / 1.055, vec3(2.4)), c / 12.92, lessThanEqual(c, vec3(0.04045)));
}
vec3 ToSrgb(vec3 c) {
    c = clamp(c, 0.0, 1.0);
    return mix(1.055 * pow(c, vec3(1.0 / 2.4)) - 0.055, c * 12.92, lessThanEqual(c, vec3(0.0031308)));
}
)";

// Skinned meshes blend the matrix rows of four bones by weight; others take their rows from
// attributes. The cofactors equal the inverse transpose times the determinant: with x scaled by 2,
// the normal (1, 1, 0) becomes (1, 2, 0), still upright on the stretched surface. A mirroring
// matrix has a negative determinant, hence the change of sign. The normal's length isn't 1
// afterwards, so the fragment stage normalizes it. Vertex() must run before gl_Position and depth
// are worked out, or a position it moves would neither show nor count for the fog.
inline constexpr const char* SHADER_VERTEX = R"(
layout(location = 0) in vec3 MeshPosition;
layout(location = 1) in vec3 MeshNormal;
layout(location = 2) in vec2 MeshUV;
layout(location = 3) in vec4 MeshColor;
#ifdef SKINNED
layout(location = 4) in uvec4 MeshBones;
layout(location = 5) in vec4 MeshWeights;
layout(std140) uniform Skeleton { vec4 BoneRows[MAX_BONES * 3]; };
#else
layout(location = 6) in vec4 WorldRow0; // rows of the matrix from the mesh into the world
layout(location = 7) in vec4 WorldRow1;
layout(location = 8) in vec4 WorldRow2;
#endif

// Where the wind bends something at that height; strength 1 moves what is 1 high by 0.03.
vec3 Swayed(vec3 place, float strength) {
    float wind = sin(FogRange.w * 1.7 + place.x * 0.35 + place.z * 0.2) + 0.4 * sin(FogRange.w * 3.9 + place.z * 0.9);
    return place + vec3(1, 0, 0.4) * (wind * strength * 0.03 * place.y);
}

out vec3 position; // in the world
out vec3 normal;
out vec2 uv;
out vec4 color;
out float depth;

#ifdef HAS_VERTEX
void Vertex();
#endif

void main() {
#ifdef SKINNED
    vec4 row0 = vec4(0), row1 = vec4(0), row2 = vec4(0);
    for (int i = 0; i < 4; ++i) {
        int bone = int(MeshBones[i]) * 3;
        row0 += BoneRows[bone] * MeshWeights[i];
        row1 += BoneRows[bone + 1] * MeshWeights[i];
        row2 += BoneRows[bone + 2] * MeshWeights[i];
    }
#else
    vec4 row0 = WorldRow0, row1 = WorldRow1, row2 = WorldRow2;
#endif
    vec4 point = vec4(MeshPosition, 1);
    position = vec3(dot(row0, point), dot(row1, point), dot(row2, point));
    // Cofactors instead of the inverse: scaling a node must not tilt its normals.
    vec3 turned = vec3(dot(cross(row1.xyz, row2.xyz), MeshNormal), dot(cross(row2.xyz, row0.xyz), MeshNormal),
                       dot(cross(row0.xyz, row1.xyz), MeshNormal));
    normal = dot(row0.xyz, cross(row1.xyz, row2.xyz)) < 0.0 ? -turned : turned;
    uv = MeshUV;
    color = vec4(ToLinear(MeshColor.rgb), MeshColor.a);
#ifdef HAS_VERTEX
    Vertex();
#endif
    gl_Position = ViewProjection * vec4(position, 1);
    depth = dot(position - CameraPosition.xyz, CameraForward.xyz);
}
)";

// Light() fades a lamp by its distance: with range 10, at 5 away, reach is 0.5 and fall 0.75,
// which squared leaves about 0.56. A direction has w 0, so it never fades, but it dims outside the
// daylight circle, as the sky does. In main, fog and dark corners come before ToSrgb because they
// mix linear light. Added surfaces are faded towards black instead, since adding the fog's colour
// would brighten what lies behind. In the picture's very corner the length is 1.4142, which gives
// 1; half way there it gives 0.
inline constexpr const char* SHADER_FRAGMENT = R"(
in vec3 position;
in vec3 normal;
in vec2 uv;
in vec4 color;
in float depth;

layout(location = 0) out vec4 Output;

// The light that a matt surface of that colour gives back.
vec3 Light(vec3 surface) {
    vec3 n = normalize(normal);
    vec3 day = mix(vec3(1), Beyond.rgb, clamp((distance(position.xz, Circle.xy) - Circle.z) * Circle.w, 0.0, 1.0));
    vec3 light = mix(GroundLight.rgb, SkyLight.rgb, n.y * 0.5 + 0.5) * day;
    for (int i = 0; i < int(SkyLight.w); ++i) {
        vec4 source = LightPositions[i];
        vec3 way = source.w == 0.0 ? source.xyz : source.xyz - position;
        float reach = length(way) * source.w;
        float fall = clamp(1.0 - reach * reach, 0.0, 1.0);
        vec3 color = LightColors[i].rgb * (source.w == 0.0 ? day : vec3(1));
        light += color * (max(dot(n, normalize(way)), 0.0) * fall * fall);
    }
    return surface * light;
}

// A model's own colours, and over them its picture, where that isn't clear. Clothes, trimmings and hair that tell a
// side have no colour of their own but a mark in the alpha: 0.75, 0.5 and 0.25. What shines by itself has 0.
vec3 Painted(vec4 own, vec4 picture, vec4 cloth, vec4 trim, vec4 hair) {
    vec3 side = own.a > 0.9 || own.a < 0.1 ? vec3(1) : own.a > 0.6 ? cloth.rgb : own.a > 0.4 ? trim.rgb : hair.rgb;
    return mix(own.rgb * side, picture.rgb, picture.a);
}

// The same for what may shine.
vec3 Light(vec3 surface, float mark) {
    return mark < 0.1 ? surface * 1.1 : Light(surface);
}

// 1 for each leaves the colour as it is.
vec3 Graded(vec3 c, float brightness, float saturation, float contrast) {
    c *= brightness;
    c = mix(vec3(dot(c, vec3(0.2126, 0.7152, 0.0722))), c, saturation);
    return max(mix(vec3(0.2), c, contrast), vec3(0)); // around a medium grey
}

// A character in grass, whose look may be stronger than is good for finding it: it keeps most of its colours.
vec4 SeenInGrass(vec3 c, float alpha, float brightness, float saturation, float contrast) {
    return vec4(Graded(c, mix(1.0, brightness, 0.6), saturation, mix(1.0, contrast, 0.2)), mix(1.0, alpha, 0.6));
}

// Light along the edge of what is seen, in a colour that tells whose it is; its alpha is its strength.
vec3 Rim(vec4 tint) {
    float edge = 1.0 - max(dot(normalize(normal), normalize(CameraPosition.xyz - position)), 0.0);
    return tint.rgb * (tint.a * edge * edge * edge);
}

// How much shows of what lies there in an area of the world's x and y: a rectangle (left, bottom, right, top) or a
// circle (x, y, radius, 0), whose edges are so soft.
float InArea(vec4 area, vec2 softness) {
    vec2 soft = max(softness, vec2(1e-6));
    if (area.w == 0.0)
        return clamp((area.z - distance(position.xy, area.xy)) / soft.x, 0.0, 1.0);
    vec2 reach = min(position.xy - area.xy, area.zw - position.xy) / soft;
    return clamp(min(reach.x, reach.y), 0.0, 1.0);
}

vec4 Fragment(); // linear light and alpha

void main() {
    vec4 c = Fragment();
#ifdef HAS_FOG
    float fog = clamp((depth - FogRange.x) * FogRange.y, 0.0, 1.0) * FogRange.z;
#ifdef IS_ADDED
    c.rgb *= 1.0 - fog;
#else
    c.rgb = mix(c.rgb, FogColor.rgb, fog);
#endif
#endif
    if (Corners.w > 0.0) { // clear up to half the way
        float corner = max(length((gl_FragCoord.xy - Picture.xy) * Picture.zw) * 1.4142 - 1.0, 0.0);
        corner *= (0.6 + 0.4 * corner) * Corners.w;
#ifdef IS_ADDED
        c.rgb *= 1.0 - corner;
#else
        c.rgb = mix(c.rgb, Corners.rgb, corner);
#endif
    }
#ifdef IS_OPAQUE
    c.a = 1.0;
#endif
    Output = vec4(ToSrgb(c.rgb), c.a); // so that blending mixes what the eye sees
}
)";

} // namespace client
