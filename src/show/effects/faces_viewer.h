#pragma once

#include "engine/scene/node.h"

namespace client {

// Turns its node to the camera, whatever the one above it looks at.
class FacesViewer : public Component {
    CLIENT_COMPONENT(FacesViewer, Component)
public:
    float m_Turn = 0; // degrees past it

    void LateUpdate() override;
};

} // namespace client
