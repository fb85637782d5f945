#include <cstdlib>
#include <filesystem>
#include <gmock/gmock.h>
#include <unistd.h>

// A player's folder for every test program: whoever tests his game stays signed in. It goes with the process
// that made it, also where a test ends that.
struct PlayersFolder {
    PlayersFolder() {
        if (!mkdtemp(path.data()))
            std::_Exit(EXIT_FAILURE);
        for (const char* variable : {"XDG_DATA_HOME", "XDG_CACHE_HOME"})
            setenv(variable, path.c_str(), true);
    }
    ~PlayersFolder() {
        if (getpid() == owner)
            std::filesystem::remove_all(path);
    }
    std::string path = std::filesystem::temp_directory_path() / "client_player_XXXXXX";
    const pid_t owner = getpid();
};

int main(int count, char** arguments) {
    testing::InitGoogleMock(&count, arguments);
    static const PlayersFolder s_Folder;
    return RUN_ALL_TESTS();
}
