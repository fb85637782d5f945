// The game as people meet it: real clients and the server that ./play starts, with touches alone.

#include "application_fixture.h"

#include "app/client_data.h"
#include "app/procedure/game_procedure.h"
#include "app/procedure/scene_manager.h"
#include "app/touches/battle_thumbs.h"
#include "battle/battle_hash.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/lockstep/lockstep_manager.h"
#include "config/settings/global_config.h"
#include "core/build_config.h"
#include "core/clock.h"
#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "files/file_helper.h"
#include "lobby/user_account_data.h"
#include "lobby/user_game_data.h"
#include "net/lobby/lobby_msg_sender.h"
#include "net/net_work_manager.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_touch_camera.h"

#include <csignal>
#include <filesystem>
#include <fstream>
#include <sys/wait.h>
#include <unistd.h>

namespace client {
namespace {

using SteadyClock = std::chrono::steady_clock;

// Draws nothing but the pictures that are asked for: PLAYED_PICTURES names their folder, PLAYED_SIZE another
// size of the screen, as in 800x480.
class Eyes : public Display {
public:
    Eyes() {
        int32_t width = 1280, height = 720;
        if (const char* size = std::getenv("PLAYED_SIZE"))
            std::sscanf(size, "%dx%d", &width, &height);
        if (const char* folder = std::getenv("PLAYED_PICTURES")) {
            m_Folder = folder;
            m_Window.emplace(WindowOptions{"", width, height, false, true});
        } else {
            Screen::SetSize(width, height);
        }
        Engine::SetDisplay(this);
    }
    ~Eyes() override { Engine::SetDisplay(nullptr); }

    void ReadInput() override { m_Headless.ReadInput(); }
    void Draw() override {
        if (m_IsOpen)
            m_Window->Draw();
        else
            m_Headless.Draw();
    }
    void Look(const std::string& name) {
        if (!m_Window)
            return;
        m_IsOpen = true;
        Engine::RunFrame(); // some things are only made for who looks
        Engine::RunFrame();
        m_Window->Capture([&](const Image& picture) {
            std::ofstream(m_Folder + "/" + name + ".png", std::ios::binary) << picture.EncodePng();
        });
        Engine::RunFrame();
        m_IsOpen = false;
    }

private:
    std::string m_Folder;
    std::optional<Window> m_Window;
    HeadlessDisplay m_Headless;
    bool m_IsOpen = false;
};

// Somebody with a phone of his own, in a process of his own.
class Person : public ApplicationFixture {
public:
    Person(const std::string& name, const std::string& folder, const std::string& server) : m_Name(name) {
        Clock::SetFixedDelta(1.0f / 30);
        GameSetting::ElapsedLimitTime = 1000; // nothing waits because the machine is slow
        FileRoots roots = FileHelper::Roots();
        roots.persistentDataPath = folder + "/" + name;
        roots.temporaryCachePath = folder + "/" + name + "/cache";
        FileHelper::SetRoots(roots);
        BuildConfig::SetServerEntryUrl(server);
        ClientData::PrepareScripts();
        m_Eyes.emplace();
        SetUp();
    }
    ~Person() override {
        TearDown();
        m_Eyes.reset();
    }
    void TestBody() override {}

    // Nothing after it would make sense without.
    template <typename F>
    void WaitFor(const std::string& what, F isTrue) {
        if (!Until(isTrue)) {
            Look("stuck");
            throw std::runtime_error(m_Name + " waits for " + what + " in vain: " + m_Errors.Take());
        }
    }

    // Presses it, and once more when nothing has come of it after some time. Of several, the one of that
    // number.
    template <typename F>
    void Tap(const char* name, F isDone, size_t number = 0) {
        WaitFor(std::string(name) + " to show", [&] { return PlaceOf(name, number).x >= 0; });
        Frames(20);
        Look(name);
        for (int32_t tries = 0; tries < 5 && !isDone(); ++tries) {
            if (const Vector2 place = PlaceOf(name, number); place.x >= 0) {
                Input::OnTouch(FINGER, TouchPhase::BEGAN, place);
                Frames(2);
                Input::OnTouch(FINGER, TouchPhase::ENDED, place);
            }
            constexpr std::chrono::seconds PATIENCE{5};
            for (const auto end = SteadyClock::now() + PATIENCE; !isDone() && SteadyClock::now() < end;)
                Frames(1);
        }
        if (!isDone()) {
            Look("stuck");
            throw std::runtime_error(std::string(name) + " does nothing: " + m_Errors.Take());
        }
    }
    void Look(const std::string& what) {
        m_Eyes->Look(m_Name + "-" + std::to_string(10 + m_LookCount++) + "-" + what);
    }
    static bool IsThere(const char* name, size_t number = 0) { return Find(name, number) != nullptr; }
    // In place of what stands in the field.
    void Write(const char* field, const char* text) {
        Tap(field, &Input::IsTyping);
        Press(KeyCode::END);
        constexpr int32_t MOST_LETTERS = 20;
        for (int32_t i = 0; i < MOST_LETTERS; ++i)
            Press(KeyCode::BACKSPACE);
        Input::OnText(text);
        Frames(1);
        Press(KeyCode::RETURN);
    }

    void ComeForTheFirstTime() {
        WaitFor("the launch", &ProcedureState_Launch::IsSuccess);
        Tap("English", [] { return !IsThere("LanguagePanel"); });
        Tap("Enter", [] { return IsThere("RegisterPanel"); });
        Tap("Me", [] { return UserAccountData::IsLogin(); });
        if (GlobalConfig::IsOpenCombatGuide())
            SkipLesson();
        Tap("Ember valley", [] { return IsThere("The mist"); });
        Tap("The mist", [] { return !IsThere("Ember valley"); });
    }
    // It has a test of its own. Newcomers are led there, and may go.
    void SkipLesson() {
        WaitFor("the lesson", &CombatUtil::IsStatusOpen);
        Tap("Skip", [] { return IsThere("OK"); });
        Tap("OK", &IsInLobby);
        Frames(60);
    }
    void GoIntoBattle() {
        Tap("Fight", [] { return SceneManager::Instance().IsOnLoadingScene() || IsThere("MatchPanel"); });
        Frames(30);
        Look("match");
        WaitFor("a match", [] { return SceneManager::Instance().IsOnLoadingScene(); });
        Look("loading");
        WaitFor("the battle", &CombatUtil::IsStatusOpen);
        EXPECT_TRUE(CombatUtil::IsNeedOnLine());
    }
    // With two thumbs, until it is so.
    template <typename F>
    void Fight(F isDone) {
        constexpr uint32_t MOST_TURNS = 9000, BETWEEN_LOOKS = 450;
        uint32_t nextLook = 60;
        while (!isDone() && Turn() < MOST_TURNS && SceneManager::Instance().IsOnBattleScene()) {
            m_Thumbs.Play(Clock::Time());
            Frames(1);
            if (Turn() >= nextLook) {
                Look("turn" + std::to_string(Turn()));
                nextLook = Turn() + BETWEEN_LOOKS;
            }
        }
    }
    static uint32_t Turn() { return LockstepManager::Instance().CurProcessTurnId(); }
    static bool HasResult() { return IsThere("BattleResultPanel"); }
    static bool IsInLobby() { return SceneManager::Instance().IsOnLobbyScene(); }

    void LeaveBattle() {
        Press(KeyCode::ESCAPE);
        Tap("OK", &IsInLobby);
        Frames(30);
        Look("lobby");
    }
    void GoBack() {
        Frames(30);
        Look("result");
        Tap("Back", &IsInLobby);
        Frames(30);
        Look("lobby");
    }

private:
    static constexpr int64_t FINGER = 9;

    static void Press(KeyCode key) {
        for (const bool isDown : {true, false}) {
            Input::OnKey(key, isDown);
            Frames(1);
        }
    }
    // By its name, or by what is written on it.
    static const Node* Find(const char* name, size_t number) {
        std::vector<const Node*> named, labelled;
        for (const std::vector<Node*>& tops : {NodeTree::SceneNodes(), NodeTree::LastingNodes()})
            for (Node* top : tops) {
                if (top->IsActive())
                    Collect(*top, name, named);
                for (const UILabel* label : top->GetComponentsBelow<UILabel>())
                    if (label->GetText() == name)
                        labelled.push_back(label->GetNode());
            }
        named.insert(named.end(), labelled.begin(), labelled.end());
        return number < named.size() ? named[number] : nullptr;
    }
    static void Collect(const Node& node, std::string_view name, std::vector<const Node*>& found) {
        if (node.Name() == name)
            found.push_back(&node);
        for (const Node* child : node.Children())
            if (child->IsActive())
                Collect(*child, name, found);
    }
    static Vector2 PlaceOf(const char* name, size_t number) {
        const Node* node = Find(name, number);
        const Camera* camera = UITouchCamera::CurrentCamera();
        if (!node || !camera)
            return {-1, -1};
        const Vector3 point = camera->WorldToScreen(node->Position());
        return {point.x, point.y};
    }

    std::string m_Name;
    std::optional<Eyes> m_Eyes;
    BattleThumbs m_Thumbs;
    int32_t m_LookCount = 0;
};

class PlayedTest : public testing::Test {
protected:
    PlayedTest() {
        std::string pattern = std::filesystem::temp_directory_path() / "played_XXXXXX";
        m_Folder = mkdtemp(pattern.data());
    }
    ~PlayedTest() override {
        Kill(m_Friend);
        Kill(m_Server);
        std::filesystem::remove_all(m_Folder);
    }

    // The program itself.
    void StartServer(std::vector<std::string> options) {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        options.insert(options.begin(), {FileHelper::Roots().dataPath + "/local_server", "--players",
                                         m_Folder + "/players.json", "--port", std::to_string(m_Port)});
        m_Server = fork();
        if (m_Server == 0) {
            dup2(ends[1], STDOUT_FILENO);
            std::vector<char*> arguments;
            for (std::string& option : options)
                arguments.push_back(option.data());
            arguments.push_back(nullptr);
            execv(arguments[0], arguments.data());
            _exit(1);
        }
        close(ends[1]);
        char text[16] = {};
        ASSERT_GT(read(ends[0], text, sizeof text - 1), 0) << "the server doesn't start";
        close(ends[0]);
        m_Port = std::atoi(text);
    }
    static void Kill(pid_t& child) {
        if (child > 0) {
            kill(child, SIGKILL);
            waitpid(child, nullptr, 0);
        }
        child = 0;
    }

    std::string m_Folder;
    int32_t m_Port = 0; // free at first, and then always the same
    pid_t m_Server = 0, m_Friend = 0;
};

constexpr uint32_t LAST_TURN = 1500;

// To the last turn, which the server ends. The state of the battle then.
uint64_t FightTogether(Person& person, bool isCutOff) {
    LockstepManager& lockstep = LockstepManager::Instance();
    person.Fight([&] {
        if (Person::Turn() >= LAST_TURN / 2 && std::exchange(isCutOff, false)) {
            NetWorkManager::Instance().OnApplicationPause(true); // somebody calls
            for (const auto end = SteadyClock::now() + std::chrono::seconds(1); SteadyClock::now() < end;)
                Engine::RunFrame();
            NetWorkManager::Instance().OnApplicationPause(false);
        }
        return lockstep.CurReceiveTurnId() >= LAST_TURN - 1;
    });
    while (Person::Turn() < LAST_TURN) // a few are still kept in reserve
        lockstep.RunTurn();
    return BattleHash::Total(BattleHash().Read());
}

// Comes when the sign is there, and leaves a word of how the battle stood at its end.
void BeAFriend(const std::string& folder, const std::string& server) {
    while (!std::filesystem::exists(folder + "/come"))
        usleep(10000);
    Person person("friend", folder, server);
    person.ComeForTheFirstTime();
    std::ofstream(folder + "/there").flush();
    person.GoIntoBattle();
    const uint64_t hash = FightTogether(person, true);
    std::ofstream(folder + "/word.part") << hash;
    std::filesystem::rename(folder + "/word.part", folder + "/word");
}

TEST_F(PlayedTest, FromTheFirstStartToABattleWithAFriend) {
    StartServer({"--turn-time", "2", "--tribes", "8"});
    const std::string server = "127.0.0.1:" + std::to_string(m_Port);
    m_Friend = fork();
    if (m_Friend == 0) {
        try {
            BeAFriend(m_Folder, server);
        } catch (const std::exception& error) {
            std::fprintf(stderr, "%s\n", error.what());
        }
        _exit(0);
    }

    Person person("player", m_Folder, server);
    person.ComeForTheFirstTime();
    person.GoIntoBattle();
    person.Fight(&Person::HasResult);
    person.WaitFor("the result", &Person::HasResult);
    person.GoBack();
    const int32_t gold = UserGameData::Instance().Gold;
    EXPECT_GT(gold, 0);

    // The server fails, and remembers all the same.
    Kill(m_Server);
    person.Tap("OK", [] { return !UserAccountData::IsLogin(); });
    StartServer({"--turn-time", "3", "--turns", std::to_string(LAST_TURN)});
    person.Tap("Enter", &UserAccountData::IsLogin);
    EXPECT_EQ(UserGameData::Instance().Gold, gold);

    std::ofstream(m_Folder + "/come").flush();
    person.WaitFor("the friend", [&] { return std::filesystem::exists(m_Folder + "/there"); });
    person.GoIntoBattle();
    const uint64_t hash = FightTogether(person, false);
    person.WaitFor("the friend's word", [&] { return std::filesystem::exists(m_Folder + "/word"); });
    uint64_t word = 0;
    std::ifstream(m_Folder + "/word") >> word;
    EXPECT_EQ(word, hash);

    // Whoever leaves has what he earned until then, and what it completes.
    person.LeaveBattle();
    person.WaitFor("the pay", [&] { return UserGameData::Instance().Gold > gold; });
    person.Tap("Goals", [] { return Person::IsThere("MissionsScreen"); });
    const char* FIRST_BATTLE = "1/1";
    person.WaitFor("a goal that is reached", [&] { return Person::IsThere(FIRST_BATTLE); });
    while (Person::IsThere(FIRST_BATTLE)) {
        person.Tap("Take", [] { return Person::IsThere("You gained"); });
        person.Tap("OK", [] { return !Person::IsThere("You gained"); });
    }
    person.Look("goals");
}

// Somebody's telephone dies in a battle. It leads him back there, with all he had.
TEST_F(PlayedTest, WhoIsTornOutOfABattleFindsBack) {
    StartServer({"--turn-time", "5", "--tribes", "8"});
    const auto liveUntilKilled = [&](auto life) {
        m_Friend = fork();
        if (m_Friend == 0) {
            try {
                Person person("player", m_Folder, "127.0.0.1:" + std::to_string(m_Port));
                life(person);
                kill(getpid(), SIGKILL);
            } catch (const std::exception& error) {
                std::fprintf(stderr, "%s\n", error.what());
            }
            _exit(1);
        }
        int status = 0;
        waitpid(std::exchange(m_Friend, 0), &status, 0);
        EXPECT_TRUE(WIFSIGNALED(status));
    };
    constexpr uint32_t TURN = 200;
    liveUntilKilled([](Person& person) {
        person.ComeForTheFirstTime();
        person.GoIntoBattle();
        person.Fight([] { return Person::Turn() > TURN; });
    });
    liveUntilKilled([](Person& person) {
        person.WaitFor("the launch", &ProcedureState_Launch::IsSuccess);
        person.Tap("Enter", &UserAccountData::IsLogin);
        person.WaitFor("the battle", [] { return CombatUtil::IsStatusOpen() && Person::Turn() > TURN; });
    });
}

// Each of the lobby's screens does what it offers.
TEST_F(PlayedTest, TheLobbyKeepsItsWord) {
    const char* PASSWORD = "flint";
    setenv("CLIENT_GM_PASSWORD", PASSWORD, true);
    StartServer({});
    Person person("guest", m_Folder, "127.0.0.1:" + std::to_string(m_Port));
    person.ComeForTheFirstTime();
    const UserGameData& me = UserGameData::Instance();
    const auto is = [](const char* name) { return [name] { return Person::IsThere(name); }; };
    const auto isGone = [](const char* name) { return [name] { return !Person::IsThere(name); }; };
    const auto isLess = [](const int32_t& purse) {
        return [&purse, before = purse] { return purse < before; };
    };

    constexpr int32_t SHELLS = 10001, CRYSTALS = 10002, STONE_CARD = 20001, DOUBLE = 40002;
    for (const auto& [item, count] : {std::pair(SHELLS, 9000), {CRYSTALS, 900}, {STONE_CARD, 5}, {DOUBLE, 2}})
        LobbyMsgSender::SendAddItemMessage(item, count, PASSWORD);
    person.Tap("OK", [&] { return me.Gold > 9000 && !Person::IsThere("You gained"); });

    person.Tap("Goals", is("MissionsScreen"));
    person.Tap("Take", is("You gained")); // today's gift
    person.Tap("OK", isGone("You gained"));
    person.Tap("Back", isGone("MissionsScreen"));

    person.Tap("Cards", is("CardsScreen"));
    person.Tap("Improve", isLess(me.Gold));
    person.WaitFor("a better card", is("Level 2"));
    person.Tap("Not found", is("Make"));
    person.Tap("Make", isLess(me.CardFragment));
    person.Tap("Carry", is("Carried"));
    person.Tap("Words", is("WordsScreen"));
    person.Tap("Back", isGone("WordsScreen"), 1);
    person.Tap("Back", isGone("CardsScreen"));

    person.Tap("Bag", is("BackpackScreen"));
    person.Tap("Open", is("BoxOpening"));
    person.Tap("Take", isGone("BoxOpening"));
    person.Tap("Double experience", is("Use"));
    person.Tap("Use", is("You have 1"));
    person.Tap("Sell 60", is("OK"));
    person.Tap("OK", [&, before = me.Gold] { return me.Gold > before; });
    person.Tap("Tied boxes", is("Empty"));
    person.Tap("Shop", is("Buy"));
    person.Tap("Buy", isLess(me.Gold));
    person.Tap("Back", isGone("BackpackScreen"));

    person.Tap("Tribes", is("TribesScreen"));
    person.Tap("Wind tribe", is("Recruit"));
    person.Tap("Recruit", isLess(me.Diamond));
    person.Tap("Lead them", is("Yours"));
    person.Tap("Looks", is("Plain clothes"));
    person.Tap("Antlers", is("Get it"));
    person.Tap("Get it", isLess(me.Gold));
    person.Tap("Wear it", isGone("Wear it"));
    person.Tap("Back", isGone("TribesScreen"));

    person.Tap("Player", is("ProfileScreen"));
    person.Write("Rename", "Flint");
    person.Tap("OK", [&] { return !Person::IsThere("OK"); });
    const char* CHOICE = "Choice(Clone)";
    person.Tap("Heads", is("Choices"));
    person.Tap(
        CHOICE, [&, before = me.IconId] { return me.IconId != before; }, 2);
    person.Tap("Frames", [&] { return !Person::IsThere(CHOICE, 2); }); // there are only two
    person.Tap(
        CHOICE, [&, before = me.IconBgId] { return me.IconBgId != before; }, 1);
    person.Tap("Titles", is("TagChoices"));
    person.Tap(CHOICE, is("Tag1"));
    person.Look("titled");
    person.Tap(CHOICE, isGone("Tag1"));
    person.Tap("Back", isGone("ProfileScreen"));
    person.Look("end");
}

} // namespace
} // namespace client
