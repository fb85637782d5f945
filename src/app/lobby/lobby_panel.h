#pragma once

#include "engine/scene/node.h"

namespace client {

// The panel at the lobby's fire. The script Lobby fills it once the texts are there and, where there is a
// lobby server, the player has signed in.
class LobbyPanel : public Component {
    CLIENT_COMPONENT(LobbyPanel, Component)
public:
    Ref<Node> m_Content;

    static void FightBots(int32_t copySceneId); // on this device alone

    void Start() override { StartRoutine(Open()); }
    void Update() override;

private:
    Routine Open();

    int32_t m_Language = -1; // of the texts that show
    bool m_IsReady = false;  // the texts are there
};

} // namespace client
