/*
 * Sets up the real game data in temporary folders and loads it the way the game does. Tables,
 * settings and maps are written under the streaming assets path, then the settings are loaded and
 * put to use, and last the scripts are loaded. A failure on the way throws, so no test goes on
 * with half of the data.
 */
#pragma once

#include "battle/battle_files.h"
#include "battle/script_access.h"
#include "config/settings/global_config.h"
#include "files/security_helper.h"
#include "navigation/map_source.h"
#include "script/lua_manager.h"
#include "support/source_data.h"
#include "support/temp_roots.h"

#include <stdexcept>

namespace client {

// The game as players have it: the tables, settings, scripts and maps of data/, for tests of whole battles.
class GameData {
public:
    GameData() {
        WriteFiles("Tables");
        WriteFiles("Config");
        WriteFiles("Map");
        // The static makes this run once in a process, however many GameData objects are made.
        static const bool s_IsExposed = (ExposeBattle(), true);
        (void)s_IsExposed;
        LuaManager& scripts = *Singleton<LuaManager>::GetInstance();
        scripts.SetSource([] { return std::make_shared<Scripts>(); });
        GlobalSettings settings;
        if (!BattleFiles::Load(settings))
            throw std::runtime_error("the game's data can't be read");
        GlobalConfig::Use(settings);
        if (!scripts.LoadFile())
            throw std::runtime_error("the game's scripts can't be read");
    }
    ~GameData() { Singleton<LuaManager>::GetInstance()->Release(); }

    const std::string& Folder() const { return m_Roots.Folder(); } // gone with the object

private:
    struct Scripts : ScriptSource {
        // Scripts are read straight from the source folder, not from the temporary copy. Files()
        // gives paths relative to it, and Read() puts the folder in front again.
        std::filesystem::path folder = SourceData() / "Lua";

        std::vector<std::string> Files() override {
            std::vector<std::string> files;
            for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
                if (entry.path().extension() == ".lua")
                    files.push_back(entry.path().lexically_relative(folder));
            return files;
        }
        std::optional<std::string> Read(const std::string& path) override { return ReadFile(folder / path); }
    };

    // As the build packs them.
    static void WriteFiles(const std::string& folder) {
        for (const auto& entry : std::filesystem::directory_iterator(SourceData() / folder)) {
            const std::filesystem::path& source = entry.path();
            std::string path = "/" + folder + "/" + source.filename().string();
            std::string bytes = ReadFile(source);
            // Maps are converted from their source form and change their ending, so "/Map/a.map"
            // becomes "/Map/a.bytes". This comes before the path is encrypted, which needs the
            // final name.
            if (source.extension() == ".map") {
                bytes = ReadMapSource(bytes, source.filename()).ToBytes();
                path.replace(path.size() - 4, 4, ".bytes");
            }
            path = FileHelper::StreamingAssetsPath() + SecurityHelper::GetEncryptExtensionPath(path);
            if (!FileHelper::WriteFileBytes(path, std::move(bytes), true))
                throw std::runtime_error("can't write " + path);
        }
    }

    TempRoots m_Roots;
};

} // namespace client
