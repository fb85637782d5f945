/*
 * Keeps the players in memory and stores them in their file as one text. The constructor reads
 * that file, mends it if need be and settles guids and names that clash; later changes happen in
 * memory and are counted with NoteChange. IsSaved, asked again and again, compares that count with
 * the one last stored and hands a copy of the players to a thread, while Save stores them and
 * waits. Both go through Write, which uses m_Text, so nothing else may touch m_Text while a visit
 * runs.
 */
#include "local_server/players/player_store.h"

#include "config/rows/text_id.h"
#include "core/clock.h"
#include "core/sleeping_time.h"
#include "core/text.h"
#include "files/file_helper.h"
#include "local_server/players/calendar.h"
#include "local_server/players/letters.h"
#include "local_server/players/player_names.h"
#include "local_server/players/players_text.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <set>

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

// For "players" the first free one of "players.broken", "players.broken2", "players.broken3" and
// so on.
std::string PlayerStore::PlaceForBroken(const std::string& file) {
    std::string place = file + ".broken";
    for (int32_t i = 2; fs::exists(place); ++i)
        place = file + ".broken" + std::to_string(i);
    return place;
}

PlayerStore::PlayerStore(std::shared_ptr<PlayersFile> file) : m_File(std::move(file)) {
    const std::string& path = m_File->Path();
    if (!fs::exists(path))
        return;
    m_LastSaved = std::chrono::duration_cast<std::chrono::milliseconds>(
                      std::chrono::file_clock::to_sys(fs::last_write_time(path)).time_since_epoch())
                      .count();
    m_Text = TextOf(path);
    PlayersText found(m_Text);
    if (!found.bound.empty())
        std::fprintf(stderr, "%s: %s\n", path.c_str(), found.bound.c_str());
    if (!found.fault.empty())
        Mend(found);
    constexpr int64_t MINUTE = 60'000;
    // With 0 in it from the start, a player whose guid is 0 gets a new one, too.
    std::set<uint64_t> guids{0};
    std::vector<Player> copies; // as a host makes them
    for (Player& player : found.players) {
        if (player.signedInAt > m_LastSaved + MINUTE)
            m_LastSaved = 0;
        if (guids.insert(player.guid).second)
            m_Players.push_back(std::make_unique<Player>(std::move(player)));
        else
            copies.push_back(std::move(player));
    }
    // Only now, since Add goes one past the highest guid: of 10001, 10002 and another 10002, the
    // last becomes 10003. Any earlier, a copy could get the guid of a player still to come.
    for (Player& copy : copies)
        Add(std::move(copy));
    KeepApart();
}

PlayerStore::~PlayerStore() {
    try {
        if (m_State.changes != m_Changes)
            Save();
    } catch (const PlayersTaken&) { // the other's are newer
    }
}

// Who can't be read goes on as he was right before.
void PlayerStore::Mend(PlayersText& found) {
    const std::string& file = m_File->Path();
    std::fprintf(stderr, "%s: %s\n", file.c_str(), found.fault.c_str());
    std::vector<Player>& players = found.players;
    // A blank file alone is no loss: without a former one, the server begins with no players
    // instead of throwing.
    bool isLost = !found.isBlank;
    if (const std::string former = file + FileHelper::FORMER; fs::exists(former)) {
        PlayersText before(TextOf(former));
        isLost |= !before.fault.empty() && !before.isBlank;
        for (Player& player : before.players)
            if (std::ranges::count(players, player.guid, &Player::guid) == 0)
                players.push_back(std::move(player));
    }
    if (players.empty() && isLost)
        throw std::runtime_error(
            file + " can't be read, nor the one before it; mend it, or delete it to begin anew");
    std::ranges::sort(players, {}, &Player::guid);
    // The one before stays as it is until there are two good ones.
    const std::string mended = file + ".mended", text = PlayersText::Of(players);
    // What can't be read is put aside before the rename replaces it. If either write fails, the
    // file itself is still as it was.
    const std::string broken = PlaceForBroken(file);
    if ((!found.isBlank && !FileHelper::WriteLasting(broken, m_Text)) ||
        !FileHelper::WriteLasting(mended, text)) {
        fs::remove(broken);
        throw std::runtime_error("can't write beside " + file + ", which has to be mended");
    }
    // The next start takes LastSaved from this time, so mending must not make it newer.
    fs::last_write_time(mended, fs::last_write_time(file));
    fs::rename(mended, file);
    m_Text = text;
    std::fprintf(stderr, "whoever can't be read there is as he was right before\n");
}

// The pointer stays good when m_Players grows, since only the unique_ptrs move, not the players.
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

// Ignores the guid that the player brings. The caller has to call NoteChange, or IsSaved may say
// yes before he is in the file.
Player& PlayerStore::Add(Player player) {
    constexpr uint64_t FIRST_GUID = 10001;
    player.guid = FIRST_GUID; // or the next one; a host may have put them in another order
    for (const auto& each : m_Players)
        player.guid = std::max(player.guid, each->guid + 1);
    return *m_Players.emplace_back(std::make_unique<Player>(std::move(player)));
}

// Nobody looks like somebody else, also of those from before the rules for names, or from two servers. One
// gets a number, and a letter about it.
void PlayerStore::KeepApart() {
    constexpr size_t ROOM = 11; // letters, beside the number
    std::set<std::string> looks;
    // The looks of all who keep their names are gathered first, so no number takes a name from
    // further on: of "Oak", "Oak" and "Oak 2", the second becomes "Oak 3".
    std::vector<Player*> later;
    for (const auto& player : m_Players)
        if (!looks.insert(LookOf(player->name)).second)
            later.push_back(player.get());
    for (Player* player : later) {
        const std::string name(Text::Cut(player->name, 0, ROOM));
        // The first insert fails, as this look is known already. Each try starts from the cut
        // name, which gives "Oak 3" and not "Oak 2 3".
        for (int32_t i = 2; !looks.insert(LookOf(player->name)).second; ++i)
            player->name = name + " " + std::to_string(i);
        SendMail(*player, TextId::NAMED_ANEW, TextId::NAMED_ANEW_WORDS, {});
        NoteChange();
    }
}

bool PlayerStore::IsSaved() {
    constexpr double UNTIL_NEXT_TRY = 1, LIFE_SHOWN = 15; // seconds
    const double now = static_cast<double>(Clock::MonotonicNanoseconds()) * 1e-9 + SleepingTime();
    if (m_Visit.valid() && m_Visit.wait_for(std::chrono::seconds(0)) == std::future_status::ready) {
        // Throws here what the thread threw, such as PlayersTaken. Either way m_Visit is empty
        // afterwards, and another visit can begin.
        if (m_Visit.get())
            m_State = m_Next;
        else
            m_NextTry = now + UNTIL_NEXT_TRY;
    }
    const bool isLifeDue = now >= m_State.shownLife + LIFE_SHOWN;
    if (!m_Visit.valid() && now >= m_NextTry && (isLifeDue || m_State.changes != m_Changes)) {
        // Counted along with the copy, before the visit: if the 6th change comes while 5 are being
        // stored, it is still due afterwards.
        m_Next = {m_Changes, isLifeDue ? now : m_State.shownLife};
        // The thread works on its own copy, as the players may change meanwhile. It shows life
        // separately because Write leaves the file alone when the text is the same.
        m_Visit = std::async(std::launch::async,
                             [this, isLifeDue, players = Copy(), time = Calendar::UnixMilliseconds()] {
                                 return (!isLifeDue || m_File->ShowLife()) && Write(players, time);
                             });
    }
    // With life shown at second 100, the next sign is due at 115. From 160 on the answer is no,
    // even without changes.
    return m_State.changes == m_Changes && now < m_State.shownLife + PlayersFile::LIFE_LASTS;
}

bool PlayerStore::Save() {
    // Assigning to a future from std::async waits for its thread. The result is dropped, even an
    // exception; if the same text was stored, Write has nothing left to do.
    m_Visit = {}; // once it is over
    if (!Write(Copy(), Calendar::UnixMilliseconds()))
        return false;
    m_State.changes = m_Changes;
    return true;
}

std::vector<Player> PlayerStore::Copy() const {
    std::vector<Player> players;
    players.reserve(m_Players.size());
    for (const auto& each : m_Players)
        players.push_back(*each);
    return players;
}

// m_Text follows only once the file is written, so a failed text is tried again.
bool PlayerStore::Write(const std::vector<Player>& players, int64_t time) {
    std::string text = PlayersText::Of(players);
    if (text == m_Text)
        return true;
    if (!m_File->Write(text, time))
        return false;
    m_Text = std::move(text);
    return true;
}

} // namespace client
