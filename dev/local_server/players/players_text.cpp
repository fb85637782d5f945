/*
 * Writes all players as one JSON list and reads them back, saving whatever a damaged text still
 * holds. On the way in, PlayerOf reads an entry, turns the result into JSON again and compares the
 * two, so that numbers the fields can't hold come to light. Keys that no field claims wait as text
 * in `others` and are merged in again by Of. The constructor doesn't throw for bad JSON or a bad
 * entry; it notes the first trouble in `fault` and goes on with the rest.
 */
#include "local_server/players/players_text.h"

#include "local_server/players/record_json.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <stdexcept>

namespace client {

using nlohmann::json;

// What the file holds. A value that an older file lacks gets its beginning.
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(PlayerLook, isBoy, iconType, iconId, iconBgId, socialIconUrl,
                                                socialBigIconUrl)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(PlayerGoals, day, missions, canReplaceMission, dailyActivity,
                                                weeklyActivity, takenActivityAwards, loginAward,
                                                hasLoginAward, achievements, takenStarBonuses)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(
    Player, guid, account, authKey, name, introduction, isGuideFinished, tags, level, exp, awardedLevel, gold,
    diamond, cardFragment, items, timeBoxes, newTimeBox, tribe, tribes, skins, cards, cardGroup, cardGroups,
    sentences, newCards, identities, score, maxScore, season, seasonEnd, battleCount, winCount, likes, deeds,
    seasonDeeds, battles, usedTribes, usedCards, standing, standingBattle, paidSum, settlement,
    weeklyDoubleExp, isDoubleExpOn, mails, friends, friendRequests, unheardLines, heardLineCount, signedInAt)

namespace {

// Side by side, since servers of other versions read the file, too.
json KnownOf(const Player& player) {
    json entry = player;
    // The generated to_json sets single keys in the object it is given, so look and goals join the
    // player's own keys. The first assignment makes the object and has to stay first.
    to_json(entry, player.look);
    to_json(entry, player.goals);
    return entry;
}

Player ReadPlayer(const json& entry) {
    Player player = entry.get<Player>();
    from_json(entry, player.look);
    from_json(entry, player.goals);
    return player;
}

// Numbers for which there is no room would have become others. They are now the nearest ones that there are;
// says which.
std::string Bound(json& written, const json& read) {
    std::string bound;
    // A field of 32 bits turns 3000000000 into -1294967296; the written number is greater than the
    // read one, so 2147483647 takes its place. A difference below 1 is a mere fraction cut off,
    // such as 2.5 read as 2, and is left alone.
    if (written.is_number() && read.is_number_integer() &&
        std::abs(written.get<double>() - read.get<double>()) >= 1) {
        const auto nearest =
            written > read ? std::numeric_limits<int32_t>::max() : std::numeric_limits<int32_t>::min();
        bound = " " + written.dump() + " is too much, and " + std::to_string(nearest) + " now;";
        written = nearest;
    } else if (written.is_object() && read.is_object()) {
        for (auto& [key, value] : written.items())
            if (const auto found = read.find(key); found != read.end())
                if (const std::string inner = Bound(value, *found); !inner.empty())
                    bound += " " + key + inner;
    } else if (written.is_array() && read.is_array()) {
        for (size_t i = 0; i < std::min(written.size(), read.size()); ++i)
            bound += Bound(written[i], read[i]);
    }
    return bound;
}

Player PlayerOf(json& entry, std::string& bound) {
    Player player = ReadPlayer(entry);
    const json known = KnownOf(player);
    // Bound mends `entry` itself, so the player has to be read from it a second time. The report
    // then looks like "name: gold 3000000000 is too much, and 2147483647 now;".
    if (const std::string numbers = Bound(entry, known); !numbers.empty()) {
        player = ReadPlayer(entry);
        bound += player.name + ":" + numbers + " ";
    }
    // Throws rather than choosing another set; the constructor catches it and leaves this player
    // out of the list.
    if (player.cardGroup < 0 || static_cast<size_t>(player.cardGroup) >= player.cardGroups.size())
        throw std::out_of_range("there is no set of cards " + std::to_string(player.cardGroup));
    player.look.SetPictures(player.look.socialIconUrl,
                            player.look.socialBigIconUrl); // there was no limit once
    // Has to come after the last reading, since it empties `entry` of what the fields know. Only
    // the strangers remain, so they can't overwrite a newer value when Of merges them.
    for (const auto& field : known.items())
        entry.erase(field.key());
    if (!entry.empty())
        player.others = entry.dump();
    return player;
}

// Of a text that is no JSON any more: each player begins and ends with a line of his own, as they are
// written.
std::vector<json> WholeEntries(const std::string& text) {
    // These match the indent of 1 in Of: deeper braces have more spaces before them, and line
    // breaks within strings are written escaped. Another indent there would make this find
    // nothing.
    constexpr std::string_view BEGIN = "\n {", END = "\n }";
    std::vector<json> entries;
    for (size_t begin = text.find(BEGIN); begin != text.npos; begin = text.find(BEGIN, begin + 1)) {
        // Without an end the entry reaches to the end of the text, fails to parse and is dropped.
        // The search goes on just behind `begin`, so a broken entry doesn't swallow the whole one
        // after it.
        const size_t end = std::min(text.find(END, begin), text.size() - END.size()) + END.size();
        json entry = json::parse(std::string_view(text).substr(begin, end - begin), nullptr, false);
        if (!entry.is_discarded())
            entries.push_back(std::move(entry));
    }
    return entries;
}

} // namespace

std::string PlayersText::Of(const std::vector<Player>& players) {
    json list = json::array();
    for (const Player& player : players) {
        json& entry = list.emplace_back(KnownOf(player));
        if (!player.others.empty())
            entry.update(json::parse(player.others));
    }
    // A name may hold bytes that are no text; they don't keep the others from being saved.
    return list.dump(1, ' ', false, json::error_handler_t::replace);
}

PlayersText::PlayersText(const std::string& text) {
    std::vector<json> entries;
    try {
        json list = json::parse(text);
        // Throws as well if the text is JSON but no list, and so leads to the same rescue.
        entries = std::move(list.get_ref<json::array_t&>());
    } catch (const json::exception& error) {
        fault = error.what();
        // True for an empty text, too.
        isBlank = std::ranges::all_of(text, [](char c) { return c == 0 || c == ' ' || c == '\n'; });
        entries = WholeEntries(text);
    }
    for (json& entry : entries) {
        // One try for each entry, so that a bad one costs no other player.
        try {
            players.push_back(PlayerOf(entry, bound));
        } catch (const std::exception& error) {
            if (fault.empty())
                fault = (entry.is_object() ? entry["name"].dump() + ": " : "") + error.what();
        }
    }
}

} // namespace client
