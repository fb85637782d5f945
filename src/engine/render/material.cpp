/*
 * Keeps a shader together with named values for it, set by code or read line by line from a text.
 * The setters go through Write, which finds or adds an entry and forgets the cached look number.
 * Numbers are got through Read, which falls back from the entry to the shader's default, and to
 * zero for names the shader lacks. LooksLike compares two materials and uses the look number as a
 * quick first test.
 */
#include "engine/render/material.h"

#include "core/text.h"

#include <algorithm>
#include <sstream>
#include <stdexcept>

namespace client {

static constexpr Matrix4 ZERO{{}};

Material::Material(std::shared_ptr<Shader> shader) {
    SetShader(std::move(shader));
}

// The shader line has to stand above the property lines, since ReadProperty looks each name up in
// the shader found so far.
Material::Material(std::string name, std::string_view source) {
    SetName(std::move(name));
    std::istringstream lines{std::string(source)};
    std::string line;
    for (int32_t number = 1; std::getline(lines, line); ++number) {
        try {
            // Blank lines of a file with Windows line ends still hold "\r".
            if (!line.empty() && line[0] != '#' && line != "\r")
                ReadLine(line);
        } catch (const std::exception& error) {
            throw std::runtime_error("Material " + Name() + ", line " + std::to_string(number) + ": " +
                                     error.what());
        }
    }
    if (!m_Shader)
        throw std::runtime_error("Material " + Name() + " names no shader");
}

void Material::ReadLine(const std::string& line) {
    std::istringstream words(line);
    std::string key, name, more;
    words >> key >> name;
    if (key == "shader") {
        name = Text::Trim(std::string_view(line).substr(key.size())); // it may hold blanks
        m_Shader = Shader::Find(name);
        if (!m_Shader)
            throw std::runtime_error("there is no shader \"" + name + "\"");
        return;
    }
    if (key == "queue") {
        m_RenderQueue = Text::ToInt32(name);
    } else {
        ReadProperty(key, name, words);
    }
    // ReadProperty takes its words from this same stream, so whatever is left is surplus: "color
    // _Color 1 1 1 1 1" fails on its fifth number.
    if (words >> more)
        throw std::runtime_error("\"" + more + "\" is too much");
}

void Material::ReadProperty(const std::string& type, const std::string& name, std::istream& words) {
    const ShaderProperty* property = m_Shader ? m_Shader->Property(name) : nullptr;
    // The type has to match too: a "texture" line fails for a colour property, though the name
    // exists.
    if (!property || type != PROPERTY_TYPES[size_t(property->type)])
        throw std::runtime_error("the shader has no " + type + " \"" + name + "\"");
    if (property->type == PropertyType::TEXTURE) {
        std::string path;
        words >> path;
        AssetSource* source = AssetSource::Get();
        auto texture = source ? std::dynamic_pointer_cast<Texture>(source->LoadAsset(path)) : nullptr;
        if (!texture)
            throw std::runtime_error("there is no texture \"" + path + "\"");
        SetTexture(name, texture);
        return;
    }
    constexpr int32_t COUNTS[] = {1, 4, 4, 16}; // by PropertyType
    // A new entry starts with zeros, so a colour fills the first four numbers and the other twelve
    // stay 0.
    Entry& entry = Write(name);
    for (int32_t i = 0; i < COUNTS[int32_t(property->type)]; ++i) {
        if (!(words >> entry.matrix.m[i]))
            throw std::runtime_error("too few numbers");
    }
}

void Material::SetShader(std::shared_ptr<Shader> shader) {
    if (!shader)
        throw std::invalid_argument("Material " + Name() + ": a material needs a shader");
    m_Shader = std::move(shader);
    // The shader's address is part of the look number.
    m_LookNumber = 0;
}

bool Material::LooksLike(const Material& other) const {
    if (this == &other)
        return true;
    // Cheap tests come first. With as many entries on both sides and no name twice in a list, it
    // is enough to look for this one's entries in the other.
    if (m_Shader != other.m_Shader || m_Entries.size() != other.m_Entries.size() ||
        LookNumber() != other.LookNumber())
        return false;
    return std::ranges::all_of(m_Entries, [&](const Entry& entry) {
        const Entry* its = other.Find(entry.name);
        return its && *its == entry;
    });
}

// Worked out on the first call and kept until Write or SetShader puts it back to 0. It is made
// from addresses, so it means nothing in another run of the program.
size_t Material::LookNumber() const {
    if (m_LookNumber != 0)
        return m_LookNumber;
    auto mix = [](size_t a, size_t b) { return (a ^ b) * 0x9E3779B97F4A7C15u + (a >> 29); };
    size_t sum = std::hash<const void*>()(m_Shader.get());
    for (const Entry& entry : m_Entries) { // a sum, since values may have been set in any order
        size_t number = mix(std::hash<std::string>()(entry.name), size_t(entry.texture.get()));
        for (float value : entry.matrix.m)
            number = mix(number, std::hash<float>()(value));
        sum += number;
    }
    // 0 stands for "not known yet", so a sum of 0 becomes 1.
    return m_LookNumber = std::max<size_t>(sum, 1);
}

const Material::Entry* Material::Find(std::string_view name) const {
    auto entry = std::ranges::find(m_Entries, name, &Entry::name);
    return entry == m_Entries.end() ? nullptr : &*entry;
}

// The result may lie inside m_Entries: adding a value under a new name can move it.
const Matrix4& Material::Read(std::string_view name) const {
    const ShaderProperty* property = m_Shader->Property(name);
    if (!property)
        return ZERO;
    const Entry* entry = Find(name);
    return entry ? entry->matrix : property->value;
}

// Use the reference at once: a call of LookNumber before the value is written would cache the old
// look, and the next new name may move the entries.
Material::Entry& Material::Write(std::string_view name) {
    m_LookNumber = 0;
    if (const Entry* entry = Find(name))
        return const_cast<Entry&>(*entry);
    return m_Entries.emplace_back(Entry{std::string(name), ZERO, nullptr});
}

Vector4 Material::GetVector(std::string_view name) const {
    const float* value = Read(name).m;
    return {value[0], value[1], value[2], value[3]};
}

Color Material::GetColor(std::string_view name) const {
    const float* value = Read(name).m;
    return {value[0], value[1], value[2], value[3]};
}

std::shared_ptr<Texture> Material::GetTexture(std::string_view name) const {
    // An entry may be left from an earlier shader, so the present one is asked first.
    const Entry* entry = HasProperty(name) ? Find(name) : nullptr;
    return entry ? entry->texture : nullptr;
}

// Replaces the whole matrix: the twelve numbers after w become 0.
void Material::SetVector(std::string_view name, Vector4 value) {
    SetMatrix(name, {{value.x, value.y, value.z, value.w}});
}

void Material::SetColor(std::string_view name, Color value) {
    SetMatrix(name, {{value.r, value.g, value.b, value.a}});
}

void Material::SetTexture(std::string_view name, std::shared_ptr<Texture> value) {
    Write(name).texture = std::move(value);
}

} // namespace client
