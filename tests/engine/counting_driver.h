/*
 * Provides functions under the names of OpenGL, so that rendering code runs without a graphics
 * chip. Load hands out one function for each name; a few of them add to static counters, others
 * give the answers that let a caller go on. A test calls Reset and then reads what was counted
 * since.
 */
#pragma once

#include "engine/render/gl.h"

#include <cstdint>
#include <cstring>
#include <string_view>

namespace client {

// Stands in for the graphics driver: draws nothing, and counts what it is told.
struct CountingDriver {
    static inline int64_t s_Draws = 0, s_Bytes = 0, s_Buffers = 0, s_Dropped = 0;
    static void Reset() { s_Draws = s_Bytes = s_Buffers = s_Dropped = 0; }

    static void* Load(const char* name) {
        auto is = [name](std::string_view function) { return function == name; };
        if (is("glDrawElementsInstanced"))
            return Of(+[](GLenum, GLsizei, GLenum, const void*, GLsizei) { ++s_Draws; });
        if (is("glBufferData"))
            return Of(+[](GLenum, GLsizeiptr size, const void*, GLenum) { s_Bytes += size; });
        if (is("glInvalidateFramebuffer"))
            return Of(+[](GLenum, GLsizei count, const GLenum*) { s_Dropped += count; });
        if (is("glGenBuffers"))
            return Of(+[](GLsizei count, GLuint* ids) { Number(count, ids, s_Buffers); });
        // The name glGenerateMipmap begins the same way but takes no list of ids to fill, so it
        // must not end up here.
        if (std::string_view(name).starts_with("glGen") && !is("glGenerateMipmap"))
            return Of(+[](GLsizei count, GLuint* ids) {
                int64_t uncounted = 0;
                Number(count, ids, uncounted);
            });
        // Whatever is asked about a shader or program, the answer is 1, which reads as success for
        // compiling and linking.
        if (is("glGetShaderiv") || is("glGetProgramiv"))
            return Of(+[](GLuint, GLenum, GLint* value) { *value = 1; });
        if (is("glGetIntegerv"))
            return Of(+[](GLenum what, GLint* value) {
                *value = what == GL_UNIFORM_BUFFER_OFFSET_ALIGNMENT ? 256 : 4;
            });
        if (is("glGetString"))
            return Of(+[](GLenum) { return reinterpret_cast<const GLubyte*>("counting"); });
        if (is("glCheckFramebufferStatus"))
            return Of(+[](GLenum) -> GLenum { return GL_FRAMEBUFFER_COMPLETE; });
        return Of(+[] { return 0; }); // whoever calls it drops the arguments itself
    }

private:
    // F can be deduced only from a function pointer, hence the + before each lambda.
    template <typename F>
    static void* Of(F* function) {
        return reinterpret_cast<void*>(function);
    }
    static void Number(GLsizei count, GLuint* ids, int64_t& counter) {
        // One sequence serves all kinds of objects and Reset leaves it alone, so ids don't repeat.
        // It starts at 1, as 0 means no object in OpenGL.
        static GLuint s_Last = 0;
        for (GLsizei i = 0; i < count; ++i)
            ids[i] = ++s_Last;
        counter += count;
    }
};

} // namespace client
