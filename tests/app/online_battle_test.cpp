#include "online_battle_info.h"

#include "app/bundled_scripts.h"
#include "battle/battle_hash.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/lockstep/lockstep_manager.h"
#include "battle/flow/lockstep/lockstep_sender.h"
#include "battle/script_access.h"
#include "bridge/bridge.h"
#include "config/settings/global_config.h"
#include "config/tables/table_manager.h"
#include "engine/assets/bundled_assets.h"
#include "event/async_show_center.h"
#include "net/net_work_manager.h"
#include "net/online_battle_host.h"
#include "net/room_msg_sender.h"
#include "protocol/security_helper.h"
#include "script/lua_manager.h"
#include "support/battle_server.h"
#include "support/lossy_relay.h"

#include <csignal>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <thread>

namespace client {
namespace {

using namespace ClientBattleCSharpMessage;
using SteadyClock = std::chrono::steady_clock;

constexpr uint32_t LAST_TURN = 1200;
constexpr auto TURN_TIME = std::chrono::milliseconds(2); // real time; the battle's is 33 times as fast
constexpr int32_t BATTLE = 12;

// One client in a process of its own, with a player who runs about and strikes.
class Player : private NetHost, private OnlineBattleHost {
public:
    explicit Player(int32_t userId) : m_UserId(userId) {
        ExposeBattle();
        ExposeBridge();
        Singleton<LuaManager>::GetInstance()->SetSource([] { return std::make_shared<BundledScripts>(); });
        if (GlobalSettings settings; GlobalConfig::Load(settings))
            GlobalConfig::Use(settings);
        Ombrevin::SecurityHelper::SetKey("abcdefghijklmnopqrstuvwxyz0123");
        if (!TableManager::InitTable() || !Singleton<LuaManager>::GetInstance()->LoadFile())
            throw std::runtime_error("the tables or the scripts can't be read");
        LockstepManager::Instance().Init();
        NetWorkManager::Instance().Init();
    }

    void Fight(int32_t port) {
        NetWorkManager::Instance().StartConnectBattleServer("127.0.0.1", port,
                                                            static_cast<uint32_t>(m_UserId));
        for (bool isTold = false; !isTold;) {
            Frame();
            if (m_Scene == Scene::LOBBY && CombatManager::Instance().CurBattleCopySceneId() == BATTLE)
                LoadScene();
            if (m_Scene == Scene::BATTLE && ++m_Frame % 20 == 0)
                GiveCommand();
            if (LockstepManager::Instance().CurReceiveTurnId() == LAST_TURN) {
                // A few turns are still kept in reserve.
                while (LockstepManager::Instance().CurProcessTurnId() <= LAST_TURN)
                    LockstepManager::Instance().RunTurn();
                NetWorkManager::Instance().SendBattleLuaMessage(1, StateOfBattle());
                isTold = true;
            }
        }
        for (int32_t i = 0; i < 3000; ++i) // until the server ends this process
            Frame();
    }

private:
    enum class Scene { LOBBY, LOADING, BATTLE };

    void Frame() {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        const float now = RealtimeSinceStartup();
        m_Delta = now - std::exchange(m_Now, now);
        NetWorkManager::Instance().Update();
        LockstepManager::Instance().Update();
        Singleton<AsyncShowCenter>::GetInstance()->CleanUp(); // nobody looks
    }
    void LoadScene() {
        m_Scene = Scene::LOADING;
        Singleton<LuaManager>::GetInstance()->StartBattle();
        LockstepManager::Instance().PreStartLockstep();
        RoomMsgSender::SendLoadingFinished();
    }
    void GiveCommand() {
        const int32_t angle = static_cast<int32_t>(m_Frame * 37 % 6283);
        if (m_Frame % 60 == 0)
            LockstepSender::SendLockstepCmd(LockstepCmdType::SKILL_ACTIVATE, std::array{0, angle * 10});
        else
            LockstepSender::SendLockstepCmd(LockstepCmdType::MOVE_START, std::array{angle});
    }
    static std::string StateOfBattle() {
        std::string text;
        BattleHash hash;
        for (const BattleHash::FieldHash& field : hash.Read())
            text += std::string(field.kind) + "." + std::string(field.field) + " " +
                    std::to_string(field.hash) + "\n";
        return text;
    }

    bool IsOnLobbyScene() const override { return m_Scene == Scene::LOBBY; }
    bool IsOnBattleScene() const override { return m_Scene == Scene::BATTLE; }
    void EnableNextSceneActivation() override {
        m_Scene = Scene::BATTLE;
        RoomMsgSender::SendClientEnter();
    }
    float DeltaTime() const override { return m_Delta; }
    float RealtimeSinceStartup() const override {
        const std::chrono::duration<float> time = SteadyClock::now() - m_Start;
        return time.count() * 0.066f / std::chrono::duration<float>(TURN_TIME).count();
    }

    int32_t m_UserId;
    Scene m_Scene = Scene::LOBBY;
    uint32_t m_Frame = 0;
    SteadyClock::time_point m_Start = SteadyClock::now();
    float m_Now = 0, m_Delta = 0;
};

// Relays what the players do, turn by turn.
class TurnServer {
public:
    int32_t Port() const { return m_Server.Port(); }

    void Serve() {
        m_Server.Serve();
        while (const auto message = m_Server.Take())
            Answer(*message);
        if (m_IsStarted && m_Turns.size() <= LAST_TURN && SteadyClock::now() >= m_NextTurn)
            EndTurn();
    }
    void CutOff(int32_t userId) {
        for (auto& [peer, user] : m_Users)
            if (user.id == userId) {
                user = {};
                enet_peer_disconnect(peer, 0);
            }
    }
    uint32_t Turn() const { return static_cast<uint32_t>(m_Turns.size()); }
    int32_t ConnectCount() const { return m_Server.ConnectCount(); }
    const std::map<int32_t, std::string>& States() const { return m_States; }
    const std::map<int32_t, int32_t>& CommandCounts() const { return m_CommandCounts; }

private:
    struct User {
        int32_t id = 0;
        bool isFollowing = false; // gets each turn as it ends
    };

    void Answer(const BattleServer::Message& message) {
        int32_t id;
        const AnyMessage read = Kestlow::Serialize::DecodeClientBattleCSharpMessage(message.payload, id);
        User& user = m_Users[message.from];
        if (const auto* hello = read.As<Msg_ShakeHands>()) {
            user = {static_cast<int32_t>(hello->AuthKey), false};
            m_Server.Send(message.from, Msg_ShakeHandsRet());
        } else if (const auto* ping = read.As<Msg_Ping>()) {
            m_Server.Send(message.from, Msg_Pong{{}, ping->SendPingTime, 0});
        } else if (read.As<Msg_Client2Battle_RequestBattleInfo>()) {
            m_Server.Send(message.from, OnlineBattleInfo(BATTLE, user.id, 12, 3, m_IsStarted));
        } else if (read.As<Msg_Client2Battle_LoadingFinish>()) {
            m_Server.Send(message.from, Msg_Battle2Client_AllUsersLoadingFinished());
        } else if (read.As<Msg_Client2Battle_ClientEnter>()) {
            Enter(message.from, user);
        } else if (const auto* command = read.As<Msg_Client2Battle_SingleLockStepAction>()) {
            ++m_CommandCounts[user.id];
            m_Commands.push_back({{}, user.id, command->CmdType, command->CmdParams});
        } else if (const auto* lost = read.As<Msg_Client2Battle_ReconnectLockstep>()) {
            SendTurns(message.from, lost->CurReceiveTurnId + 1);
            user.isFollowing = true;
        } else if (const auto* state = read.As<Msg_Client2Battle_LuaMessage>()) {
            m_States[user.id] = state->Msg;
        }
    }
    // The first two begin together.
    void Enter(ENetPeer* peer, User& user) {
        m_Entered.push_back(peer);
        if (m_Entered.size() < 2)
            return;
        if (!std::exchange(m_IsStarted, true))
            for (ENetPeer* first : m_Entered) {
                m_Server.Send(first, Msg_Battle2Client_AllUsersEnter());
                m_Users[first].isFollowing = true;
            }
        else
            m_Server.Send(peer, Msg_Battle2Client_AllUsersEnter());
        if (!user.isFollowing)
            SendTurns(peer, 0);
        user.isFollowing = true;
    }
    void EndTurn() {
        m_NextTurn = SteadyClock::now() + TURN_TIME;
        m_Turns.push_back({{}, Turn(), std::exchange(m_Commands, {})});
        for (const auto& [peer, user] : m_Users)
            if (user.isFollowing)
                SendTurns(peer, Turn() - 1);
    }
    void SendTurns(ENetPeer* to, uint32_t first) {
        constexpr size_t MOST = 200;
        for (size_t next = first; next < m_Turns.size(); next += MOST) {
            Msg_Battle2Client_LockStepAction message;
            const size_t end = std::min(next + MOST, m_Turns.size());
            message.Locksteps.assign(m_Turns.begin() + static_cast<ptrdiff_t>(next),
                                     m_Turns.begin() + static_cast<ptrdiff_t>(end));
            message.TargetId = next + MOST < m_Turns.size() ? Turn() - 1 : 0;
            m_Server.Send(to, message);
        }
    }

    BattleServer m_Server;
    std::map<ENetPeer*, User> m_Users;
    std::vector<ENetPeer*> m_Entered;
    std::vector<Msg_LockStepActions> m_Turns;
    std::vector<Msg_LockStepAction> m_Commands; // of the turn that goes on
    std::map<int32_t, std::string> m_States;    // by user, as is the next
    std::map<int32_t, int32_t> m_CommandCounts;
    SteadyClock::time_point m_NextTurn;
    bool m_IsStarted = false;
};

pid_t StartPlayer(int32_t userId, int32_t port) {
    const pid_t child = fork();
    if (child != 0)
        return child;
    try {
        BundledAssets assets;
        Player(userId).Fight(port);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "player %d: %s\n", userId, error.what());
    }
    _exit(1);
}

// One of them loses his connection, one comes when the battle has long begun, and the network is a bad one.
TEST(OnlineBattleTest, EveryClientComputesTheSameBattle) {
    TurnServer server;
    LossyRelay relay(server.Port(), 0.03, 10);
    std::vector<pid_t> players = {StartPlayer(1, relay.Port()), StartPlayer(2, relay.Port())};
    const auto end = SteadyClock::now() + std::chrono::seconds(90);
    bool isCut = false;
    while (server.States().size() < 3 && SteadyClock::now() < end) {
        relay.Serve();
        server.Serve();
        if (server.Turn() >= 200 && players.size() < 3)
            players.push_back(StartPlayer(3, relay.Port()));
        if (server.Turn() >= 400 && !std::exchange(isCut, true))
            server.CutOff(2);
        std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    for (pid_t player : players) {
        kill(player, SIGKILL);
        waitpid(player, nullptr, 0);
    }
    ASSERT_EQ(server.States().size(), 3u) << "at turn " << server.Turn();
    EXPECT_GE(server.ConnectCount(), 4);
    EXPECT_EQ(server.CommandCounts().size(), 3u);
    EXPECT_EQ(server.States().at(1), server.States().at(2));
    EXPECT_EQ(server.States().at(1), server.States().at(3));
}

} // namespace
} // namespace client
