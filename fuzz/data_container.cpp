/*
 * Reads arbitrary bytes as a container, a packed index, an asset bundle or a manifest, and aborts
 * where a result contradicts itself. Format and system errors are proper answers to bad input;
 * other exceptions escape and count as findings.
 */
#include "files/data_container.h"
#include "core/errors.h"
#include "files/asset_bundle_file.h"
#include "files/packed_extraction.h"

#include <cstdlib>
#include <system_error>

using namespace client;

namespace {

void ReadContainer(std::string bytes) {
    if (!DataContainer::Unpack(bytes))
        return;
    // Unpack has replaced the bytes by their contents, so these are what must survive another
    // round.
    std::string again = DataContainer::Pack(bytes);
    if (!DataContainer::Unpack(again) || again != bytes)
        std::abort();
}

void ReadIndex(std::string bytes) {
    ReadPackedIndex(bytes, "/nowhere");
}

void ReadBundle(std::string bytes) {
    AssetBundleFile bundle(std::move(bytes));
    for (const AssetBundleFile::Entry& entry : bundle.Entries()) {
        // Each listed entry must be found by its own path, and its name and ending can't be longer
        // together than that path.
        if (!bundle.Find(entry.path) || entry.Name().size() + entry.Ending().size() > entry.path.size())
            std::abort();
        BundleNameOf(entry.path);
    }
}

void ReadManifest(std::string bytes) {
    AssetBundleManifest manifest(bytes);
    for (const char* bundle : {"a", "b", ""})
        manifest.GetAllDependencies(bundle);
    if (AssetBundleManifest(manifest.ToText()).ToText() != manifest.ToText())
        std::abort();
}

} // namespace

// The first byte chooses what the rest is read as.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    constexpr void (*READERS[])(std::string) = {&ReadContainer, &ReadIndex, &ReadBundle, &ReadManifest};
    if (size == 0)
        return 0;
    try {
        // With four readers a first byte of 5 chooses the second, ReadIndex.
        READERS[*data % std::size(READERS)](std::string(reinterpret_cast<const char*>(data) + 1, size - 1));
    } catch (const FormatError&) {
    } catch (const std::system_error&) { // an index names packaged files that aren't there
    }
    return 0;
}
