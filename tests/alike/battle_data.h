/*
 * Reads the source files that battles depend on, strips from each what doesn't count and keeps a
 * short sum of the rest under the file's path. All reading happens in the constructor, so an
 * object is a snapshot of the data at that moment. Text writes it as lines of path and sum, and
 * DifferenceTo takes such lines back and names the paths on which the two disagree. Which filter a
 * file goes through is chosen where it is added: one for tables, one for the settings, one for
 * maps and scripts.
 */
#pragma once

#include "alike/kept_battles.h"
#include "support/source_data.h"

#include <map>
#include <vector>

namespace client {

// A sum of each file that battles are made of, since no kept battle meets every weapon, beast and setting.
// What is only read, seen or heard doesn't count, as far as the files tell it.
class BattleData {
public:
    BattleData() {
        for (const char* schema : {"battles", "bots", "scene_objects", "skills", "tribes"})
            AddTables(schema);
        Add("Tables/Model.txt", &TableOf); // how large things are
        Add("Tables/ModelCollider.txt", &TableOf);
        Add("Config/GlobalConfig.ini", &SettingsOf);
        AddFolder("Map");
        AddFolder("Lua/Battle");
    }

    std::string Text() const {
        std::string text;
        // The map is sorted by path, so equal data gives equal text in whatever order the folders
        // were walked. A path must hold no blanks, since DifferenceTo splits at them.
        for (const auto& [path, sum] : m_Sums)
            text += path + " " + sum + "\n";
        return text;
    }
    // The files that have changed, come or gone.
    std::string DifferenceTo(const std::string& text) const {
        // Begins with every file of this object and crosses out those whose sum is the same in the
        // text. A file that only the text knows is put in by emplace and stays, as does one that
        // the text lacks. An empty text therefore names them all.
        std::map<std::string, std::string> changed = m_Sums;
        std::istringstream words(text);
        for (std::string path, sum; words >> path >> sum;)
            if (const auto [file, isNew] = changed.emplace(path, sum); !isNew && file->second == sum)
                changed.erase(file);
        std::string paths;
        for (const auto& [path, sum] : changed)
            paths += " " + path;
        return paths;
    }

private:
    using Lines = std::vector<std::string>;

    // Empty parts in the middle are kept, so cells keep their column number, but an empty one at
    // the very end is lost: "a,,b," split at commas gives "a", "" and "b".
    static Lines Split(const std::string& text, char end) {
        Lines parts;
        std::istringstream stream(text);
        for (std::string part; std::getline(stream, part, end);)
            parts.push_back(part);
        return parts;
    }
    // Without remarks and what names texts, sounds and effects.
    static std::string TableOf(const std::string& text) {
        constexpr size_t NAMES = 0, MEANINGS = 2, REMARK = 1;
        const Lines lines = Split(text, '\n');
        const Lines meanings = Split(lines.at(MEANINGS), '\t');
        const auto counts = [&](size_t column) {
            // The row of meanings can be shorter than others, as Split drops an empty last cell. A
            // column beyond its end counts.
            const std::string meaning = column < meanings.size() ? meanings[column] : "";
            return column != REMARK && meaning != "-> StrDictionary" && meaning != "-> Sounds" &&
                   meaning != "-> Effect";
        };
        std::string result;
        for (size_t i = NAMES; i < lines.size(); ++i) {
            const Lines cells = Split(lines[i], '\t');
            for (size_t column = 0; i != MEANINGS && column < cells.size(); ++column)
                if (counts(column))
                    result += cells[column] + "\t";
            result += "\n";
        }
        return result;
    }
    static std::string SettingsOf(const std::string& text) {
        std::string result;
        bool counts = true;
        for (const std::string& line : Split(text, '\n')) {
            // The choice holds until the next heading, and a heading that is left out goes with
            // its section. Lines before the first heading count.
            if (line.starts_with('['))
                counts = line != "[EFFECT]" && line != "[PRESHOW]" && line != "[UI]" && line != "[GUIDE]" &&
                         line != "[NETWORK]";
            if (counts && !line.starts_with('#'))
                result += line + "\n";
        }
        return result;
    }
    // A comment has a line of its own.
    static std::string LinesOf(const std::string& text) {
        std::string result;
        for (const std::string& line : Split(text, '\n')) {
            const size_t start = line.find_first_not_of(' ');
            if (start != line.npos && line[start] != '#' && line.compare(start, 2, "--") != 0)
                result += line.substr(start) + "\n";
        }
        return result;
    }

    void Add(const std::string& path, std::string (*essence)(const std::string&)) {
        m_Sums[path] = SumOf(essence(ReadFile(SourceData() / path)));
    }
    void AddTables(const std::string& schema) {
        const std::filesystem::path folder = SourceData().parent_path() / "src/config/schema";
        for (const std::string& line : Split(ReadFile(folder / (schema + ".tables")), '\n'))
            if (line.starts_with("table ") && !line.ends_with(" unused"))
                Add("Tables/" + Split(line, ' ').at(1) + ".txt", &TableOf);
    }
    void AddFolder(const std::string& folder) {
        // Paths are kept relative to the source data, so the sums can be compared between
        // machines.
        for (const auto& entry : std::filesystem::recursive_directory_iterator(SourceData() / folder))
            if (entry.is_regular_file() && entry.path().filename() != "Rows.lua") // names
                Add(entry.path().lexically_relative(SourceData()), &LinesOf);
    }

    std::map<std::string, std::string> m_Sums; // by path
};

} // namespace client
