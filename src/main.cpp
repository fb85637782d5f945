/*
 * Turns the command line into a run of the game. If the first argument is "battle", the rest
 * describes one, which Fight runs without a window or Play shows; otherwise all arguments are the
 * client's options and go to Play. Play applies the settings, makes a window or a headless
 * display, runs the engine until it quits and prints timings through Report. Errors thrown on the
 * way end in main, which prints them and exits with 1.
 */
#include "app/battle/battle_command.h"
#include "app/battle/battle_visit.h"
#include "app/battle/frame_meter.h"
#include "app/client_data.h"
#include "app/client_options.h"
#include "app/hosts/running_client.h"
#include "app/procedure/procedure_state_launch.h"
#include "app/touches/battle_thumbs.h"
#include "app/touches/touch_script.h"
#include "battle/flow/combat_util.h"
#include "config/tables/table_manager.h"
#include "core/allocation_count.h"
#include "core/build_config.h"
#include "core/clock.h"
#include "core/game_setting.h"
#include "engine/platform/window.h"
#include "engine/scene/scene_loader.h"
#include "net/http/http_transfer.h"
#include "tools/debug_console.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <limits>
#include <numeric>
#include <optional>
#include <sys/stat.h>

using namespace client;

namespace {

constexpr const char* WINDOW_TITLE = "Tribes";
constexpr float HEADLESS_DELTA = 1.0f / 30; // seconds of game time

void Save(const Image& picture, const std::string& file) {
    std::ofstream stream(file, std::ios::binary);
    stream << picture.EncodePng();
    // A stream that couldn't be opened or written stays failed, so this one test covers opening,
    // writing and flushing.
    if (!stream.flush())
        throw std::runtime_error("can't write " + file);
}

// Touches the screen in the player's place.
class Fingers {
public:
    // "auto" picks the thumbs, any other text is loaded as a script, and an empty one does
    // neither.
    explicit Fingers(const std::string& option) : m_IsAuto(option == "auto") {
        if (!option.empty() && !m_IsAuto)
            m_Script = TouchScript::Load(option);
    }

    bool HasPictures() const { return m_Script.NextPicture() < std::numeric_limits<float>::infinity(); }

    // Whether the frame has to be drawn.
    bool OnFrame(float time, Window* window) {
        constexpr float AHEAD = 0.1f; // seconds, for what needs a few frames to look right
        // Asked before TakePictures, so that a picture due in this very frame still counts. One
        // due at 5.0 s has the frames drawn from 4.9 s on.
        const bool isDrawn = m_Script.NextPicture() - time <= AHEAD;
        m_Script.Play(time);
        // The window may be null in a headless run, but not when the script has pictures: Play
        // then opens one. The lambda copies the file's name, as the loop's own may be gone when it
        // is called.
        for (const std::string& file : m_Script.TakePictures(time))
            window->Capture([=](const Image& picture) { Save(picture, file); });
        if (m_IsAuto)
            m_Thumbs.Play(time);
        if (m_IsAuto && CombatUtil::IsStatusEnd()) {
            BattleCommand::PrintResult();
            Engine::Quit();
        }
        return isDrawn;
    }

private:
    bool m_IsAuto;
    TouchScript m_Script;
    BattleThumbs m_Thumbs;
};

// Takes the lists by value because it sorts them. Where frames has entries, allocations must have
// some too: just frames is tested for being empty.
void Report(float startMilliseconds, float wayToBattle, std::vector<float> frames,
            std::vector<size_t> allocations) {
    size_t tables = 0, rows = 0;
    if (ProcedureState_Launch::IsSuccess()) { // else asking for the rows would try to load them once more
        for (Table& table : TableManager::Tables()) {
            tables += table.Rows().KeyCount() > 0;
            rows += table.Rows().KeyCount();
        }
    }
    std::printf("%zu tables with %zu rows\n", tables, rows);
    std::printf("%8.1f ms  start\n", startMilliseconds);
    for (const auto& phase : ProcedureState_Launch::Phases())
        std::printf("%8.1f ms  %.*s\n", phase.milliseconds, int(phase.name.size()), phase.name.data());
    if (wayToBattle > 0)
        std::printf("%8.1f ms  way to the battle\n", wayToBattle);
    if (frames.empty())
        return;
    std::sort(frames.begin(), frames.end());
    const float sum = std::accumulate(frames.begin(), frames.end(), 0.0f);
    // size * 99 / 100 stays below size, so the index holds even for a single frame. With 1000
    // frames the two indices are 990 and 999.
    std::printf("%zu frames: %.3f ms on average, 99 of 100 within %.3f ms, 999 of 1000 within %.3f ms, "
                "longest %.3f ms\n",
                frames.size(), sum / static_cast<float>(frames.size()), frames[frames.size() * 99 / 100],
                frames[frames.size() * 999 / 1000], frames.back());
    std::sort(allocations.begin(), allocations.end());
    std::printf("%zu of them allocated nothing, half of them up to %zu times, 90 of 100 up to %zu times\n",
                size_t(std::ranges::count(allocations, 0u)), allocations[allocations.size() / 2],
                allocations[allocations.size() * 9 / 10]);
}

// The battle runs within this call, without a scene or the engine's loop, while host and assets
// stay alive around it. The result is the process's exit code.
int Fight(const BattleCommand& command) {
    ClientData::SetRoots({});
    ClientHost host({}, nullptr);
    BundledAssets assets;
    ClientData::Load();
    return command.Run() ? 0 : 1;
}

// With a battle, it leads there at once.
int Play(const ClientOptions& options, const BattleCommand* battle) {
    // Taken first, so that the printed start covers the settings, the window and the loading of
    // the lobby.
    int64_t start = Clock::MonotonicNanoseconds();
    if (!options.server.empty())
        BuildConfig::SetServerEntryUrl(options.server);
    if (!options.certificate.empty())
        HttpTransfer::AddCertificates(options.certificate);
    if (const char* password = std::getenv("CLIENT_GM_PASSWORD"))
        DebugConsole::Instance().SetGMPassword(password);
    ClientData::SetRoots(options.dataDir);
    // Declared before client and frames, which are handed the window, and so destroyed after them.
    std::optional<Window> window;
    HeadlessDisplay headless;
    Fingers fingers(options.touches);
    // Pictures need a window even in a headless run. Without one, the screen still has to be told
    // its size.
    if (!options.isHeadless || !options.screenshot.empty() || fingers.HasPictures())
        window.emplace(WindowOptions{WINDOW_TITLE, options.width, options.height, options.isFullscreen,
                                     options.isHeadless});
    else
        Screen::SetSize(options.width, options.height);

    const RunningClient client(options, window ? &*window : nullptr);
    // If the tables don't load, no visit begins, and the lobby is loaded all the same.
    if (battle && TableManager::InitTable())
        BattleVisit::Begin(battle->Battle(), battle->follow);
    Display& display = window ? static_cast<Display&>(*window) : headless;
    // The lambda uses window unchecked, since a screenshot's name is one of the reasons to open
    // one above.
    FrameMeter frames(display, options.frames, options.isHeadless && window, [&] {
        if (!options.screenshot.empty())
            window->Capture([&](const Image& picture) { Save(picture, options.screenshot); });
    });
    frames.m_AllocationCount = &AllocationCount;
    if (!options.touches.empty()) {
        frames.m_OnFrame = [&](float time) { return fingers.OnFrame(time, window ? &*window : nullptr); };
        if (options.isHeadless)
            GameSetting::ElapsedLimitTime = GameSetting::NO_LIMIT;
    }
    // Ties game time to the count of frames and not to the machine's speed: 300 frames make 10
    // seconds.
    if (options.isHeadless)
        Clock::SetFixedDelta(HEADLESS_DELTA);
    SceneLoader::Load("Lobby");
    float startMilliseconds = static_cast<float>(Clock::MonotonicNanoseconds() - start) * 1e-6f;
    Engine::Run();
    ProcedureState_Launch::Stop();
    // A way of 0 makes Report leave out that line.
    Report(startMilliseconds, battle ? frames.WayToBattle() : 0, frames.Times(), frames.Allocations());
    return ProcedureState_Launch::IsFailed() ? 1 : 0; // the player may have closed it before it was ready
}

} // namespace

int main(int argc, char** argv) {
    // Has to come before anything creates a file: a mode of 0666 then becomes 0600.
    umask(S_IRWXG | S_IRWXO); // what it keeps is the player's alone
    try {
        if (argc > 1 && std::string_view(argv[1]) == "battle") {
            const BattleCommand command = BattleCommand::Parse({argv + 2, argv + argc});
            // A request for help wins over both ways to run the battle.
            if (!command.isHelp && command.isShown)
                return Play(ClientOptions::Parse(command.windowOptions), &command);
            if (!command.isHelp)
                return Fight(command);
            std::fputs(BattleCommand::Usage(), stdout);
            return 0;
        }
        ClientOptions options = ClientOptions::Parse({argv + 1, argv + argc});
        if (!options.isHelp)
            return Play(options, nullptr);
        std::fputs(ClientOptions::Usage(), stdout);
        return 0;
    } catch (const std::exception& e) {
        std::fprintf(stderr, "%s\n", e.what());
        return 1;
    }
}
