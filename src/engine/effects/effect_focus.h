#pragma once

#include "core/host.h"
#include "engine/math/vector.h"

#include <optional>

namespace client {

// Where the player looks, and from where he hears, as who drives the scene's camera knows it.
class EffectFocus : public Host<EffectFocus> {
public:
    virtual ~EffectFocus() = default;
    // So far from there that what is shown may rest until a camera sees it.
    virtual bool IsFar(const Vector3& /*place*/) const { return false; }
    virtual std::optional<Vector3> Place() const { return std::nullopt; }
};

} // namespace client
