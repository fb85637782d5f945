#include "app/client_data.h"

#include "app/bundled_scripts.h"
#include "app/exposed/expose_application.h"
#include "app/update/last_check.h"
#include "app/update/staged_save_root.h"
#include "app/update/update_helper.h"
#include "battle/battle_files.h"
#include "battle/script_access.h"
#include "bridge/bridge.h"
#include "config/settings/global_config.h"
#include "config/version_config.h"
#include "core/build_config.h"
#include "files/file_helper.h"
#include "script/lua_manager.h"

#include <filesystem>

namespace client::ClientData {

namespace {

// Packages that have the same version are told apart by their age.
bool IsPackageNewer() {
    namespace fs = std::filesystem;
    const std::string saved = FileHelper::GetSaveFileLoadPath(UpdateHelper::LIST_PATH);
    const std::string packaged = FileHelper::StreamingAssetsPath() + UpdateHelper::LIST_PATH;
    VersionConfig::Init();
    if (VersionConfig::IsInnerVersionGreaterThanSave(true))
        return true;
    return !VersionConfig::IsInnerVersionLessThanSave(true) && !saved.empty() && fs::exists(packaged) &&
           fs::last_write_time(packaged) > fs::last_write_time(saved);
}

// Only a service brings saved files up to date, and mends them. Without one they serve the program that they
// are for, and no other: neither an older one nor a newer one that finds them in use.
bool CanUseSaved() {
    if (!std::filesystem::exists(FileHelper::SavePathRoot()) || !StagedSaveRoot::Share())
        return false;
    if (!IsPackageNewer() && UpdateHelper::IsSavedWhole())
        return !VersionConfig::IsInnerVersionLessThanSave(false);
    if (StagedSaveRoot::Hold()) {
        StagedSaveRoot::DeleteSaveRoot();
        StagedSaveRoot::Share(); // others needn't wait
    }
    return false;
}

// The player's account and letters are nobody else's.
void MakePrivate(const std::string& folder) {
    std::error_code ignored; // a folder that can't be written is told of later
    std::filesystem::create_directories(folder, ignored);
    std::filesystem::permissions(folder, std::filesystem::perms::owner_all, ignored);
}

} // namespace

void SetRoots(const std::string& dataDir) {
    FileRoots roots = FileRoots::OfThisDevice();
    roots.isPackageAlone = true;
    if (!dataDir.empty()) {
        roots.persistentDataPath = dataDir;
        roots.temporaryCachePath = dataDir + "/cache";
    }
    FileHelper::SetRoots(roots);
    if (dataDir.empty() || !std::filesystem::exists(dataDir)) // else the player chose who may read it
        MakePrivate(roots.persistentDataPath);
    MakePrivate(roots.temporaryCachePath);
    StagedSaveRoot::Recover();
    if (!std::filesystem::is_directory(FileHelper::StreamingAssetsPath()))
        throw std::runtime_error("The client's data is missing: there is no folder " +
                                 FileHelper::StreamingAssetsPath());
}

void LetSavedIn() {
    if (BuildConfig::IsEnableUpdate() || CanUseSaved())
        FileHelper::LetSavedIn();
}

void PrepareScripts() {
    ExposeBattle();
    ExposeBridge();
    ExposeApplication();
    Singleton<LuaManager>::GetInstance()->SetSource([] { return std::make_shared<BundledScripts>(); });
}

void Load() {
    if (BuildConfig::IsEnableUpdate() && VersionConfig::IsInnerVersionLessThanSave(false))
        throw std::runtime_error("the data in " + FileHelper::SavePathRoot() +
                                 " need a newer version of this program");
    LetSavedIn();
    PrepareScripts();
    GlobalSettings settings;
    if (!BattleFiles::Load(settings))
        throw std::runtime_error("the settings, the tables or the maps can't be read");
    GlobalConfig::Use(std::move(settings));
    if (!Singleton<LuaManager>::GetInstance()->LoadFile())
        throw std::runtime_error("the scripts can't be read");
    LastCheck::Keep();
}

} // namespace client::ClientData
