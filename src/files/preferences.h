#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace client {

// What this device remembers between runs: integers, floats and texts by key. A key that is missing or holds
// another type reads as the default. Changes last once Save has written them, all in one step, and beside
// those of another client that runs. Main thread only.
class Preferences {
public:
    static int32_t GetInt(std::string_view key, int32_t defaultValue = 0);
    static float GetFloat(std::string_view key, float defaultValue = 0);
    static std::string GetString(std::string_view key, const std::string& defaultValue = "");

    static void SetInt(const std::string& key, int32_t value);
    static void SetFloat(const std::string& key, float value);
    static void SetString(const std::string& key, const std::string& value);
    // Saves the text unless the key has one, also from another client, and answers the one that holds.
    static std::string KeepFirst(const std::string& key, const std::string& value);

    static bool IsKept(std::string_view key); // as it is now, also for the next start

    static bool HasKey(std::string_view key);
    static void DeleteKey(const std::string& key);
    static bool Save();
    // Once so many seconds have passed since a Save that failed, it is tried again. To be called each frame.
    static void TryAgain(float seconds = 5);
    static bool IsDiskFull(); // and the last Save failed for it
};

} // namespace client
