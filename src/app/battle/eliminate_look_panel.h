#pragma once

#include "engine/scene/component.h"

namespace client {

// For who is out while his team fights on.
class EliminateLookPanel : public Component {
    CLIENT_COMPONENT(EliminateLookPanel, Component)
public:
    void Leave();
};

} // namespace client
