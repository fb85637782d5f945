#pragma once

#include "ui/toolkit/ui_label.h"

namespace client {

// Tells a fallen player that he will come back, and in how many seconds, or that it takes a friend to raise
// him.
class DeathBarLogic : public Component {
    CLIENT_COMPONENT(DeathBarLogic, Component)
public:
    Ref<UILabel> m_TimeLabel;
    Ref<Node> m_BackWords, m_FriendWords;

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
