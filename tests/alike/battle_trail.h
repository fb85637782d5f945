#pragma once

#include "battle/battle_hash.h"

#include <cstdio>
#include <string>
#include <vector>

namespace client {

// How a battle went, as a short text: a hash of the tribes after each turn, one for each kind of object after
// every 10th, and one for each of their fields after every 60th. Their names aren't written, since equal
// battles have the same.
class BattleTrail {
public:
    // The battle as it stands after that turn; the first is turn 1.
    void Add(uint32_t turn) {
        Write({turn, TURN, ""}, BattleHash::Total(m_Hash.ReadTribes()));
        if (turn % KINDS_EVERY != 0)
            return;
        const std::vector<BattleHash::FieldHash>& fields = m_Hash.Read();
        for (size_t i = 0; i < fields.size();) {
            const std::string_view kind = fields[i].kind;
            uint64_t hash = 0;
            for (; i < fields.size() && fields[i].kind == kind; ++i)
                hash = StateReader::Mix(hash, fields[i].hash);
            Write({turn, KIND, std::string(kind)}, hash);
        }
        m_Text += '\n';
        if (turn % FIELDS_EVERY == 0) {
            for (const BattleHash::FieldHash& field : fields)
                Write({turn, FIELD, std::string(field.kind) + "." + std::string(field.field)}, field.hash);
            m_Text += '\n';
        }
    }

    const std::string& Text() const { return m_Text; }

    // Empty when the other text tells of the same battle. Else the first turn that went another way, and
    // which kinds and fields differed when they were told next.
    std::string DifferenceTo(std::string_view text) const {
        constexpr int MOST_NAMES = 10;
        std::string result;
        for (const int level : {TURN, KIND, FIELD}) {
            uint32_t turn = 0;
            int names = 0;
            for (const Word& word : m_Words) {
                if (word.level != level || (turn != 0 && turn != word.turn) || IsAlike(word, text))
                    continue;
                if (turn == 0)
                    result +=
                        "\nanother hash after turn " + std::to_string(word.turn) + (level == TURN ? "" : ":");
                turn = word.turn;
                if (++names <= MOST_NAMES)
                    result += " " + word.name;
            }
            if (names > MOST_NAMES)
                result += " and " + std::to_string(names - MOST_NAMES) + " more";
        }
        return result.empty() && text != m_Text ? "\nanother number of turns" : result;
    }

private:
    static constexpr uint32_t KINDS_EVERY = 10;
    static constexpr uint32_t FIELDS_EVERY = 60;
    static constexpr int TURN = 8, KIND = 4, FIELD = 2; // digits that are kept of a hash

    struct Word {
        uint32_t turn;
        int level; // one of the above
        std::string name;
        size_t at = 0;
    };

    bool IsAlike(const Word& word, std::string_view text) const {
        return word.at < text.size() &&
               text.substr(word.at, word.level) == std::string_view(m_Text).substr(word.at, word.level);
    }
    void Write(Word word, uint64_t hash) {
        char digits[17];
        std::snprintf(digits, sizeof digits, "%016llx", static_cast<unsigned long long>(hash));
        word.at = m_Text.size();
        m_Text += digits + 16 - word.level;
        m_Words.push_back(std::move(word));
    }

    BattleHash m_Hash;
    std::string m_Text;
    std::vector<Word> m_Words;
};

} // namespace client
