/*
 * Draws one camera's pass at a time. Draw first lets Begin set up the framebuffer and the values
 * all shaders share, then MakeBatches gathers neighbouring items, UploadAll hands over their
 * places, bones and fleeting vertices, and DrawBatch issues one call for each batch. Textures,
 * meshes and programs are made on the way, when a batch first needs them, and are kept in the
 * asset's own `gpu` slot. State remembers the material and shader pass in use, so that equal ones
 * aren't set again; Begin has to clear that memory, since Resolve changes the context behind its
 * back.
 */
#include "engine/render/graphics_device.h"

#include "core/clock.h"
#include "core/log_util.h"
#include "engine/render/color_space.h"
#include "engine/render/gl_resources.h"
#include "engine/render/gl_stream.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <memory_resource>
#include <unordered_map>

namespace client {

// Both belong to extensions and are used only where the constructor has found them.
static constexpr GLenum FRAMEBUFFER_SRGB = 0x8DB9, MAX_ANISOTROPY_LIMIT = 0x84FF;

namespace {

// The shaders' block of the same name.
struct FrameBlock {
    // Four-float vectors and matrices leave no gaps between members or array elements. The order
    // is part of the contract with the shaders.
    Matrix4 viewProjection;
    Vector4 cameraPosition, cameraForward, fogColor, fogRange, skyLight, groundLight, shadowLight;
    Vector4 circle, beyond, picture, corners;
    Vector4 lightPositions[GraphicsDevice::MAX_LIGHTS];
    Vector4 lightColors[GraphicsDevice::MAX_LIGHTS];
};

// The upper three rows of a matrix, 48 bytes instead of 64. The fourth is 0, 0, 0, 1 for anything
// that merely moves, turns or scales.
struct MatrixRows {
    Vector4 rows[3];
};

// The matrix lies in memory column by column, so a row takes every fourth number. A shift by (5,
// 6, 7) ends up in the w of the three rows.
MatrixRows RowsOf(const Matrix4& matrix) {
    const float* m = matrix.m;
    return {{{m[0], m[4], m[8], m[12]}, {m[1], m[5], m[9], m[13]}, {m[2], m[6], m[10], m[14]}}};
}

// The sign of the determinant: a scale of (-1, 1, 1) gives -1. Such a matrix reverses the winding
// of triangles, so DrawBatch has to swap front and back.
bool IsMirrored(const Matrix4& matrix) {
    return Dot(Cross(matrix.Column(0), matrix.Column(1)), matrix.Column(2)) < 0;
}

Vector4 AsVector(const Color& color, float w) {
    return {color.r, color.g, color.b, w};
}

} // namespace

// Neighbours that are drawn at one go.
struct Batch {
    // The first item speaks for the whole batch: mesh, material, pass and mirroring are read from
    // it. It points into the items given to Draw.
    const DrawItem* item = nullptr;
    size_t first = 0, count = 0; // places among the instances
    GlMesh::Part part{};         // of the stream, for fleeting meshes
    size_t skeleton = 0;         // where its bones lie, for meshes with bones

    // Items with bones stay alone, since a draw call sees one skeleton, and mirrored ones stay
    // apart, since the front face is set once per call. Fleeting meshes may differ from each
    // other, because their vertices are copied into one stream; others must share mesh and
    // sub-mesh to be instances.
    bool Takes(const DrawItem& other) const {
        if (item->bones || other.bones || item->pass != other.pass ||
            item->mesh->isFleeting != other.mesh->isFleeting || !item->material->LooksLike(*other.material) ||
            IsMirrored(*item->world) != IsMirrored(*other.world))
            return false;
        return item->mesh->isFleeting || (item->mesh == other.mesh && item->subMesh == other.subMesh);
    }
};

struct GraphicsDevice::State {
    // Declared first, so it is destroyed last, after the textures below.
    std::shared_ptr<Gl> gl = std::make_shared<Gl>();
    GlFeatures features;
    GLuint frameBlock = 0, skeletonBlock = 0, instances = 0;
    // Shown where a material has no texture for a property.
    std::unique_ptr<Texture2D> white, black;
    Shader errorShader{"Error", "fragment\nvec4 Fragment() { return vec4(1, 0, 1, 1); }"};
    int32_t drawCalls = 0;
    GLint blockAlignment = 256; // of what a shader's block may begin at
    std::unique_ptr<GlStream> stream;

    // What is drawn in the present pass.
    std::vector<Batch> batches;
    // One entry for each instance, in drawing order; a batch of fleeting meshes has a single one.
    std::vector<MatrixRows> places;
    std::vector<char> skeletons;
    std::pmr::unsynchronized_pool_resource skeletonMemory; // so that the frames share it
    // Keyed by the address of the bones, so that sub-meshes of one figure share a copy. The values
    // are byte offsets into the skeletons. It must be declared after its memory, which it needs
    // until its end.
    std::pmr::unordered_map<const void*, size_t> skeletonPlaces{&skeletonMemory};

    // What the context is set to while a pass is drawn.
    const Material* material = nullptr;
    // Null after Begin, which makes the first batch set everything.
    const ShaderPass* shaderPass = nullptr;
    bool isSkinned = false;
    const RenderTexture* depth = nullptr;

    void MakeBuffers();
    GlTexture& TextureOf(const Texture& texture);
    GlTarget& TargetOf(const RenderTexture& texture);
    GlMesh& MeshOf(const Mesh& mesh);
    GlProgram& ProgramOf(const Shader& shader, const ShaderPass& wanted, bool skinned);

    void Begin(const CameraPass& pass);
    void FillFrameBlock(const CameraPass& pass);
    void Use(const Material& next, const ShaderPass& nextPass, bool skinned);
    void UsePass(const ShaderPass& next);
    void SetProperties(const Material& next, const GlProgram& program);
    void MakeBatches(std::span<const DrawItem> items);
    size_t AddSkeleton(const std::vector<Matrix4>& bones);
    void UploadAll();
    void DrawBatch(const Batch& batch);
};

GraphicsDevice::GraphicsDevice(Loader loader) : m_State(std::make_unique<State>()) {
    // The functions must be loaded before any other call, and the features known before the first
    // texture or target is made from them.
    Gl& gl = *m_State->gl;
    gl.Load(loader);
    GlFeatures& features = m_State->features;
    const char* extensions = reinterpret_cast<const char*>(gl.GetString(GL_EXTENSIONS));
    auto has = [&](const char* name) { return extensions && std::strstr(extensions, name); };
    features.hasSrgbWriteControl = has("GL_EXT_sRGB_write_control");
    // Stays 0 without the extension, and so does the anisotropy.
    GLint limit = 0;
    if (has("GL_EXT_texture_filter_anisotropic"))
        gl.GetIntegerv(MAX_ANISOTROPY_LIMIT, &limit);
    features.anisotropy = float(std::min(limit, 4));
    gl.GetIntegerv(GL_MAX_SAMPLES, &limit);
    features.samples = std::min(limit, 4);
    gl.GetIntegerv(GL_UNIFORM_BUFFER_OFFSET_ALIGNMENT, &m_State->blockAlignment);
    m_State->MakeBuffers();
    for (auto* texture : {&m_State->white, &m_State->black}) {
        Image image(1, 1);
        // All four channels alike, so the black one has an alpha of 0 as well.
        std::ranges::fill(image.pixels, texture == &m_State->white ? 255 : 0);
        *texture = std::make_unique<Texture2D>(std::move(image), false);
    }
}

// Makes names alone; the contents come with each pass. Restore calls it again, and the former
// stream is dropped without its Delete, as its names went with the old context.
void GraphicsDevice::State::MakeBuffers() {
    stream = std::make_unique<GlStream>(*gl);
    for (GLuint* buffer : {&frameBlock, &skeletonBlock, &instances})
        gl->GenBuffers(1, buffer);
}

void GraphicsDevice::Restore() {
    m_State->MakeBuffers();
    // Each object makes itself anew in place, so the assets' `gpu` pointers stay valid.
    for (GlObject* object : m_State->gl->objects)
        object->Make(*m_State->gl);
}

GraphicsDevice::~GraphicsDevice() {
    Gl& gl = *m_State->gl;
    for (GLuint* buffer : {&m_State->frameBlock, &m_State->skeletonBlock, &m_State->instances})
        gl.DeleteBuffers(1, buffer);
    m_State->stream->Delete(gl);
}

void GraphicsDevice::Flush() {
    m_State->gl->Flush();
}

std::string GraphicsDevice::Name() const {
    return reinterpret_cast<const char*>(m_State->gl->GetString(GL_RENDERER));
}

int32_t GraphicsDevice::DrawCalls() const {
    return m_State->drawCalls;
}

// ---- assets

// What the asset was given by this device; it may come from one that is gone.
template <typename T>
static T* Existing(const GpuResourcePtr& resource, const std::shared_ptr<Gl>& gl) {
    // The cast rests on each asset's slot holding one kind of object. TextureOf keeps to this by
    // sending render textures to TargetOf before it looks.
    auto object = static_cast<T*>(resource.get());
    return object && object->IsOf(gl) ? object : nullptr;
}

GlTexture& GraphicsDevice::State::TextureOf(const Texture& texture) {
    if (texture.Format() == PixelFormat::TARGET || texture.Format() == PixelFormat::DEPTH)
        return TargetOf(static_cast<const RenderTexture&>(texture));
    if (auto existing = Existing<GlTexture>(texture.gpu, gl)) {
        // Asking takes the changes, so they must be uploaded here or they are lost.
        Texture::Rows rows = texture.TakeChangedRows();
        if (rows.begin != rows.end)
            existing->Upload(*gl, rows);
        return *existing;
    }
    texture.gpu = std::make_unique<GlTexture>(gl, texture, features);
    return static_cast<GlTexture&>(*texture.gpu);
}

// SetProperties may get here in the middle of a pass, when a target is first read as a texture.
// GlTarget therefore puts the framebuffer binding back after making its own.
GlTarget& GraphicsDevice::State::TargetOf(const RenderTexture& texture) {
    if (!Existing<GlTarget>(texture.gpu, gl))
        texture.gpu = std::make_unique<GlTarget>(gl, texture, features);
    return static_cast<GlTarget&>(*texture.gpu);
}

GlMesh& GraphicsDevice::State::MeshOf(const Mesh& mesh) {
    if (!Existing<GlMesh>(mesh.gpu, gl))
        mesh.gpu = std::make_unique<GlMesh>(gl, mesh);
    auto& existing = static_cast<GlMesh&>(*mesh.gpu);
    // Checked at each draw, so a changed mesh is handed over just before it is needed.
    if (existing.version != mesh.Version())
        existing.Upload(*gl);
    return existing;
}

GlProgram& GraphicsDevice::State::ProgramOf(const Shader& shader, const ShaderPass& wanted, bool skinned) {
    // A pass has two programs, since vertices with bones need another vertex shader.
    GpuResourcePtr& gpu = skinned ? wanted.skinnedGpu : wanted.gpu;
    if (!Existing<GlProgram>(gpu, gl)) {
        try {
            gpu = std::make_unique<GlProgram>(gl, shader, wanted, skinned);
        } catch (const std::exception& error) {
            LogUtil::ErrorLog(error.what()); // once; what it should draw shows in a loud colour
            // It takes the failed program's slot, so the next frame finds it there and doesn't
            // compile again. Should this one fail too, the exception leaves Draw.
            gpu = std::make_unique<GlProgram>(gl, errorShader, errorShader.Passes()[0], skinned);
        }
    }
    return static_cast<GlProgram&>(*gpu);
}

// ---- drawing

void GraphicsDevice::State::FillFrameBlock(const CameraPass& pass) {
    // Zeroed, so places beyond the last light are dark.
    FrameBlock block{};
    block.viewProjection = pass.viewProjection;
    block.cameraPosition = {pass.position.x, pass.position.y, pass.position.z, 1};
    block.cameraForward = {pass.forward.x, pass.forward.y, pass.forward.z, 0};
    block.fogColor = AsVector(ToLinear(pass.fog.color), 1);
    // The shaders multiply by 1 / length; the lower bound keeps it finite when start and end
    // coincide. With 0 and 300 it is 1 / 300.
    float length = std::max(pass.fog.end - pass.fog.start, 1e-4f);
    block.fogRange = {pass.fog.start, 1 / length, pass.fog.isOn ? 1.0f : 0.0f,
                      std::fmod(Clock::Time(), 3600.0f)};
    // Lights beyond the first 8 are dropped. The count travels in the w of skyLight.
    size_t count = std::min<size_t>(pass.lights.size(), MAX_LIGHTS);
    block.skyLight = AsVector(pass.skyLight, float(count));
    block.groundLight = AsVector(pass.groundLight, 0);
    block.shadowLight = pass.shadowLight;
    const LitCircle& circle = pass.litCircle;
    block.circle = {circle.center.x, circle.center.z, circle.radius, 1 / std::max(circle.edge, 1e-3f)};
    block.beyond = AsVector(circle.beyond, 0);
    // Centre and inverse half size take a pixel's position to -1 to 1: for x = 0 and a width of
    // 800, pixel 800 becomes (800 - 400) / 400 = 1. The bounds guard against an empty viewport.
    const Vector2 half = Vector2{float(pass.viewport.width), float(pass.viewport.height)} / 2;
    block.picture = {float(pass.viewport.x) + half.x, float(pass.viewport.y) + half.y,
                     1 / std::max(half.x, 1.0f), 1 / std::max(half.y, 1.0f)};
    block.corners = AsVector(ToLinear(pass.corners), pass.corners.a);
    for (size_t i = 0; i < count; ++i) {
        block.lightPositions[i] = pass.lights[i].position;
        block.lightColors[i] = AsVector(pass.lights[i].color, 0);
    }
    // This also binds the buffer to the general target, which BufferData then fills. Skeletons use
    // binding point 1.
    gl->BindBufferBase(GL_UNIFORM_BUFFER, 0, frameBlock);
    gl->BufferData(GL_UNIFORM_BUFFER, sizeof block, &block, GL_STREAM_DRAW);
}

void GraphicsDevice::State::Begin(const CameraPass& pass) {
    gl->BindFramebuffer(GL_FRAMEBUFFER, pass.target ? TargetOf(*pass.target).framebuffer : 0);
    // Colours are then stored as the shaders write them, as in a plain RGBA8 buffer.
    if (features.hasSrgbWriteControl)
        gl->Disable(FRAMEBUFFER_SRGB);
    const PixelRect& area = pass.viewport;
    gl->Viewport(area.x, area.y, area.width, area.height);
    gl->Scissor(area.x, area.y, area.width, area.height); // clearing heeds only this one
    gl->Enable(GL_SCISSOR_TEST);
    gl->FrontFace(GL_CW);
    gl->DepthFunc(GL_LEQUAL);
    // Passes that can't overlap draw where the count is still 0 and raise it to 1, so a second
    // triangle on that pixel is dropped. Clearing the depth resets the counts.
    gl->StencilFunc(GL_EQUAL, 0, 0xFF);
    gl->StencilOp(GL_KEEP, GL_KEEP, GL_INCR);

    gl->ClearColor(pass.background.r, pass.background.g, pass.background.b, pass.background.a);
    // Clearing heeds the depth mask, which the last shader pass may have left off.
    gl->DepthMask(GL_TRUE);
    if (pass.clearsColor || pass.clearsDepth)
        gl->Clear((pass.clearsColor ? GL_COLOR_BUFFER_BIT : 0) |
                  (pass.clearsDepth ? GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT : 0));
    FillFrameBlock(pass);
    // Resolve may have switched program and tests since, and the material of an earlier pass may
    // be gone.
    material = nullptr;
    shaderPass = nullptr;
    depth = pass.depth;
}

void GraphicsDevice::State::UsePass(const ShaderPass& next) {
    auto enable = [&](bool isOn, GLenum what) { isOn ? gl->Enable(what) : gl->Disable(what); };
    enable(next.cull != CullMode::OFF, GL_CULL_FACE);
    gl->CullFace(next.cull == CullMode::FRONT ? GL_FRONT : GL_BACK);
    enable(next.depth != DepthMode::OFF, GL_DEPTH_TEST);
    gl->DepthMask(next.depth == DepthMode::WRITE);
    enable(!next.canOverlap, GL_STENCIL_TEST); // it counts what such passes have drawn
    enable(next.blend != BlendMode::OFF, GL_BLEND);
    // Alpha gathers coverage instead of being scaled by itself: 0.5 over 0.5 gives 0.5 + 0.5 * 0.5
    // = 0.75, and 1 when adding.
    gl->BlendFuncSeparate(GL_SRC_ALPHA, next.blend == BlendMode::ADD ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA,
                          GL_ONE, next.blend == BlendMode::ADD ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
}

// There are three cases: nothing to do for the same pass and a material that looks alike,
// properties alone for another material, and program, tests and properties for another pass.
// Skinned and unskinned count as different passes, since their programs differ.
void GraphicsDevice::State::Use(const Material& next, const ShaderPass& nextPass, bool skinned) {
    bool isSamePass = shaderPass == &nextPass && isSkinned == skinned;
    if (isSamePass && material && material->LooksLike(next))
        return;
    const GlProgram& program = ProgramOf(*next.GetShader(), nextPass, skinned);
    if (!isSamePass) {
        gl->UseProgram(program.id);
        UsePass(nextPass);
    }
    material = &next;
    shaderPass = &nextPass;
    isSkinned = skinned;
    SetProperties(next, program);
}

void GraphicsDevice::State::SetProperties(const Material& next, const GlProgram& program) {
    GLenum unit = 0;
    // Goes by the program's locations, not the shader's properties: a program that stands in for a
    // failed one was made from the error shader, which declares none.
    for (size_t i = 0; i < program.locations.size(); ++i) {
        const ShaderProperty& property = next.GetShader()->Properties()[i];
        GLint location = program.locations[i];
        if (property.type == PropertyType::TEXTURE) {
            std::shared_ptr<Texture> texture = next.GetTexture(property.name);
            const Texture* shown = texture ? texture.get() : (property.isWhite ? white : black).get();
            // The camera's depth wins over whatever the material holds under this name.
            if (depth && property.name == "_CameraDepthTexture")
                shown = depth;
            // Textures take units 0, 1, 2 and so on in the order of the properties. No sampler is
            // set here, so the program's must already follow that order.
            gl->ActiveTexture(GL_TEXTURE0 + unit++); // first, since handing a texture over binds it too
            gl->BindTexture(GL_TEXTURE_2D, TextureOf(*shown).id);
        } else if (property.type == PropertyType::FLOAT) {
            gl->Uniform1f(location, next.GetFloat(property.name));
        } else if (property.type == PropertyType::MATRIX) {
            gl->UniformMatrix4fv(location, 1, GL_FALSE, next.GetMatrix(property.name).m);
        } else if (property.type == PropertyType::COLOR) {
            // Colours are made linear here, while vectors go through as they are.
            Color color = ToLinear(next.GetColor(property.name));
            gl->Uniform4fv(location, 1, &color.r);
        } else {
            Vector4 vector = next.GetVector(property.name);
            gl->Uniform4fv(location, 1, &vector.x);
        }
    }
}

// Returns where the bones begin, in bytes. That place is the size before growing; an offset
// outlives the resize, which a pointer might not.
size_t GraphicsDevice::State::AddSkeleton(const std::vector<Matrix4>& bones) {
    auto [known, isNew] = skeletonPlaces.try_emplace(&bones, skeletons.size());
    if (!isNew)
        return known->second;
    size_t count = std::min<size_t>(bones.size(), MAX_BONES), size = count * sizeof(MatrixRows);
    auto alignment = size_t(blockAlignment);
    // Rounded up, since a block may begin only at a multiple of the alignment: 10 bones take 480
    // bytes, or 512 with an alignment of 256.
    skeletons.resize(skeletons.size() + (size + alignment - 1) / alignment * alignment);
    auto rows = reinterpret_cast<MatrixRows*>(&skeletons[known->second]);
    std::transform(bones.begin(), bones.begin() + ptrdiff_t(count), rows, RowsOf);
    return known->second;
}

void GraphicsDevice::State::MakeBatches(std::span<const DrawItem> items) {
    batches.clear();
    places.clear();
    skeletons.clear();
    skeletonPlaces.clear();
    stream->Clear();
    // The order is kept, so equal items with another between them end up in separate batches.
    for (const DrawItem& item : items) {
        bool isFleeting = item.mesh->isFleeting;
        if (batches.empty() || !batches.back().Takes(item)) {
            batches.push_back({&item, places.size()});
            if (item.bones)
                batches.back().skeleton = AddSkeleton(*item.bones);
            if (isFleeting)
                places.push_back(RowsOf(Matrix4())); // its vertices lie in the world already
        }
        Batch& batch = batches.back();
        if (isFleeting) {
            GlMesh::Part part = stream->Add(*item.mesh, size_t(item.subMesh), *item.world);
            // The stream lays parts one behind the other, so the first offset and the sum of
            // counts describe them all: 6 and 12 indices become one draw of 18. The count of 1
            // stands for the single unmoved instance.
            if (batch.count == 0)
                batch.part.offset = part.offset;
            batch.part.count += part.count;
            batch.count = 1;
        } else {
            places.push_back(RowsOf(*item.world));
            ++batch.count;
        }
    }
}

// Comes after all batches are known, as each buffer is filled in one go, and before the first draw
// that reads them.
void GraphicsDevice::State::UploadAll() {
    gl->BindBuffer(GL_ARRAY_BUFFER, instances);
    gl->BufferData(GL_ARRAY_BUFFER, GLsizeiptr(places.size() * sizeof(MatrixRows)), places.data(),
                   GL_STREAM_DRAW);
    stream->Upload(*gl);
    if (skeletons.empty())
        return;
    // Shaders see a whole block wherever theirs begins.
    skeletons.resize(skeletons.size() + MAX_BONES * sizeof(MatrixRows));
    // For example, a last skeleton at byte 512 is bound up to 512 + 340 * 48 = 16,832, however few
    // bones it has.
    gl->BindBuffer(GL_UNIFORM_BUFFER, skeletonBlock);
    gl->BufferData(GL_UNIFORM_BUFFER, GLsizeiptr(skeletons.size()), skeletons.data(), GL_STREAM_DRAW);
}

void GraphicsDevice::State::DrawBatch(const Batch& batch) {
    const DrawItem& item = *batch.item;
    GlMesh::Part part = batch.part;
    GLuint vertexArray = stream->vertexArray;
    GLenum indexType = GL_UNSIGNED_INT;
    if (!item.mesh->isFleeting) {
        const GlMesh& mesh = MeshOf(*item.mesh);
        // A sub-mesh the mesh lacks leaves the part empty, and nothing is drawn.
        if (size_t(item.subMesh) < mesh.parts.size())
            part = mesh.parts[size_t(item.subMesh)];
        vertexArray = mesh.vertexArray;
        indexType = mesh.indexType;
    }
    if (part.count == 0)
        return;
    Use(*item.material, item.material->GetShader()->Passes().at(size_t(item.pass)), item.bones != nullptr);
    if (item.bones)
        gl->BindBufferRange(GL_UNIFORM_BUFFER, 1, skeletonBlock, GLintptr(batch.skeleton),
                            MAX_BONES * sizeof(MatrixRows));
    // Fleeting meshes need this too: their vertices were moved by the same matrix.
    gl->FrontFace(IsMirrored(*item.world) ? GL_CCW : GL_CW);
    gl->BindVertexArray(vertexArray);
    gl->BindBuffer(GL_ARRAY_BUFFER, instances);
    // ES 3 can't start at a later instance, so the pointers are shifted instead: for first = 5 the
    // rows begin at bytes 240, 256 and 272. They are stored in the vertex array and refer to the
    // bound buffer, so both must be bound before.
    for (GLuint row = 0; row < 3; ++row) {
        size_t offset = batch.first * sizeof(MatrixRows) + row * sizeof(Vector4);
        gl->VertexAttribPointer(6 + row, 4, GL_FLOAT, GL_FALSE, sizeof(MatrixRows),
                                reinterpret_cast<const void*>(offset));
    }
    gl->DrawElementsInstanced(GL_TRIANGLES, part.count, indexType, reinterpret_cast<const void*>(part.offset),
                              GLsizei(batch.count));
    ++drawCalls;
}

void GraphicsDevice::Draw(const CameraPass& pass, std::span<const DrawItem> items) {
    State& state = *m_State;
    state.Begin(pass);
    state.MakeBatches(items);
    state.UploadAll();
    for (const Batch& batch : state.batches)
        state.DrawBatch(batch);
    // Otherwise a later binding of an index buffer would change the last mesh's vertex array.
    state.gl->BindVertexArray(0);
    if (pass.target) {
        // Joined after each pass, but the samples are kept while further passes draw onto them.
        state.TargetOf(*pass.target).Resolve(*state.gl, !pass.isLast);
    } else if (pass.isLast) {
        // The screen's own framebuffer goes by these names, not by attachments.
        constexpr GLenum NEEDLESS[] = {GL_DEPTH, GL_STENCIL};
        state.gl->InvalidateFramebuffer(GL_FRAMEBUFFER, 2, NEEDLESS);
    }
}

Image GraphicsDevice::ReadPixels(const PixelRect& part, const RenderTexture* source) {
    Gl& gl = *m_State->gl;
    Image image(part.width, part.height);
    // Samples can't be read directly, so it takes the joined picture. Rows come lowest first,
    // which is also how Image keeps them.
    gl.BindFramebuffer(GL_FRAMEBUFFER, source ? m_State->TargetOf(*source).resolved : 0);
    gl.PixelStorei(GL_PACK_ALIGNMENT, 1);
    gl.ReadPixels(part.x, part.y, part.width, part.height, GL_RGBA, GL_UNSIGNED_BYTE, image.pixels.data());
    return image;
}

} // namespace client
