/*
 * Finds files in a bundle by name or path and turns them into assets, each read when it is first
 * asked for. A lookup goes from the bundle's own assets to a table shared by all bundles, and only
 * then to the bytes. The request makes a bundle on another thread and decides in which frame it
 * counts as there.
 */
#include "engine/assets/asset_bundle.h"

#include "core/clock.h"
#include "core/game_setting.h"
#include "core/text.h"
#include "engine/assets/asset_reader.h"
#include "engine/render/texture.h"

#include <algorithm>
#include <stdexcept>

namespace client {

namespace {

// Two bundles never make two of the same asset.
std::map<std::string, std::weak_ptr<Asset>, std::less<>> s_Loaded;
std::vector<std::string_view> s_Reading; // each names the next

// Marks an asset as being read, so that a circle of assets that name each other is an error.
struct Reading {
    // When this throws, nothing was added and the destructor doesn't run, so the list stays right.
    explicit Reading(std::string_view path) {
        if (std::ranges::find(s_Reading, path) != s_Reading.end())
            throw std::runtime_error(std::string(path) + " names itself, through " +
                                     std::string(s_Reading.back()));
        s_Reading.push_back(path);
    }
    ~Reading() { s_Reading.pop_back(); }
};

} // namespace

AssetPtr AssetBundle::FindLoaded(std::string_view path) {
    auto found = s_Loaded.find(path);
    return found == s_Loaded.end() ? nullptr : found->second.lock();
}

bool AssetBundle::ForgetLoaded(const std::function<bool(const std::string& path)>& isStale) {
    // Drops only the entries of the table; the assets live on with whoever holds them.
    return std::erase_if(s_Loaded, [&](const auto& each) { return isStale(each.first); }) > 0;
}

AssetPtr AssetBundle::LoadAsset(std::string_view name, AssetClass wanted) {
    const AssetBundleFile::Entry* best = nullptr;
    for (const AssetBundleFile::Entry& entry : m_File.Entries()) {
        AssetClass itsClass = AssetReader::ClassOf(entry.Ending());
        bool isWanted = wanted == AssetClass::ANY || wanted == itsClass;
        // The first match stays unless a template follows.
        if (isWanted && Text::IsSameIgnoringCase(entry.Name(), name) &&
            (!best || itsClass == AssetClass::TEMPLATE))
            best = &entry;
    }
    return best ? Load(*best) : nullptr;
}

AssetPtr AssetBundle::LoadAssetAt(std::string_view path) {
    const AssetBundleFile::Entry* entry = m_File.Find(path);
    return entry ? Load(*entry) : nullptr;
}

void AssetBundle::DecodePictures() {
    for (const AssetBundleFile::Entry& entry : m_File.Entries()) {
        if (AssetReader::ClassOf(entry.Ending()) != AssetClass::TEXTURE)
            continue;
        try {
            m_DecodedPictures[entry.path] = Image::Decode(entry.bytes, entry.path);
        } catch (const std::runtime_error&) {
            // Whoever asks for it hears of the fault.
        }
    }
}

AssetPtr AssetBundle::Load(const AssetBundleFile::Entry& entry) {
    // A reference into a map stays valid when others are added. If reading throws, the slot stays
    // null and the next call tries again.
    AssetPtr& asset = m_Assets[entry.path];
    if (!asset)
        asset = FindLoaded(entry.path);
    if (!asset) {
        Reading guard(entry.path);
        // Taken out of the map, so the pixels move into the texture and aren't kept twice.
        if (auto picture = m_DecodedPictures.extract(entry.path))
            asset = std::make_shared<Texture2D>(std::move(picture.mapped()));
        else
            asset = AssetReader::Read(entry, m_File);
        if (asset->Name().empty())
            asset->SetName(std::string(entry.Name()));
        // Entered only once reading has succeeded, under a copy of the path, because the table
        // outlives the bundle.
        s_Loaded[std::string(entry.path)] = asset;
    }
    return asset;
}

AssetBundleRequest::AssetBundleRequest(Reader read)
    : m_StartFrame(Clock::FrameCount()), m_Bundle(std::async(std::launch::async, std::move(read))) {}

bool AssetBundleRequest::IsDone() const {
    if (GameSetting::ElapsedLimitTime < GameSetting::NO_LIMIT)
        return WaitFor(0);
    if (m_StartFrame == Clock::FrameCount())
        return false;
    // Blocks the frame if need be, so that the time of loading doesn't decide in which frame the
    // bundle arrives.
    m_Bundle.wait();
    return true;
}

} // namespace client
