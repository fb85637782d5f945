/*
 * Keeps the OpenGL ES functions as pointers inside an object instead of as linked symbols. One
 * macro lists the names; it is expanded here to declare a null pointer for each, and again in Load
 * to fill each from a loader, so that declaration and loading can't drift apart. The same object
 * lists the GlObjects that live in its context: each adds itself when it is constructed and takes
 * itself out when it is destroyed. They reach it through weak pointers, so it has to be owned by a
 * shared_ptr, and Load must have succeeded before the first of them is made.
 */
#pragma once

#include <GLES3/gl3.h>
#include <vector>

namespace client {

// A declaration is enough, because the list below stores pointers and never looks inside them. The
// header that defines the class includes this one for Gl, so including it here in return would
// make a circle in which one of the two sees the other's types too late.
class GlObject;

// Takes a macro X and applies it to each name, written without its gl prefix. X(Clear) thus
// becomes a member Clear of the type of ::glClear in the struct, and in Load a request for
// "glClear". To use another function, add its name here; it must be declared by the included GLES
// header. Each name is a requirement, since Load throws when one is missing, so a function that a
// driver may lack doesn't belong here. Entries have no separators: X brings its own semicolons.
// Every line but the last needs its backslash, and a line comment between them would swallow the
// names that follow.
#define CLIENT_GL_FUNCTIONS(X)                                                                               \
    X(ActiveTexture)                                                                                         \
    X(AttachShader)                                                                                          \
    X(BindBuffer)                                                                                            \
    X(BindBufferBase)                                                                                        \
    X(BindBufferRange)                                                                                       \
    X(BindFramebuffer)                                                                                       \
    X(BindRenderbuffer)                                                                                      \
    X(BindTexture)                                                                                           \
    X(BindVertexArray)                                                                                       \
    X(BlendFuncSeparate)                                                                                     \
    X(BlitFramebuffer)                                                                                       \
    X(BufferData)                                                                                            \
    X(BufferSubData)                                                                                         \
    X(CheckFramebufferStatus)                                                                                \
    X(Clear)                                                                                                 \
    X(ClearColor)                                                                                            \
    X(CompileShader)                                                                                         \
    X(CreateProgram)                                                                                         \
    X(CreateShader)                                                                                          \
    X(CullFace)                                                                                              \
    X(DeleteBuffers)                                                                                         \
    X(DeleteFramebuffers)                                                                                    \
    X(DeleteProgram)                                                                                         \
    X(DeleteRenderbuffers)                                                                                   \
    X(DeleteShader)                                                                                          \
    X(DeleteTextures)                                                                                        \
    X(DeleteVertexArrays)                                                                                    \
    X(DepthFunc)                                                                                             \
    X(DepthMask)                                                                                             \
    X(Disable)                                                                                               \
    X(DrawArrays)                                                                                            \
    X(DrawElementsInstanced)                                                                                 \
    X(Enable)                                                                                                \
    X(EnableVertexAttribArray)                                                                               \
    X(Flush)                                                                                                 \
    X(FramebufferRenderbuffer)                                                                               \
    X(FramebufferTexture2D)                                                                                  \
    X(FrontFace)                                                                                             \
    X(GenBuffers)                                                                                            \
    X(GenFramebuffers)                                                                                       \
    X(GenRenderbuffers)                                                                                      \
    X(GenTextures)                                                                                           \
    X(GenVertexArrays)                                                                                       \
    X(GenerateMipmap)                                                                                        \
    X(GetIntegerv)                                                                                           \
    X(GetProgramInfoLog)                                                                                     \
    X(GetProgramiv)                                                                                          \
    X(GetShaderInfoLog)                                                                                      \
    X(GetShaderiv)                                                                                           \
    X(GetString)                                                                                             \
    X(GetUniformBlockIndex)                                                                                  \
    X(InvalidateFramebuffer)                                                                                 \
    X(GetUniformLocation)                                                                                    \
    X(LinkProgram)                                                                                           \
    X(PixelStorei)                                                                                           \
    X(ReadPixels)                                                                                            \
    X(RenderbufferStorageMultisample)                                                                        \
    X(Scissor)                                                                                               \
    X(ShaderSource)                                                                                          \
    X(StencilFunc)                                                                                           \
    X(StencilOp)                                                                                             \
    X(TexImage2D)                                                                                            \
    X(TexParameteri)                                                                                         \
    X(TexSubImage2D)                                                                                         \
    X(Uniform1f)                                                                                             \
    X(Uniform1i)                                                                                             \
    X(Uniform4fv)                                                                                            \
    X(UniformBlockBinding)                                                                                   \
    X(UniformMatrix4fv)                                                                                      \
    X(UseProgram)                                                                                            \
    X(VertexAttribDivisor)                                                                                   \
    X(VertexAttribIPointer)                                                                                  \
    X(VertexAttribPointer)                                                                                   \
    X(Viewport)

// The graphics library's functions, found once a context exists. Calling ::gl... directly does not link.
struct Gl {
// The operand of decltype is not evaluated, so this takes the exact signature and calling
// convention from the header without needing the library's symbol at link time. Calls then read
// like the plain ones: gl.Clear(mask) has the same parameters as glClear(mask), checked by the
// compiler. The null start value lets Load's result be tested, but a call made before Load goes
// through a null pointer.
#define CLIENT_MEMBER(name) decltype(&::gl##name) name = nullptr;
    // The members come in the list's order, which has no meaning of its own: they are reached by
    // name, so entries may be moved freely.
    CLIENT_GL_FUNCTIONS(CLIENT_MEMBER)
#undef CLIENT_MEMBER

    std::vector<GlObject*> objects; // all that lies in the context for assets

    using Loader = void* (*)(const char* name);
    // The loader gets the full name, such as "glClear", and returns the address or null. It is a
    // plain function pointer, so a lambda fits only when it captures nothing. Functions are looked
    // up in the list's order and the first missing one ends the work: those before it are set, it
    // is null itself, and those after it keep what they had, so a Gl whose Load threw is not ready
    // for drawing. Loading again overwrites the pointers and leaves the list of objects as it is.
    void Load(Loader loader); // throws std::runtime_error naming a missing function
};

} // namespace client
