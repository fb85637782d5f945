#pragma once

#include "engine/assets/asset_type.h"
#include "engine/render/image.h"
#include "engine/scene/asset.h"
#include "engine/scene/async_operation.h"
#include "files/asset_bundle_file.h"

#include <functional>
#include <future>
#include <map>

namespace client {

// A loaded bundle. It keeps the assets taken out of it; once it is gone, each lives as long as somebody holds
// it. Main thread only, once it is made.
class AssetBundle : public Asset {
public:
    // Throws FormatError for bytes that are no bundle.
    explicit AssetBundle(std::string bytes) : m_File(std::move(bytes)) {}

    // By the name of its file, without folders and ending, in any letter case. Of files that differ only in
    // their endings a template is the one meant. None when there is none; throws when it can't be read.
    AssetPtr LoadAsset(std::string_view name, AssetClass wanted = AssetClass::ANY);
    AssetPtr LoadAssetAt(std::string_view path); // below data/

    const AssetBundleFile& File() const { return m_File; }
    // Does ahead what takes long: a picture of 2048 by 2048 pixels would cost several frames.
    void DecodePictures();

    // The asset of that path, if anybody still holds it.
    static AssetPtr FindLoaded(std::string_view path);
    // Who asks for such an asset from now on gets another one. True when there were some.
    static bool ForgetLoaded(const std::function<bool(const std::string& path)>& isStale);

private:
    AssetPtr Load(const AssetBundleFile::Entry& entry);

    AssetBundleFile m_File;
    std::map<std::string_view, AssetPtr> m_Assets;       // by path
    std::map<std::string_view, Image> m_DecodedPictures; // that nobody has asked for yet
};

using AssetBundlePtr = std::shared_ptr<AssetBundle>;

// A bundle on its way, read and decoded on a thread of its own.
class AssetBundleRequest : public AsyncOperation {
public:
    using Reader = std::function<AssetBundlePtr()>; // none for a bundle that can't be read
    explicit AssetBundleRequest(Reader read);

    // Where frames do all that waits for them it is there in the next one, neither sooner nor later.
    bool IsDone() const override;
    bool WaitFor(int64_t nanoseconds) const { // whether it is there by then
        return m_Bundle.wait_for(std::chrono::nanoseconds(nanoseconds)) == std::future_status::ready;
    }
    const AssetBundlePtr& Bundle() const { return m_Bundle.get(); } // waits for it

private:
    const int32_t m_StartFrame;
    std::shared_future<AssetBundlePtr> m_Bundle;
};

} // namespace client
