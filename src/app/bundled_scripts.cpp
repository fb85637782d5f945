/*
 * Serves scripts from the bundle that the constructor loads, or throws if there is none. Callers
 * use paths without the bundle's folder.
 */
#include "app/bundled_scripts.h"

#include "engine/assets/bundle_manager.h"
#include "script/lua_manager.h"

namespace client {

namespace {

constexpr std::string_view FOLDER = "Lua/";

} // namespace

BundledScripts::BundledScripts()
    : m_Bundle(BundleManager::SyncLoadBundleByName(LuaConst::luaBundleName, true)) {
    if (!m_Bundle)
        throw std::runtime_error("there is no script bundle");
}

std::vector<std::string> BundledScripts::Files() {
    std::vector<std::string> files;
    // Each path must begin with the folder, as its length is cut off unchecked: "Lua/a/b.lua"
    // becomes "a/b.lua", which Read turns back.
    for (const AssetBundleFile::Entry& entry : m_Bundle->File().Entries())
        files.emplace_back(entry.path.substr(FOLDER.size()));
    return files;
}

std::optional<std::string> BundledScripts::Read(const std::string& path) {
    const AssetBundleFile::Entry* entry = m_Bundle->File().Find(std::string(FOLDER) + path);
    return entry ? std::optional(std::string(entry->bytes)) : std::nullopt;
}

} // namespace client
