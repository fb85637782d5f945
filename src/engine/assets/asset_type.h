#pragma once

#include <cstdint>

namespace client {

// What the resource pool's callers ask for: each kind has its own bundle folder.
enum class AssetType : int32_t {
    DEFAULT = 0,
    MODEL = 1,
    EFFECT = 2,
    SOUND = 3,
    TEXTURE = 4,
    UIMODEL = 5,
    TEXTURE2D = 6,
    ANIM = 7,
};

// What an asset is, which its file's ending decides.
enum class AssetClass : uint8_t { ANY, TEMPLATE, SCENE, TEXTURE, SOUND, ANIMATION, OTHER };

} // namespace client
