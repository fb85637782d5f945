#pragma once

#include "engine/render/shader.h"
#include "engine/render/texture.h"

#include <iosfwd>

namespace client {

// A shader with values for its properties. Values that the present shader lacks are kept for the next one.
// Renderers may share one; Renderer::Materials gives a renderer its own.
class Material : public Asset {
public:
    explicit Material(std::shared_ptr<Shader> shader);
    // From a file of one value a line: "shader Kestlow/Character", "queue 3000", and for the properties as in
    // "color _Color 1 0.5 0 1" and "texture _MainTex Texture/Grass.jpg". Throws std::runtime_error naming
    // file and line.
    Material(std::string name, std::string_view source);

    const std::shared_ptr<Shader>& GetShader() const { return m_Shader; }
    void SetShader(std::shared_ptr<Shader> shader);

    // Of the shader's list: setting a value doesn't add a property.
    bool HasProperty(std::string_view name) const { return m_Shader->Property(name); }

    // A value never set reads as the shader's default, one that the shader lacks as zero or none.
    float GetFloat(std::string_view name) const { return Read(name).m[0]; }
    Vector4 GetVector(std::string_view name) const;
    Color GetColor(std::string_view name) const;
    const Matrix4& GetMatrix(std::string_view name) const { return Read(name); }
    std::shared_ptr<Texture> GetTexture(std::string_view name) const;

    void SetFloat(std::string_view name, float value) { Write(name).matrix.m[0] = value; }
    void SetVector(std::string_view name, Vector4 value);
    void SetColor(std::string_view name, Color value);
    void SetMatrix(std::string_view name, const Matrix4& value) { Write(name).matrix = value; }
    // None shows as white or as nothing, as the shader says.
    void SetTexture(std::string_view name, std::shared_ptr<Texture> value);

    int32_t RenderQueue() const {
        return m_RenderQueue >= 0 ? m_RenderQueue : m_Shader->Passes()[0].renderQueue;
    }
    void SetRenderQueue(int32_t queue) { m_RenderQueue = queue; } // -1: the shader's

    // Whether both draw the same way: renderers that have copies of their own are still drawn at one go.
    bool LooksLike(const Material& other) const;
    size_t LookNumber() const; // alike for all that look alike

private:
    struct Entry {
        std::string name;
        Matrix4 matrix;
        std::shared_ptr<Texture> texture;
        bool operator==(const Entry&) const = default;
    };

    const Entry* Find(std::string_view name) const;
    const Matrix4& Read(std::string_view name) const;
    Entry& Write(std::string_view name);
    void ReadLine(const std::string& line);
    void ReadProperty(const std::string& type, const std::string& name, std::istream& words);

    std::shared_ptr<Shader> m_Shader;
    std::vector<Entry> m_Entries;
    int32_t m_RenderQueue = -1;
    mutable size_t m_LookNumber = 0; // 0: to be found anew
};

using MaterialPtr = std::shared_ptr<Material>;

} // namespace client
