// The file of players, whatever becomes of its server.
#include "local_server/players/player_branches.h"
#include "local_server/players/player_store.h"
#include "local_server/players/players_file.h"
#include "support/error_lines.h"
#include "support/temp_roots.h"

#include <fcntl.h>
#include <fstream>
#include <functional>
#include <gmock/gmock.h>
#include <nlohmann/json.hpp>
#include <sys/syscall.h>
#include <unistd.h>

namespace {
// Runs in the middle of the next rename() of this process, whatever file that concerns, so a test
// has to set it right before the save that it means.
std::function<void()> s_BeforeRename; // once
}

// In place of the system's own.
extern "C" int rename(const char* from, const char* to) noexcept {
    // The hook is emptied before it runs. Saves made inside it rename files, too, and would
    // otherwise call it again without end.
    if (s_BeforeRename)
        std::exchange(s_BeforeRename, {})();
    // Calling rename() would lead back here, so the kernel is asked directly. With flags of 0
    // renameat2 does what rename does, and a failure gives -1 and errno alike.
    return static_cast<int>(syscall(SYS_renameat2, AT_FDCWD, from, AT_FDCWD, to, 0));
}

namespace client {
namespace {

constexpr const char* CAVES_NOTE = "8070 1.0.3 elsewhere cave\n"; // of a server on another computer

class PlayersFileTest : public testing::Test {
protected:
    // Each call is a save of its own. After Oak and then Ash, the file has both and the former
    // copy beside it only Oak, which the test of broken files counts on.
    void Add(PlayerStore& store, const std::string& name) const {
        Player player;
        player.name = name;
        store.Add(std::move(player));
        EXPECT_TRUE(store.Save());
    }

    static std::shared_ptr<PlayersFile> Claim(const std::string& file) {
        return std::make_shared<PlayersFile>(file);
    }

    static std::string TextOf(const std::string& file) {
        std::ifstream stream(file, std::ios::binary);
        return std::string(std::istreambuf_iterator<char>(stream), {});
    }

    // Who wrote the note was switched off without a word, and its locks stay.
    void LetItBeDead() const {
        // A note counts as alive by the age of its lock file, and two minutes are past the limit.
        // The lock must exist, or last_write_time throws.
        std::filesystem::last_write_time(m_File + ".lock", std::filesystem::file_time_type::clock::now() -
                                                               std::chrono::minutes(2));
    }

    TempRoots m_Roots;
    std::string m_File = m_Roots.Folder() + "/players.json";
};

TEST_F(PlayersFileTest, TheLastGoodOneStandsInForABrokenOne) {
    for (const std::string& broken : {std::string(), std::string("[{\"guid\": 10001, \"na"),
                                      std::string(4096, '\0'), std::string("{}")}) {
        std::filesystem::remove(m_File);
        {
            PlayerStore store(Claim(m_File));
            Add(store, "Oak");
            Add(store, "Ash");
        }
        std::ofstream(m_File, std::ios::binary) << broken;
        for (int32_t start = 0; start < 2; ++start) {
            PlayerStore store(Claim(m_File));
            EXPECT_TRUE(store.FindByName("Oak")) << broken;
            EXPECT_FALSE(store.FindByName("Ash")); // came last
        }
    }
    // Of the four texts only two hold something to mend. Had the zeros been set aside as well,
    // they would have taken .broken2 before {} came.
    EXPECT_EQ(TextOf(m_File + ".broken"), "[{\"guid\": 10001, \"na"); // somebody may mend it
    EXPECT_EQ(TextOf(m_File + ".broken2"), "{}");
    using std::filesystem::perms; // it holds what players sign in with
    EXPECT_EQ(std::filesystem::status(m_File).permissions(), perms::owner_read | perms::owner_write);
    std::filesystem::remove(m_File); // to begin anew
    EXPECT_TRUE(PlayerStore(Claim(m_File)).All().empty());
}

TEST_F(PlayersFileTest, WhoCantBeReadCostsNobodyElseAnything) {
    {
        PlayerStore store(Claim(m_File));
        for (const char* name : {"Oak", "Ash", "Elm"})
            Add(store, name);
        for (const auto& player : store.All())
            player->gold = 5;
        // Now the file says 5 for all three, and the former copy, from when Elm was added, says 0.
        // The digit tells below where an entry was taken from.
        store.Save();
    }
    const std::string good = TextOf(m_File);
    const size_t ash = good.find("\"Ash\"");
    ASSERT_NE(ash, good.npos);
    const auto golds = [&](const std::string& text) {
        std::ofstream(m_File) << text;
        std::string all;
        const PlayerStore store(Claim(m_File));
        for (const auto& player : store.All())
            all += player->name + std::to_string(player->gold) + " ";
        return all;
    };
    // Overwrites as many bytes as the text has, so the rest keeps its place. "Ash" with its quotes
    // is five bytes long, as are [11] with its space and the five zeros.
    const auto with = [&](std::string text) { return std::string(good).replace(ash, text.size(), text); };
    EXPECT_EQ(golds(with("[11] ")), "Oak5 Ash0 Elm5 ");              // no name
    EXPECT_EQ(golds(with(std::string(5, '\0'))), "Oak5 Ash0 Elm5 "); // no JSON at all
    // The text ends before Ash's name, so Elm's entry is missing altogether. Both come from the
    // former copy, while Oak, whose entry is whole, keeps 5.
    EXPECT_EQ(golds(good.substr(0, ash)), "Oak5 Ash0 Elm0 ");        // cut
}

// With neither the file nor its former copy readable, opening must fail and touch neither, rather
// than begin an empty list that a later save would write over them.
TEST_F(PlayersFileTest, WhatSomebodyCanStillMendIsNeverReplaced) {
    const std::string former = m_File + FileHelper::FORMER, broken = "[{\"guid\": 10001, \"na";
    for (const std::string& before : {std::string(), broken}) {
        // First the file is the broken one and the former copy is empty, then the other way round.
        // Both texts joined must therefore still be exactly the broken one.
        std::ofstream(m_File) << (before.empty() ? broken : "");
        std::ofstream(former) << before;
        EXPECT_THROW(PlayerStore{Claim(m_File)}, std::runtime_error);
        EXPECT_EQ(TextOf(m_File) + TextOf(former), broken);
    }
}

// A changed client says that it has run endlessly far.
TEST_F(PlayersFileTest, NumbersWithoutEndAreForgotten) {
    {
        PlayerStore store(Claim(m_File));
        Add(store, "Oak");
        // JSON has no number for either of them. The library would write null, which it refuses to
        // read back as a float.
        for (const float distance :
             {std::numeric_limits<float>::quiet_NaN(), std::numeric_limits<float>::infinity()})
            store.FindByName("Oak")->standing.emplace_back().TotalMoveDis = distance;
        EXPECT_TRUE(store.Save());
    }
    std::string text = TextOf(m_File);
    EXPECT_EQ(text.find("null"), text.npos);
    const std::string none = "\"TotalMoveDis\": 0";
    text.replace(text.find(none) + none.size() - 1, 1, "null"); // as they were kept once
    std::ofstream(m_File) << text;
    EXPECT_EQ(PlayerStore(Claim(m_File)).FindByName("Oak")->standing.size(), 2u);
    EXPECT_FALSE(std::filesystem::exists(m_File + ".broken"));
}

// Servers of other versions read the file, too, so a value stays where it has always been.
TEST_F(PlayersFileTest, AllOfAPlayersValuesLieSideBySide) {
    // Flat, although Player keeps some of them in its parts look and goals. Reading has to sort
    // them in, and writing has to lay them out again.
    const nlohmann::json old = {{"guid", 10001},
                                {"name", "Oak"},
                                {"isBoy", true},
                                {"iconId", 7},
                                {"day", 20000},
                                {"loginAward", 3},
                                {"dailyActivity", 40},
                                {"gold", 9},
                                {"takenStarBonuses", {1, 2}},
                                {"socialIconUrl", "http://a"}};
    std::ofstream(m_File) << nlohmann::json::array({old});
    {
        PlayerStore store(Claim(m_File));
        const Player& oak = *store.Find(10001);
        EXPECT_TRUE(oak.look.isBoy);
        EXPECT_EQ(oak.look.iconId + oak.goals.day + oak.goals.loginAward, 20010);
        Add(store, "Ash");
    }
    const nlohmann::json kept = nlohmann::json::parse(TextOf(m_File))[0];
    for (const auto& [key, value] : old.items())
        EXPECT_EQ(kept.at(key), value) << key;
    for (const auto& [key, value] : kept.items())
        EXPECT_FALSE(key == "look" || key == "goals");
}

TEST_F(PlayersFileTest, AStepBackToAnOlderServerForgetsNothing) {
    std::ofstream(m_File) << R"([{"guid": 10001, "name": "Oak", "takenGifts": [1, 2]}, {"guid": 10002}])";
    {
        PlayerStore store(Claim(m_File));
        store.Find(10001)->gold = 5;
        Add(store, "Ash");
    }
    const auto players = nlohmann::json::parse(std::ifstream(m_File));
    EXPECT_EQ(players[0]["takenGifts"], nlohmann::json({1, 2}));
    EXPECT_EQ(players[0]["gold"], 5);
    // What is carried along belongs to one player: neither 10002, read after Oak, nor Ash, added
    // later, may inherit it.
    EXPECT_FALSE(players[1].contains("takenGifts") || players[2].contains("takenGifts"));
}

// Somebody has put an entry back at the end, copied another one, and wished for much.
TEST_F(PlayersFileTest, AHostMayEditIt) {
    std::ofstream(m_File) << R"([{"guid": 10003, "account": "A", "name": "علي", "gold": 99999999999},
        {"guid": 10004, "account": "B", "name": "Elm", "items": [{"ItemId": 5, "ItemCount": -1e30}]},
        {"guid": 10003, "account": "D", "name": "Ash"},
        {"guid": 10002, "account": "C", "name": "على"}])";
    PlayerStore store(Claim(m_File));
    // Numbers too large or too small end at the limits of their type: 99999999999 becomes
    // 2147483647. It also shows that number 10003 stays with A, who came first.
    EXPECT_EQ(store.Find(10003)->gold, std::numeric_limits<int32_t>::max());
    EXPECT_EQ(store.Find(10004)->items.at(0).ItemCount, std::numeric_limits<int32_t>::min());
    // The two names differ only in the form of their last letter, which counts as the same name. C
    // stands later in the file, so he is the one who gets the 2, and a mail.
    EXPECT_EQ(store.FindByAccount("C")->name, "على 2"); // both are from before today's rules
    EXPECT_EQ(store.FindByAccount("C")->mails.size(), 1u);
    // D's number was A's already. The highest in the file is 10004, so he gets 10005, and the next
    // newcomer 10006.
    EXPECT_EQ(store.FindByAccount("D")->guid, 10005u);
    EXPECT_EQ(store.Add({}).guid, 10006u);
    EXPECT_FALSE(std::filesystem::exists(m_File + ".broken"));
}

TEST_F(PlayersFileTest, OneServerHasIt) {
    auto first = std::make_unique<PlayersFile>(m_File);
    ASSERT_TRUE(first->IsMine());
    first->TellPort(8070, "1.0.2");
    EXPECT_FALSE(first->IsNeeded());
    first = std::make_unique<PlayersFile>(m_Roots.Folder() + "/others.json");
    EXPECT_TRUE(first->IsMine());

    first = std::make_unique<PlayersFile>(m_File); // the last one's end left it free
    ASSERT_TRUE(first->IsMine());
    first->TellPort(8071, "1.0.3");
    {
        // Both live at once: that one has asked already mustn't keep the next from its answer.
        // IsNeeded() is true here just while these two exist.
        const PlayersFile second(m_File), third(m_File);
        EXPECT_EQ(second.OthersPort(), 8071);
        EXPECT_EQ(third.OthersPort(), 8071);
        EXPECT_EQ(third.OthersVersion(), "1.0.3");
        EXPECT_TRUE(first->IsNeeded());
    }
    EXPECT_FALSE(first->IsNeeded());
}

// He keeps it where it is copied to his other devices.
TEST_F(PlayersFileTest, ALinkLeadsToTheSameFile) {
    const std::string link = m_Roots.Folder() + "/link.json";
    PlayerStore(Claim(m_File)).Save();
    std::filesystem::create_symlink(m_File, link);
    // Claimed by the link and asked for by the file's own name: both must end at one lock, or two
    // servers would write the same players.
    const auto server = PlayerBranches::Claim(link, "1.0.3");
    server->TellPort(8070, "1.0.3");
    EXPECT_EQ(PlayerBranches::Claim(m_File, "1.0.3")->OthersPort(), 8070);
    PlayerStore store(server);
    Add(store, "Oak");
    // A rename onto the link would replace the link itself by a plain file, so the save has to aim
    // at what it leads to.
    EXPECT_TRUE(std::filesystem::is_symlink(link));
    EXPECT_NE(TextOf(m_File).find("Oak"), std::string::npos);
}

// Their drive isn't there at every start.
TEST_F(PlayersFileTest, ALinkThatLeadsNowhereStaysOne) {
    namespace fs = std::filesystem;
    const std::string here = m_Roots.Folder(), drive = here + "/drive", away = here + "/away";
    const std::string link = here + "/link.json", second = here + "/second.json", folder = here + "/folder";
    fs::create_directories(drive + "/games");
    fs::create_symlink(drive + "/games/players.json", link);
    fs::create_symlink("link.json", second);
    fs::create_symlink("drive/games", folder);
    {
        PlayerStore players(Claim(second)); // whose file is only still to come
        Add(players, "Oak");
    }
    for (int32_t start = 0; start < 2; ++start) {
        for (const std::string& name : {link, second, folder + "/players.json"}) {
            EXPECT_TRUE(PlayerStore(PlayerBranches::Claim(name, "1.0.3")).FindByName("Oak")) << name;
            // The store above was a temporary and has let go of the file by now. With the drive
            // away, claiming must throw: a new file in the link's place would cut the players off
            // from theirs.
            fs::rename(drive, away);
            EXPECT_THAT([&] { PlayerBranches::Claim(name, "1.0.3"); },
                        testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("a link to")));
            EXPECT_FALSE(fs::exists(drive));
            fs::rename(away, drive);
        }
    }
    fs::remove(link);
    fs::create_symlink("second.json", link); // in a circle
    EXPECT_THROW(Claim(link), std::runtime_error);
    EXPECT_TRUE(fs::is_symlink(link) && fs::is_symlink(second));
}

// While the game is open. One that is only away with its drive must find its place free.
TEST_F(PlayersFileTest, ADeletedFolderIsMadeAnew) {
    namespace fs = std::filesystem;
    const ErrorLines noFolder;
    const std::string folder = m_Roots.Folder() + "/data", file = folder + "/players.json";
    PlayerStore players(Claim(file));
    Add(players, "Oak");
    // The folder is still there under another name, so the save fails instead of making a new one,
    // which would stand in the way of the rename below.
    fs::rename(folder, folder + " away");
    players.FindByName("Oak")->gold = 5;
    EXPECT_FALSE(players.Save());
    EXPECT_FALSE(fs::exists(folder));
    fs::rename(folder + " away", folder);
    for (const char* name : {"Ash", "Elm"}) {
        fs::remove_all(folder);
        Add(players, name);
        EXPECT_NE(TextOf(file).find(name), std::string::npos);
    }
}

// They lie on a drive that both have.
TEST_F(PlayersFileTest, AnotherComputerHasItForAsLongAsItLives) {
    PlayersFile there(m_File);
    there.TellPort(8070, "1.0.3");
    EXPECT_TRUE(there.ShowLife());
    std::ofstream(m_File + ".lock") << CAVES_NOTE;
    {
        const PlayersFile here(m_File);
        EXPECT_FALSE(here.IsMine());
        EXPECT_EQ(here.OthersComputer(), "cave");
    }
    LetItBeDead();
    PlayersFile here(m_File);
    EXPECT_TRUE(here.IsMine());
    here.TellPort(8071, "1.0.3");
    // Whoever wakes finds another's note where his was, and learns it by the exception. His
    // attempt must leave that note as it is, which the next two checks show.
    EXPECT_THROW(there.ShowLife(), PlayersTaken); // it only slept
    EXPECT_TRUE(here.ShowLife());
    EXPECT_EQ(PlayersFile(m_File).OthersPort(), 8071);
}

// Its last check said that the players were its own.
TEST_F(PlayersFileTest, WhoFallsAsleepWhileItWritesSpoilsNothing) {
    const ErrorLines noFile;
    const auto slept = Claim(m_File);
    slept->TellPort(8070, "1.0.3");
    PlayerStore old(slept);
    Add(old, "Oak");
    // Called when old is about to put its text in place. Another server takes over and saves Ash;
    // only then does old's own rename go on, too late to count.
    s_BeforeRename = [&] {
        std::ofstream(m_File + ".lock") << CAVES_NOTE;
        LetItBeDead();
        PlayerStore others(Claim(m_File));
        Add(others, "Ash");
    };
    old.FindByName("Oak")->gold = 5;
    EXPECT_FALSE(old.Save());
    EXPECT_THROW(old.Save(), PlayersTaken); // also when the other one has ended
    const PlayerStore players(Claim(m_File));
    EXPECT_TRUE(players.All().size() == 2 && players.All()[0]->gold == 0);
    for (const auto& file : std::filesystem::directory_iterator(m_Roots.Folder()))
        EXPECT_EQ(file.path().string().find(".new"), std::string::npos) << file;
}

// An old game was left open, and is closed before the new one's second window opens.
TEST_F(PlayersFileTest, WhoPlaysOneVersionMeetsAtOneServer) {
    const auto claim = [this](const std::string& version) { return PlayerBranches::Claim(m_File, version); };
    const auto begin = [&](const std::string& version, int32_t port) {
        auto server = claim(version);
        EXPECT_TRUE(server->IsMine()) << version;
        server->TellPort(port, version);
        return server;
    };
    PlayerStore(Claim(m_File)).Save();
    // The first takes the file itself. The second, of another version, isn't sent to it but gets a
    // branch of its own, so both say IsMine().
    auto older = begin("1.0.2", 8070), newer = begin("1.0.3", 8071);
    EXPECT_EQ(claim("1.0.2")->OthersPort(), 8070);
    EXPECT_EQ(claim("1.0.3")->OthersPort(), 8071);
    older.reset();
    // The file itself is free again, yet whoever plays 1.0.3 has to meet the others at 8071 rather
    // than claim it.
    EXPECT_EQ(claim("1.0.3")->OthersPort(), 8071);
    newer.reset();
    EXPECT_TRUE(claim("1.0.3")->IsMine());
    EXPECT_FALSE(std::filesystem::exists(PlayerBranches::FileFor(m_File, "1.0.3")));
}

// A server of another version has it, while Oak and Fir play on with a newer one.
TEST_F(PlayersFileTest, EachGoesOnWhereHeFoughtMoreOrSignedInLast) {
    // Gold marks the copy that a player came from. Nothing is saved here: the test counts on
    // stores writing when they end, so each block below closes before its files are read.
    const auto signIn = [](PlayerStore& store, const std::string& name, int64_t time, int32_t gold) {
        Player* player = store.FindByAccount(name);
        if (!player) {
            Player newcomer;
            newcomer.account = newcomer.name = name;
            player = &store.Add(std::move(newcomer));
        }
        player->signedInAt = time;
        player->gold = gold;
        store.NoteChange();
        return player->guid;
    };
    const std::string branch = PlayerBranches::FileFor(m_File, "1.0.3"),
                      others = m_Roots.Folder() + "/players-my.json";
    std::ofstream(others) << "[]";
    {
        PlayerStore players(Claim(m_File));
        signIn(players, "Oak", 1, 1);
        signIn(players, "Ash", 1, 1);
    }
    // Begins the branch with the players of the file, so both count on from the same highest
    // number. That is why Elm and Fir get the same one.
    PlayerBranches::Begin(branch, m_File);
    {
        PlayerStore players(Claim(m_File)), newer(Claim(branch));
        signIn(players, "Ash", 3, 3);
        signIn(newer, "Ash", 2, 2);
        signIn(newer, "Oak", 2, 2);
        signIn(players, "Elm", 2, 2);
        const uint64_t fir = signIn(newer, "Fir", 2, 2); // whose number is Elm's there
        newer.FindByAccount("Oak")->friends = {fir};
        signIn(newer, "Yew", 2, 2);
        newer.FindByAccount("Yew")->battleCount = 5;
        signIn(players, "Yew", 3, 3); // he has looked in once more
    }
    // Must leave a branch that exists as it is; copying the players once more would wipe out Fir.
    PlayerBranches::Begin(branch, m_File); // he has closed and opened it again
    {
        PlayersFile server(branch);
        server.TellPort(8071, "1.0.3");
        PlayerBranches::Gather(Claim(m_File));
        EXPECT_FALSE(PlayerStore(Claim(m_File)).FindByAccount("Fir")); // it still runs
    }
    PlayerBranches::Gather(Claim(m_File));
    PlayerStore players(Claim(m_File));
    EXPECT_EQ(players.All().size(), 5u);
    // Oak's later sign-in was in the branch (2 over 1), Ash's in the file (3 over 2). Yew signed
    // in last in the file, but his 5 battles in the branch weigh more, so he has 2.
    for (const auto& [name, gold] : {std::pair{"Oak", 2}, {"Ash", 3}, {"Elm", 2}, {"Fir", 2}, {"Yew", 2}})
        EXPECT_EQ(players.FindByAccount(name)->gold, gold) << name;
    // Fir had to give up the number he shared with Elm, and Oak's list of friends has to follow
    // him to the new one.
    EXPECT_EQ(players.FindByAccount("Oak")->friends, std::vector{players.FindByAccount("Fir")->guid});
    EXPECT_FALSE(std::filesystem::exists(branch));
    EXPECT_TRUE(std::filesystem::exists(others));
}

// Once branches had names that players give their copies, too.
TEST_F(PlayersFileTest, APlayersOwnCopyStaysHis) {
    const auto write = [&](const std::string& name, int32_t battles) {
        const std::string file = m_Roots.Folder() + "/players" + name;
        std::ofstream(file) << nlohmann::json::array(
            {{{"guid", 10001}, {"account", "A"}, {"name", "Oak"}, {"battleCount", battles}}});
        return file;
    };
    write(".json", 5);
    std::vector<std::string> copies;
    // With 9 battles any of them would win over the branch's 7, so a copy that is gathered by
    // mistake shows in battleCount as well.
    for (const char* name :
         {"-20261226.json", "-2.json", "-1.0.2.json", ".json.branch-my", ".json.branch-1.0.2.bak"})
        copies.push_back(write(name, 9));
    std::ofstream(copies[2] + ".lock") << "8071 1.0.2\n"; // of a branch that was gathered long ago
    const std::string branch = write("-1.0.3.json", 7);
    std::ofstream(branch + ".lock") << "8071 1.0.3\n";
    // A note lies beside -1.0.2.json, too; a former copy is what only the real branch has here.
    std::filesystem::copy_file(branch, branch + FileHelper::FORMER);
    for (int32_t start = 0; start < 2; ++start)
        PlayerBranches::Gather(Claim(m_File));
    EXPECT_EQ(PlayerStore(Claim(m_File)).FindByAccount("A")->battleCount, 7);
    EXPECT_FALSE(std::filesystem::exists(branch));
    for (const std::string& copy : copies)
        EXPECT_TRUE(std::filesystem::exists(copy)) << copy;
}

// Two newcomers chose one name, each at a server of his own.
TEST_F(PlayersFileTest, WhoComeTogetherCanBeToldApartAndStayFriends) {
    const auto come = [](PlayerStore& store, const std::string& account, const std::string& name) -> Player& {
        Player newcomer;
        newcomer.account = account;
        newcomer.name = name;
        store.NoteChange();
        return store.Add(std::move(newcomer));
    };
    {
        PlayerStore players(Claim(m_File));
        come(players, "A", "Oak");
    }
    const std::string branch = PlayerBranches::FileFor(m_File, "1.0.3");
    PlayerBranches::Begin(branch, m_File);
    {
        PlayerStore players(Claim(m_File)), newer(Claim(branch));
        come(players, "B", "Ash");
        // His battles make this entry the one that stays, though only the other one knows C.
        // Friends therefore have to be joined from both.
        players.FindByAccount("A")->battleCount = 3; // he goes on here, and has a friend there
        const uint64_t other = come(newer, "C", "Ash").guid, oak = newer.FindByAccount("A")->guid;
        newer.FindByAccount("A")->friends = {other};
        newer.FindByAccount("C")->friends = {oak};
    }
    PlayerBranches::Gather(Claim(m_File));
    PlayerStore players(Claim(m_File));
    Player &oak = *players.FindByAccount("A"), &other = *players.FindByAccount("C");
    EXPECT_EQ(players.FindByAccount("B")->name, "Ash");
    EXPECT_TRUE(players.FindByAccount("B")->mails.empty());
    // B was in the file first and keeps his name without a mail. C is the one renamed, and the
    // friends' lists must name him by the number that he has now.
    EXPECT_EQ(other.name, "Ash 2");
    EXPECT_EQ(other.mails.size(), 1u);
    EXPECT_EQ(oak.friends, std::vector{other.guid});
    EXPECT_EQ(other.friends, std::vector{oak.guid});
}

// What is broken beside it keeps nobody from playing.
TEST_F(PlayersFileTest, ABrokenBranchIsSetAside) {
    {
        PlayerStore players(Claim(m_File));
        Add(players, "Oak");
    }
    const std::string branch = PlayerBranches::FileFor(m_File, "1.0.3");
    std::ofstream(branch) << "[{";
    // Must not throw. The file itself refuses to open when no readable copy is left, but a branch
    // is put aside, and the players go on without it.
    PlayerBranches::Gather(Claim(m_File));
    EXPECT_TRUE(PlayerStore(Claim(m_File)).FindByName("Oak"));
    EXPECT_FALSE(std::filesystem::exists(branch));
    EXPECT_EQ(TextOf(branch + ".broken"), "[{");
}

} // namespace
} // namespace client
