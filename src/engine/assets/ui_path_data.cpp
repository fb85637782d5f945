/*
 * Builds panel records from a path and enters each in a registry by name.
 */
#include "engine/assets/ui_path_data.h"

namespace client {

// The name is taken from the member path, which must stay declared before it: path_ has been moved
// from by then.
UIPathData::UIPathData(std::string path_, UITYPE uiType_, bool isDestroyOnUnload_, bool isAsync_)
    : path(std::move(path_)), name(NameOf(path)), uiType(uiType_), isDestroyOnUnload(isDestroyOnUnload_),
      isAsync(isAsync_) {
    Registry().try_emplace(name, *this);
}

std::string UIPathData::NameOf(std::string_view path) {
    size_t slash = path.rfind('/');
    // A slash in first place isn't cut, so "/Panel" stays whole.
    return std::string(slash == std::string_view::npos || slash == 0 ? path : path.substr(slash + 1));
}

UIPathData::Names& UIPathData::Registry() {
    // Created at first use, so static records in other files can register during start-up in
    // whatever order.
    static Names s_Names;
    return s_Names;
}

} // namespace client
