/*
 * Fills the function pointers of a Gl by asking the loader for each listed name, such as
 * "glClear", and throws at the first one that comes back null.
 */
#include "engine/render/gl.h"

#include <stdexcept>

namespace client {

void Gl::Load(Loader loader) {
#define CLIENT_LOAD(function)                                                                                \
    function = reinterpret_cast<decltype(function)>(loader("gl" #function));                                 \
    if (!function)                                                                                           \
        throw std::runtime_error("The graphics driver lacks gl" #function);
    CLIENT_GL_FUNCTIONS(CLIENT_LOAD)
#undef CLIENT_LOAD
}

} // namespace client
