#pragma once

#include "engine/scene/node.h"

namespace client {

// Stands on a panel at the screen's right edge: as long as it shows, the tribe that the camera follows is
// seen beside it.
class SceneBeside : public Component {
    CLIENT_COMPONENT(SceneBeside, Component)
public:
    // In the interface's units: how much of the screen it covers, and how near the tribe's middle may come.
    // Without the latter the tribe stands in the middle of what is left.
    float m_Width = 0, m_Room = 0;

    void LateUpdate() override;
    void OnDisable() override;
};

} // namespace client
