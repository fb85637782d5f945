// Whatever a script calls in whatever way: an error ends the call, never the client.
#include "application_fixture.h"
#include "picture_screen.h"

#include "app/bundled_scripts.h"
#include "app/client_data.h"
#include "app/procedure/game_procedure.h"
#include "battle/flow/combat_util.h"
#include "battle/local_battle.h"
#include "config/running_scene.h"
#include "core/clock.h"
#include "lobby/user_preference_data.h"
#include "net/net_work_manager.h"
#include "script/expose.h"
#include "script/lua_api.h"
#include "script/lua_manager.h"
#include "support/other_threads.h"
#include "support/source_data.h"

#include <algorithm>
#include <csignal>
#include <cstring>
#include <fstream>
#include <map>
#include <ranges>
#include <sys/mman.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

namespace client {
namespace {

std::string Quoted(std::string_view text) {
    return "\"" + std::string(text) + "\"";
}

bool IsProperty(const ScriptMember& member) {
    return member.kind == ScriptMemberKind::PROPERTY || member.kind == ScriptMemberKind::STATIC_PROPERTY;
}

// Gives one letter for each parameter, picked from the string by the number of its kind: kind 0
// gives a, kind 3 gives r. The letters must stay in the order of the enum, and a ninth kind would
// need a ninth letter. A FUNCTION_OF_ANY reads the Lua stack itself, so it gets three of kind a.
std::string KindsOf(const ScriptMember& member) {
    if (member.kind == ScriptMemberKind::FUNCTION_OF_ANY)
        return "aaa";
    std::string kinds;
    for (const ScriptParam& param : member.params)
        kinds += "abirtflo"[static_cast<int32_t>(param.kind)];
    return kinds;
}

// What there is, as scripts that return it.
std::map<std::string, std::string> Lists() {
    std::string calls = "return {", properties = calls, bases = calls;
    for (const ScriptClass* type : ScriptClasses::All()) {
        // A class without a base gets false, since Lua would drop an entry that is nil.
        bases +=
            "[" + Quoted(type->name) + "] = " + (type->base ? Quoted(type->base->name) : "false") + ",\n";
        for (std::span<const ScriptMember> members : type->members) {
            for (const ScriptMember& member : members) {
                // Both kinds of entry begin like this, but the flag that follows differs: for a
                // property true means static, for a call true means that it needs an object.
                const std::string name = "{" + Quoted(type->name) + ", " + Quoted(member.name) + ", ";
                if (IsProperty(member)) {
                    properties += name + (member.kind == ScriptMemberKind::PROPERTY ? "false, " : "true, ") +
                                  (member.set ? "true},\n" : "false},\n");
                    continue;
                }
                calls += name + (member.kind == ScriptMemberKind::METHOD ? "true, " : "false, ") +
                         Quoted(KindsOf(member)) + ", {";
                // A parameter without a class adds an empty name, so that the names stay in step
                // with the letters of KindsOf.
                for (const ScriptParam& param : member.params)
                    calls += Quoted(param.type ? param.type->name : "") + ", ";
                calls += "}},\n";
            }
        }
    }
    return {
        {"CallList.lua", calls + "}"}, {"PropertyList.lua", properties + "}"}, {"BaseList.lua", bases + "}"}};
}

// The client's own scripts, and those of this test.
struct Scripts : BundledScripts {
    std::map<std::string, std::string> own = Lists();

    Scripts() { own["ScriptCalls.lua"] = ReadFile(SourceData() / "../tests/app/script_calls.lua"); }
    std::vector<std::string> Files() override {
        std::vector<std::string> files = BundledScripts::Files();
        for (const auto& [name, text] : own)
            files.push_back(name);
        return files;
    }
    // Own scripts come first, so one of them would hide a bundled one of the same name.
    // LuaRoot.lua must be in the bundle, as its text is dereferenced, and must not end in a
    // return, or what is appended wouldn't compile.
    std::optional<std::string> Read(const std::string& path) override {
        if (const auto found = own.find(path); found != own.end())
            return found->second;
        const std::optional<std::string> text = BundledScripts::Read(path);
        return path == "LuaRoot.lua" ? *text + KEEP_WHAT_COMES : text;
    }

    // The skills and impacts that battle scripts are called with.
    static constexpr const char* KEEP_WHAT_COMES = R"(
        Seen = {}
        local Call = LuaRoot.OnEventListenByTabAndFunc
        function LuaRoot.OnEventListenByTabAndFunc(tab, func, object, ...)
            if type(object) == "userdata" then Seen[Probe.ClassOf(object) or ""] = object end
            Call(tab, func, object, ...)
        end
    )";
};

// Where a child tells what it does, for when it dies, and what was wrong.
struct Notes {
    // Plain arrays, because the heap memory of a std::string written in a child would stay there.
    char doing[1000];
    char lost[10000];
    // Mapped at the first call, which has to come before the fork: only then do parent and child
    // see the same pages. Collect sees to that.
    static Notes& Shared() {
        static void* const s_Notes =
            mmap(nullptr, sizeof(Notes), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
        return *static_cast<Notes*>(s_Notes);
    }
};

struct Probe {
    // The last byte is never written and stays zero, so even a text that is cut off has its end.
    static void Note(const std::string& text) {
        std::strncpy(Notes::Shared().doing, text.c_str(), sizeof(Notes::doing) - 1);
    }
    // Appends a line as far as there is room: with 9990 characters there, 10000 - 9990 - 1 leaves
    // 9 more, and the end.
    static void Lose(const std::string& text) {
        char* lost = Notes::Shared().lost;
        std::strncat(lost, (text + "\n").c_str(), sizeof(Notes::lost) - std::strlen(lost) - 1);
    }
    static Node* MakeNode() { return Node::Create("Probe"); }
    // lua_touserdata gives null for whatever isn't userdata, and a class may have no name; both
    // return nil. Userdata is taken for a ScriptObject without a check, so it must be one.
    static int ClassOf(lua_State* L, const ScriptMember&) {
        const auto* object = static_cast<ScriptObject*>(lua_touserdata(L, 1));
        if (object && !object->type->name.empty())
            Script::PushText(L, object->type->name);
        else
            Script::PushNil(L);
        return 1;
    }
    static void Expose() {
        static constexpr ScriptMember members[] = {SCRIPT_METHOD(Probe, Note),
                                                   SCRIPT_METHOD(Probe, Lose),
                                                   SCRIPT_CALL(Probe, "Node", &Probe::MakeNode),
                                                   {"ClassOf", ScriptMemberKind::FUNCTION_OF_ANY, &ClassOf}};
        client::Expose<Probe>("Probe", members);
    }
};

class ScriptCallsTest : public ApplicationFixture {
protected:
    // With fixed steps a count of frames is a span of game time: 30 of them make a second, however
    // slow the machine is.
    ScriptCallsTest() { Clock::SetFixedDelta(1.0f / 30); }
    ~ScriptCallsTest() override { Clock::SetFixedDelta(0); }

    void SetUp() override {
        // The lists are made along with a Scripts object, so classes have to be exposed before the
        // source is set; one that comes later could be missing from them.
        ClientData::PrepareScripts();
        Probe::Expose();
        Singleton<LuaManager>::GetInstance()->SetSource([] { return std::make_shared<Scripts>(); });
        UserPreferenceData::SetLanguage(10); // else he is asked first, and led into the lesson
        UserPreferenceData::SetNewPlayerGuideFinishFlag("GuideStartEvent_OpenCombatGuide", true);
        ApplicationFixture::SetUp();
        ASSERT_TRUE(Launch());
    }

    static void Run(std::string_view function, const std::string& text = "") {
        const Value value(text);
        Singleton<LuaManager>::GetInstance()->DispatchEventToLWithLuaTabName("ScriptCalls", function,
                                                                             Args(&value, 1));
    }

    PictureScreen m_Screen;

    // In a process of its own, so that no class finds what was done to another.
    static void InAChild(std::string_view function, const ScriptClass& type) {
        constexpr rlim_t MOST_SECONDS = 20;
        constexpr rlim_t MORE_BYTES = 1 << 30;
        // RLIMIT_AS counts the whole address space, also what the child inherits, so the limit is
        // the present size and 1 GiB more. The first number in statm is that size in pages: 1000
        // pages of 4096 bytes are 4096000 bytes.
        rlim_t used = 0; // pages
        std::ifstream("/proc/self/statm") >> used;
        used *= static_cast<rlim_t>(sysconf(_SC_PAGESIZE));
        const pid_t child = fork();
        if (child == 0) {
            const rlimit seconds{MOST_SECONDS, MOST_SECONDS}, bytes{used + MORE_BYTES, used + MORE_BYTES},
                none{0, 0};
            setrlimit(RLIMIT_CPU, &seconds);
            setrlimit(RLIMIT_AS, &bytes);
            setrlimit(RLIMIT_CORE, &none);
            // The processor limit doesn't run while a child sleeps or waits for a lock, so a clock
            // ends that.
            alarm(PATIENCE.count());
            Run(function, std::string(type.name));
            Frames(3);
            // Ends without static destructors or exit handlers, and without going on with the
            // parent's tests.
            _exit(0);
        }
        int status = 0;
        // Children run one after another, so the notes belong to one at a time. Only death by a
        // signal fails here.
        waitpid(child, &status, 0);
        EXPECT_FALSE(WIFSIGNALED(status)) << strsignal(WTERMSIG(status)) << " in " << Notes::Shared().doing;
    }
    // Until there is one of each, as far as a while of the battle brings them.
    static void Collect() {
        // A round that leaves lost empty has found everything. Otherwise the battle goes on for 15
        // frames, 40 * 15 / 30 = 20 seconds at most; outside a battle one round has to do.
        for (int32_t i = 0; i < 40; ++i) {
            std::memset(&Notes::Shared(), 0, sizeof(Notes));
            Run("Collect");
            if (!*Notes::Shared().lost || !RunningScene::Current().IsOnBattleScene())
                break;
            Frames(15);
        }
    }
    // Children have none of the threads that something may still load on.
    static void Settle() {
        for (int32_t i = 0; i < 60; ++i) {
            Frames(1);
            EXPECT_TRUE(LetOtherThreadsFinish());
        }
    }
    // Collecting happens in the parent, so that each child inherits the finds. The notes are
    // cleared after it, or what was missing would count as an error of the calls.
    static void Prepare() {
        Collect();
        std::memset(&Notes::Shared(), 0, sizeof(Notes));
        NetWorkManager::Instance().Release();
        Settle();
        std::fflush(nullptr); // else each child writes it again
    }
    // Most classes only have properties to read.
    static void ForEachClassWith(bool (*isUsed)(const ScriptMember&), std::string_view function) {
        for (const ScriptClass* type : ScriptClasses::All())
            if (type != &ScriptClassFor<Probe>() &&
                std::ranges::any_of(type->members | std::views::join, isUsed))
                InAChild(function, *type);
    }
    static void CallAll() {
        ForEachClassWith([](const ScriptMember& member) { return !IsProperty(member); }, "CallAll");
    }
    static void SetAll() {
        ForEachClassWith([](const ScriptMember& member) { return IsProperty(member) && member.set; },
                         "SetAll");
    }
};

TEST_F(ScriptCallsTest, AreAtWorstErrorsInTheLobby) {
    Prepare();
    CallAll();
}

// In one that runs.
class ScriptCallsInBattleTest : public ScriptCallsTest {
protected:
    void SetUp() override {
        ScriptCallsTest::SetUp();
        LocalBattle::Choose({.CopySceneId = 12, .PlayerCount = 4, .Seed = 5, .HasPlayer = true});
        GameProcedure::ChangeScene(10);
        ASSERT_TRUE(Until([] { return CombatUtil::IsStatusOpen(); }));
        Frames(30);
    }
};

TEST_F(ScriptCallsInBattleTest, AreAtWorstErrors) {
    Prepare();
    CallAll();
    SetAll();
    EXPECT_STREQ(Notes::Shared().lost, "");
}

} // namespace
} // namespace client
