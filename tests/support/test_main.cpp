#include <cstdlib>
#include <filesystem>
#include <gmock/gmock.h>
#include <string>
#include <string_view>
#include <unistd.h>

// A player's folder for every test program: whoever tests his game stays signed in. Programs that a test
// starts share it, since they may end without removing anything.
class PlayersFolder {
public:
    PlayersFolder() {
        const char* given = std::getenv("XDG_DATA_HOME");
        if (given && std::string_view(given).find(NAME) != std::string_view::npos)
            return;
        m_Path = std::filesystem::temp_directory_path() / (std::string(NAME) + "XXXXXX");
        if (!mkdtemp(m_Path.data()))
            std::_Exit(EXIT_FAILURE);
        for (const char* variable : {"XDG_DATA_HOME", "XDG_CACHE_HOME"})
            setenv(variable, m_Path.c_str(), true);
    }
    ~PlayersFolder() {
        if (!m_Path.empty() && getpid() == m_Owner)
            std::filesystem::remove_all(m_Path);
    }

private:
    static constexpr std::string_view NAME = "client_player_";

    std::string m_Path;
    const pid_t m_Owner = getpid();
};

int main(int count, char** arguments) {
    testing::InitGoogleMock(&count, arguments);
    static const PlayersFolder s_Folder;
    return RUN_ALL_TESTS();
}
