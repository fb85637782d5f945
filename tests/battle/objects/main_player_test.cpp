/*
 * Checks what the local player is shown as he walks about, suffers from poison or has other
 * players near him. The fixture listens to tips, bars and script calls and gathers them as lines
 * of one text. A test places the player, lets a second pass and takes the text, which empties it,
 * so each expectation covers only what is new since the one before. A derived fixture adds two
 * more players and notes in the same text whose voice goes on or off.
 */
#include "battle/flow/combat_util.h"
#include "battle/flow/lockstep/lockstep_manager.h"
#include "battle/flow/modes/combat_logic_poison.h"
#include "battle/objects/obj_init_data.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "core/id_generator.h"
#include "core/text.h"
#include "event/event_define.h"
#include "event/show_handlers.h"
#include "support/script_events.h"
#include "support/tribe_battle_fixture.h"

namespace client {
namespace {

// The local player is alone in the battle.
class MainPlayerTest : public TribeBattleFixture {
protected:
    static constexpr int32_t MEAT = 3; // an item

    MainPlayerTest() {
        LockstepManager::Instance().Init();
        // Makes the fixture's tribe the local player, to whom the tips belong.
        m_Player.ForceType = ForceType::OWN;
        m_Listening.To<&MainPlayerTest::OnTip>(CCEventDefine::UI_ShowBattleTip, this);
        m_Listening.To<&MainPlayerTest::OnNoTip>(CCEventDefine::UI_CloseBattleTip, this);
        m_Listening.To<&MainPlayerTest::OnCampPercent>(CCEventDefine::UI_UpdateCampPercent, this);
    }
    ~MainPlayerTest() override { LockstepManager::Instance().Release(); }

    void OnTip(const Events::BattleTip& tip) {
        // The number is added only for tips that carry one.
        m_Shown +=
            std::string(EnumName(tip.Type)) + (tip.More1 ? " " + std::to_string(*tip.More1) : "") + "\n";
    }
    void OnNoTip() { m_Shown += "no tip\n"; }
    void OnCampPercent(float percent, CampPercentShowType type) {
        m_Shown += std::string(EnumName(type)) + " " + Value(percent).ToText() + "\n";
    }

    // Takes whole units, while positions are in thousandths. The tips follow in the second that
    // runs after the move.
    std::string ShownAt(int32_t x) {
        Tribe(1).SetPosition({x * 1000, 0, 0});
        return ShownAfter(1);
    }
    std::string ShownAfter(int32_t seconds) {
        RunSeconds(seconds);
        const std::string events = m_Scripts.Take();
        // The script calls come as one text split by spaces. Only those of the poison bar are
        // kept, and the 14 letters of "PoisonBarRoot_" are cut off. They are added after the tips
        // of the same time, whatever came first.
        for (std::string_view event : Text::Split(events, ' '))
            if (event.starts_with("PoisonBarRoot_UpdatePoisonPercent"))
                m_Shown.append(event.substr(14)) += '\n';
        return std::exchange(m_Shown, {});
    }

    // The object uses row 1 of its kind's table, which the test must have set before.
    static void Put(ObjType type, int32_t x) {
        Obj_Init_Data data;
        data.ObjID = IDGenerator::GenerateObjID();
        data.BaseAttrID = 1;
        ObjManager::Instance().CreateNewObj(type, data);
        ObjManager::Instance().FindObjInScene(data.ObjID)->SetPosition({x * 1000, 0, 0});
    }

    ScriptEvents m_Scripts;
    std::string m_Shown;
    Listening m_Listening;
};

TEST_F(MainPlayerTest, TheNearestUsefulThingIsOffered) {
    SetTableRows("ObjRefugeBaseAttr", {{{"Id", "1"},
                                        {"MaxReviveCount", "2"},
                                        {"ReviveTime", "60000"},
                                        {"MovePlayerTime", "90000"},
                                        {"TipRange", "5"}}});
    SetTableRows("ObjTalentCardItemBaseAttr", {{{"Id", "1"}, {"TipRange", "3"}, {"AutoReleaseTime", "-1"}}});
    Begin(BattleType::POISON, {0});
    Put(ObjType::OBJ_REFUGE, 20);
    Put(ObjType::OBJ_TALENT_CARD_ITEM, 25);
    EXPECT_EQ(ShownAt(0), "");
    // The refuge at 20 has a range of 5 and the card at 25 one of 3. At 16 only the refuge is in
    // reach. At 21 that is still so and nothing new is shown. At 23 both are, but the card is
    // nearer, 2 against 3.
    EXPECT_EQ(ShownAt(16), "BTT_REFUGE 2\n");
    EXPECT_EQ(ShownAt(21), "");
    EXPECT_EQ(ShownAt(23), "BIT_WEAPON\n");
    EXPECT_EQ(ShownAt(60), "no tip\n");
    EXPECT_EQ(ShownAt(16), "BTT_REFUGE 2\n");
    EXPECT_EQ(ShownAt(23), "BIT_WEAPON\n");
    Tribe(1).KillSelf(); // he can take none, and the refuge has him
    // He died at 23, within reach of both. The card is no longer offered, and the refuge's number
    // has gone from 2 to 1.
    EXPECT_EQ(ShownAfter(1), "BTT_REFUGE 1\n");
}

TEST_F(MainPlayerTest, PoisonTakesTheMeatBeforeTheMercenaries) {
    SetTableRows("ObjSceneItemBaseAttr", {{{"Id", "3"}, {"ResType", "6"}, {"ResValue", "1"}}});
    SetTableRows(
        "CopySceneTypePoison",
        {{{"Id", "1"}, {"IsPoisonDamageMeat", "1"}, {"PoisonMaxValue", "20"}, {"MeatPoisonMaxValue", "40"}}});
    GlobalSettings settings = GlobalConfig::Values();
    settings.ScenePoisonMerSpeedMulti = {1};
    GlobalConfig::Use(settings);
    Begin(BattleType::POISON, {0}, {{"CopySceneTypePoisonId", "1"}, {"MeatItemId", "3"}});
    CombatUtil::GetPoisonCombatLogic()->SetScenePoison(990, 10);
    Tribe(1).ChangeSceneItemResNum(MEAT, 1, ChangeSceneItemSource::GMCommand);
    std::string course;
    for (int i = 0; i < 6; ++i) {
        course += ShownAfter(1);
        course += std::to_string(Tribe(1).GetSceneItemResNumById(MEAT)) + " " +
                  std::to_string(Tribe(1).MercenaryIDList().size()) + "\n";
    }
    // Ten points of poison come each second. While there is meat they count towards 40, which
    // gives 0.25, 0.5 and 0.75, and the fourth second takes the meat. From then on they count
    // towards 20: one second gives 0.5, and the next takes one of the three mercenaries.
    EXPECT_EQ(course, "CPST_RED 0.25\n1 3\n"
                      "CPST_RED 0.5\n1 3\n"
                      "CPST_RED 0.75\n1 3\n"
                      "CPST_NONE 0\nUpdatePoisonPercent(0)\n0 3\n"
                      "UpdatePoisonPercent(0.5)\n0 3\n"
                      "UpdatePoisonPercent(0)\n0 2\n");
    Tribe(1).ChangeSceneItemResNum(MEAT, 1, ChangeSceneItemSource::GMCommand);
    // New meat brings the red bar back from its beginning, at 10 of 40, and empties the other one.
    EXPECT_EQ(ShownAfter(1), "CPST_RED 0.25\nUpdatePoisonPercent(0)\n");
    Tribe(1).KillSelf();
    EXPECT_EQ(ShownAfter(1), "CPST_NONE 0\n") << "nothing outlasts the life that it told of";
}

// Player 2 is of his team; 3 speaks to all who are near.
class VoiceRangeTest : public MainPlayerTest {
protected:
    VoiceRangeTest() {
        GlobalSettings settings = GlobalConfig::Values();
        settings.HearEnemyVoiceDistance = MyFactor(15);
        GlobalConfig::Use(settings);
        HandleShow<Show::VoiceMuteMember>([this](const Show::VoiceMuteMember& mute) {
            m_Shown += (mute.IsMuted ? "-" : "+") + std::to_string(mute.MemberId) + " ";
        });
        // The tribes that Begin makes are others here. The local player comes from the entry in
        // Start instead.
        m_Player.ForceType = ForceType::ENEMY;
    }
    // The handler set above captures this, so an empty one has to replace it before the fixture
    // goes.
    ~VoiceRangeTest() override {
        HandleShow<Show::VoiceMuteMember>([](const Show::VoiceMuteMember&) {});
    }
    bool IsVoiceOn() const override { return true; }
    // Turns a guid into a short number for the text, 1001 into 1.
    int32_t GetVoiceMember(uint64_t guid) const override { return static_cast<int32_t>(guid - 1000); }

    void Start(BattleMode mode) {
        TribeChooseData own = m_Player;
        own.ForceType = ForceType::OWN;
        own.ObjId = 1;
        own.Guid = 1001;
        own.TeamType = TeamType(1);
        // The local player has to be in the list before Begin.
        CombatManager::Instance().GetTribeChooseDataContainer().TribeChooseDataList() = {own};
        Begin(BattleType::POISON, {1, 2}, {{"BattleMode", std::to_string(int32_t(mode))}});
        for (const int32_t id : {2, 3}) {
            // Both are to count as real players, and they start far outside the hearing distance
            // of 15.
            Tribe(id).SetIsAI(false);
            Tribe(id).SetPosition({100000, 0, 100000});
        }
        Tribe(3).SetIsOpenPublicChannel(true);
    }
};

TEST_F(VoiceRangeTest, TheTeamIsHeardEverywhereAndOthersNearby) {
    Start(BattleMode::BM_COMMON);
    // The teammate is heard from more than 100 away.
    EXPECT_EQ(ShownAt(0), "+2 ");
    Tribe(3).SetPosition({15000, 0, 0});
    // At exactly 15 the other is not heard yet, at 14 he is. At 13 nothing changes, and at 16 he
    // falls silent again.
    EXPECT_EQ(ShownAt(0), "");
    EXPECT_EQ(ShownAt(1), "+3 ");
    EXPECT_EQ(ShownAt(2), "");
    EXPECT_EQ(ShownAt(-1), "-3 ");
    EXPECT_EQ(ShownAt(10), "+3 ");
    Tribe(3).SetIsOpenPublicChannel(false);
    // He is still only 5 away, so it is the closed channel that silences him.
    EXPECT_EQ(ShownAt(10), "-3 ");
}

} // namespace
} // namespace client
