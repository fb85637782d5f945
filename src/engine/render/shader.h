#pragma once

#include "engine/math/matrix4.h"
#include "engine/render/gpu_resource.h"
#include "engine/scene/asset.h"

#include <vector>

namespace client {

enum class PropertyType : uint8_t { FLOAT, VECTOR, COLOR, MATRIX, TEXTURE };
inline constexpr std::string_view PROPERTY_TYPES[] = {"float", "vector", "color", "matrix", "texture"};

// A value that a shader reads by name. Floats lie in the matrix's first number, vectors and colours in its
// first four.
struct ShaderProperty {
    std::string name;
    PropertyType type = PropertyType::FLOAT;
    Matrix4 value;
    bool isWhite = true; // what a texture that is none reads as: white or clear black
};

enum class BlendMode : uint8_t { OFF, ALPHA, ADD };
enum class CullMode : uint8_t { BACK, FRONT, OFF };
enum class DepthMode : uint8_t { WRITE, TEST, OFF };

struct ShaderPassText {
    int32_t renderQueue = -1;
    BlendMode blend = BlendMode::OFF;
    CullMode cull = CullMode::BACK;
    DepthMode depth = DepthMode::WRITE;
    bool hasFog = true;
    bool canOverlap = true;
    std::string vertexCode, fragmentCode;
};

// One way through the graphics device.
struct ShaderPass : ShaderPassText {
    mutable GpuResourcePtr gpu, skinnedGpu;
};

// How a surface is drawn. A shader file starts with one setting a line, then holds the GLSL code:
//
//     # Scenery that lets light through.
//     texture _MainTex white
//     color _Color 1 1 1 1
//     queue 3000
//     blend alpha
//     fragment
//     vec4 Fragment() { return vec4(Light(_Color.rgb), _Color.a) * texture(_MainTex, uv); }
//
// Settings: float, vector, color, matrix, texture (a property, its name and its default), queue, blend (off,
// alpha, add), cull (back, front, off), depth (write, test, off), fog (on, off), overlap (on; off draws no
// pixel twice). A section "vertex" before the fragment section may define void Vertex(), which changes the
// position and the other varyings. shader_code.h says what both sections can use.
//
// A line "pass" begins a further pass, with settings and sections of its own: the surface is drawn once more,
// together with the first pass unless this one names a queue. "pass Kestlow/Character" takes over that
// shader's last pass with the properties it reads; settings below that line change it.
class Shader : public Asset {
public:
    // Named as Find takes it, from a path such as "Shader/Unlit/Texture.shader". Throws std::runtime_error
    // naming file and line.
    Shader(std::string_view path, std::string_view source);
    Shader(Shader&&) = delete;

    // By the name of its file below "Shader/", without the ending; none when there is none.
    static std::shared_ptr<Shader> Find(const std::string& name);

    const std::vector<ShaderProperty>& Properties() const { return m_Properties; }
    const ShaderProperty* Property(std::string_view name) const;

    const std::vector<ShaderPass>& Passes() const { return m_Passes; }

private:
    void ReadSetting(const std::string& line);
    void TakePass(const std::string& shader);

    std::vector<ShaderProperty> m_Properties;
    std::vector<ShaderPass> m_Passes;
};

} // namespace client
