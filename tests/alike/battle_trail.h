#pragma once

#include "battle/battle_hash.h"

#include <algorithm>
#include <cstdio>
#include <map>
#include <sstream>
#include <string>

namespace client {

// How a battle went, as a short text: for each thing that is compared a line with its name and what its hash
// was, again and again. The tribes and the random source are compared after each turn, each kind of object
// after every 10th, and each of their fields after every 60th. What is always 0 has no line, so a new field
// says nothing. Of a whole battle only every 30th turn counts, and no field has a line of its own.
class BattleTrail {
public:
    enum class Of { BEGINNING, WHOLE_BATTLE };
    explicit BattleTrail(Of of = Of::BEGINNING) : m_Step(of == Of::BEGINNING ? 1 : 30) {}

    // The battle as it stands after that turn; the first is turn 1.
    void Add(uint32_t turn) {
        if (turn % m_Step != 0)
            return;
        turn /= m_Step;
        Write(EVERY_TURN, turn, "turn", BattleHash::Total(m_Hash.ReadTribes()));
        if (turn % EVERY[KIND] != 0)
            return;
        const std::vector<BattleHash::FieldHash>& fields = m_Hash.Read();
        for (size_t i = 0; i < fields.size();) {
            const std::string kind(fields[i].kind);
            std::vector<BattleHash::FieldHash> ofKind;
            for (; i < fields.size() && fields[i].kind == kind; ++i) {
                ofKind.push_back(fields[i]);
                if (m_Step == 1 && turn % EVERY[FIELD] == 0)
                    Write(FIELD, turn, kind + "." + std::string(fields[i].field), fields[i].hash);
            }
            Write(KIND, turn, kind, BattleHash::Total(ofKind));
        }
    }

    std::string Text() const {
        std::string text;
        for (const auto& [name, hashes] : m_Lines)
            text += name.second + " " + hashes + "\n";
        return text;
    }

    // Empty when the other text tells of the same battle. Else the first turn that went another way, and
    // which kinds and fields differed when they were told next.
    std::string DifferenceTo(const std::string& text) const {
        constexpr int MOST_NAMES = 10;
        const std::map<std::string, std::string> other = LinesOf(text);
        std::string result;
        for (const int level : {EVERY_TURN, KIND, FIELD}) {
            size_t first = std::string::npos;
            std::vector<std::string> names;
            const auto compare = [&](const std::string& name, std::string mine, std::string theirs) {
                mine.resize(std::max(mine.size(), theirs.size()), '0');
                theirs.resize(mine.size(), '0');
                const size_t at = FirstDifference(mine, theirs) / DIGITS[level];
                if (mine == theirs || at > first)
                    return;
                if (at < first)
                    names.clear();
                first = at;
                names.push_back(name);
            };
            for (const auto& [key, hashes] : m_Lines)
                if (key.first == level)
                    compare(key.second, hashes, other.contains(key.second) ? other.at(key.second) : "");
            for (const auto& [name, hashes] : other)
                if (LevelOf(name) == level && !m_Lines.contains({level, name}))
                    compare(name, "", hashes);
            if (names.empty())
                continue;
            result += "\nanother hash after turn " + std::to_string((first + 1) * EVERY[level] * m_Step);
            for (size_t i = 0; level != EVERY_TURN && i < names.size() && i < MOST_NAMES; ++i)
                result += (i == 0 ? ": " : " ") + names[i];
            if (names.size() > MOST_NAMES)
                result += " and " + std::to_string(names.size() - MOST_NAMES) + " more";
        }
        return result;
    }

private:
    enum Level { EVERY_TURN, KIND, FIELD };
    static constexpr uint32_t EVERY[] = {1, 10, 60}; // turns
    static constexpr int DIGITS[] = {8, 4, 2};       // that are kept of a hash

    static int LevelOf(std::string_view name) {
        return name == "turn" ? EVERY_TURN : name.find('.') == name.npos ? KIND : FIELD;
    }
    static std::map<std::string, std::string> LinesOf(const std::string& text) {
        std::map<std::string, std::string> lines;
        std::istringstream words(text);
        for (std::string name, hashes; words >> name >> hashes;)
            lines[name] = hashes;
        return lines;
    }
    static size_t FirstDifference(std::string_view a, std::string_view b) {
        size_t at = 0;
        while (at < a.size() && at < b.size() && a[at] == b[at])
            ++at;
        return at;
    }

    void Write(Level level, uint32_t turn, const std::string& name, uint64_t hash) {
        if (hash == 0 && !m_Lines.contains({level, name}))
            return;
        const size_t digits = static_cast<size_t>(DIGITS[level]);
        std::string& line = m_Lines[{level, name}];
        line.resize((turn / EVERY[level] - 1) * digits, '0'); // for the turns without it
        char text[17];
        std::snprintf(text, sizeof text, "%016llx", static_cast<unsigned long long>(hash));
        line += text + 16 - digits;
    }

    uint32_t m_Step;
    BattleHash m_Hash;
    std::map<std::pair<int, std::string>, std::string> m_Lines;
};

} // namespace client
