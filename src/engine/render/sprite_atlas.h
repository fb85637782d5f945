#pragma once

#include "engine/math/vector.h"
#include "engine/render/texture.h"

#include <map>

namespace client {

// Pictures that lie in one texture, by name. Its file has one a line, "Name x y width height", in pixels from
// the texture's lower left corner, with "border left bottom right top" behind for one whose edges keep their
// size when it is stretched. Lines before them: "texture PATH", and "scale 2" for two pixels in each unit of
// the interface.
class SpriteAtlas : public Asset {
public:
    struct Sprite {
        AtlasRect rect;
        Vector2 size;   // in the interface's units
        Vector4 border; // left, bottom, right, top, likewise
    };

    SpriteAtlas(std::shared_ptr<Texture> texture, std::map<std::string, Sprite, std::less<>> sprites)
        : m_Texture(std::move(texture)), m_Sprites(std::move(sprites)) {}
    SpriteAtlas(std::string name, std::string_view source); // throws std::runtime_error naming file and line

    const std::shared_ptr<Texture>& GetTexture() const { return m_Texture; }
    const Sprite* Find(std::string_view name) const;                      // none when there is no such sprite
    std::vector<std::string> NamesFrom(std::string_view beginning) const; // in alphabetical order

private:
    void ReadLine(const std::string& line, float& scale);

    std::shared_ptr<Texture> m_Texture;
    std::map<std::string, Sprite, std::less<>> m_Sprites;
};

} // namespace client
