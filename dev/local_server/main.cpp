#include "core/errors.h"
#include "core/log_util.h"
#include "core/text.h"
#include "files/file_helper.h"
#include "local_server/local_server.h"

#include <csignal>
#include <cstdio>

using namespace client;

namespace {

constexpr int32_t TICK = 10; // milliseconds

volatile std::sig_atomic_t s_IsQuitting = 0;

constexpr const char* USAGE = R"(local_server [options]: a lobby and battles on this machine, for ./play
  --port N        where clients ask for it, 8070 unless told otherwise; 0 for any that is free
  --players FILE  remembers the players there instead of in the user's data folder
  --log           tells what it can't answer
)";

struct ServerOptions : LogHost {
    int32_t port = 8070;
    std::string players = FileHelper::Roots().persistentDataPath + "/players.json";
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

} // namespace

int main(int count, char** arguments) {
    try {
        ServerOptions options;
        if (!options.Parse({arguments + 1, arguments + count})) {
            std::fputs(USAGE, stdout);
            return 0;
        }
        LogUtil::SetHost(&options);
        LocalServer::LoadData();
        LocalServer server(options.port, options.players);
        for (int signal : {SIGINT, SIGTERM})
            std::signal(signal, [](int) { s_IsQuitting = 1; });
        std::printf("%d\n", server.Port()); // from now on clients are heard; who started it may wait for this
        std::fflush(stdout);
        while (!s_IsQuitting)
            server.Serve(TICK);
        return 0;
    } catch (...) {
        std::fprintf(stderr, "%s\n", CurrentErrorText().c_str());
        return 1;
    }
}
