#include "local_server/players/player_branches.h"

#include "files/file_helper.h"
#include "local_server/players/player_store.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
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
    players.KeepApart();
    for (const auto& player : players.All())
        for (const uint64_t guid : player->friends)
            if (Player* other = players.Find(guid);
                other && std::ranges::count(other->friends, player->guid) == 0)
                other->friends.push_back(player->guid);
}

// The version behind `start`, or none if the name goes on otherwise.
std::string VersionIn(const std::string& name, const std::string& start, const std::string& end) {
    if (!name.starts_with(start) || !name.ends_with(end) || name.size() <= start.size() + end.size())
        return "";
    const std::string version = name.substr(start.size(), name.size() - start.size() - end.size());
    return version.find_first_not_of("0123456789.") == version.npos ? version : "";
}

constexpr const char* MARK = ".branch-";

// Once branches were called players-1.0.3.json, as players call copies of their own. Only a server's has a
// lock beside it that tells its version, and the file before it; whatever lacks one of them stays what it is.
void RenameFormerBranches(const std::vector<fs::path>& files, const fs::path& playersFile) {
    for (const fs::path& file : files) {
        const std::string version =
            VersionIn(file.filename(), playersFile.stem().string() + "-", playersFile.extension());
        const std::string lock = file.string() + ".lock", former = file.string() + FileHelper::FORMER;
        const std::string branch = PlayerBranches::FileFor(playersFile, version);
        std::string port, server;
        if (version.empty() || !fs::exists(former) || !(std::ifstream(lock) >> port >> server) ||
            server != version || fs::exists(branch))
            continue;
        if (const PlayersFile claim(file); claim.IsMine()) {
            fs::rename(file, branch);
            fs::rename(former, branch + FileHelper::FORMER);
            fs::remove(lock);
        }
    }
}

std::vector<fs::path> FilesBeside(const fs::path& file) {
    std::vector<fs::path> files;
    for (const auto& entry : fs::directory_iterator(file.parent_path()))
        files.push_back(entry.path());
    return files;
}

} // namespace

std::string PlayerBranches::FileFor(const std::string& playersFile, const std::string& version) {
    return playersFile + MARK + version;
}

std::shared_ptr<PlayersFile> PlayerBranches::Claim(const std::string& name, const std::string& version) {
    auto file = std::make_shared<PlayersFile>(name);
    const std::string playersFile = file->Path(), branch = FileFor(playersFile, version);
    if (file->IsMine())
        Gather(file);
    // What is left then has a server of this version, which began beside another one and has outlived it.
    if (file->IsMine() ? fs::exists(branch) : file->OthersVersion() != version) {
        file.reset(); // which would keep the other one going
        file = std::make_shared<PlayersFile>(branch);
        if (file->IsMine())
            Begin(file->Path(), playersFile);
    }
    return file;
}

void PlayerBranches::Begin(const std::string& branch, const std::string& playersFile) {
    if (fs::exists(branch) || !fs::exists(playersFile))
        return;
    const std::optional<std::string> players = FileHelper::ReadFileBytes(playersFile, false);
    if (!players || !FileHelper::WriteLasting(branch, *players))
        throw std::runtime_error("can't copy " + playersFile + " to " + branch);
}

void PlayerBranches::Gather(const std::shared_ptr<PlayersFile>& file) {
    const std::string& playersFile = file->Path();
    RenameFormerBranches(FilesBeside(playersFile), playersFile);
    const std::string start = fs::path(playersFile).filename().string() + MARK;
    for (const fs::path& branch : FilesBeside(playersFile)) {
        if (VersionIn(branch.filename(), start, "").empty())
            continue;
        const auto other = std::make_shared<PlayersFile>(branch);
        if (!other->IsMine())
            continue; // its server still runs
        std::error_code ignored;
        const auto lastPlayed =
            std::max(fs::last_write_time(playersFile, ignored), fs::last_write_time(branch));
        PlayerStore players(file);
        try {
            Merge(players, PlayerStore(other));
        } catch (const std::exception& error) { // the others play on
            const std::string place = PlayerStore::PlaceForBroken(branch);
            std::fprintf(stderr, "%s\nit lies at %s now\n", error.what(), place.c_str());
            fs::rename(branch, place);
            continue;
        }
        if (!players.Save())
            return;
        fs::last_write_time(playersFile, lastPlayed); // by which the server knows how late it is
        fs::remove(branch);
        fs::remove(branch.string() + FileHelper::FORMER);
    }
}

} // namespace client
