// Somebody who touches whatever he sees, at any moment. Nothing that he does may be an error, or leave him
// where nothing leads on.
//
// RANDOM_SEED=7 and RANDOM_TOUCHES=5000 choose what he does and for how long.

#include "person.h"

#include "config/rows/text_id.h"
#include "config/tables/tab_str_dictionary.h"
#include "config/tables/table_manager.h"
#include "engine/scene/collider.h"
#include "net/lobby/lobby_msg_sender.h"
#include "ui/framework/ui_manager.h"
#include "ui/panels/message_box.h"

#include <random>

namespace client {
namespace {

// An unset variable gives the fallback. A set one is read in base 10, and text that doesn't begin
// with a number counts as 0, so RANDOM_TOUCHES=x plays no round at all.
uint32_t NumberFrom(const char* variable, uint32_t otherwise) {
    const char* text = std::getenv(variable);
    return text ? static_cast<uint32_t>(std::strtoul(text, nullptr, 10)) : otherwise;
}

// One seeded generator makes each choice, and the test draws what happens to the server from it
// too. A draw added or taken away anywhere therefore shifts all later ones, and an old seed then
// tells another story.
class RandomPlayer {
public:
    RandomPlayer(Person& person, uint32_t seed) : m_Person(person), m_Random(seed) {}

    // The distribution includes both its ends, so Any(4) gives 0 to 3. The count must be at least
    // 1, as 0 - 1 would wrap round to the largest uint32_t.
    uint32_t Any(uint32_t count) { return std::uniform_int_distribution<uint32_t>(0, count - 1)(m_Random); }

    void DoSomething() {
        // One draw from 0 to 99 is cut into ranges: 70 in 100 touch one thing, 12 two at once, 6 a
        // random point, 6 drag, 2 press escape and 4 wait. While he types, 0 to 59 write instead,
        // and only 60 to 69 are left for the single touch.
        const uint32_t what = Any(100);
        if (Input::IsTyping() && what < 60)
            Write();
        else if (what < 70)
            Touch({PlaceOfAnything()});
        else if (what < 82)
            Touch({PlaceOfAnything(), PlaceOfAnything()});
        else if (what < 88)
            Touch({Anywhere()});
        else if (what < 94)
            Drag(PlaceOfAnything(), Anywhere());
        else if (what < 96)
            Escape();
        else
            Wait(Any(60));
        // Half of the pauses last 0 to 3 frames, so the next action may meet a panel that is still
        // changing. The others last up to 19.
        Wait(Any(2) ? Any(4) : Any(20));
        Check();
    }

    // As anybody would find back to the fire.
    void GoHome() {
        constexpr std::chrono::seconds PATIENCE{40}; // by the clock, as servers and files need theirs
        const auto end = std::chrono::steady_clock::now() + PATIENCE;
        for (int32_t i = 1; std::chrono::steady_clock::now() < end; ++i) {
            if (IsHome())
                return;
            // With nothing to touch that leads on, escape is pressed in rounds 5, 10 and so on,
            // which leaves a panel some rounds to come up by itself.
            if (const Node* way = WayHome())
                Touch({PlaceOf(way)});
            else if (i % 5 == 0)
                Escape();
            // Frames alone may pass faster than another process can answer, so each round also
            // sleeps for 20 ms of real time.
            Wait(30);
            usleep(20000);
            Check();
        }
        m_Person.Look("stuck");
        throw std::runtime_error("nothing leads on; he sees" + Person::Seen());
    }

private:
    using Places = std::vector<Vector2>;

    // Flushed at once, so the last touches can still be read if the client crashes on the next
    // one.
    void Note(const std::string& what) {
        std::printf("%s\n", what.c_str());
        std::fflush(stdout);
    }
    void Wait(uint32_t frames) { Person::Frames(static_cast<int32_t>(frames)); }

    // Drops each line that contains one of the expected pieces and throws the rest. As it runs
    // after every action, the touches noted last are the ones that led to the error.
    void Check() {
        constexpr const char* EXPECTED[] = {
            "enter ChangeToLobbyScene",                   // always told
            "the lobby server takes no message any more", // it has failed
        };
        std::string errors;
        std::istringstream lines(m_Person.Errors());
        for (std::string line; std::getline(lines, line);)
            if (std::ranges::none_of(EXPECTED,
                                     [&](const char* each) { return line.find(each) != line.npos; }))
                errors += line + "\n";
        if (!errors.empty())
            throw std::runtime_error(errors);
    }

    // Asks the current camera without a check, so there must be one. Nodes from Touchables come
    // with that promise, since its list is empty without a camera.
    static Vector2 PlaceOf(const Node* node) {
        const Vector3 point = UITouchCamera::CurrentCamera()->WorldToScreen(node->Position());
        return {point.x, point.y};
    }
    static std::vector<const Node*> Touchables() {
        std::vector<const Node*> found;
        if (!UITouchCamera::CurrentCamera())
            return found;
        // A collider counts only if a touch at its own place would hit its own node. A button that
        // lies under another panel is thus left out, as a person couldn't press it either.
        for (const Collider* collider : Collider::Active())
            if (dynamic_cast<const BoxCollider*>(collider) &&
                UITouchCamera::NodeAt(PlaceOf(collider->GetNode())) == collider->GetNode())
                found.push_back(collider->GetNode());
        return found;
    }
    Vector2 Anywhere() {
        // Braces are evaluated from left to right, so x is drawn before y. On a screen 1024 wide x
        // is at most 1023.
        return {static_cast<float>(Any(static_cast<uint32_t>(Screen::Width()))),
                static_cast<float>(Any(static_cast<uint32_t>(Screen::Height())))};
    }
    Vector2 PlaceOfAnything() {
        const std::vector<const Node*> all = Touchables();
        // An empty list has to be caught here, because Any must not be given 0.
        return all.empty() ? Anywhere() : PlaceOf(all[Any(static_cast<uint32_t>(all.size()))]);
    }

    // Who quits can't play on. The box may have been asked for in the other language.
    static bool WouldQuit(Vector2 place) {
        const Node* node = UITouchCamera::CurrentCamera() ? UITouchCamera::NodeAt(place) : nullptr;
        // The path is compared first, so the label is read only if the touch would hit the message
        // box's own OK.
        if (!node || !node->Path().ends_with("CMessageBoxPanel/Box/OK"))
            return false;
        const Tab_StrDictionary* question = TableManager::GetStrDictionaryByID(TextId::QUIT_QUESTION, 0);
        const std::string asked = CMessageBoxLogic::Instance()->m_TextLabel->GetText();
        return asked == question->StrDictionary || asked == question->EnDictionary;
    }

    void Touch(const Places& places) {
        // If one of two fingers would quit, the whole touch is dropped, the other finger with it.
        if (std::ranges::any_of(places, &WouldQuit))
            return;
        // Noted before the first finger goes down, as the touch may close the panel whose path is
        // to be printed.
        for (const Vector2 place : places) {
            const Node* node = UITouchCamera::CurrentCamera() ? UITouchCamera::NodeAt(place) : nullptr;
            Note(Text::Format("touch {0} {1} {2}", int32_t(place.x), int32_t(place.y),
                              node ? node->Path() : std::string()));
        }
        // All fingers go down before the first one is lifted. Two places give began 1, began 2, a
        // pause of 0 to 3 frames, then ended 1 and ended 2; without a pause both phases fall into
        // the same frame.
        for (const TouchPhase phase : {TouchPhase::BEGAN, TouchPhase::ENDED}) {
            for (size_t i = 0; i < places.size(); ++i)
                Input::OnTouch(static_cast<int64_t>(i + 1), phase, places[i]);
            Wait(phase == TouchPhase::BEGAN ? Any(4) : 1);
        }
    }
    void Drag(Vector2 from, Vector2 to) {
        Note(Text::Format("drag {0} {1} to {2} {3}", int32_t(from.x), int32_t(from.y), int32_t(to.x),
                          int32_t(to.y)));
        // A float, so that step / STEPS isn't cut to a whole number: from x = 0 to x = 100 the
        // finger moves to 20, 40, 60, 80 and 100. The last move is already at the end, so lifting
        // it makes no jump.
        constexpr float STEPS = 5;
        Input::OnTouch(1, TouchPhase::BEGAN, from);
        for (float step = 1; step <= STEPS; ++step) {
            Wait(1);
            Input::OnTouch(1, TouchPhase::MOVED, Lerp(from, to, step / STEPS));
        }
        Wait(1);
        Input::OnTouch(1, TouchPhase::ENDED, to);
        Wait(1);
    }
    void Write() {
        // A blank, a character of several bytes, brackets, quotes, a backslash and a percent sign
        // are what parsing, escaping or formatting may stumble over.
        constexpr const char* TEXTS[] = {"Oak", "石", "[ff0000]", " ", "1", "\"'\\%s"};
        const char* text = TEXTS[Any(std::size(TEXTS))];
        Note(std::string("write ") + text);
        Input::OnText(text);
        Wait(1);
        Person::Press(KeyCode::RETURN);
    }
    void Escape() {
        Note("escape");
        Person::Press(KeyCode::ESCAPE);
    }

    // The button must be touchable and not merely there, so a box that lies over it means that he
    // isn't home yet.
    static bool IsHome() {
        return UserAccountData::IsLogin() && !UIManager::IsOpening() &&
               std::ranges::any_of(Touchables(), [](const Node* node) { return node->Name() == "Fight"; });
    }
    static const Node* WayHome() {
        const std::vector<const Node*> all = Touchables();
        const bool isLeaving = SceneManager::Instance().IsOnBattleScene(); // asked whether he wants to
        // The order is the preference: the first name that belongs to something touchable wins. If
        // both Roll and Me are in sight and nothing before them, an even frame count gives Roll
        // and an odd one Me, so a later round can try the other.
        for (const char* name :
             {isLeaving ? "OK" : "Cancel", "OK", "Take", "Back", "Done", "Skip", "Enter",
              Clock::FrameCount() % 2 == 0 ? "Roll" : "Me", // the name that he wrote may be refused
              "Me", "English"}) {
            const auto found = std::ranges::find_if(
                all, [&](const Node* node) { return node->Name() == name && !WouldQuit(PlaceOf(node)); });
            if (found != all.end())
                return *found;
        }
        return nullptr;
    }

    Person& m_Person;
    std::mt19937 m_Random;
};

class RandomPlayerTest : public PlayedTest {
protected:
    static constexpr const char* PASSWORD = "flint";

    static void GiveEverything() {
        constexpr int32_t SHELLS = 10001, CRYSTALS = 10002, STONE_CARD = 20001, DOUBLE = 40002;
        // The first pair is spelled out to give the list its type, into which the bare braces
        // after it are converted.
        for (const auto& [item, count] :
             {std::pair(SHELLS, 90000), {CRYSTALS, 90000}, {STONE_CARD, 50}, {DOUBLE, 20}})
            LobbyMsgSender::SendAddItemMessage(item, count, PASSWORD);
    }
    void StartOwnServer() { StartServer({"--turn-time", "5", "--tribes", "8"}); }
    // They may open boxes.
    void HearLateAnswers() {
        constexpr int32_t FRAMES = 20, MICROSECONDS = 10000;
        // Needs a running server, because kill with process id 0 signals the test's own process
        // group. A server that wasn't stopped isn't disturbed by SIGCONT. The loop then gives the
        // answers at least 20 times 10 ms to arrive.
        kill(m_Server, SIGCONT);
        for (int32_t i = 0; i < FRAMES; ++i) {
            Person::Frames(1);
            usleep(MICROSECONDS);
        }
    }
};

TEST_F(RandomPlayerTest, FindsNoDeadEnd) {
    // Printed below and repeated in the failure, so that a run with a seed of its own can be
    // played again.
    const uint32_t seed = NumberFrom("RANDOM_SEED", std::random_device()() % 100000);
    const uint32_t touches = NumberFrom("RANDOM_TOUCHES", 300);
    std::printf("RANDOM_SEED=%u\n", seed);
    // Set before the server starts, as a process inherits the environment of the moment at which
    // it is started.
    setenv("CLIENT_GM_PASSWORD", PASSWORD, true);
    StartOwnServer();
    Person person("guest", m_Folder, "127.0.0.1:" + std::to_string(m_Port));
    person.WaitFor("the launch", &ProcedureState_Launch::IsSuccess);
    RandomPlayer player(person, seed);
    // Check and GoHome report by throwing, which ends the run at the first error.
    try {
        for (uint32_t i = 1; i <= touches; ++i) {
            // In each round a missing server returns with a chance of 1 in 8. A running one is
            // killed or stopped about once in 60 rounds each, and woken about once in 8, so a
            // silence mostly lasts several touches.
            if (m_Server == 0 && player.Any(8) == 0)
                StartOwnServer();
            else if (m_Server != 0 && player.Any(60) == 0)
                Kill(m_Server); // it comes back
            else if (m_Server != 0 && player.Any(60) == 0)
                kill(m_Server, SIGSTOP); // silent, as where the network is lost
            else if (m_Server != 0 && player.Any(8) == 0)
                kill(m_Server, SIGCONT);
            player.DoSomething();
            // Only every 50th round goes on from here. There must be a server that answers before
            // GoHome, or its time would run out through no fault of the client. By default, with
            // 300 touches, gifts come at 50, a battle at 250, and 50 touches are left for it.
            if (i % 50 != 0)
                continue;
            if (m_Server == 0)
                StartOwnServer();
            else
                HearLateAnswers();
            player.GoHome();
            if (i == 50) // a newcomer until then
                GiveEverything();
            if (i % 250 == 0) // the last touches of a short run
                person.GoIntoBattle();
        }
    } catch (const std::exception& error) {
        FAIL() << "RANDOM_SEED=" << seed << ": " << error.what();
    }
}

} // namespace
} // namespace client
