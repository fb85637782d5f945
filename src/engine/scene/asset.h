#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace client {

// What a template's fields name by path: textures, materials, meshes, sounds, other templates. An asset lives
// as long as somebody holds it.
class Asset : public std::enable_shared_from_this<Asset> {
public:
    virtual ~Asset() = default;
    const std::string& Name() const { return m_Name; }
    void SetName(std::string name) { m_Name = std::move(name); }
    // For what isn't a template itself, but can be copied like one: models. None for all else.
    virtual std::shared_ptr<Asset> MakeTemplate() { return nullptr; }

private:
    std::string m_Name;
};

using AssetPtr = std::shared_ptr<Asset>;

// Where scenes and templates find what they name. The resource layer fills it in.
class AssetSource {
public:
    virtual ~AssetSource() = default;
    // None when there is no such asset; an asset that can't be read throws.
    virtual AssetPtr LoadAsset(std::string_view path) = 0;
    // A scene's text; false when there is no scene of that name.
    virtual bool LoadSceneText(std::string_view name, std::string& text) = 0;

    // None takes the source away. It must outlive its use.
    static void Set(AssetSource* source) { s_Source = source; }
    static AssetSource* Get() { return s_Source; }

private:
    static inline AssetSource* s_Source = nullptr;
};

} // namespace client
