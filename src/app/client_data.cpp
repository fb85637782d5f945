#include "app/client_data.h"

#include "app/bundled_scripts.h"
#include "app/exposed/expose_application.h"
#include "app/update/staged_save_root.h"
#include "battle/script_access.h"
#include "bridge/bridge.h"
#include "config/settings/global_config.h"
#include "config/tables/table_manager.h"
#include "files/file_helper.h"
#include "script/lua_manager.h"

#include <filesystem>

namespace client::ClientData {

void SetRoots(const std::string& dataDir) {
    FileRoots roots = FileRoots::OfThisDevice();
    if (!dataDir.empty()) {
        roots.persistentDataPath = dataDir;
        roots.temporaryCachePath = dataDir + "/cache";
    }
    FileHelper::SetRoots(roots);
    StagedSaveRoot::Recover();
    if (!std::filesystem::is_directory(FileHelper::StreamingAssetsPath()))
        throw std::runtime_error("The client's data is missing: there is no folder " +
                                 FileHelper::StreamingAssetsPath());
}

void PrepareScripts() {
    ExposeBattle();
    ExposeBridge();
    ExposeApplication();
    Singleton<LuaManager>::GetInstance()->SetSource([] { return std::make_shared<BundledScripts>(); });
}

void Load() {
    PrepareScripts();
    if (GlobalSettings settings; GlobalConfig::Load(settings))
        GlobalConfig::Use(settings);
    if (!TableManager::InitTable() || !Singleton<LuaManager>::GetInstance()->LoadFile())
        throw std::runtime_error("the tables or the scripts can't be read");
}

} // namespace client::ClientData
