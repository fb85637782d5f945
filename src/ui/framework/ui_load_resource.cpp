/*
 * Loads the picture guide's textures by group and atlases by name, and keeps both so that later
 * calls find them.
 */
#include "ui/framework/ui_load_resource.h"

#include "config/tables/tab_pic_guide.h"
#include "config/tables/table_manager.h"
#include "engine/assets/resource_manager.h"
#include "engine/render/texture.h"

namespace client {

const UILoadResource::Textures& UILoadResource::GetListTex(int32_t GuideGroupId) {
    // The entry is made before the search, so a group without pictures is remembered as empty and
    // the table isn't gone through again.
    auto [group, isNew] = s_PicGuideTexDic.try_emplace(GuideGroupId);
    if (!isNew)
        return group->second;
    for (const auto& [id, rows] : TableManager::GetPicGuide()) {
        const Tab_PicGuide& row = *rows[0];
        if (row.GuideGroupId != GuideGroupId)
            continue;
        if (auto texture = std::dynamic_pointer_cast<Texture>(
                ResourceManager::LoadResource(row.TexRes, AssetClass::ANY, AssetType::TEXTURE)))
            group->second.push_back(std::move(texture));
    }
    return group->second;
}

std::shared_ptr<SpriteAtlas> UILoadResource::GetAtlas(const std::string& atlasName) {
    if (atlasName.empty())
        return nullptr;
    // A failed load leaves an empty pointer here, so the next call tries again.
    std::shared_ptr<SpriteAtlas>& atlas = m_LoadedAtlasMap[atlasName];
    if (!atlas)
        atlas = std::dynamic_pointer_cast<SpriteAtlas>(ResourceManager::LoadResource(atlasName));
    return atlas;
}

} // namespace client
