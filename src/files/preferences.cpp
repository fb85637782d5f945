#include "files/preferences.h"

#include "core/log_util.h"
#include "files/file_helper.h"

#include <charconv>
#include <filesystem>
#include <map>
#include <sstream>
#include <variant>

namespace client {

namespace {

using Preference = std::variant<int32_t, float, std::string>;

struct Store {
    std::string folder;
    std::map<std::string, Preference, std::less<>> values;
    bool isLoaded = false;

    std::string Path() const { return folder + "/Preferences.txt"; }
};

// One line each: type, key and value between tabs; a backslash writes tabs and line ends within them. The
// types stand in the order of Preference.
constexpr const char* TYPES[] = {"int", "float", "text"};

std::string Escape(const std::string& text) {
    std::string escaped;
    for (char c : text) {
        if (c == '\t' || c == '\n' || c == '\\')
            escaped += '\\';
        escaped += c == '\t' ? 't' : c == '\n' ? 'n' : c;
    }
    return escaped;
}

std::string Unescape(const std::string& escaped) {
    std::string text;
    for (size_t i = 0; i < escaped.size(); ++i) {
        char c = escaped[i];
        if (c == '\\' && ++i < escaped.size())
            c = escaped[i] == 't' ? '\t' : escaped[i] == 'n' ? '\n' : escaped[i];
        text += c;
    }
    return text;
}

std::string TextOf(const Preference& value) {
    if (const auto* text = std::get_if<std::string>(&value))
        return Escape(*text);
    if (const auto* number = std::get_if<int32_t>(&value))
        return std::to_string(*number);
    char buffer[32]; // the shortest text that reads back exactly
    return std::string(buffer, std::to_chars(buffer, buffer + sizeof buffer, std::get<float>(value)).ptr);
}

Preference Parse(const std::string& type, const std::string& text) {
    if (type == TYPES[0])
        return Text::ToInt32(text);
    if (type == TYPES[2])
        return Unescape(text);
    float value = 0;
    const char* end = text.data() + text.size();
    if (type != TYPES[1] || std::from_chars(text.data(), end, value).ptr != end)
        throw FormatError("\"" + text + "\" is no " + type);
    return value;
}

void Load(Store& store) {
    store.folder = FileHelper::Roots().persistentDataPath;
    store.values.clear();
    store.isLoaded = true;
    std::error_code ignored; // a folder that can't be read holds nothing either
    if (!std::filesystem::exists(store.Path(), ignored))
        return;
    std::istringstream lines(FileHelper::GetFileText(store.Path(), false));
    std::string type, key, value;
    for (int32_t line = 1; std::getline(lines, type, '\t'); ++line) {
        std::getline(lines, key, '\t');
        std::getline(lines, value);
        try {
            store.values[Unescape(key)] = Parse(type, value);
        } catch (const std::runtime_error& error) {
            LogUtil::ErrorLog("{0}, line {1}: {2}", store.Path(), line, error.what());
        }
    }
}

Store& Current() {
    static Store s_Store;
    if (!s_Store.isLoaded || s_Store.folder != FileHelper::Roots().persistentDataPath)
        Load(s_Store);
    return s_Store;
}

template <typename T>
T Get(std::string_view key, const T& defaultValue) {
    const auto& values = Current().values;
    auto found = values.find(key);
    const T* value = found == values.end() ? nullptr : std::get_if<T>(&found->second);
    return value ? *value : defaultValue;
}

} // namespace

int32_t Preferences::GetInt(std::string_view key, int32_t defaultValue) {
    return Get(key, defaultValue);
}
float Preferences::GetFloat(std::string_view key, float defaultValue) {
    return Get(key, defaultValue);
}
std::string Preferences::GetString(std::string_view key, const std::string& defaultValue) {
    return Get(key, defaultValue);
}

void Preferences::SetInt(const std::string& key, int32_t value) {
    Current().values[key] = value;
}
void Preferences::SetFloat(const std::string& key, float value) {
    Current().values[key] = value;
}
void Preferences::SetString(const std::string& key, const std::string& value) {
    Current().values[key] = value;
}

bool Preferences::HasKey(std::string_view key) {
    return Current().values.contains(key);
}
void Preferences::DeleteKey(const std::string& key) {
    Current().values.erase(key);
}

bool Preferences::Save() {
    const Store& store = Current();
    std::string text;
    for (const auto& [key, value] : store.values)
        text += TYPES[value.index()] + ("\t" + Escape(key)) + "\t" + TextOf(value) + "\n";
    return FileHelper::WriteFileBytes(store.Path(), std::move(text));
}

} // namespace client
