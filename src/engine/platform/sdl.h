/*
 * Declares a table of SDL functions that are looked up at run time, so that this code needs SDL's
 * headers to build but needn't link to the library. One macro lists the names, and it is expanded
 * twice: here for the members of Sdl, and in Load for the lookups that fill them. Code gets the
 * table from Sdl::Get and calls through it, as in sdl.PollEvent(&event). SDL_MAIN_HANDLED has to
 * stand before the include, or SDL may rename the program's main on some platforms; Load calls
 * SetMainReady to match.
 */
#pragma once

#define SDL_MAIN_HANDLED
#include <SDL2/SDL.h>

namespace client {

// Names stand here without their SDL_ prefix, which each expansion puts back. A function that
// isn't listed can't be called through Sdl; a listed one that the installed library lacks makes
// Load throw even if nobody calls it, so a new name can raise the SDL version that players need.
#define CLIENT_SDL_FUNCTIONS(X)                                                                              \
    X(InitSubSystem)                                                                                         \
    X(QuitSubSystem)                                                                                         \
    X(GetError)                                                                                              \
    X(SetClipboardText)                                                                                      \
    X(GetCurrentVideoDriver)                                                                                 \
    X(LogSetOutputFunction)                                                                                  \
    X(SetHint)                                                                                               \
    X(SetMainReady)                                                                                          \
    X(CreateWindow)                                                                                          \
    X(DestroyWindow)                                                                                         \
    X(GetWindowFlags)                                                                                        \
    X(GetWindowSize)                                                                                         \
    X(GetWindowDisplayIndex)                                                                                 \
    X(GetCurrentDisplayMode)                                                                                 \
    X(GetDisplayBounds)                                                                                      \
    X(GetDisplayDPI)                                                                                         \
    X(DisableScreenSaver)                                                                                    \
    X(StartTextInput)                                                                                        \
    X(StopTextInput)                                                                                         \
    X(IsTextInputActive)                                                                                     \
    X(SetTextInputRect)                                                                                      \
    X(PollEvent)                                                                                             \
    X(free)                                                                                                  \
    X(GL_SetAttribute)                                                                                       \
    X(GL_CreateContext)                                                                                      \
    X(GL_GetCurrentContext)                                                                                  \
    X(GL_DeleteContext)                                                                                      \
    X(GL_GetProcAddress)                                                                                     \
    X(GL_GetDrawableSize)                                                                                    \
    X(GL_SetSwapInterval)                                                                                    \
    X(GL_SwapWindow)

// The window library, loaded when a window is first asked for: a headless client runs without it.
struct Sdl {
// X(GetError) becomes a member GetError with the pointer type of ::SDL_GetError. decltype only
// reads the declaration, so nothing here refers to the library's symbol, and the signature follows
// the header.
#define CLIENT_MEMBER(name) decltype(&::SDL_##name) name = nullptr;
    CLIENT_SDL_FUNCTIONS(CLIENT_MEMBER)
#undef CLIENT_MEMBER

    static const Sdl& Get(); // throws std::runtime_error where it isn't installed
    // Doesn't load anything itself: false until a Get has succeeded, so code can ask without
    // bringing the library in.
    static bool IsLoaded();
};

} // namespace client
