/*
 * Turns one file of a bundle into an asset: the file's ending picks a row in a table, and that
 * row's reader builds the object from the entry's bytes. ClassOf and Read share the same lookup,
 * so the class told for an ending and the reader used for it come from the same row. An ending
 * without a row is no error; such a file is kept as plain data. Of the readers, only the one for
 * models looks into the bundle again, for files lying beside the model.
 */
#include "engine/assets/asset_reader.h"

#include "engine/animation/animation_clip.h"
#include "engine/assets/data_asset.h"
#include "engine/render/font.h"
#include "engine/render/model_loader.h"
#include "engine/render/sprite_atlas.h"
#include "engine/scene/template.h"
#include "engine/sound/audio_clip.h"

namespace client {

namespace {

using Entry = AssetBundleFile::Entry;

AssetPtr ReadTemplate(const Entry& entry, const AssetBundleFile&) {
    return Template::Parse(entry.bytes, entry.path);
}
AssetPtr ReadTexture(const Entry& entry, const AssetBundleFile&) {
    return std::make_shared<Texture2D>(Image::Decode(entry.bytes, entry.path));
}
AssetPtr ReadMaterial(const Entry& entry, const AssetBundleFile&) {
    return std::make_shared<Material>(std::string(entry.path), entry.bytes);
}
AssetPtr ReadShader(const Entry& entry, const AssetBundleFile&) {
    return std::make_shared<Shader>(std::string(entry.path), entry.bytes);
}
AssetPtr ReadFont(const Entry& entry, const AssetBundleFile&) {
    return std::make_shared<Font>(std::string(entry.path), std::string(entry.bytes));
}
AssetPtr ReadModel(const Entry& entry, const AssetBundleFile& bundle) {
    // The slash is kept, so "a/b/c.gltf" gives "a/b/". Without a slash, rfind returns npos, adding
    // 1 wraps it to 0, and the folder is empty.
    std::string folder(entry.path.substr(0, entry.path.rfind('/') + 1));
    // The callback holds folder and bundle by reference, so it may be called only until LoadModel
    // returns. What it throws for an absent file is meant to leave through LoadModel.
    return LoadModel(std::string(entry.path), entry.bytes, [&](const std::string& name) {
        const Entry* beside = bundle.Find(folder + name);
        if (!beside)
            throw std::runtime_error("its bundle has no " + name +
                                     "; a folder named *.bundle is packed as one");
        return std::string(beside->bytes);
    });
}
AssetPtr ReadAtlas(const Entry& entry, const AssetBundleFile&) {
    return std::make_shared<SpriteAtlas>(std::string(entry.path), entry.bytes);
}
AssetPtr ReadSound(const Entry& entry, const AssetBundleFile&) {
    return std::make_shared<AudioClip>(std::string(entry.path), entry.bytes);
}
AssetPtr ReadClip(const Entry& entry, const AssetBundleFile&) {
    return std::make_shared<AnimationClip>(entry.bytes, entry.path);
}
AssetPtr ReadData(const Entry& entry, const AssetBundleFile&) {
    return std::make_shared<DataAsset>(entry.bytes);
}

struct Format {
    std::string_view ending;
    AssetClass itsClass;
    AssetPtr (*read)(const Entry& entry, const AssetBundleFile& bundle);
};
// Endings are compared exactly, dot and case included: ".PNG" has no row. A ".scene" is read as
// plain data like an unknown ending, and has its row for the sake of its class.
constexpr Format FORMATS[] = {
    {TEMPLATE_ENDING, AssetClass::TEMPLATE, &ReadTemplate},
    {".scene", AssetClass::SCENE, &ReadData},
    {".png", AssetClass::TEXTURE, &ReadTexture},
    {".jpg", AssetClass::TEXTURE, &ReadTexture},
    {".material", AssetClass::OTHER, &ReadMaterial},
    {".shader", AssetClass::OTHER, &ReadShader},
    {".atlas", AssetClass::OTHER, &ReadAtlas},
    {".glb", AssetClass::OTHER, &ReadModel},
    {".gltf", AssetClass::OTHER, &ReadModel},
    {".ttf", AssetClass::OTHER, &ReadFont},
    {".ttc", AssetClass::OTHER, &ReadFont},
    {".otf", AssetClass::OTHER, &ReadFont},
    {".ogg", AssetClass::SOUND, &ReadSound},
    {".anim", AssetClass::ANIMATION, &ReadClip},
};
constexpr Format ANY_OTHER = {"", AssetClass::OTHER, &ReadData};

const Format& FormatOf(std::string_view ending) {
    for (const Format& format : FORMATS) {
        if (format.ending == ending)
            return format;
    }
    return ANY_OTHER;
}

} // namespace

AssetClass AssetReader::ClassOf(std::string_view ending) {
    return FormatOf(ending).itsClass;
}

AssetPtr AssetReader::Read(const AssetBundleFile::Entry& entry, const AssetBundleFile& bundle) {
    return FormatOf(entry.Ending()).read(entry, bundle);
}

} // namespace client
