/*
 * Gives a texture that is drawn into the framebuffers it takes. Colour goes into a renderbuffer
 * behind `framebuffer`, which may hold several samples for each pixel, and Resolve then joins them
 * into the texture itself, behind `resolved`. Without sRGB write control that takes a detour: a
 * plain texture first, then one triangle whose shader makes the colours linear. A depth texture is
 * drawn into directly and has nothing to join. So Resolve belongs between drawing a colour target
 * and reading it.
 */
#include "engine/render/gl_resources.h"

#include <stdexcept>

namespace client {

namespace {

// One triangle that covers everything.
constexpr const char* WHOLE_PICTURE = R"(#version 300 es
void main() { gl_Position = vec4(vec2(gl_VertexID & 1, gl_VertexID >> 1) * 4.0 - 1.0, 0, 1); }
)";
// Undoes the sRGB curve for the colour and leaves alpha alone: 0.5 becomes about 0.214. The mix
// takes the straight part, c / 12.92, for channels up to 0.04045.
constexpr const char* TO_LINEAR = R"(#version 300 es
precision highp float;
uniform sampler2D Source;
out vec4 Output;
void main() {
    vec4 c = texelFetch(Source, ivec2(gl_FragCoord.xy), 0);
    Output = vec4(mix(pow((c.rgb + 0.055) / 1.055, vec3(2.4)), c.rgb / 12.92, lessThanEqual(c.rgb, vec3(0.04045))),
                  c.a);
}
)";

void MakeFramebuffer(Gl& gl, GLuint& framebuffer, GLuint texture, GLenum place = GL_COLOR_ATTACHMENT0) {
    gl.GenFramebuffers(1, &framebuffer);
    gl.BindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    gl.FramebufferTexture2D(GL_FRAMEBUFFER, place, GL_TEXTURE_2D, texture, 0);
}

} // namespace

// The texture has to exist first, since MakeBuffers attaches its id. A call from the base's
// constructor wouldn't reach this class's Make.
GlTarget::GlTarget(const std::shared_ptr<Gl>& gl, const RenderTexture& texture, const GlFeatures& features)
    : GlTexture(gl, texture, features), m_IsFlat(texture.isFlat) {
    MakeBuffers(*gl);
}

// For a new context: the old names went with the old one, so they are overwritten, not deleted.
void GlTarget::Make(Gl& gl) {
    GlTexture::Make(gl);
    MakeBuffers(gl);
}

void GlTarget::MakeBuffers(Gl& gl) {
    const Texture& texture = m_Texture;
    GLint current = 0; // it may be made while another one is drawn into
    gl.GetIntegerv(GL_FRAMEBUFFER_BINDING, &current);
    if (texture.Format() == PixelFormat::DEPTH) {
        MakeFramebuffer(gl, framebuffer, id, GL_DEPTH_ATTACHMENT);
        gl.BindFramebuffer(GL_FRAMEBUFFER, GLuint(current));
        return;
    }
    gl.GenRenderbuffers(2, m_Buffers);
    // A blit that joins samples needs the same format on both sides, hence RGBA8 when it goes into
    // the plain texture.
    const GLenum formats[] = {GLenum(m_Features.hasSrgbWriteControl ? GL_SRGB8_ALPHA8 : GL_RGBA8),
                              GL_DEPTH24_STENCIL8};
    const GLenum places[] = {GL_COLOR_ATTACHMENT0, GL_DEPTH_STENCIL_ATTACHMENT};
    gl.GenFramebuffers(1, &framebuffer);
    gl.BindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    for (int32_t i = 0; i < (m_IsFlat ? 1 : 2); ++i) {
        gl.BindRenderbuffer(GL_RENDERBUFFER, m_Buffers[i]);
        gl.RenderbufferStorageMultisample(GL_RENDERBUFFER, m_IsFlat ? 0 : m_Features.samples, formats[i],
                                          texture.Width(), texture.Height());
        gl.FramebufferRenderbuffer(GL_FRAMEBUFFER, places[i], GL_RENDERBUFFER, m_Buffers[i]);
    }
    bool isComplete = gl.CheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
    MakeFramebuffer(gl, resolved, id);
    isComplete = isComplete && gl.CheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
    if (!m_Features.hasSrgbWriteControl) {
        gl.GenTextures(1, &m_PlainTexture);
        gl.BindTexture(GL_TEXTURE_2D, m_PlainTexture);
        gl.TexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, texture.Width(), texture.Height(), 0, GL_RGBA,
                      GL_UNSIGNED_BYTE, nullptr);
        // The default filter would ask for mipmaps, which this texture lacks, and reading it would
        // then give undefined colours.
        gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
        MakeFramebuffer(gl, m_Plain, m_PlainTexture);
        m_Program = MakeProgram(gl, "Render textures", {WHOLE_PICTURE}, {TO_LINEAR});
        gl.GenVertexArrays(1, &m_NoVertices);
    }
    gl.BindFramebuffer(GL_FRAMEBUFFER, GLuint(current));
    // Thrown this late so that the caller's framebuffer is bound again.
    if (!isComplete)
        throw std::runtime_error("The graphics device can't draw into a texture of " +
                                 std::to_string(texture.Width()) + " by " + std::to_string(texture.Height()));
}

GlTarget::~GlTarget() {
    auto gl = m_Gl.lock();
    if (!gl)
        return;
    // GL ignores the name 0, so what was not made needs no check.
    for (GLuint* each : {&framebuffer, &resolved, &m_Plain})
        gl->DeleteFramebuffers(1, each);
    gl->DeleteRenderbuffers(2, m_Buffers);
    gl->DeleteTextures(1, &m_PlainTexture);
    gl->DeleteProgram(m_Program);
    gl->DeleteVertexArrays(1, &m_NoVertices);
}

void GlTarget::Join(Gl& gl, GLuint into, bool keepsSamples) {
    gl.BindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer);
    gl.BindFramebuffer(GL_DRAW_FRAMEBUFFER, into);
    gl.BlitFramebuffer(0, 0, m_Texture.Width(), m_Texture.Height(), 0, 0, m_Texture.Width(),
                       m_Texture.Height(), GL_COLOR_BUFFER_BIT, GL_NEAREST);
    constexpr GLenum SAMPLES[] = {GL_COLOR_ATTACHMENT0, GL_DEPTH_STENCIL_ATTACHMENT};
    // Spares the chip from storing samples that no later pass draws onto.
    if (!keepsSamples)
        gl.InvalidateFramebuffer(GL_READ_FRAMEBUFFER, 2, SAMPLES);
}

void GlTarget::Resolve(Gl& gl, bool keepsSamples) {
    gl.Disable(GL_SCISSOR_TEST); // which the next picture sets anew, like all that follows
    if (resolved == 0)
        return;
    if (m_Plain == 0)
        return Join(gl, resolved, keepsSamples);
    Join(gl, m_Plain, keepsSamples);
    gl.BindFramebuffer(GL_FRAMEBUFFER, resolved);
    gl.Viewport(0, 0, m_Texture.Width(), m_Texture.Height());
    // Each of these could drop or mix the triangle's pixels. Begin forgets the shader pass, so
    // UsePass sets them again.
    for (GLenum test : {GL_BLEND, GL_CULL_FACE, GL_DEPTH_TEST, GL_STENCIL_TEST})
        gl.Disable(test);
    gl.UseProgram(m_Program);
    gl.ActiveTexture(GL_TEXTURE0);
    gl.BindTexture(GL_TEXTURE_2D, m_PlainTexture);
    gl.BindVertexArray(m_NoVertices);
    // Vertices 0, 1 and 2 land at (-1, -1), (3, -1) and (-1, 3): the overhang is clipped, and what
    // remains is the whole picture.
    gl.DrawArrays(GL_TRIANGLES, 0, 3);
    gl.BindVertexArray(0);
}

} // namespace client
