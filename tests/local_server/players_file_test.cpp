// The file of players, whatever becomes of its server.
#include "local_server/players/player_branches.h"
#include "local_server/players/player_store.h"
#include "local_server/players/players_claim.h"
#include "support/fake_clock.h"
#include "support/temp_roots.h"

#include <fstream>
#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

namespace client {
namespace {

class PlayersFileTest : public testing::Test {
protected:
    void Add(PlayerStore& store, const std::string& name) const {
        Player player;
        player.name = name;
        store.Add(std::move(player));
        EXPECT_TRUE(store.Save());
    }

    TempRoots m_Roots;
    std::string m_File = m_Roots.Folder() + "/players.json";
};

TEST_F(PlayersFileTest, TheLastGoodOneStandsInForABrokenOne) {
    for (const std::string& broken :
         {std::string(), std::string("[{\"guid\": 10001, \"na"), std::string(4096, '\0')}) {
        std::filesystem::remove(m_File);
        {
            PlayerStore store(m_File);
            Add(store, "Oak");
            Add(store, "Ash");
        }
        std::ofstream(m_File, std::ios::binary) << broken;
        for (int32_t start = 0; start < 2; ++start) {
            PlayerStore store(m_File);
            EXPECT_TRUE(store.FindByName("Oak")) << broken;
            EXPECT_FALSE(store.FindByName("Ash")); // came last
        }
        EXPECT_EQ(std::filesystem::file_size(m_File + ".broken"), broken.size());
    }
    using std::filesystem::perms; // it holds what players sign in with
    EXPECT_EQ(std::filesystem::status(m_File).permissions(), perms::owner_read | perms::owner_write);
    std::filesystem::remove(m_File); // to begin anew
    EXPECT_TRUE(PlayerStore(m_File).All().empty());
}

TEST_F(PlayersFileTest, AStepBackToAnOlderServerForgetsNothing) {
    std::ofstream(m_File) << R"([{"guid": 10001, "name": "Oak", "takenGifts": [1, 2]}, {"guid": 10002}])";
    {
        PlayerStore store(m_File);
        store.Find(10001)->gold = 5;
        Add(store, "Ash");
    }
    const auto players = nlohmann::json::parse(std::ifstream(m_File));
    EXPECT_EQ(players[0]["takenGifts"], nlohmann::json({1, 2}));
    EXPECT_EQ(players[0]["gold"], 5);
    EXPECT_FALSE(players[1].contains("takenGifts") || players[2].contains("takenGifts"));
}

TEST_F(PlayersFileTest, OneServerHasIt) {
    auto first = std::make_unique<PlayersClaim>(m_File);
    ASSERT_TRUE(first->IsMine());
    first->TellPort(8070, "1.0.2");
    EXPECT_FALSE(first->IsNeeded());
    first = std::make_unique<PlayersClaim>(m_Roots.Folder() + "/others.json");
    EXPECT_TRUE(first->IsMine());

    first = std::make_unique<PlayersClaim>(m_File); // the last one's end left it free
    ASSERT_TRUE(first->IsMine());
    first->TellPort(8071, "1.0.3");
    {
        const PlayersClaim second(m_File), third(m_File);
        EXPECT_EQ(second.OthersPort(), 8071);
        EXPECT_EQ(third.OthersPort(), 8071);
        EXPECT_EQ(third.OthersVersion(), "1.0.3");
        EXPECT_TRUE(first->IsNeeded());
    }
    EXPECT_FALSE(first->IsNeeded());
}

// They lie on a drive that both have.
TEST_F(PlayersFileTest, AnotherComputerHasItForAsLongAsItLives) {
    FakeClock clock;
    clock.milliseconds = 1'000'000;
    PlayersClaim there(m_File);
    there.TellPort(8070, "1.0.3");
    EXPECT_TRUE(there.ShowLife());
    std::ofstream(m_File + ".lock") << "8070 1.0.3 elsewhere cave\n";
    {
        const PlayersClaim here(m_File);
        EXPECT_FALSE(here.IsMine());
        EXPECT_EQ(here.OthersComputer(), "cave");
    }
    // It was switched off without a word, and its locks stay.
    using namespace std::chrono_literals;
    std::filesystem::last_write_time(m_File + ".lock", std::filesystem::file_time_type::clock::now() - 2min);
    PlayersClaim here(m_File);
    EXPECT_TRUE(here.IsMine());
    here.TellPort(8071, "1.0.3");
    clock.milliseconds += 60'000; // it only slept
    EXPECT_FALSE(there.ShowLife());
    EXPECT_TRUE(here.ShowLife());
    EXPECT_EQ(PlayersClaim(m_File).OthersPort(), 8071);
}

// An old game was left open, and is closed before the new one's second window opens.
TEST_F(PlayersFileTest, WhoPlaysOneVersionMeetsAtOneServer) {
    const auto claim = [this](const std::string& version) {
        std::string file = m_File;
        return PlayerBranches::Claim(file, version);
    };
    const auto begin = [&](const std::string& version, int32_t port) {
        auto server = claim(version);
        EXPECT_TRUE(server->IsMine()) << version;
        server->TellPort(port, version);
        return server;
    };
    PlayerStore(m_File).Save();
    auto older = begin("1.0.2", 8070), newer = begin("1.0.3", 8071);
    EXPECT_EQ(claim("1.0.2")->OthersPort(), 8070);
    EXPECT_EQ(claim("1.0.3")->OthersPort(), 8071);
    older.reset();
    EXPECT_EQ(claim("1.0.3")->OthersPort(), 8071);
    newer.reset();
    EXPECT_TRUE(claim("1.0.3")->IsMine());
    EXPECT_FALSE(std::filesystem::exists(PlayerBranches::FileFor(m_File, "1.0.3")));
}

// A server of another version has it, while Oak and Fir play on with a newer one.
TEST_F(PlayersFileTest, EachGoesOnWhereHeFoughtMoreOrSignedInLast) {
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
        PlayerStore players(m_File);
        signIn(players, "Oak", 1, 1);
        signIn(players, "Ash", 1, 1);
    }
    PlayerBranches::Begin(branch, m_File);
    {
        PlayerStore players(m_File), newer(branch);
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
    PlayerBranches::Begin(branch, m_File); // he has closed and opened it again
    {
        PlayersClaim server(branch);
        server.TellPort(8071, "1.0.3");
        PlayerBranches::Gather(m_File);
        EXPECT_FALSE(PlayerStore(m_File).FindByAccount("Fir")); // it still runs
    }
    PlayerBranches::Gather(m_File);
    PlayerStore players(m_File);
    EXPECT_EQ(players.All().size(), 5u);
    for (const auto& [name, gold] : {std::pair{"Oak", 2}, {"Ash", 3}, {"Elm", 2}, {"Fir", 2}, {"Yew", 2}})
        EXPECT_EQ(players.FindByAccount(name)->gold, gold) << name;
    EXPECT_EQ(players.FindByAccount("Oak")->friends, std::vector{players.FindByAccount("Fir")->guid});
    EXPECT_FALSE(std::filesystem::exists(branch));
    EXPECT_TRUE(std::filesystem::exists(others));
}

} // namespace
} // namespace client
