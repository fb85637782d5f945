#pragma once

#include "core/math/float_types.h"

namespace client {

// What shows in a colour that others may change: widgets, panels, texts.
class Tinted {
public:
    virtual ~Tinted() = default;
    virtual Color GetColor() const = 0;
    virtual void SetColor(Color color) = 0;
};

} // namespace client
