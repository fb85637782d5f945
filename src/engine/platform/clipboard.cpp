/*
 * Hands text to SDL's clipboard and turns a library that can't be loaded into false.
 */
#include "engine/platform/clipboard.h"

#include "engine/platform/sdl.h"

#include <stdexcept>

namespace client {

bool CopyToClipboard(const std::string& text) {
    try {
        return Sdl::Get().SetClipboardText(text.c_str()) == 0;
    } catch (const std::runtime_error&) {
        return false;
    }
}

} // namespace client
