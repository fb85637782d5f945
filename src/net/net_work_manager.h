#pragma once

#include "core/game_component.h"
#include "core/singleton.h"
#include "engine/scene/routine.h"
#include "net/net_host.h"

#include <optional>
#include <string>

namespace client {

// Whose trouble the player is told about.
enum class NetWorkType : int32_t { TYPE_LOBBY = 0, TYPE_ROOM = 1 };

// Both connections, as the rest of the client and the scripts drive them.
class NetWorkManager final : public IGameFrameComponent {
public:
    static NetWorkManager& Instance() { return *Singleton<NetWorkManager>::GetInstance(); }

    void Init() override;
    void Update() override;
    void Release() override;
    void OnApplicationPause(bool paused); // only a battle on a server is left for the time

    // The lobby's address comes from the gate, a web server.
    void StartConnectLoginServer(const std::string& ip, int32_t port);
    void FindLobby(); // that was lost, in silence: one that began anew may have another address
    void StartConnectBattleServer(const std::string& ip, int32_t port, uint32_t authKey);
    void TryGetActivityNotice(const std::string& url); // once a day
    void TryCheckRoomInfo();                           // whether a battle waits for the player
    void CheckBattle(); // whether the one that he is in still runs, as far as the lobby can be asked
    void OnBattleChecked(bool isRunning);
    void QuitBattle(); // the lobby hears of it, if need be later
    void OnQuitBattleResult();
    void OnPaid() { m_IsPaid = true; } // for the battle; the lobby has said so
    bool IsPaid() const { return m_IsPaid; }
    void StayForResult(); // which is here, and leads back itself, so that nobody need leave any more

    // Tells what the player can't go on without knowing: whatever else is asked meanwhile, the box comes back
    // until he has answered it or that connection is another one.
    void Insist(NetWorkType about, int32_t text, const MyAction<>& onOK);
    void StopInsisting(NetWorkType about); // and take the box away
    bool IsResultComing() const;           // of the battle, or it is here

    void PauseLobbyNetClient();
    void PauseBattleNetClient();
    void ResumeLobbyNetClient();
    void ResumeBattleNetClient();
    void QuitBattleServer();
    void DisconnectLobbyServer();

    bool IsCurReconnectLobbyShowType() const { return m_CurReconnectShowType == NetWorkType::TYPE_LOBBY; }
    bool IsCurReconnectRoomShowType() const { return m_CurReconnectShowType == NetWorkType::TYPE_ROOM; }
    void ChangeReconnectShowType(NetWorkType nextType);

    void SendLobbyLuaMessage(int32_t id, const std::string& msg);
    void TellLobbyLuaMessage(int32_t id, const std::string& msg); // it arrives, whatever becomes of the line
    void SendBattleLuaMessage(int32_t id, const std::string& msg);

    void SetLoginType(LoginType loginType);
    int32_t GetLoginType() const;
    void WeChatLogin(bool autoEnterLobby) {
        NetHost::Instance().Authorize(LoginType::WE_CHAT, autoEnterLobby);
    }
    void QQLogin(bool autoEnterLobby) { NetHost::Instance().Authorize(LoginType::QQ, autoEnterLobby); }
    void FacebookLogin(bool autoEnterLobby) {
        NetHost::Instance().Authorize(LoginType::FACEBOOK, autoEnterLobby);
    }
    void GooglePlusLogin(bool autoEnterLobby) {
        NetHost::Instance().Authorize(LoginType::GOOGLEPLUS, autoEnterLobby);
    }

private:
    struct Demand {
        NetWorkType about;
        int32_t text;
        MyAction<> onOK;
    };
    void OpenDemand();
    void CheckRefusal();
    void LeaveBattle();
    Routine LeaveUnheard();

    NetWorkType m_CurReconnectShowType = NetWorkType::TYPE_LOBBY;
    std::optional<Demand> m_Demand;
    std::string m_GateIp;         // asked last
    int32_t m_GatePort = 0;       // 0 before
    Routine m_Gate, m_Search;     // ask for the lobby's address
    bool m_IsQuitUnheard = false; // the lobby hasn't answered that the player has left his battle
    bool m_HasResult = false;     // of the last battle
    bool m_IsPaid = false;        // for it
};

} // namespace client
