#pragma once

#include "engine/render/gl.h"
#include "engine/render/graphics_device.h"

namespace client {

// The device's side of assets. Each belongs to its asset, and deletes what it holds unless the device is gone
// already.

struct GlFeatures {
    bool hasSrgbWriteControl = false;
    float anisotropy = 1; // texture filtering along slanted surfaces
    int32_t samples = 1;  // of render textures
};

class GlObject : public GpuResource {
public:
    explicit GlObject(const std::shared_ptr<Gl>& gl);
    ~GlObject() override;
    bool IsOf(const std::shared_ptr<Gl>& gl) const { return m_Gl.lock() == gl; }
    // Hands the asset over to a context that knows nothing of it: the first one, and any that comes after.
    virtual void Make(Gl& gl) = 0;

protected:
    std::weak_ptr<Gl> m_Gl;

private:
    size_t m_Place; // among the context's objects
};

class GlTexture : public GlObject {
public:
    GlTexture(const std::shared_ptr<Gl>& gl, const Texture& texture, const GlFeatures& features);
    ~GlTexture() override;
    void Make(Gl& gl) override;
    void Upload(Gl& gl, Texture::Rows rows);

    GLuint id = 0;

protected:
    const Texture& m_Texture;
    const GlFeatures m_Features;

private:
    GLenum m_PixelOrder = GL_RGBA;
};

// A render texture: drawn into with several samples a pixel, which Resolve joins.
//
// Shaders write sRGB, and what reads the texture expects linear light. Where the device turns one into the
// other whenever it writes and can't be told not to, they draw into a plain buffer, whose bytes Resolve then
// turns.
class GlTarget : public GlTexture {
public:
    GlTarget(const std::shared_ptr<Gl>& gl, const RenderTexture& texture, const GlFeatures& features);
    ~GlTarget() override;
    void Make(Gl& gl) override; // what was drawn before is gone
    // Without its samples nothing can be drawn over it, and a phone needn't write them into its memory.
    void Resolve(Gl& gl, bool keepsSamples);

    GLuint framebuffer = 0; // what is drawn into
    GLuint resolved = 0;    // another, that holds the texture itself

private:
    void MakeBuffers(Gl& gl);
    void Join(Gl& gl, GLuint into, bool keepsSamples);

    const bool m_IsFlat;
    GLuint m_Buffers[2] = {};               // colour, depth
    GLuint m_PlainTexture = 0, m_Plain = 0; // and its framebuffer; none where the device can be told
    GLuint m_Program = 0, m_NoVertices = 0; // that turn it
};

// A vertex as the device has it.
struct GpuVertex {
    Vector3 position, normal;
    Vector2 uv;
    uint8_t color[4];

    GpuVertex() = default;
    GpuVertex(const MeshData& data, size_t index);
    static void SetLayout(Gl& gl); // of the bound buffer, for the shaders
};

class GlMesh : public GlObject {
public:
    GlMesh(const std::shared_ptr<Gl>& gl, const Mesh& mesh);
    ~GlMesh() override;
    void Make(Gl& gl) override;
    void Upload(Gl& gl);

    struct Part {
        size_t offset;
        GLsizei count;
    };
    GLuint vertexArray = 0;
    GLenum indexType = GL_UNSIGNED_INT;
    std::vector<Part> parts; // by sub-mesh

private:
    void UploadVertices(Gl& gl, const MeshData& data);
    void UploadIndices(Gl& gl, const MeshData& data);
    const Mesh& m_Mesh;
    GLuint m_Buffers[2] = {}; // vertices, indices
};

// Throws std::runtime_error with the name and the compiler's message.
GLuint MakeProgram(Gl& gl, const std::string& name, const std::vector<std::string>& vertexCode,
                   const std::vector<std::string>& fragmentCode);

class GlProgram : public GlObject {
public:
    // Throws std::runtime_error with the shader's name and the compiler's message.
    GlProgram(const std::shared_ptr<Gl>& gl, const Shader& shader, const ShaderPass& pass, bool isSkinned);
    ~GlProgram() override;
    void Make(Gl& gl) override;

    GLuint id = 0;
    std::vector<GLint> locations; // by property

private:
    const Shader& m_Shader;
    const ShaderPass& m_Pass;
    const bool m_IsSkinned;
};

} // namespace client
