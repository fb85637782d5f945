#include "local_server/players/player_branches.h"

#include "files/file_helper.h"
#include "local_server/players/player_store.h"
#include "local_server/players/players_claim.h"

#include <filesystem>
#include <map>

namespace client {

namespace fs = std::filesystem;

namespace {

// He may only have looked in at the other server since then.
bool IsFurther(const Player& player, const Player& other) {
    return std::pair(player.battleCount, player.signedInAt) > std::pair(other.battleCount, other.signedInAt);
}

// Newcomers may have got a guid that somebody else has by now.
void Merge(PlayerStore& players, const PlayerStore& branch) {
    std::map<uint64_t, uint64_t> guids; // by those in the branch
    std::vector<const Player*> further;
    for (const auto& theirs : branch.All()) {
        const Player* known = players.FindByAccount(theirs->account);
        if (!known || IsFurther(*theirs, *known))
            further.push_back(theirs.get());
        guids[theirs->guid] = known ? known->guid : players.Add(*theirs).guid;
    }
    const auto correct = [&](uint64_t& guid) {
        if (const auto found = guids.find(guid); found != guids.end())
            guid = found->second;
    };
    for (const Player* theirs : further) {
        Player& player = *players.Find(guids.at(theirs->guid));
        player = *theirs;
        correct(player.guid);
        for (uint64_t& guid : player.friends)
            correct(guid);
        for (auto& request : player.friendRequests)
            correct(request.FriendGuid);
        for (auto& line : player.unheardLines)
            correct(line.SenderGuid);
    }
}

bool IsBranch(const fs::path& file, const fs::path& playersFile) {
    const std::string name = file.stem(), start = playersFile.stem().string() + "-";
    return file.extension() == playersFile.extension() && name.starts_with(start) &&
           name.size() > start.size() && name.find_first_not_of("0123456789.", start.size()) == name.npos;
}

} // namespace

std::string PlayerBranches::FileFor(const std::string& playersFile, const std::string& version) {
    const fs::path file = playersFile;
    return file.parent_path() / (file.stem().string() + "-" + version + file.extension().string());
}

std::unique_ptr<PlayersClaim> PlayerBranches::Claim(std::string& playersFile, const std::string& version) {
    const std::string branch = FileFor(playersFile, version);
    auto claim = std::make_unique<PlayersClaim>(playersFile);
    if (claim->IsMine())
        Gather(playersFile);
    // What is left then has a server of this version, which began beside another one and has outlived it.
    if (claim->IsMine() ? fs::exists(branch) : claim->OthersVersion() != version) {
        claim.reset(); // which would keep the other one going
        claim = std::make_unique<PlayersClaim>(branch);
        if (claim->IsMine())
            Begin(branch, playersFile);
        playersFile = branch;
    }
    return claim;
}

void PlayerBranches::Begin(const std::string& branch, const std::string& playersFile) {
    if (fs::exists(branch) || !fs::exists(playersFile))
        return;
    const std::optional<std::string> players = FileHelper::ReadFileBytes(playersFile, false);
    if (!players || !FileHelper::WriteLasting(branch, *players))
        throw std::runtime_error("can't copy " + playersFile + " to " + branch);
}

void PlayerBranches::Gather(const std::string& playersFile) {
    const fs::path folder = fs::absolute(playersFile).parent_path();
    std::vector<fs::path> branches;
    for (const auto& entry : fs::directory_iterator(folder))
        if (IsBranch(entry.path(), playersFile))
            branches.push_back(entry.path());
    for (const fs::path& branch : branches) {
        const PlayersClaim claim(branch);
        if (!claim.IsMine())
            continue; // its server still runs
        PlayerStore players(playersFile);
        Merge(players, PlayerStore(branch));
        if (!players.Save())
            return;
        fs::remove(branch);
        fs::remove(branch.string() + FileHelper::FORMER);
    }
}

} // namespace client
