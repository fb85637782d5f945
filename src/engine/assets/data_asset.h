#pragma once

#include "engine/scene/asset.h"

namespace client {

// A file that is used as it stands.
class DataAsset : public Asset {
public:
    explicit DataAsset(std::string_view content) : bytes(content) {}
    const std::string bytes;
};

} // namespace client
