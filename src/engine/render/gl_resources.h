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
class GlTarget : public GlTexture {
public:
    GlTarget(const std::shared_ptr<Gl>& gl, const RenderTexture& texture, const GlFeatures& features);
    ~GlTarget() override;
    void Resolve(Gl& gl, const Texture& texture);

    GLuint framebuffer = 0; // what is drawn into
    GLuint resolved = 0;    // another, that holds the texture itself

private:
    GLuint m_Buffers[2] = {}; // colour, depth
};

class GlMesh : public GlObject {
public:
    GlMesh(const std::shared_ptr<Gl>& gl, const Mesh& mesh);
    ~GlMesh() override;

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

class GlProgram : public GlObject {
public:
    // Throws std::runtime_error with the shader's name and the compiler's message.
    GlProgram(const std::shared_ptr<Gl>& gl, const Shader& shader, const ShaderPass& pass, bool isSkinned);
    ~GlProgram() override;

    GLuint id = 0;
    std::vector<GLint> locations; // by property

private:
    void Attach(Gl& gl, const Shader& shader, GLenum kind, const std::string& defines, const char* prelude,
                const std::string& code);
};

} // namespace client
