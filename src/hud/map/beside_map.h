#pragma once

#include "engine/scene/component.h"
#include "ui/toolkit/ui_layout.h"

namespace client {

// For what is anchored where the big map would lie below it: while that is open, it stands elsewhere.
class BesideMap : public Component {
    CLIENT_COMPONENT(BesideMap, Component)
public:
    Vector2 m_Offset; // the anchor's, then

    void Awake() override;
    void Update() override;

private:
    Ref<UIAnchor> m_Anchor;
    Vector2 m_Usual;
};

} // namespace client
