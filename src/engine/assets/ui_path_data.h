#pragma once

#include <cstdint>
#include <string>

namespace client {

// The layer that a panel belongs to.
enum class UITYPE : int32_t {
    INVALID = -1,
    TYPE_ITEM = 0,
    TYPE_LOGIN = 1,
    TYPE_BASE = 2,
    TYPE_POP_COVER = 3,
    TYPE_POP_HIDE = 4,
    TYPE_TIP = 5,
    TYPE_MESSAGE = 6,
    TYPE_SPINE = 7,
    TYPE_NAMEBOARD = 8,
    TYPE_NEVERDESTROY = 9,
    TYPE_LOADING = 10,
};

// A panel, as the interface asks for it.
struct UIPathData {
    std::string path; // of its template below UI/, such as "Prefab/Login/LoginPanel"
    UITYPE uiType = UITYPE::INVALID;
};

} // namespace client
