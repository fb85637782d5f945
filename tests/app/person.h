/*
 * Plays the client from within a test process by touches, keys and frames, and reads what came of
 * them from the node tree and the game's own state. Person runs the application with Eyes as its
 * display; PlayedTest holds the folder, the server and the second process such a game needs.
 * Input, clock, file roots and display are global, so a process has room for one Person at a time.
 * Steps wait for a condition and throw when it doesn't come, which ends the whole course and not
 * just one check.
 */
#pragma once

#include "application_fixture.h"
#include "shared_time.h"

#include "app/client_data.h"
#include "app/procedure/scene_manager.h"
#include "app/touches/battle_thumbs.h"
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
#include "support/other_program.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_touch_camera.h"

#include <csignal>
#include <filesystem>
#include <fstream>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

namespace client {

// Draws nothing but the pictures that are asked for: PLAYED_PICTURES names their folder, PLAYED_SIZE another
// size of the screen, as in 800x480.
class Eyes : public Display {
public:
    Eyes() {
        // These stay where the text gives no number: 800x480 sets both, while 800 alone leaves the
        // height at 720.
        int32_t width = 1280, height = 720;
        if (const char* size = std::getenv("PLAYED_SIZE"))
            std::sscanf(size, "%dx%d", &width, &height);
        if (const char* folder = std::getenv("PLAYED_PICTURES")) {
            m_Folder = folder;
            m_Window.emplace(WindowOptions{"", width, height, false, true});
        } else {
            Screen::SetSize(width, height);
        }
        // The engine keeps this address until the destructor takes it back, so the object must
        // stay where it was made.
        Engine::SetDisplay(this);
    }
    ~Eyes() override { Engine::SetDisplay(nullptr); }

    // Input is read headless even when there is a window, which serves for pictures alone.
    void ReadInput() override {
        m_Time.Pass();
        m_Headless.ReadInput();
    }
    void Draw() override {
        if (m_IsOpen)
            m_Window->Draw();
        else
            m_Headless.Draw();
    }
    // Costs nothing without a window. With one it runs three frames, so the game has moved on when
    // it returns, and a condition checked before may no longer hold.
    void Look(const std::string& name) {
        if (!m_Window)
            return;
        m_IsOpen = true;
        Engine::RunFrame(); // some things are only made for who looks
        Engine::RunFrame();
        // The callback refers to the caller's name, so it has to run before this method returns;
        // the frame below, still drawn in the window, comes in between.
        m_Window->Capture([&](const Image& picture) {
            std::ofstream(m_Folder + "/" + name + ".png", std::ios::binary) << picture.EncodePng();
        });
        Engine::RunFrame();
        m_IsOpen = false;
    }

private:
    SharedTime m_Time;
    std::string m_Folder;
    std::optional<Window> m_Window;
    HeadlessDisplay m_Headless;
    // True only within Look; frames outside it are drawn headless.
    bool m_IsOpen = false;
};

// Somebody with a phone of his own, in a process of his own.
class Person : public ApplicationFixture {
public:
    // Clock, folders, server address, scripts and display are all set before SetUp starts the
    // application. At 30 frames to the second, Frames(30) is about a second of the game.
    Person(const std::string& name, const std::string& folder, const std::string& server) : m_Name(name) {
        Clock::SetFixedDelta(1.0f / 30);
        // A copy with two paths changed, so the packed data stays common while each name saves in
        // a folder of its own.
        FileRoots roots = FileHelper::Roots();
        roots.persistentDataPath = folder + "/" + name;
        roots.temporaryCachePath = folder + "/" + name + "/cache";
        FileHelper::SetRoots(roots);
        BuildConfig::SetServerEntryUrl(server);
        ClientData::PrepareScripts();
        m_Eyes.emplace();
        SetUp();
    }
    // The reverse of the constructor: the display must outlast TearDown.
    ~Person() override {
        TearDown();
        m_Eyes.reset();
    }
    // The base class demands one. Empty, it lets a Person be an ordinary object, which is why
    // SetUp and TearDown are called by hand.
    void TestBody() override {}

    using ApplicationFixture::Frames;
    std::string Errors() { return m_Errors.Take(); } // since the last call

    // Nothing after it would make sense without.
    template <typename F>
    void WaitFor(const std::string& what, F isTrue) {
        // The errors put into the message are taken out of the list, so Errors() won't give them
        // again.
        if (!Until(isTrue)) {
            Look("stuck");
            throw std::runtime_error(m_Name + " waits for " + what + " in vain and sees" + Seen() + "\n" +
                                     m_Errors.Take());
        }
    }

    // Presses it, and once more when nothing has come of it after some time. Of several, the one of that
    // number.
    template <typename F>
    void Tap(const char* name, F isDone, size_t number = 0) {
        WaitFor(std::string(name) + " to show", [&] { return PlaceOf(name, number).x >= 0; });
        Frames(20);
        Look(name);
        using SteadyClock = std::chrono::steady_clock;
        // Real time, as servers don't keep to the game's clock. Each touch gets ten seconds to
        // work: a patience of 35 seconds would allow touches at about 0, 10, 20 and 30, the last
        // still with its full wait. If isDone holds already, nothing is touched.
        for (const auto giveUp = SteadyClock::now() + PATIENCE; !isDone() && SteadyClock::now() < giveUp;) {
            // Found anew for each try, since it may have moved or gone meanwhile.
            const Vector2 place = PlaceOf(name, number);
            // A touch would land on the news instead, so they are closed first and the round
            // begins again without waiting for an answer.
            if (const Node* news = NewsOver(place)) {
                Touch(PlaceOf(*news));
                Frames(20);
                continue;
            }
            if (place.x >= 0)
                Touch(place);
            constexpr std::chrono::seconds ANSWER{10};
            for (const auto end = SteadyClock::now() + ANSWER; !isDone() && SteadyClock::now() < end;)
                Frames(1);
        }
        if (!isDone()) {
            Look("stuck");
            throw std::runtime_error(std::string(name) + " does nothing; " + m_Name + " sees" + Seen() +
                                     "\n" + m_Errors.Take());
        }
    }
    void Look(const std::string& what) {
        // Counting from 10 gives the first 90 pictures two digits, so they sort in the order they
        // were taken: Ann-10-English, then Ann-11-Enter.
        m_Eyes->Look(m_Name + "-" + std::to_string(10 + m_LookCount++) + "-" + what);
    }
    // Number 1 asks for a second match, so it is false when there is just one.
    static bool IsThere(const char* name, size_t number = 0) { return Find(name, number) != nullptr; }
    static std::string Seen() { // all texts
        std::string seen;
        for (const std::vector<Node*>& tops : {NodeTree::SceneNodes(), NodeTree::LastingNodes()})
            for (Node* top : tops)
                for (const UILabel* label : top->GetComponentsBelow<UILabel>())
                    seen += " \"" + label->GetText() + "\"";
        return seen;
    }
    // In place of what stands in the field.
    void Write(const char* field, const char* text) {
        // Keys go to whichever field has the focus, so typing has to have begun before the first
        // of them.
        Tap(field, &Input::IsTyping);
        Press(KeyCode::END);
        // The field is cleared from its end, so a text of more than twenty letters would keep its
        // beginning. Presses beyond a shorter text have nothing left to delete.
        constexpr int32_t MOST_LETTERS = 20;
        for (int32_t i = 0; i < MOST_LETTERS; ++i)
            Press(KeyCode::BACKSPACE);
        Input::OnText(text);
        Frames(1);
        Press(KeyCode::RETURN);
    }

    // The condition of each tap is the sign that the next screen is ready, so the steps depend on
    // their order.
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
        // The match may be found before the panel is ever seen, so having left the lobby counts as
        // well.
        Tap("Fight", &IsCalling);
        Frames(30);
        Look("match");
        WaitForBattle();
        EXPECT_TRUE(CombatUtil::IsNeedOnLine());
    }
    void WaitForBattle() {
        WaitFor("a match", &IsOnTheWay);
        Look("loading");
        WaitFor("the battle", &CombatUtil::IsStatusOpen);
    }
    // With two thumbs, until it is so.
    template <typename F>
    void Fight(F isDone) {
        // Pictures come at turn 60 and then 450 turns after the last: 510, 960 and so on. Since
        // turns can pass several to a frame, one taken at 512 puts the next at 962.
        constexpr uint32_t MOST_TURNS = 9000, BETWEEN_LOOKS = 450;
        using SteadyClock = std::chrono::steady_clock;
        uint32_t nextLook = 60, lastTurn = 0;
        SteadyClock::time_point lastTurnAt = SteadyClock::now();
        // It also ends, without a throw, at the last turn or when the battle scene is left, so the
        // caller has to check what it wanted.
        while (!isDone() && Turn() < MOST_TURNS && SceneManager::Instance().IsOnBattleScene()) {
            m_Thumbs.Play(Clock::Time());
            Frames(1);
            // Stores the new turn and compares the old one with it: from 41 to 42 the wait starts
            // afresh, while 42 again lets it grow until patience ends.
            if (std::exchange(lastTurn, Turn()) != Turn())
                lastTurnAt = SteadyClock::now();
            else if (SteadyClock::now() - lastTurnAt > PATIENCE)
                throw std::runtime_error(m_Name + " gets no turns any more and sees" + Seen());
            if (Turn() >= nextLook) {
                Look("turn" + std::to_string(Turn()));
                nextLook = Turn() + BETWEEN_LOOKS;
            }
        }
    }
    static uint32_t Turn() { return LockstepManager::Instance().CurProcessTurnId(); }
    static bool HasResult() { return IsThere("BattleResultPanel"); }
    static bool IsInLobby() { return SceneManager::Instance().IsOnLobbyScene(); }
    static bool IsOnTheWay() { return !IsInLobby(); } // or has long been there: other tribes are quick
    static bool IsCalling() { return IsThere("MatchPanel") || IsOnTheWay(); }

    void LeaveBattle() {
        Press(KeyCode::ESCAPE);
        // Leaving leads either straight to the lobby or first to the result, and both count as an
        // answer.
        Tap("OK", [] { return IsInLobby() || HasResult(); });
        if (HasResult()) // he had fallen
            GoBack();
        Frames(30);
        Look("lobby");
        ReadNews();
    }
    // They open once, to who has fought.
    void ReadNews() {
        if (IsThere("LaunchNewsPanel"))
            Tap("OK", [] { return !IsThere("LaunchNewsPanel"); });
        // The level panel may follow the news, so it gets a second to appear before it is looked
        // for.
        Frames(30);
        if (IsThere("LevelPanel")) {
            Tap("Take", [] { return IsThere("You gained"); });
            Tap("OK", [] { return !IsThere("You gained"); });
        }
    }
    // The result has to be showing already; ReadNews is left to the caller.
    void GoBack() {
        Frames(30);
        Look("result");
        Tap("Back", &IsInLobby);
        Frames(30);
        Look("lobby");
    }

    static void Press(KeyCode key) {
        // A frame follows each half, so the game sees the key down in one frame and up in another.
        for (const bool isDown : {true, false}) {
            Input::OnKey(key, isDown);
            Frames(1);
        }
    }

private:
    static constexpr int64_t FINGER = 9;

    // By its name, or by what is written on it.
    static const Node* Find(const char* name, size_t number) {
        // Matches by name come before matches by text. With two nodes named OK and one label that
        // says OK, numbers 0 and 1 are the nodes and 2 is the label's node.
        std::vector<const Node*> named, labelled;
        for (const std::vector<Node*>& tops : {NodeTree::SceneNodes(), NodeTree::LastingNodes()})
            for (Node* top : tops) {
                // Collect looks only at whether the children are active, so the top is checked
                // here.
                if (top->IsActive())
                    Collect(*top, name, named);
                for (const UILabel* label : top->GetComponentsBelow<UILabel>())
                    if (label->GetText() == name)
                        labelled.push_back(label->GetNode());
            }
        named.insert(named.end(), labelled.begin(), labelled.end());
        return number < named.size() ? named[number] : nullptr;
    }
    // A parent comes before its children, which fixes the numbers that Find counts by.
    static void Collect(const Node& node, std::string_view name, std::vector<const Node*>& found) {
        if (node.Name() == name)
            found.push_back(&node);
        for (const Node* child : node.Children())
            if (child->IsActive())
                Collect(*child, name, found);
    }
    static Vector2 PlaceOf(const char* name, size_t number) {
        const Node* node = Find(name, number);
        // The negative place means not showing, and callers test x for it. The camera is checked
        // here because the other PlaceOf uses it unasked.
        return node && UITouchCamera::CurrentCamera() ? PlaceOf(*node) : Vector2{-1, -1};
    }
    static Vector2 PlaceOf(const Node& node) {
        const Vector3 point = UITouchCamera::CurrentCamera()->WorldToScreen(node.Position());
        return {point.x, point.y};
    }
    static void Touch(Vector2 place) {
        Input::OnTouch(FINGER, TouchPhase::BEGAN, place);
        // The finger stays down for two frames. None runs after it is lifted, so the caller must
        // go on with frames for the touch to take effect.
        Frames(2);
        Input::OnTouch(FINGER, TouchPhase::ENDED, place);
    }
    // The button of the news that lie over the place. They come when the server's answers do.
    static const Node* NewsOver(Vector2 place) {
        // A place that isn't showing gives an empty path, which matches no panel.
        const Node* touched = place.x >= 0 ? UITouchCamera::NodeAt(place) : nullptr;
        const std::string path = touched ? touched->Path() : "";
        for (const auto& [panel, button] : {std::pair("LevelPanel", "Back"),
                                            {"LaunchNewsPanel", "Box/OK"},
                                            {"LGainItemMessageBoxPanel", "Box/OK"}})
            if (path.find(panel) != path.npos)
                return Node::FindActive(panel)->Find(button);
        return nullptr;
    }

    std::string m_Name;
    // Optional, so that it can be made after the settings and ended after TearDown.
    std::optional<Eyes> m_Eyes;
    BattleThumbs m_Thumbs;
    int32_t m_LookCount = 0;
};

// Tests with the server that ./play starts, in a process of its own.
class PlayedTest : public testing::Test {
protected:
    PlayedTest() {
        std::string pattern = std::filesystem::temp_directory_path() / "played_XXXXXX";
        m_Folder = mkdtemp(pattern.data());
    }
    ~PlayedTest() override {
        // Both processes are dead before their folder is removed, so neither can write into it any
        // more.
        Kill(m_Friend);
        Kill(m_Server);
        std::filesystem::remove_all(m_Folder);
    }

    // What one waits for after a touch.
    static auto Is(const char* name) {
        // Only the pointer is kept, so the name must outlive the condition, as a literal does.
        return [name] { return Person::IsThere(name); };
    }
    static auto IsGone(const char* name) {
        return [name] { return !Person::IsThere(name); };
    }

    // The program itself.
    void StartServer(std::vector<std::string> options) {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        // Port 0 lets the system choose one, and the server prints which. Started again, it is
        // given that same port and the same players file, so clients find it where it was.
        options.insert(options.begin(), {FileHelper::Roots().dataPath + "/local_server", "--players",
                                         m_Folder + "/players.json", "--port", std::to_string(m_Port)});
        m_Server = Fork();
        if (m_Server == 0) {
            dup2(ends[1], STDOUT_FILENO);
            BecomeOurs(std::move(options));
        }
        // While this end stayed open here, the read below would hang if the server died; closed,
        // it returns 0 and the assertion fails.
        close(ends[1]);
        // One byte more than is read, and all zero, so the text always has an end for atoi.
        char text[16] = {};
        ASSERT_GT(read(ends[0], text, sizeof text - 1), 0) << "the server doesn't start";
        close(ends[0]);
        m_Port = std::atoi(text);
    }
    // Whoever kills the test ends its children, too.
    static pid_t Fork() {
        const pid_t child = fork();
        // Set in the child, as the setting isn't inherited through fork; it does last through an
        // exec.
        if (child == 0)
            prctl(PR_SET_PDEATHSIG, SIGKILL);
        return child;
    }
    static void Kill(pid_t& child) {
        // Zero means not started, and must not reach kill, which would take it for the test's
        // whole process group.
        if (child > 0) {
            kill(child, SIGKILL);
            // Waits until the process is really gone and leaves no zombie.
            waitpid(child, nullptr, 0);
        }
        child = 0;
    }

    std::string m_Folder;
    int32_t m_Port = 0; // free at first, and then always the same
    pid_t m_Server = 0, m_Friend = 0;
};

} // namespace client
