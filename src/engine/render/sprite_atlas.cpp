/*
 * Reads a sprite atlas from text, one line at a time, and looks its sprites up by name. The
 * constructor hands each line that is neither empty nor a remark to ReadLine, which sets the
 * texture, changes the scale or stores a sprite. The order of lines matters: a sprite needs the
 * texture's size, and a scale counts only for the sprites behind it. What ReadLine throws is
 * thrown on with the atlas's name and the line's number.
 */
#include "engine/render/sprite_atlas.h"

#include <sstream>
#include <stdexcept>

namespace client {

SpriteAtlas::SpriteAtlas(std::string name, std::string_view source) {
    SetName(std::move(name));
    std::istringstream lines{std::string(source)};
    std::string line;
    float scale = 1;
    for (int32_t number = 1; std::getline(lines, line); ++number) {
        try {
            if (!line.empty() && line[0] != '#')
                ReadLine(line, scale);
        } catch (const std::exception& error) {
            throw std::runtime_error("Atlas " + Name() + ", line " + std::to_string(number) + ": " +
                                     error.what());
        }
    }
    if (!m_Texture)
        throw std::runtime_error("Atlas " + Name() + " names no texture");
}

void SpriteAtlas::ReadLine(const std::string& line, float& scale) {
    std::istringstream words(line);
    std::string name, word;
    words >> name;
    if (name == "texture") {
        words >> word;
        AssetSource* source = AssetSource::Get();
        m_Texture = source ? std::dynamic_pointer_cast<Texture>(source->LoadAsset(word)) : nullptr;
        if (!m_Texture)
            throw std::runtime_error("there is no texture \"" + word + "\"");
        m_Texture->isRepeated = false;
        return;
    }
    if (name == "scale") {
        if (!(words >> scale) || !(scale > 0))
            throw std::runtime_error("a scale is a number above 0");
        return;
    }
    float x, y, width, height;
    if (!m_Texture || !(words >> x >> y >> width >> height))
        throw std::runtime_error("\"" + line + "\" should be a name and four numbers, after the texture");
    Sprite sprite;
    auto pixels = Vector2{float(m_Texture->Width()), float(m_Texture->Height())};
    // With a texture 256 pixels wide and a scale of 2, an x of 64 and a width of 32 become 0.25
    // and 0.125 here, and the sprite is 16 units wide.
    sprite.rect = {x / pixels.x, y / pixels.y, width / pixels.x, height / pixels.y};
    sprite.size = {width / scale, height / scale};
    if (words >> word) {
        Vector4& border = sprite.border;
        if (word != "border" || !(words >> border.x >> border.y >> border.z >> border.w))
            throw std::runtime_error("\"border\" and four numbers may stand behind a sprite");
    }
    // A name that comes again replaces the former sprite.
    m_Sprites[name] = sprite;
}

const SpriteAtlas::Sprite* SpriteAtlas::Find(std::string_view name) const {
    auto sprite = m_Sprites.find(name);
    return sprite == m_Sprites.end() ? nullptr : &sprite->second;
}

std::vector<std::string> SpriteAtlas::NamesFrom(std::string_view beginning) const {
    std::vector<std::string> names;
    // Sorted names with the same beginning stand together, so the first other one ends the search;
    // an empty beginning gives all.
    for (auto i = m_Sprites.lower_bound(beginning); i != m_Sprites.end() && i->first.starts_with(beginning);
         ++i)
        names.push_back(i->first);
    return names;
}

} // namespace client
