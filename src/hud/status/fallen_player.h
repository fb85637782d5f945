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

    void OnEnable() override { Update(); } // nobody reads what was true the last time
    void Update() override;
};

// Lets a player who is out of the battle watch those of his team who aren't, one after the other. What told
// him that he is out goes after a while, and nothing lies over the big map's signs.
class EliminateLookLogic : public Component {
    CLIENT_COMPONENT(EliminateLookLogic, Component)
public:
    void Update() override;
    void OnClickNext();
    void OnClickPrevious();

private:
    float m_WordsTime = 0; // seconds for which they have shown
};

} // namespace client
