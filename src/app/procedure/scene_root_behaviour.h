#pragma once

#include "engine/scene/component.h"

namespace client {

// Stands on the root node of every scene: the first one starts the application, all others report that they
// were entered. Each reports its end.
class SceneRootBehaviour : public Component {
    CLIENT_COMPONENT(SceneRootBehaviour, Component)

public:
    void Start() override;
    void OnDestroy() override;
};

} // namespace client
