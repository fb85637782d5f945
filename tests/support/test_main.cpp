#include <cstdlib>
#include <filesystem>
#include <gmock/gmock.h>

// Runs every test program in a player's folder of its own: whoever tests his game stays signed in.
int main(int count, char** arguments) {
    testing::InitGoogleMock(&count, arguments);
    std::string folder = std::filesystem::temp_directory_path() / "client_player_XXXXXX";
    if (!mkdtemp(folder.data()))
        return EXIT_FAILURE;
    for (const char* variable : {"XDG_DATA_HOME", "XDG_CACHE_HOME"})
        setenv(variable, folder.c_str(), true);
    const int result = RUN_ALL_TESTS();
    std::filesystem::remove_all(folder);
    return result;
}
