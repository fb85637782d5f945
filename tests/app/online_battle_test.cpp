/*
 * Runs one lockstep battle among three client processes and checks that they all reach the same
 * state. The fixture opens a battle room and a lossy relay in the test's process and forks a child
 * for each player. A child connects through the relay, plays up to the last turn and writes the
 * hashes of its battle to a file. Meanwhile the parent keeps relay and server going until three
 * files exist, then compares them as text. After the fork the processes meet only over sockets and
 * in the shared folder.
 */
#include "online_battle_info.h"

#include "app/bundled_scripts.h"
#include "battle/battle_files.h"
#include "battle/battle_hash.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/lockstep/lockstep_manager.h"
#include "battle/flow/lockstep/lockstep_sender.h"
#include "battle/script_access.h"
#include "bridge/bridge.h"
#include "config/settings/global_config.h"
#include "engine/assets/bundled_assets.h"
#include "event/async_show_center.h"
#include "local_server/battles/battle_rooms.h"
#include "net/net_work_manager.h"
#include "net/room/online_battle_host.h"
#include "net/room/room_msg_sender.h"
#include "protocol/security_helper.h"
#include "script/lua_manager.h"
#include "support/lossy_relay.h"
#include "support/other_program.h"

#include <csignal>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <sstream>
#include <sys/wait.h>
#include <thread>

namespace client {
namespace {

using SteadyClock = std::chrono::steady_clock;

constexpr uint32_t LAST_TURN = 1200;
constexpr auto TURN_TIME = std::chrono::milliseconds(2); // real time; the battle's is 33 times as fast
constexpr int32_t BATTLE = 12;

// One client in a process of its own, with a player who runs about and strikes.
class Player : private NetHost, private OnlineBattleHost {
public:
    Player() {
        ExposeBattle();
        ExposeBridge();
        Singleton<LuaManager>::GetInstance()->SetSource([] { return std::make_shared<BundledScripts>(); });
        GlobalSettings settings;
        const bool isLoaded = BattleFiles::Load(settings);
        // The settings are handed over before isLoaded is looked at. If the tables failed, the ||
        // below skips the scripts, and the exception ends the process in Play.
        GlobalConfig::Use(std::move(settings));
        Ombrevin::SecurityHelper::SetKey("abcdefghijklmnopqrstuvwxyz0123");
        if (!isLoaded || !Singleton<LuaManager>::GetInstance()->LoadFile())
            throw std::runtime_error("the tables or the scripts can't be read");
        LockstepManager::Instance().Init();
        NetWorkManager::Instance().Init();
    }

    // Until the last turn, whose state goes into the file.
    void Fight(int32_t port, uint32_t key, const std::string& stateFile) {
        NetWorkManager::Instance().StartConnectBattleServer("127.0.0.1", port, key);
        for (bool isTold = false; !isTold;) {
            Frame();
            // The copy scene id turns to BATTLE once the server's battle info has come. LoadScene
            // leaves LOBBY at once, so this happens a single time.
            if (m_Scene == Scene::LOBBY && CombatManager::Instance().CurBattleCopySceneId() == BATTLE)
                LoadScene();
            // The count rises only in the battle scene, because && stops before it elsewhere.
            if (m_Scene == Scene::BATTLE && ++m_Frame % 20 == 0)
                GiveCommand();
            // CutOff clears the flag first, so the connection is cut once, about a third of the
            // way through the 1200 turns.
            if (m_IsCutOff && LockstepManager::Instance().CurReceiveTurnId() > 400)
                CutOff();
            // The room deals no turn after LAST_TURN, so the equality can't be jumped over.
            // Running on until the process id is past 1200 makes every client take its hashes
            // after the same turn, however many it still held back.
            if (LockstepManager::Instance().CurReceiveTurnId() == LAST_TURN) {
                // A few turns are still kept in reserve.
                while (LockstepManager::Instance().CurProcessTurnId() <= LAST_TURN)
                    LockstepManager::Instance().RunTurn();
                // The stream is a temporary, flushed and closed at the end of this statement. The
                // parent waits for the final name to exist, so the rename shows it a whole file
                // and never half of one.
                std::ofstream(stateFile + ".part") << StateOfBattle();
                std::filesystem::rename(stateFile + ".part", stateFile);
                isTold = true;
            }
        }
        for (int32_t i = 0; i < 3000; ++i) // until the test ends this process
            Frame();
    }

    bool m_IsCutOff = false; // in the middle

private:
    enum class Scene { LOBBY, LOADING, BATTLE };

    // One frame: the delta is settled before the updates, so whatever asks for DeltaTime in them
    // gets this frame's value, in battle time.
    void Frame() {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        const float now = RealtimeSinceStartup();
        m_Delta = now - std::exchange(m_Now, now);
        NetWorkManager::Instance().Update();
        LockstepManager::Instance().Update();
        Singleton<AsyncShowCenter>::GetInstance()->CleanUp(); // nobody looks
    }
    void LoadScene() {
        // Nothing is really loaded, so the client reports itself finished at once. The scene stays
        // LOADING until EnableNextSceneActivation is called.
        m_Scene = Scene::LOADING;
        Singleton<LuaManager>::GetInstance()->StartBattle();
        LockstepManager::Instance().PreStartLockstep();
        RoomMsgSender::SendLoadingFinished();
    }
    void CutOff() {
        m_IsCutOff = false;
        NetWorkManager::Instance().PauseBattleNetClient();
        // The client goes on updating without a line for at least 100 ms, which at 2 ms a turn is
        // some 50 turns that it has to catch up on afterwards.
        for (int32_t i = 0; i < 100; ++i)
            Frame();
        NetWorkManager::Instance().ResumeBattleNetClient();
    }
    void GiveCommand() {
        // At frame 20 the angle is 740, at frame 180 it is 6660 % 6283 = 377. Two commands of
        // three are moves, each third one a skill: frame 60 sends 2220 * 10.
        const int32_t angle = static_cast<int32_t>(m_Frame * 37 % 6283);
        if (m_Frame % 60 == 0)
            LockstepSender::SendLockstepCmd(LockstepCmdType::SKILL_ACTIVATE, std::array{0, angle * 10});
        else
            LockstepSender::SendLockstepCmd(LockstepCmdType::MOVE_START, std::array{angle});
    }
    static std::string StateOfBattle() {
        // One line for each field, so that a failed comparison shows which fields drifted apart.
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
        // The factor is 0.066 / 0.002 = 33, so 2 ms of real time pass as 66 ms in the battle.
        return time.count() * 0.066f / std::chrono::duration<float>(TURN_TIME).count();
    }

    Scene m_Scene = Scene::LOBBY;
    uint32_t m_Frame = 0;
    SteadyClock::time_point m_Start = SteadyClock::now();
    float m_Now = 0, m_Delta = 0;
};

// One battle on this machine, with the clients' last words in a folder.
class OnlineBattleTest : public testing::Test {
protected:
    OnlineBattleTest() {
        // Play never returns, so a process started with these words becomes a player here and
        // neither opens a room nor reaches the test's body.
        if (const char* words = std::getenv(JOIN)) // another build's test wants one more player
            Play(words);
        std::string pattern = std::filesystem::temp_directory_path() / "online_battle_XXXXXX";
        m_Folder = mkdtemp(pattern.data());
        BattleRoom::Info info;
        info.battleId = BATTLE;
        info.users = OnlineBattleInfo(BATTLE, 1, 12, 3, false).Users;
        info.turnTime = TURN_TIME;
        info.turnCount = LAST_TURN + 1;
        info.loadingTime = std::chrono::milliseconds(0); // whoever comes first begins
        m_Room = &m_Server.Open(std::move(info));
    }
    ~OnlineBattleTest() override {
        // The players are killed and waited for before the folder goes, so none can still write
        // into it and none is left as a zombie.
        for (pid_t player : m_Players) {
            kill(player, SIGKILL);
            waitpid(player, nullptr, 0);
        }
        std::filesystem::remove_all(m_Folder);
    }

    void StartPlayer() {
        const size_t place = m_Players.size();
        std::ostringstream words;
        // Play reads these words back in the same order. The place picks the user's key and the
        // state file's name, and the player at place 1 is the one who gets cut off.
        words << m_Relay.Port() << " " << m_Room->GetInfo().users[place].AuthKey << " " << (place == 1) << " "
              << StateOf(place);
        m_Players.push_back(fork());
        if (m_Players.back() != 0)
            return;
#ifdef ORDINARY_BUILD // whose client is for another processor
        // The other program runs this same fixture, whose constructor finds the words under JOIN.
        // Its temporary directory lies in our folder and so is removed with it.
        if (place == 2) {
            setenv("TMPDIR", m_Folder.c_str(), true);
            setenv(JOIN, words.str().c_str(), true);
            Become({ORDINARY_BUILD "/src/app_tests", "--gtest_filter=OnlineBattleTest.*"});
        }
#endif
        Play(words.str());
    }
    [[noreturn]] static void Play(const std::string& words) {
        try {
            int32_t port = 0;
            uint32_t key = 0;
            std::string stateFile;
            BundledAssets assets;
            Player player;
            std::istringstream(words) >> port >> key >> player.m_IsCutOff >> stateFile;
            player.Fight(port, key, stateFile);
        } catch (const std::exception& error) {
            std::fprintf(stderr, "player %s: %s\n", words.c_str(), error.what());
        }
        // A forked child must not return into the test runner: its copy of the fixture would kill
        // the other players and delete the folder they share.
        _exit(1);
    }
    std::string StateOf(size_t place) const { return m_Folder + "/" + std::to_string(place); }
    std::string ReadState(size_t place) const {
        std::ifstream file(StateOf(place));
        // A file that is missing reads as an empty string.
        return {std::istreambuf_iterator<char>(file), {}};
    }
    void Serve() {
        m_Relay.Serve();
        m_Server.Serve();
        std::this_thread::sleep_for(std::chrono::microseconds(200));
    }

    static constexpr const char* JOIN = "JOIN_ONLINE_BATTLE";

    std::string m_Folder;
    BattleRooms m_Server{"127.0.0.1"};
    const BattleRoom* m_Room = nullptr;
    // The relay asks the server for its port, so m_Server has to be declared before it.
    LossyRelay m_Relay{m_Server.Port(), 0.03, 10};
    std::vector<pid_t> m_Players;
};

// One of them loses his connection, one comes when the battle has long begun, and the network is a bad one.
TEST_F(OnlineBattleTest, EveryClientComputesTheSameBattle) {
    StartPlayer();
    StartPlayer();
    const auto areDone = [&] {
        for (size_t i = 0; i < 3; ++i)
            if (!std::filesystem::exists(StateOf(i)))
                return false;
        return true;
    };
    // 1201 turns of 2 ms take about 2.4 seconds, so the limit is reached only when a client is
    // stuck or dead.
    for (const auto end = SteadyClock::now() + std::chrono::seconds(90);
         !areDone() && SteadyClock::now() < end;) {
        Serve();
        if (m_Room->TurnCount() >= 200 && m_Players.size() < 3)
            StartPlayer();
    }
    ASSERT_TRUE(areDone()) << "at turn " << m_Room->TurnCount();
    // Without this, three empty files would count as equal.
    EXPECT_NE(ReadState(0), "");
    EXPECT_EQ(ReadState(0), ReadState(1));
    EXPECT_EQ(ReadState(0), ReadState(2));
}

} // namespace
} // namespace client
