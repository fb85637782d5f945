#include "local_server/players/player_store.h"

#include "files/file_helper.h"
#include "local_server/players/player_names.h"
#include "local_server/players/players_text.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>

namespace client {

namespace fs = std::filesystem;

namespace {

std::string TextOf(const std::string& file) {
    std::optional<std::string> text = FileHelper::ReadFileBytes(file, false);
    if (!text)
        throw std::runtime_error("can't read " + file); // it may be fine
    return *std::move(text);
}

} // namespace

std::string PlayerStore::PlaceForBroken(const std::string& file) {
    std::string place = file + ".broken";
    for (int32_t i = 2; fs::exists(place); ++i)
        place = file + ".broken" + std::to_string(i);
    return place;
}

PlayerStore::PlayerStore(std::string file) : m_File(std::move(file)) {
    if (!fs::exists(m_File))
        return;
    m_LastSaved = std::chrono::duration_cast<std::chrono::milliseconds>(
                      std::chrono::file_clock::to_sys(fs::last_write_time(m_File)).time_since_epoch())
                      .count();
    m_Saved = TextOf(m_File);
    PlayersText found(m_Saved);
    if (!found.fault.empty())
        Mend(found);
    constexpr int64_t MINUTE = 60'000;
    for (Player& player : found.players) {
        if (player.signedInAt > m_LastSaved + MINUTE)
            m_LastSaved = 0;
        m_Players.push_back(std::make_unique<Player>(std::move(player)));
    }
}

PlayerStore::~PlayerStore() {
    if (m_Writing.valid() || m_IsChanged)
        Save();
}

// Who can't be read goes on as he was right before.
void PlayerStore::Mend(PlayersText& found) {
    std::fprintf(stderr, "%s: %s\n", m_File.c_str(), found.fault.c_str());
    std::vector<Player>& players = found.players;
    bool isLost = !found.isBlank;
    if (const std::string former = m_File + FileHelper::FORMER; fs::exists(former)) {
        PlayersText before(TextOf(former));
        isLost |= !before.fault.empty() && !before.isBlank;
        for (Player& player : before.players)
            if (std::ranges::count(players, player.guid, &Player::guid) == 0)
                players.push_back(std::move(player));
    }
    if (players.empty() && isLost)
        throw std::runtime_error(
            m_File + " can't be read, nor the one before it; mend it, or delete it to begin anew");
    std::ranges::sort(players, {}, &Player::guid);
    // The one before stays as it is until there are two good ones.
    const std::string mended = m_File + ".mended", text = PlayersText::Of(players);
    const std::string broken = PlaceForBroken(m_File);
    if ((!found.isBlank && !FileHelper::WriteLasting(broken, m_Saved)) ||
        !FileHelper::WriteLasting(mended, text)) {
        fs::remove(broken);
        throw std::runtime_error("can't write beside " + m_File + ", which has to be mended");
    }
    fs::rename(mended, m_File);
    m_Saved = text;
    std::fprintf(stderr, "whoever can't be read there is as he was right before\n");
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
    std::string text = PlayersText::Of(players);
    if (text == m_Saved)
        return true;
    if (!FileHelper::WriteLasting(m_File, text))
        return false;
    m_Saved = std::move(text);
    return true;
}

} // namespace client
