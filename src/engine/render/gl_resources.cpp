/*
 * Carries textures, meshes and shader passes over to the graphics context and frees them there.
 * Each object enters itself in the context's list, then its constructor calls Make, which creates
 * the GL names and fills them from the asset. Make can run again for a new context, because the
 * objects keep references to their assets; those must therefore outlive them. Later changes go
 * through Upload, which reuses the existing names. Destructors reach the context through a weak
 * pointer and delete nothing when it is gone.
 */
#include "engine/render/gl_resources.h"

#include "core/log_util.h"
#include "engine/render/shader_code.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>

namespace client {

static constexpr GLenum MAX_ANISOTROPY = 0x84FE;

// The size is read before the object is pushed, so it is the index that the object is about to
// get.
GlObject::GlObject(const std::shared_ptr<Gl>& gl) : m_Gl(gl), m_Place(gl->objects.size()) {
    gl->objects.push_back(this);
}

// Removes itself in constant time by moving the last object into the gap. With three objects,
// deleting the one at 0 gives the one at 2 the place 0, copies it there and drops the last slot.
// For the last object itself both assignments change nothing. The list's order is not kept.
GlObject::~GlObject() {
    const auto gl = m_Gl.lock();
    if (!gl)
        return;
    gl->objects.back()->m_Place = m_Place;
    gl->objects[m_Place] = gl->objects.back();
    gl->objects.pop_back();
}

// ---- textures

GlTexture::GlTexture(const std::shared_ptr<Gl>& gl, const Texture& texture, const GlFeatures& features)
    : GlObject(gl), m_Texture(texture), m_Features(features) {
    // Named with its class because a virtual call in a constructor wouldn't reach a derived Make
    // anyway; a derived class has to do its own part in its own constructor.
    GlTexture::Make(*gl);
}

void GlTexture::Make(Gl& gl) {
    const Texture& texture = m_Texture;
    bool isAlpha = texture.Format() == PixelFormat::ALPHA;
    // Colours are stored as sRGB so that sampling yields linear light; DATA keeps its numbers as
    // they are.
    GLint format = isAlpha ? GL_R8 : texture.Format() == PixelFormat::DATA ? GL_RGBA8 : GL_SRGB8_ALPHA8;
    m_PixelOrder = isAlpha ? GL_RED : GL_RGBA;
    GLenum type = GL_UNSIGNED_BYTE;
    if (texture.Format() == PixelFormat::DEPTH) {
        format = GL_DEPTH_COMPONENT24;
        m_PixelOrder = GL_DEPTH_COMPONENT;
        type = GL_UNSIGNED_INT;
    }
    gl.GenTextures(1, &id);
    gl.BindTexture(GL_TEXTURE_2D, id);
    // Rows are packed without gaps. With the default alignment of 4, a row of 5 one-byte pixels
    // would be read as 8 bytes and the picture would slant.
    gl.PixelStorei(GL_UNPACK_ALIGNMENT, 1);
    gl.TexImage2D(GL_TEXTURE_2D, 0, format, texture.Width(), texture.Height(), 0, m_PixelOrder, type,
                  texture.Bytes());
    // The whole picture has just been handed over, so the rows noted as changed are taken and
    // dropped.
    texture.TakeChangedRows();

    GLint wrap = texture.isRepeated ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    GLint filter = texture.isSmooth ? GL_LINEAR : GL_NEAREST;
    gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
    if (texture.HasMipmaps()) {
        gl.GenerateMipmap(GL_TEXTURE_2D);
        // Replaces the minifying filter set above, which would never look at the smaller levels.
        gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                         texture.isSmooth ? GL_LINEAR_MIPMAP_LINEAR : GL_NEAREST_MIPMAP_NEAREST);
        if (m_Features.anisotropy > 1)
            gl.TexParameteri(GL_TEXTURE_2D, MAX_ANISOTROPY, GLint(m_Features.anisotropy));
    }
    // The single channel is read as opacity over white: a stored 128 is sampled as (1, 1, 1, 0.5),
    // so shaders can treat it like a coloured texture.
    if (isAlpha) {
        for (GLenum channel : {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B})
            gl.TexParameteri(GL_TEXTURE_2D, channel, GL_ONE);
        gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_A, GL_RED);
    }
}

GlTexture::~GlTexture() {
    if (auto gl = m_Gl.lock())
        gl->DeleteTextures(1, &id);
}

void GlTexture::Upload(Gl& gl, Texture::Rows rows) {
    // Bytes in a row, at one or four a pixel. With a width of 16 and four bytes, rows 2 to 5 start
    // 128 bytes in; the end row is not included, so three are sent.
    size_t rowLength = size_t(m_Texture.Width()) * (m_PixelOrder == GL_RED ? 1 : 4);
    gl.BindTexture(GL_TEXTURE_2D, id);
    gl.PixelStorei(GL_UNPACK_ALIGNMENT, 1);
    gl.TexSubImage2D(GL_TEXTURE_2D, 0, 0, rows.begin, m_Texture.Width(), rows.end - rows.begin, m_PixelOrder,
                     GL_UNSIGNED_BYTE, m_Texture.Bytes() + rowLength * rows.begin);
    if (m_Texture.HasMipmaps())
        gl.GenerateMipmap(GL_TEXTURE_2D);
}

// ---- meshes

namespace {

struct GpuSkin {
    uint16_t bones[4];
    float weights[4];
};

// Adding a half rounds to the nearest instead of down: 0.5 becomes 127.5, then 128. Clamping first
// keeps 1.2 from wrapping round.
uint8_t ToByte(float value) {
    return uint8_t(std::clamp(value, 0.0f, 1.0f) * 255 + 0.5f);
}

// While a buffer is bound, GL takes the pointer argument as an offset in bytes into it.
const void* At(size_t offset) {
    return reinterpret_cast<const void*>(offset);
}

} // namespace

// Missing arrays get defaults: a normal pointing up, a zero uv and white, which leaves a product
// with the colour unchanged.
GpuVertex::GpuVertex(const MeshData& data, size_t i)
    : position(data.vertices[i]), normal(data.normals.empty() ? AXIS_Y : data.normals[i]),
      uv(data.uvs.empty() ? Vector2() : data.uvs[i]) {
    const Color shade = data.colors.empty() ? Color{1, 1, 1, 1} : data.colors[i];
    const float channels[] = {shade.r, shade.g, shade.b, shade.a};
    std::ranges::transform(channels, color, ToByte);
}

// Describes the array buffer bound now and stores that in the vertex array bound now, so both must
// be bound first. Colour bytes are normalised: 255 arrives as 1.0.
void GpuVertex::SetLayout(Gl& gl) {
    constexpr GLsizei STRIDE = sizeof(GpuVertex);
    gl.VertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, STRIDE, At(offsetof(GpuVertex, position)));
    gl.VertexAttribPointer(1, 3, GL_FLOAT, GL_FALSE, STRIDE, At(offsetof(GpuVertex, normal)));
    gl.VertexAttribPointer(2, 2, GL_FLOAT, GL_FALSE, STRIDE, At(offsetof(GpuVertex, uv)));
    gl.VertexAttribPointer(3, 4, GL_UNSIGNED_BYTE, GL_TRUE, STRIDE, At(offsetof(GpuVertex, color)));
    for (GLuint i = 0; i < 4; ++i)
        gl.EnableVertexAttribArray(i);
    // The places of the drawn copies, which the device fills in for each draw.
    for (GLuint i = 6; i < 9; ++i) {
        gl.EnableVertexAttribArray(i);
        gl.VertexAttribDivisor(i, 1);
    }
}

GlMesh::GlMesh(const std::shared_ptr<Gl>& gl, const Mesh& mesh) : GlObject(gl), m_Mesh(mesh) {
    GlMesh::Make(*gl);
}

void GlMesh::Make(Gl& gl) {
    gl.GenVertexArrays(1, &vertexArray);
    gl.GenBuffers(2, m_Buffers);
    Upload(gl);
}

void GlMesh::Upload(Gl& gl) {
    // Noted before the check, so a faulty mesh counts as seen in this version. With its parts
    // cleared too, it has nothing to draw.
    version = m_Mesh.Version();
    parts.clear();
    try {
        m_Mesh.Check();
        if (m_Mesh.Data().bindPoses.size() > GraphicsDevice::MAX_BONES)
            throw std::runtime_error("Mesh " + m_Mesh.Name() + ": too many bones to draw");
    } catch (const std::exception& error) {
        LogUtil::ErrorLog(error.what()); // once, and it stays unseen until it changes
        return;
    }
    // The vertex array comes first because it remembers the index buffer bound while it is
    // current.
    gl.BindVertexArray(vertexArray);
    gl.BindBuffer(GL_ARRAY_BUFFER, m_Buffers[0]);
    gl.BindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_Buffers[1]);
    UploadVertices(gl, m_Mesh.Data());
    UploadIndices(gl, m_Mesh.Data());
}

GlMesh::~GlMesh() {
    if (auto gl = m_Gl.lock()) {
        gl->DeleteVertexArrays(1, &vertexArray);
        gl->DeleteBuffers(2, m_Buffers);
    }
}

void GlMesh::UploadVertices(Gl& gl, const MeshData& data) {
    static std::vector<GpuVertex> s_Vertices; // the interface's meshes come anew in many frames
    size_t count = data.vertices.size();
    s_Vertices.clear();
    for (size_t i = 0; i < count; ++i)
        s_Vertices.emplace_back(data, i);
    std::vector<GpuSkin> skins(data.boneWeights.size());
    for (size_t i = 0; i < skins.size(); ++i) {
        const BoneWeight& weight = data.boneWeights[i];
        for (int32_t k = 0; k < 4; ++k) {
            // A bone without weight may be any number, but the shader reads it all the same.
            skins[i].bones[k] = weight.weights[k] != 0 ? uint16_t(weight.bones[k]) : 0;
            skins[i].weights[k] = weight.weights[k];
        }
    }
    // One buffer holds all the vertices and behind them all the skins. It is allocated empty, then
    // filled in two pieces; the skins' attributes start at vertexBytes.
    size_t vertexBytes = count * sizeof(GpuVertex), skinBytes = skins.size() * sizeof(GpuSkin);
    gl.BufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertexBytes + skinBytes), nullptr, GL_STATIC_DRAW);
    gl.BufferSubData(GL_ARRAY_BUFFER, 0, GLsizeiptr(vertexBytes), s_Vertices.data());
    gl.BufferSubData(GL_ARRAY_BUFFER, GLintptr(vertexBytes), GLsizeiptr(skinBytes), skins.data());

    GpuVertex::SetLayout(gl);
    if (!skins.empty()) {
        gl.VertexAttribIPointer(4, 4, GL_UNSIGNED_SHORT, sizeof(GpuSkin), At(vertexBytes));
        gl.VertexAttribPointer(5, 4, GL_FLOAT, GL_FALSE, sizeof(GpuSkin),
                               At(vertexBytes + offsetof(GpuSkin, weights)));
        gl.EnableVertexAttribArray(4);
        gl.EnableVertexAttribArray(5);
    }
}

void GlMesh::UploadIndices(Gl& gl, const MeshData& data) {
    // With 65535 vertices the highest index is 65534, which still fits into 16 bits.
    const bool isShort = data.vertices.size() <= 0xFFFF;
    indexType = isShort ? GL_UNSIGNED_SHORT : GL_UNSIGNED_INT;
    const auto upload = [&](auto& all) {
        const size_t indexSize = sizeof all[0];
        all.clear();
        for (const std::vector<uint32_t>& triangles : data.subMeshes) {
            // Offsets are in bytes, as draws expect: sub-meshes of 6 and 3 short indices start at
            // 0 and 12.
            parts.push_back({all.size() * indexSize, GLsizei(triangles.size())});
            all.insert(all.end(), triangles.begin(), triangles.end());
        }
        gl.BufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(all.size() * indexSize), all.data(),
                      GL_STATIC_DRAW);
    };
    static std::vector<uint16_t> s_Shorts;
    static std::vector<uint32_t> s_Longs;
    isShort ? upload(s_Shorts) : upload(s_Longs);
}

// ---- shaders

static std::string Defines(const ShaderPass& pass, bool isSkinned) {
    // GLSL wants the version before everything else, so this text has to be the first source of
    // both shaders.
    std::string text =
        "#version 300 es\n#define MAX_BONES " + std::to_string(GraphicsDevice::MAX_BONES) + "\n";
    auto define = [&](bool isSet, const char* name) {
        text += isSet ? std::string("#define ") + name + "\n" : "";
    };
    define(isSkinned, "SKINNED");
    define(!pass.vertexCode.empty(), "HAS_VERTEX");
    define(pass.hasFog, "HAS_FOG");
    define(pass.blend == BlendMode::OFF, "IS_OPAQUE");
    define(pass.blend == BlendMode::ADD, "IS_ADDED");
    return text;
}

static std::string Uniforms(const Shader& shader) {
    // The order must follow the values of PropertyType, which index it.
    constexpr const char* TYPES[] = {"float", "vec4", "vec4", "mat4", "sampler2D"}; // by PropertyType
    std::string text;
    for (const ShaderProperty& property : shader.Properties())
        text += std::string("uniform ") + TYPES[int32_t(property.type)] + " " + property.name + ";\n";
    return text;
}

GLuint MakeProgram(Gl& gl, const std::string& name, const std::vector<std::string>& vertexCode,
                   const std::vector<std::string>& fragmentCode) {
    GLuint id = gl.CreateProgram();
    char message[1024] = "";
    GLint isWell = 1;
    for (const auto& [kind, code] :
         {std::pair(GL_VERTEX_SHADER, &vertexCode), std::pair(GL_FRAGMENT_SHADER, &fragmentCode)}) {
        std::vector<const char*> sources;
        for (const std::string& part : *code)
            sources.push_back(part.c_str());
        GLuint shader = gl.CreateShader(GLenum(kind));
        gl.ShaderSource(shader, GLsizei(sources.size()), sources.data(), nullptr);
        gl.CompileShader(shader);
        gl.GetShaderiv(shader, GL_COMPILE_STATUS, &isWell);
        if (!isWell)
            gl.GetShaderInfoLog(shader, sizeof message, nullptr, message);
        gl.AttachShader(id, shader);
        // An attached shader is only marked here and goes with the program, so the failure path
        // below needs to delete just the program.
        gl.DeleteShader(shader); // once the program is gone
        if (!isWell)
            break;
    }
    if (isWell) {
        gl.LinkProgram(id);
        gl.GetProgramiv(id, GL_LINK_STATUS, &isWell);
        if (!isWell)
            gl.GetProgramInfoLog(id, sizeof message, nullptr, message);
    }
    if (!isWell) {
        gl.DeleteProgram(id);
        throw std::runtime_error(name + ": " + message);
    }
    return id;
}

GlProgram::GlProgram(const std::shared_ptr<Gl>& gl, const Shader& shader, const ShaderPass& pass,
                     bool isSkinned)
    : GlObject(gl), m_Shader(shader), m_Pass(pass), m_IsSkinned(isSkinned) {
    GlProgram::Make(*gl);
}

void GlProgram::Make(Gl& gl) {
    std::string defines = Defines(m_Pass, m_IsSkinned);
    std::string uniforms = Uniforms(m_Shader);
    id = MakeProgram(gl, "Shader " + m_Shader.Name(),
                     {defines, SHADER_COMMON, SHADER_VERTEX, uniforms + m_Pass.vertexCode},
                     {defines, SHADER_COMMON, SHADER_FRAGMENT, uniforms + m_Pass.fragmentCode});
    gl.UniformBlockBinding(id, gl.GetUniformBlockIndex(id, "Frame"), 0);
    if (m_IsSkinned)
        gl.UniformBlockBinding(id, gl.GetUniformBlockIndex(id, "Skeleton"), 1);

    // Uniform1i writes to the program in use. Texture units count textures alone: for float,
    // texture, colour, texture they are 0 and 1.
    gl.UseProgram(id);
    GLint unit = 0;
    locations.clear();
    for (const ShaderProperty& property : m_Shader.Properties()) {
        // A uniform that the linker dropped gives -1, which is kept so that indices still match
        // the properties; GL ignores writes to it.
        locations.push_back(gl.GetUniformLocation(id, property.name.c_str()));
        if (property.type == PropertyType::TEXTURE)
            gl.Uniform1i(locations.back(), unit++);
    }
}

GlProgram::~GlProgram() {
    if (auto gl = m_Gl.lock())
        gl->DeleteProgram(id);
}

} // namespace client
