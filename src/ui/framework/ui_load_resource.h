#pragma once

#include "engine/render/sprite_atlas.h"

#include <map>

namespace client {

class Texture;

// Pictures that the interface loads by name.
class UILoadResource {
public:
    // Those of a group of the picture guide, kept until the scene ends.
    using Textures = std::vector<std::shared_ptr<Texture>>;
    static const Textures& GetListTex(int32_t GuideGroupId);
    static void ClearData() { s_PicGuideTexDic.clear(); }

    std::shared_ptr<SpriteAtlas> GetAtlas(const std::string& atlasName); // none when there is no such atlas

private:
    static inline std::map<int32_t, Textures> s_PicGuideTexDic;
    std::map<std::string, std::shared_ptr<SpriteAtlas>> m_LoadedAtlasMap;
};

} // namespace client
