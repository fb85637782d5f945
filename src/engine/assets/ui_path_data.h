#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

namespace client {

// The layer that a panel belongs to.
enum class UITYPE : int32_t {
    INVALID = -1,
    TYPE_ITEM = 0, // a template for callers, who copy it where they want
    TYPE_LOGIN = 1,
    TYPE_BASE = 2,      // what a scene always shows
    TYPE_POP_COVER = 3, // over that
    TYPE_POP_HIDE = 4,  // in place of it
    TYPE_TIP = 5,
    TYPE_MESSAGE = 6,
    TYPE_SPINE = 7,
    TYPE_NAMEBOARD = 8,
    TYPE_NEVERDESTROY = 9, // survives scene changes
    TYPE_LOADING = 10,
};

// A panel, as the interface asks for it.
struct UIPathData {
    UIPathData() = default;
    UIPathData(std::string path, UITYPE uiType, bool isDestroyOnUnload = true, bool isAsync = true);

    std::string path; // of its template below UI/, such as "Prefab/Login/LoginPanel"
    std::string name; // what follows the last "/": two records of one name mean the same panel
    UITYPE uiType = UITYPE::INVALID;
    bool isDestroyOnUnload = true; // else closing hides it until it is opened again
    bool isAsync = true;           // how show actions load it

    // The first record made for each name. It decides how the panel is closed.
    using Names = std::map<std::string, UIPathData, std::less<>>;
    static const Names& DicUIName() { return Registry(); }
    static std::string NameOf(std::string_view path);

private:
    static Names& Registry();
};

} // namespace client
