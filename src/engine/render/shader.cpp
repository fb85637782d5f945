/*
 * Reads a shader's text line by line into passes and properties, and finds shaders by name.
 * Whatever a line sets goes to the last pass in the list, so the order of lines decides what
 * belongs to which pass. The constructor tells markers, code and settings apart; ReadSetting takes
 * single settings, and TakePass copies a pass from another shader, which it loads through Find. A
 * mistake ends the reading with an exception.
 */
#include "engine/render/shader.h"

#include "core/text.h"

#include <algorithm>
#include <sstream>
#include <stdexcept>

namespace client {

namespace {

// The constructor strips both from a path and Find puts them back, so a shader's name can be
// handed to Find as it is.
constexpr std::string_view FOLDER = "Shader/", ENDING = ".shader";

// The place of a word in a list of words.
template <typename T, size_t N>
T Choose(const std::string& word, const std::string_view (&words)[N]) {
    auto found = std::ranges::find(words, word);
    if (found == std::end(words))
        throw std::runtime_error("unknown word \"" + word + "\"");
    // The place becomes the enum's value, so the words must stand in the enum's order: "add" in
    // {"off", "alpha", "add"} gives 2, which is BlendMode::ADD.
    return T(found - words);
}

} // namespace

Shader::Shader(std::string_view path, std::string_view source) {
    if (path.starts_with(FOLDER))
        path.remove_prefix(FOLDER.size());
    if (path.ends_with(ENDING))
        path.remove_suffix(ENDING.size());
    // Set before the first line is read, because the error messages below contain the name.
    SetName(std::string(path));
    // The first pass exists before any line, so that settings at the top have a place to go. Later
    // passes keep the queue -1 unless they name one.
    m_Passes.emplace_back().renderQueue = 2000;
    std::istringstream lines{std::string(source)};
    // Points into an element of m_Passes. Adding a pass can move the elements, so it is reset
    // after each line that begins one.
    std::string* section = nullptr;
    std::string line;
    for (int32_t number = 1; std::getline(lines, line); ++number) {
        if (line.ends_with('\r'))
            line.pop_back();
        // Markers are looked for even inside a section. Other lines there count as code, so a
        // pass's settings must come before its sections.
        if (line == "pass") {
            m_Passes.emplace_back();
            section = nullptr;
        } else if (line.starts_with("pass ")) {
            TakePass(line.substr(5));
            section = nullptr;
        } else if (line == "vertex" || line == "fragment") {
            section = line == "vertex" ? &m_Passes.back().vertexCode : &m_Passes.back().fragmentCode;
            // So that the compiler's messages name this file's lines.
            *section = "#line " + std::to_string(number + 1) + "\n";
        } else if (section) {
            *section += line + "\n";
        } else if (!line.empty() && line[0] != '#') {
            try {
                ReadSetting(line);
            } catch (const std::exception& error) {
                throw std::runtime_error("Shader " + Name() + ", line " + std::to_string(number) + ": " +
                                         error.what());
            }
        }
    }
    if (std::ranges::any_of(m_Passes, &std::string::empty, &ShaderPass::fragmentCode))
        throw std::runtime_error("Shader " + Name() + ": no section \"fragment\"");
}

void Shader::TakePass(const std::string& shader) {
    std::shared_ptr<Shader> other = Find(shader);
    if (!other)
        throw std::runtime_error("Shader " + Name() + ": there is no shader \"" + shader +
                                 "\" to take a pass from");
    // A pass without fragment code is filled instead of followed by another. What was set in it
    // before is overwritten, its queue included.
    if (!m_Passes.back().fragmentCode.empty()) // else it is the first one
        m_Passes.emplace_back();
    // The cast copies the text and settings but not the device's resources, which each pass holds
    // for itself.
    static_cast<ShaderPassText&>(m_Passes.back()) = other->m_Passes.back();
    // A property that this shader already has keeps its own default.
    for (const ShaderProperty& property : other->m_Properties) {
        if (!Property(property.name))
            m_Properties.push_back(property);
    }
}

void Shader::ReadSetting(const std::string& line) {
    ShaderPass& pass = m_Passes.back();
    std::istringstream words(line);
    std::string key, word;
    words >> key >> word;
    auto type = std::ranges::find(PROPERTY_TYPES, key);
    if (type != std::end(PROPERTY_TYPES)) {
        ShaderProperty property{word, PropertyType(type - PROPERTY_TYPES), {}, true};
        if (word.empty() || Property(word))
            throw std::runtime_error("a property needs a name of its own");
        if (property.type == PropertyType::TEXTURE) {
            words >> word;
            property.isWhite = Choose<int>(word, {"black", "white"}) == 1;
        } else if (property.type != PropertyType::MATRIX) {
            for (int32_t i = 0; i < (property.type == PropertyType::FLOAT ? 1 : 4); ++i) {
                if (!(words >> property.value.m[i]))
                    throw std::runtime_error("too few numbers");
            }
        }
        m_Properties.push_back(std::move(property));
    } else if (key == "queue") {
        pass.renderQueue = Text::ToInt32(word);
    } else if (key == "blend") {
        pass.blend = Choose<BlendMode>(word, {"off", "alpha", "add"});
        // What blends shouldn't hide what is drawn behind it later. A line "depth write" below
        // "blend" still turns writing on again.
        if (pass.blend != BlendMode::OFF && pass.depth == DepthMode::WRITE)
            pass.depth = DepthMode::TEST;
    } else if (key == "cull") {
        pass.cull = Choose<CullMode>(word, {"back", "front", "off"});
    } else if (key == "depth") {
        pass.depth = Choose<DepthMode>(word, {"write", "test", "off"});
    } else if (key == "fog") {
        pass.hasFog = Choose<int>(word, {"off", "on"}) == 1;
    } else if (key == "overlap") {
        pass.canOverlap = Choose<int>(word, {"off", "on"}) == 1;
    } else {
        throw std::runtime_error("unknown setting \"" + key + "\"");
    }
    // A matrix takes no default, so a number after its name ends up here too.
    if (words >> word)
        throw std::runtime_error("\"" + word + "\" is too much");
}

std::shared_ptr<Shader> Shader::Find(const std::string& name) {
    AssetSource* source = AssetSource::Get();
    return source ? std::dynamic_pointer_cast<Shader>(
                        source->LoadAsset(std::string(FOLDER) + name + std::string(ENDING)))
                  : nullptr;
}

// The pointer leads into m_Properties and holds until that list grows.
const ShaderProperty* Shader::Property(std::string_view name) const {
    auto property = std::ranges::find(m_Properties, name, &ShaderProperty::name);
    return property == m_Properties.end() ? nullptr : &*property;
}

} // namespace client
