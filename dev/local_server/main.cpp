/*
 * Runs the server as a program: it reads the options, claims the players and serves them until it
 * is told to stop. Run chooses by the claim: if the players are its own it calls Serve, otherwise
 * KeepOtherGoing stays beside the server that has them. Both loops end by two flags, which the
 * signal handlers set. The port goes to stdout for whoever started the program; errors go to
 * stderr, with exit status 1.
 */
#include "config/version_config.h"
#include "core/build_config.h"
#include "core/log_util.h"
#include "core/text.h"
#include "files/file_helper.h"
#include "local_server/battles/matches.h"
#include "local_server/local_server.h"
#include "local_server/players/player_branches.h"
#include "local_server/players/players_file.h"
#include "local_server/players/shown_letters.h"

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <future>
#include <memory>
#include <system_error>
#include <unistd.h>
#include <utility>

using namespace client;

namespace {

// The longest wait of one round, so the flags are looked at about every 10 ms even when no socket
// has news.
constexpr int32_t TICK = 10; // milliseconds

// Whoever started this server is gone, as each of his threads says: it ends when nobody else needs it.
volatile std::sig_atomic_t s_IsLeft = 0;
// Handlers do nothing but set these flags, as a volatile sig_atomic_t is about all that a handler
// may portably write.
volatile std::sig_atomic_t s_IsQuitting = 0; // at once, by Ctrl+C

constexpr const char* USAGE = R"(local_server [options]: a lobby and battles on this machine, for ./play
  --port N        where clients ask for it; else 8070, or where that is taken any that is free, as with 0
  --players FILE  remembers the players there instead of in the user's data folder; a server that has them
                  already serves on, and this one only keeps it going
  --tribes N      fight in a battle without teams, 24 unless told otherwise
  --turn-time MS, --turns N, --call-time MS
                  let battles go at another speed, stand still after some time and wait less for others, for tests
  --log           tells what it can't answer
)";

struct ServerOptions : LogHost {
    // -1 means that no port was asked for, which Open treats differently from 0, any free one.
    int32_t port = -1;
    std::string players = FileHelper::Roots().persistentDataPath + "/players.json";
    int32_t tribes = 24, turnTime = 0, turns = 54000; // which clients can hold
    int32_t callTime = 3000;
    bool isLogging = false;

    bool IsEnableLogOnConsole() override { return isLogging; }

    // False when only the usage is wanted.
    bool Parse(const std::vector<std::string>& arguments) {
        for (size_t i = 0; i < arguments.size(); ++i) {
            const std::string& option = arguments[i];
            // An option that lacks its value matches none of the branches below and ends in the
            // last one, which throws: so does a "--port" at the very end.
            const bool hasValue = i + 1 < arguments.size();
            if (option == "--port" && hasValue)
                port = Text::ToInt32(arguments[++i]);
            else if (option == "--players" && hasValue)
                players = arguments[++i];
            else if (option == "--tribes" && hasValue)
                tribes = Text::ToInt32(arguments[++i]);
            else if (option == "--turn-time" && hasValue)
                turnTime = Text::ToInt32(arguments[++i]);
            else if (option == "--turns" && hasValue)
                turns = Text::ToInt32(arguments[++i]);
            else if (option == "--call-time" && hasValue)
                callTime = Text::ToInt32(arguments[++i]);
            else if (option == "--log")
                isLogging = true;
            else if (option == "--help")
                return false;
            else
                throw ArgumentError("there is no option " + option + ", or it lacks its value");
        }
        return true;
    }
};

// A port that was asked for is taken or the start fails. Only without a wish does a port that
// can't be had lead to any free one.
std::unique_ptr<LocalServer> Open(int32_t port, const std::shared_ptr<PlayersFile>& players) {
    if (port >= 0)
        return std::make_unique<LocalServer>(port, players);
    try {
        return std::make_unique<LocalServer>(BuildConfig::LOCAL_SERVER_PORT, players);
    } catch (const std::system_error&) {
        return std::make_unique<LocalServer>(0, players);
    }
}

// Prints a port once, even if Serve begins again. The first 8070 is compared with 0 and printed; a
// second 8070 finds itself in s_Told and is silent; another port is printed again.
void TellPort(int32_t port) {
    static int32_t s_Told = 0;
    if (port == std::exchange(s_Told, port))
        return;
    std::printf("%d\n", port); // from now on clients are heard
    // Output into a pipe is held back until its buffer is full, so without this the reader would
    // wait while the server runs.
    std::fflush(stdout);
}

// Its data are those of the clients that were built with it. What a service has once brought to this device
// may be for another program.
void UsePackagedData() {
    // Read, changed and set back as a whole, so that the other roots stay as they are.
    FileRoots roots = FileHelper::Roots();
    roots.isPackageAlone = true;
    FileHelper::SetRoots(roots);
}

// Until nobody needs it any more.
void Serve(ServerOptions& options, const std::shared_ptr<PlayersFile>& players) {
    const std::unique_ptr<LocalServer> server = Open(options.port, players);
    Matches& matches = server->GetLobby().GetMatches();
    matches.m_Tribes = static_cast<size_t>(options.tribes);
    matches.m_TurnTime = std::chrono::milliseconds(options.turnTime);
    matches.m_CallTime = std::chrono::milliseconds(options.callTime);
    matches.m_MostTurns = static_cast<uint32_t>(options.turns);
    if (const char* password = std::getenv("CLIENT_GM_PASSWORD"))
        server->GetLobby().mastersPassword = password;
    players->TellPort(server->Port(), VersionConfig::GetGameVersionString(false));
    // Kept in Run's options: if the players are taken and claimed again, the next server asks for
    // this same port, where clients know it, and no longer for the default.
    TellPort(options.port = server->Port());
    std::future<bool> answer; // battles don't wait for the players' drive
    // Never waits: as long as the question is open the answer counts as yes. When it is there,
    // get() empties the future, and the next call asks anew.
    const auto isNeeded = [&] {
        if (!answer.valid())
            answer = std::async(std::launch::async, [&] { return players->IsNeeded(); });
        return answer.wait_for(std::chrono::seconds(0)) != std::future_status::ready || answer.get();
    };
    // Ctrl+C ends it whatever the players need. While s_IsLeft is 0, isNeeded isn't called at all.
    while (!s_IsQuitting && (!s_IsLeft || isNeeded()))
        server->Serve(TICK);
}

void KeepOtherGoing(const ServerOptions& options, const PlayersFile& players) {
    const int32_t port = players.OthersPort();
    // A name here means that the players are in use on another computer, whose port is no help to
    // clients on this one.
    if (const std::string& computer = players.OthersComputer(); !computer.empty())
        throw std::runtime_error("The game is still open on " + computer +
                                 ", with the same players. Close it there first; if that computer was "
                                 "switched off, wait a minute.");
    // With -1 or 0 any port of the other server will do. A port that Serve had got earlier counts
    // as asked for, too.
    if (options.port > 0 && options.port != port)
        throw std::runtime_error(options.players + " is served already, at port " + std::to_string(port));
    TellPort(port);
    while (!s_IsQuitting && !s_IsLeft)
        sleep(1); // or until a signal
}

// Takes the options by value, because Serve writes the port into them.
void Run(ServerOptions options) {
    const auto claim = [&] {
        return PlayerBranches::Claim(options.players, VersionConfig::GetGameVersionString(false));
    };
    std::shared_ptr<PlayersFile> players = claim();
    std::future<bool> fonts; // by which names are judged: they take long, and a battle may run by then
    if (players->IsMine()) {
        // Only for a server of its own, and once: a second round of the loop below uses what is
        // loaded.
        LocalServer::LoadData();
        // The result isn't fetched. The future is kept because the destructor of one from
        // std::async waits for its task, which would hold up the start here.
        fonts = std::async(std::launch::async, &IsLetterShown, U'A');
    }
    while (players->IsMine()) {
        try {
            return Serve(options, players);
        } catch (const PlayersTaken& taken) { // while this computer slept; the other one may have ended since
            std::fprintf(stderr, "%s\n", taken.what());
        }
        // Gives up the old claim first. By assignment alone the new one would be made while the
        // old still existed. The server that shared it is gone by now, with Serve.
        players.reset();
        players = claim();
    }
    // Reached when the first claim fails, or a later one after the players were taken.
    KeepOtherGoing(options, *players);
}

} // namespace

int main(int count, char** arguments) {
    try {
        ServerOptions options;
        if (!options.Parse({arguments + 1, arguments + count})) {
            std::fputs(USAGE, stdout);
            return 0;
        }
        // LogUtil gets the address of this object and not of Run's copy, so it has to live as long
        // as something may log.
        LogUtil::SetHost(&options);
        // These say only that the starter is gone; Serve goes on while the players are needed.
        for (int signal : {SIGHUP, SIGTERM})
            std::signal(signal, [](int) { s_IsLeft = 1; });
        std::signal(SIGINT, [](int) { s_IsQuitting = 1; });
        // Before Run, so that the roots are set when it loads tables and settings.
        UsePackagedData();
        Run(options);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
