/*
 * Opens the SDL2 library at run time, fills an Sdl with its functions and sends SDL's log to
 * EngineLog, all within the first successful Get. Load throws if the library or a listed function
 * is missing.
 */
#include "engine/platform/sdl.h"

#include "engine/engine_log.h"

#include <dlfcn.h>
#include <stdexcept>
#include <string>

namespace client {

static bool s_IsLoaded = false;

static void ForwardLog(void*, int, SDL_LogPriority priority, const char* message) {
    EngineLogKind kind = priority >= SDL_LOG_PRIORITY_ERROR  ? EngineLogKind::ERROR
                         : priority == SDL_LOG_PRIORITY_WARN ? EngineLogKind::WARNING
                                                             : EngineLogKind::MESSAGE;
    EngineLog::Write(kind, message);
}

static Sdl Load() {
    void* library = nullptr;
    // The versioned name comes first, as the plain one is usually installed only with the
    // development package.
    for (const char* name : {"libSDL2-2.0.so.0", "libSDL2.so"}) {
        if (!library)
            library = dlopen(name, RTLD_NOW | RTLD_LOCAL);
    }
    if (!library)
        throw std::runtime_error(std::string("No window can be opened: ") + dlerror());

    Sdl sdl;
#define CLIENT_LOAD(name)                                                                                    \
    sdl.name = reinterpret_cast<decltype(sdl.name)>(dlsym(library, "SDL_" #name));                           \
    if (!sdl.name)                                                                                           \
        throw std::runtime_error("The installed SDL lacks SDL_" #name);
    CLIENT_SDL_FUNCTIONS(CLIENT_LOAD)
#undef CLIENT_LOAD
    sdl.SetMainReady();
    sdl.LogSetOutputFunction(&ForwardLog, nullptr);
    // Reached only when all functions were found, so a failed load leaves this false.
    s_IsLoaded = true;
    return sdl;
}

const Sdl& Sdl::Get() {
    // Runs Load once, even with several threads; if it throws, the next call tries again.
    static const Sdl s_Sdl = Load();
    return s_Sdl;
}

bool Sdl::IsLoaded() {
    return s_IsLoaded;
}

} // namespace client
