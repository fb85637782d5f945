#include "config/version_config.h"
#include "core/build_config.h"
#include "core/log_util.h"
#include "core/text.h"
#include "files/file_helper.h"
#include "local_server/battles/matches.h"
#include "local_server/local_server.h"
#include "local_server/players/player_branches.h"
#include "local_server/players/players_claim.h"

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <memory>
#include <system_error>
#include <unistd.h>

using namespace client;

namespace {

constexpr int32_t TICK = 10; // milliseconds

// Whoever started this server is gone, as each of his threads says: it ends when nobody else needs it.
volatile std::sig_atomic_t s_IsLeft = 0;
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

std::unique_ptr<LocalServer> Open(const ServerOptions& options) {
    if (options.port >= 0)
        return std::make_unique<LocalServer>(options.port, options.players);
    try {
        return std::make_unique<LocalServer>(BuildConfig::LOCAL_SERVER_PORT, options.players);
    } catch (const std::system_error&) {
        return std::make_unique<LocalServer>(0, options.players);
    }
}

void TellPort(int32_t port) {
    std::printf("%d\n", port); // from now on clients are heard
    std::fflush(stdout);
}

// Its data are those of the clients that were built with it. What a service has once brought to this device
// may be for another program.
void UsePackagedData() {
    FileRoots roots = FileHelper::Roots();
    roots.persistentDataPath = roots.dataPath;
    FileHelper::SetRoots(roots);
}

void Serve(const ServerOptions& options, PlayersClaim& claim) {
    LocalServer::LoadData();
    const std::unique_ptr<LocalServer> server = Open(options);
    Matches& matches = server->GetLobby().GetMatches();
    matches.m_Tribes = static_cast<size_t>(options.tribes);
    matches.m_TurnTime = std::chrono::milliseconds(options.turnTime);
    matches.m_CallTime = std::chrono::milliseconds(options.callTime);
    matches.m_MostTurns = static_cast<uint32_t>(options.turns);
    if (const char* password = std::getenv("CLIENT_GM_PASSWORD"))
        server->GetLobby().mastersPassword = password;
    claim.TellPort(server->Port(), VersionConfig::GetGameVersionString(false));
    TellPort(server->Port());
    while (!s_IsQuitting && (!s_IsLeft || claim.IsNeeded())) {
        if (!claim.ShowLife())
            throw std::runtime_error("another computer goes on with " + options.players);
        server->Serve(TICK);
    }
}

void KeepOtherGoing(const ServerOptions& options, const PlayersClaim& claim) {
    const int32_t port = claim.OthersPort();
    if (const std::string& computer = claim.OthersComputer(); !computer.empty())
        throw std::runtime_error("The game is still open on " + computer +
                                 ", with the same players. Close it there first; if that computer was "
                                 "switched off, wait a minute.");
    if (options.port > 0 && options.port != port)
        throw std::runtime_error(options.players + " is served already, at port " + std::to_string(port));
    TellPort(port);
    while (!s_IsQuitting && !s_IsLeft)
        sleep(1); // or until a signal
}

} // namespace

int main(int count, char** arguments) {
    try {
        ServerOptions options;
        if (!options.Parse({arguments + 1, arguments + count})) {
            std::fputs(USAGE, stdout);
            return 0;
        }
        LogUtil::SetHost(&options);
        for (int signal : {SIGHUP, SIGTERM})
            std::signal(signal, [](int) { s_IsLeft = 1; });
        std::signal(SIGINT, [](int) { s_IsQuitting = 1; });
        UsePackagedData();
        const std::unique_ptr<PlayersClaim> claim =
            PlayerBranches::Claim(options.players, VersionConfig::GetGameVersionString(false));
        if (claim->IsMine())
            Serve(options, *claim);
        else
            KeepOtherGoing(options, *claim);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
