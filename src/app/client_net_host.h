#pragma once

#include "net/net_host.h"
#include "net/online_battle_host.h"

namespace client {

// What the connections ask of the application.
class ClientNetHost : public NetHost {
public:
    bool IsOnLobbyScene() const override;
    bool IsOnBattleScene() const override;
    void EnableNextSceneActivation() override;
    void ChangeToLobbyScene() override;
};

// What a battle asks of the application that shows it.
class ClientBattleHost : public OnlineBattleHost {
public:
    float DeltaTime() const override;
    float RealtimeSinceStartup() const override;
    void CallLater(float seconds, const MyAction<>& action) override;
};

} // namespace client
