/*
 * Plays whole battles with two simulated thumbs until one is won, and checks what the winner gets
 * to read. Play leads from the choice of the battle through the fight and back to the lobby, and
 * returns the rank. Meanwhile OnKill gathers the names of those the player beat, which
 * ReadOfTheVictory then looks for on the screen. Each battle begins with an empty list and its own
 * listening, which ends before Play returns.
 */
#include "steered_fixture.h"

#include "app/procedure/game_procedure.h"
#include "app/procedure/scene_manager.h"
#include "app/touches/battle_thumbs.h"
#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/local_battle.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "config/rows/text_id.h"
#include "config/settings/global_config.h"
#include "config/text/text_helper.h"
#include "engine/input/input.h"
#include "event/event_define.h"
#include "event/listening.h"
#include "ui/framework/ui_manager.h"
#include "ui/toolkit/ui_label.h"

namespace client {
namespace {

constexpr int32_t MIST = 12, BATTLE_SCENE = 10, TRIBES = 24, A_NEWCOMERS = 60;

class WonBattleTest : public SteeredFixture {
protected:
    static bool IsRead(const std::string& text) {
        // The whole text of a label has to match; a part of it does not count.
        return std::ranges::any_of(UIManager::Instance()->GetNode()->GetComponentsBelow<UILabel>(),
                                   [&](const UILabel* label) { return label->GetText() == text; });
    }

    void OnKill(Events::BattleKill kill) {
        const Obj_Tribe* player = ObjManager::Instance().MainPlayer();
        const Obj_Tribe* dead = ObjManager::Instance().FindTribeObjInScene(kill.DeadObjId);
        // Kills by others are passed over, and so is one whose victim can't be found in the scene
        // any more, as its name is needed.
        if (player && dead && kill.KillerObjId == player->ObjID())
            m_Beaten.push_back(dead->GetBaseAttr().m_CharName);
    }

    // First across the valley, then in the result.
    void ReadOfTheVictory() const {
        // Each text gets time to appear. The tip across the valley is awaited first, because the
        // result comes after it.
        const auto reads = [](const std::string& text) { return Until([&] { return IsRead(text); }); };
        EXPECT_TRUE(reads(TextHelper::GetStrDicByID(GlobalConfig::PlayerWinTipId())));
        EXPECT_TRUE(reads(TextHelper::GetStrDicByID(TextId::PLACE, 1)));
        constexpr size_t ROWS = 5; // the last one tells how many more there are
        EXPECT_EQ(IsRead(TextHelper::GetStrDicByID(TextId::NO_TRIBE_BEATEN)), m_Beaten.empty());
        // With up to five beaten all names must be there. With seven only the first four are
        // looked for, since the fifth row then tells of the other three.
        for (size_t i = 0; i < m_Beaten.size() && (i < ROWS - 1 || m_Beaten.size() == ROWS); ++i)
            EXPECT_TRUE(IsRead(m_Beaten[i])) << m_Beaten[i];
    }

    // The place that two thumbs reach.
    int32_t Play(int32_t seed) {
        m_Beaten.clear();
        // Listening begins before the scene changes, so that no kill is missed.
        m_Listening.To<&WonBattleTest::OnKill>(CCEventDefine::ShowBattleKillTip, this);
        LocalBattle::Choose({.CopySceneId = MIST,
                             .PlayerCount = TRIBES,
                             .Seed = seed,
                             .HasPlayer = true,
                             .Score = A_NEWCOMERS});
        GameProcedure::ChangeScene(BATTLE_SCENE);
        EXPECT_TRUE(Until([] { return CombatUtil::IsStatusOpen(); }));
        // Kept from the start, because the rank is asked for by this number once the battle is
        // over.
        const uint64_t player = ObjManager::Instance().MainPlayer()->Guid();
        BattleThumbs thumbs;
        // 18000 frames: a battle that finds no end fails the check below instead of holding up the
        // test.
        constexpr int32_t LONGEST = 30 * 60 * 10; // frames
        for (int32_t i = 0; i < LONGEST && !CombatUtil::IsStatusEnd(); ++i) {
            // The thumbs move before the frame, so that it already sees their touches.
            thumbs.Play(Clock::Time());
            Frames(1);
        }
        EXPECT_TRUE(CombatUtil::IsStatusEnd());
        const int32_t rank = CombatManager::Instance().PlayerCombatDataContainer().GetPlayerRank(player);
        // The victory can be read only here, before the lobby takes the place of the battle.
        if (rank == 1)
            ReadOfTheVictory();
        // The thumbs may still be down when the battle ends, and no touch shall be carried into
        // the lobby.
        Input::Release();
        GameProcedure::ChangeToLobbyScene();
        EXPECT_TRUE(Until([] { return SceneManager::Instance().IsOnLobbyScene(); }));
        m_Listening.End();
        return rank;
    }

private:
    std::vector<std::string> m_Beaten; // by the player, in their order
    Listening m_Listening;
};

// Against newcomers' rivals who plays well wins three of four battles, so one of a few must be won whatever
// the tables say today.
TEST_F(WonBattleTest, TwoThumbsWinAgainstAllOthers) {
    constexpr int32_t TRIES = 8;
    // It starts from the last of 24 places and stops at the first win, so between one and eight
    // battles are played, each with its own seed.
    int32_t best = TRIBES;
    for (int32_t seed = 1; seed <= TRIES && best > 1; ++seed)
        best = std::min(best, Play(seed));
    EXPECT_EQ(best, 1);
}

} // namespace
} // namespace client
