// The file of players, whatever becomes of its server.
#include "local_server/players/player_store.h"
#include "local_server/players/players_claim.h"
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
    first->TellPort(8070);
    EXPECT_FALSE(first->IsNeeded());
    first = std::make_unique<PlayersClaim>(m_Roots.Folder() + "/others.json");
    EXPECT_TRUE(first->IsMine());

    first = std::make_unique<PlayersClaim>(m_File); // the last one's end left it free
    ASSERT_TRUE(first->IsMine());
    first->TellPort(8071);
    {
        const PlayersClaim second(m_File), third(m_File);
        EXPECT_EQ(second.OthersPort(), 8071);
        EXPECT_EQ(third.OthersPort(), 8071);
        EXPECT_TRUE(first->IsNeeded());
    }
    EXPECT_FALSE(first->IsNeeded());
}

} // namespace
} // namespace client
