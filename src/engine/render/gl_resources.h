#pragma once

#include "engine/render/gl.h"
#include "engine/render/graphics_device.h"

namespace client {

// The device's side of assets. Each deletes what it holds unless the context is gone already.

struct GlFeatures {
    bool hasSrgbWriteControl = false;
    float anisotropy = 1; // texture filtering along slanted surfaces
    int32_t samples = 1;  // of render textures
};

class GlObject : public GpuResource {
public:
    explicit GlObject(const std::shared_ptr<Gl>& gl) : m_Gl(gl) {}
    bool IsOf(const std::shared_ptr<Gl>& gl) const { return m_Gl.lock() == gl; }

protected:
    std::weak_ptr<Gl> m_Gl;
};

class GlTexture : public GlObject {
public:
    GlTexture(const std::shared_ptr<Gl>& gl, const Texture& texture, const GlFeatures& features);
    ~GlTexture() override;
    void Upload(Gl& gl, const Texture& texture, Texture::Rows rows);

    GLuint id = 0;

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
    // Without its samples nothing can be drawn over it, and a phone needn't write them into its memory.
    void Resolve(Gl& gl, const Texture& texture, bool keepsSamples);

    GLuint framebuffer = 0; // what is drawn into
    GLuint resolved = 0;    // another, that holds the texture itself

private:
    void Join(Gl& gl, const Texture& texture, GLuint into, bool keepsSamples);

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
    explicit GlMesh(const std::shared_ptr<Gl>& gl);
    ~GlMesh() override;
    void Upload(Gl& gl, const Mesh& mesh);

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

    GLuint id = 0;
    std::vector<GLint> locations; // by property
};

} // namespace client
