#pragma once

#include <cstdint>
#include <memory>

namespace client {

// What the graphics device keeps for an asset it has drawn: none in a headless client. It knows the asset by
// its place, so such assets don't move.
class GpuResource {
public:
    virtual ~GpuResource() = default;
    uint32_t version = 0; // of the asset when it was handed over
};

using GpuResourcePtr = std::unique_ptr<GpuResource>;

} // namespace client
