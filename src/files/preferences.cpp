/*
 * Holds typed values by key in one store in memory, read from a tab-separated file on first use
 * and again when the data folder changes. Getters and setters work on that store alone; setting or
 * deleting notes the key as changed. Saving takes a lock file, reads the file anew, lays just the
 * changed keys over it and writes the whole back, so what another process saved under other keys
 * survives. A failed write leaves the keys noted, which lets a later try pick them up.
 */
#include "files/preferences.h"

#include "core/clock.h"
#include "core/log_util.h"
#include "files/file_helper.h"
#include "files/file_lock.h"

#include <cerrno>
#include <charconv>
#include <filesystem>
#include <map>
#include <set>
#include <sstream>
#include <utility>
#include <variant>

namespace client {

namespace {

using Preference = std::variant<int32_t, float, std::string>;

using Values = std::map<std::string, Preference, std::less<>>;

struct Store {
    std::string folder;
    Values values;
    // A key that stands here but not in values was deleted, and Write erases it from the file too.
    std::set<std::string> changed; // keys, since the last Save
    bool isLoaded = false;
    std::error_code failure; // of the last Save
    float lastTry = 0;       // seconds since the start

    std::string Path() const { return folder + "/Preferences.txt"; }
};

// One line each: type, key and value between tabs; a backslash writes tabs and line ends within them. The
// types stand in the order of Preference.
constexpr const char* TYPES[] = {"int", "float", "text"};
// Its key is empty, so ReadLines passes over it and it never becomes a value.
constexpr const char* END = "text\t\t\n"; // the last line; without it the file was cut off, or is an old one

// Once escaped, a text holds no raw tab or line end, so those in the file can only be separators.
// A tab becomes a backslash and a "t", and a backslash is doubled.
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
        // A lone backslash at the very end has nothing to escape and stays as it is.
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
    // to_chars writes no closing zero, so the string is built from the start and the end it
    // returns.
    return std::string(buffer, std::to_chars(buffer, buffer + sizeof buffer, std::get<float>(value)).ptr);
}

Preference Parse(const std::string& type, const std::string& text) {
    if (type == TYPES[0])
        return Text::ToInt32(text);
    if (type == TYPES[2])
        return Unescape(text);
    float value = 0;
    const char* end = text.data() + text.size();
    // from_chars stops at the first character that doesn't fit, so "1.5x" ends early and is
    // refused. An unknown type is refused before that.
    if (type != TYPES[1] || std::from_chars(text.data(), end, value).ptr != end)
        throw FormatError("\"" + text + "\" is no " + type);
    return value;
}

// A missing file reads as empty text, which lacks END, so Read turns to the former file.
std::string ReadIfThere(const std::string& path) {
    std::error_code ignored; // a folder that can't be read holds nothing either
    return std::filesystem::exists(path, ignored) ? FileHelper::GetFileText(path, false) : "";
}

void ReadLines(const std::string& path, const std::string& text, Values& values) {
    std::istringstream lines(text);
    std::string type, key, value;
    for (int32_t line = 1; std::getline(lines, type, '\t'); ++line) {
        std::getline(lines, key, '\t');
        std::getline(lines, value);
        try {
            // The right side of the assignment runs first: when Parse throws, no empty entry is
            // left behind, and a value from the former file stays. Only this line is lost.
            if (!key.empty())
                values[Unescape(key)] = Parse(type, value);
        } catch (const std::runtime_error& error) {
            LogUtil::ErrorLog("{0}, line {1}: {2}", path, line, error.what());
        }
    }
}

// What a file that was cut off lacks is taken from the one before.
Values Read(const std::string& path) {
    Values values;
    std::string text = ReadIfThere(path);
    if (!text.ends_with(END)) {
        // The former file goes first, so that whatever is still whole in the newer one overrides
        // it.
        ReadLines(path + FileHelper::FORMER, ReadIfThere(path + FileHelper::FORMER), values);
        // Drops the unfinished last line, since a 12 cut to 1 would still read as a number.
        // Without any line end, npos + 1 is 0 and nothing remains.
        text.resize(text.rfind('\n') + 1);
    }
    ReadLines(path, text, values);
    return values;
}

// A change of folder replaces the whole store, along with changes not saved yet.
Store& Current() {
    static Store s_Store;
    const std::string& folder = FileHelper::Roots().persistentDataPath;
    if (!s_Store.isLoaded || s_Store.folder != folder) {
        s_Store = {folder, {}, {}, true, {}, 0};
        s_Store.values = Read(s_Store.Path());
    }
    return s_Store;
}

template <typename T>
void Set(const std::string& key, const T& value) {
    Store& store = Current();
    const auto [kept, isNew] = store.values.try_emplace(key, value);
    // An equal value isn't noted, so Save has nothing to write for it. A value of another type is
    // never equal and replaces the old one.
    if (!isNew && kept->second == Preference(value))
        return;
    kept->second = value;
    store.changed.insert(key);
}

std::string TextOf(const Values& values) {
    std::string text;
    // The inner parentheses make a std::string first, as two plain character pointers can't be
    // added.
    for (const auto& [key, value] : values)
        text += TYPES[value.index()] + ("\t" + Escape(key)) + "\t" + TextOf(value) + "\n";
    return text + END;
}

// Another client may have changed others meanwhile. If somebody has deleted the file, what is known holds.
Values ReadKept(const Store& store) {
    std::error_code error;
    // A check that fails doesn't count as deleted. For a file really gone, Read would bring back
    // the older values of the former one.
    const bool isGone = !std::filesystem::exists(store.Path(), error) && !error;
    return isGone ? store.values : Read(store.Path());
}

// The caller must hold the lock, since another process could save between the reading and the
// writing here.
bool Write(Store& store) {
    Values values = ReadKept(store);
    // With a=1 and b=7 in the file and only a changed, to 2, the result is a=2 and b=7.
    for (const std::string& key : store.changed) {
        const auto changed = store.values.find(key);
        if (changed == store.values.end())
            values.erase(key);
        else
            values[key] = changed->second;
    }
    const std::error_code before = std::exchange(store.failure, {});
    store.lastTry = Clock::RealtimeSinceStartup();
    if (!FileHelper::WriteLasting(store.Path(), TextOf(values), &store.failure)) {
        if (store.failure != before) // which is tried again and again
            LogUtil::ErrorLog("can't write {0}: {1}", store.Path(), store.failure.message());
        return false;
    }
    // Only now does the store take over what others saved. After a failure it returns earlier,
    // with the changed keys still noted.
    store.values = std::move(values);
    store.changed.clear();
    return true;
}

std::string LockPath(const Store& store) {
    std::error_code ignored; // Write says what is wrong
    std::filesystem::create_directories(store.folder, ignored);
    return store.folder + "/Preferences.lock";
}

// Nothing is converted: a number stored by SetInt gives GetFloat's default.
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
    Set(key, value);
}
void Preferences::SetFloat(const std::string& key, float value) {
    Set(key, value);
}
void Preferences::SetString(const std::string& key, const std::string& value) {
    Set(key, value);
}

std::string Preferences::KeepFirst(const std::string& key, const std::string& value) {
    Store& store = Current();
    // The lock spans reading and writing; otherwise two processes could both find the key missing
    // and each take its own text for the first.
    FileLock lock(LockPath(store));
    lock.Own();
    const Values saved = ReadKept(store);
    // The file wins even over an unsaved value in memory. If it holds a number there, the number
    // stays and the answer is GetString's default.
    if (auto first = saved.find(key); first != saved.end())
        store.values[key] = first->second;
    else
        SetString(key, value);
    Write(store);
    return GetString(key);
}

bool Preferences::IsKept(std::string_view key) {
    Save();
    // A Save that succeeds empties the changed keys and one that fails leaves them, so this tells
    // whether the value was written.
    return HasKey(key) && !Current().changed.contains(std::string(key));
}

bool Preferences::HasKey(std::string_view key) {
    return Current().values.contains(key);
}
void Preferences::DeleteKey(const std::string& key) {
    if (Current().values.erase(key) > 0)
        Current().changed.insert(key);
}

bool Preferences::Save() {
    Store& store = Current();
    if (store.changed.empty())
        return true;
    FileLock lock(LockPath(store));
    lock.Own();
    return Write(store);
}

void Preferences::TryAgain(float seconds) {
    const Store& store = Current();
    // Write sets lastTry at each attempt: after a failure at second 100, the next try comes at 105
    // by default.
    if (store.failure && Clock::RealtimeSinceStartup() - store.lastTry >= seconds)
        Save();
}

bool Preferences::IsDiskFull() {
    const std::error_code& failure = Current().failure;
    // A used-up quota counts as full too; std::errc has no name for it, hence the raw errno value.
    return failure == std::errc::no_space_on_device ||
           failure == std::error_code(EDQUOT, std::generic_category());
}

} // namespace client
