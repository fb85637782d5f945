#pragma once

#include "engine/scene/component.h"

namespace client {

// Stands on the root node of every scene: the first one starts the application, all others report that they
// were entered.
class SceneRootBehaviour : public Component {
    CLIENT_COMPONENT(SceneRootBehaviour, Component)

public:
    void Start() override;
};

} // namespace client
