#include "local_server/players/player_store.h"

#include "files/file_helper.h"
#include "local_server/players/player_names.h"
#include "local_server/players/record_json.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>

namespace client {

// What the file holds. A value that an older file lacks gets its beginning.
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(
    Player, guid, account, name, introduction, isBoy, iconType, iconId, iconBgId, socialIconUrl,
    socialBigIconUrl, isGuideFinished, tags, level, exp, awardedLevel, gold, diamond, cardFragment, items,
    timeBoxes, newTimeBox, tribe, tribes, skins, cards, cardGroup, cardGroups, sentences, newCards,
    identities, score, maxScore, season, seasonEnd, battleCount, winCount, likes, deeds, seasonDeeds, battles,
    usedTribes, usedCards, standing, standingBattle, paidSum, day, missions, canReplaceMission, dailyActivity,
    weeklyActivity, takenActivityAwards, loginAward, hasLoginAward, weeklyDoubleExp, isDoubleExpOn,
    achievements, takenStarBonuses, mails, friends, friendRequests, unheardLines, signedInAt)

PlayerStore::PlayerStore(std::string file) : m_File(std::move(file)) {
    if (!std::filesystem::exists(m_File) || Read(m_File))
        return;
    std::filesystem::copy_file(m_File, m_File + ".broken", // somebody may mend it
                               std::filesystem::copy_options::overwrite_existing);
    std::filesystem::resize_file(m_File, 0); // so that it doesn't become the former one
    const std::string former = m_File + FileHelper::FORMER;
    if (std::filesystem::exists(former) && Read(former))
        std::fprintf(stderr, "the players are as they were right before\n");
    m_Saved.clear();
    Save();
}

PlayerStore::~PlayerStore() {
    if (m_Writing.valid() || m_IsChanged)
        Save();
}

bool PlayerStore::Read(const std::string& file) {
    const std::optional<std::string> text = FileHelper::ReadFileBytes(file, false);
    if (!text)
        throw std::runtime_error("can't read " + file); // it may be fine
    try {
        std::vector<std::unique_ptr<Player>> players;
        for (auto& each : nlohmann::json::parse(*text).get<std::vector<nlohmann::json>>()) {
            Player& player = *players.emplace_back(std::make_unique<Player>(each.get<Player>()));
            const nlohmann::json known = player;
            for (const auto& field : known.items())
                each.erase(field.key());
            if (!each.empty())
                player.others = each.dump();
        }
        for (const auto& each : players)
            each->SetPictures(each->socialIconUrl, each->socialBigIconUrl); // there was no limit once
        m_Players = std::move(players);
    } catch (const nlohmann::json::exception& error) {
        std::fprintf(stderr, "%s: %s\n", file.c_str(), error.what());
        return false;
    }
    m_Saved = *text;
    return true;
}

template <typename T>
Player* PlayerStore::FindWith(T Player::* member, const auto& value) {
    for (const auto& each : m_Players)
        if ((*each).*member == value)
            return each.get();
    return nullptr;
}

Player* PlayerStore::Find(uint64_t guid) {
    return FindWith(&Player::guid, guid);
}
Player* PlayerStore::FindByAccount(std::string_view account) {
    return FindWith(&Player::account, account);
}
Player* PlayerStore::FindByName(const std::string& name, const Player* owner) {
    const std::string look = LookOf(name);
    const auto found = std::ranges::find_if(
        m_Players, [&](const auto& player) { return player.get() != owner && LookOf(player->name) == look; });
    return found == m_Players.end() ? nullptr : found->get();
}

Player& PlayerStore::Add(Player player) {
    constexpr uint64_t FIRST_GUID = 10001;
    player.guid = m_Players.empty() ? FIRST_GUID : m_Players.back()->guid + 1;
    return *m_Players.emplace_back(std::make_unique<Player>(std::move(player)));
}

bool PlayerStore::IsSaved() {
    using std::chrono::steady_clock, std::chrono::seconds;
    constexpr seconds UNTIL_NEXT_TRY{1};
    if (m_Writing.valid()) {
        if (m_Writing.wait_for(seconds(0)) != std::future_status::ready)
            return false;
        if (!m_Writing.get()) {
            m_IsChanged = true;
            m_NextTry = steady_clock::now() + UNTIL_NEXT_TRY;
        }
    }
    if (m_IsChanged && steady_clock::now() >= m_NextTry) {
        m_IsChanged = false;
        m_Writing = std::async(std::launch::async, [this, players = Copy()] { return Write(players); });
        return false;
    }
    return !m_IsChanged;
}

bool PlayerStore::Save() {
    if (m_Writing.valid())
        m_Writing.get();
    m_IsChanged = !Write(Copy());
    return !m_IsChanged;
}

std::vector<Player> PlayerStore::Copy() const {
    std::vector<Player> players;
    players.reserve(m_Players.size());
    for (const auto& each : m_Players)
        players.push_back(*each);
    return players;
}

bool PlayerStore::Write(const std::vector<Player>& players) {
    // A name may hold bytes that are no text; they don't keep the others from being saved.
    nlohmann::json list = players;
    for (size_t i = 0; i < players.size(); ++i)
        if (!players[i].others.empty())
            list[i].update(nlohmann::json::parse(players[i].others));
    std::string text = list.dump(1, ' ', false, nlohmann::json::error_handler_t::replace);
    if (text == m_Saved)
        return true;
    if (!FileHelper::WriteLasting(m_File, text))
        return false;
    m_Saved = std::move(text);
    return true;
}

} // namespace client
