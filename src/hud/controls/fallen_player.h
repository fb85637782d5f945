#pragma once

#include "ui/toolkit/ui_label.h"

namespace client {

// Counts the seconds until the fallen player comes back.
class DeathBarLogic : public Component {
    CLIENT_COMPONENT(DeathBarLogic, Component)
public:
    Ref<UILabel> m_TimeLabel;

    void Update() override;
};

// Lets a player who is out of the battle watch those of his team who aren't.
class EliminateLookLogic : public Component {
    CLIENT_COMPONENT(EliminateLookLogic, Component)
public:
    void OnClickNext();
    void OnClickPrevious();
};

} // namespace client
