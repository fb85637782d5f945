/*
 * Plays whole battles with the game's own data and checks what they give: shells from the struck,
 * things that grow on the ground, gifts of altars and remains of the dead. A battle is built with
 * a fixed seed and moved on turn by turn, while the tests place tribes, hand out things and count
 * in between. News of the battle is listened to throughout, and a text without words fails
 * whichever test is running.
 */
#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/drop_manager.h"
#include "battle/local_battle.h"
#include "battle/objects/creation/creation.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/objects/tribe/talent_logic.h"
#include "battle/world/obj_range.h"
#include "battle/world/scene_objects/obj_altar.h"
#include "battle/world/scene_objects/obj_scene_item.h"
#include "config/rows/scene_item_id.h"
#include "config/tables/tab_altar_drop_data.h"
#include "config/tables/tab_impact.h"
#include "config/tables/table_manager.h"
#include "event/event_define.h"
#include "event/listening.h"
#include "support/game_data.h"

#include <gtest/gtest.h>
#include <map>
#include <set>

namespace client {
namespace {

// What the game's own battles give.
class LootTest : public testing::Test {
protected:
    // The ids follow one another with the two battles for shells last, so a loop can run from
    // CASUAL to TEAMS_FOR_SHELLS and tell them apart with >= SHELLS.
    static constexpr int32_t CASUAL = 11, SINKING_SUN = 14, SHELLS = 16, TEAMS_FOR_SHELLS = 17;

    LootTest() { m_Listening.To<&LootTest::OnNews>(CCEventDefine::ShowBattleEventTip, this); }

    void Fight(int32_t copySceneId, int32_t playerCount) {
        // emplace destroys a battle that is still there before it builds the new one, so two never
        // share the managers.
        m_Battle.emplace(LocalBattleInfo{
            .CopySceneId = copySceneId, .PlayerCount = playerCount, .Seed = 3, .HasPlayer = true});
    }
    void RunSeconds(int32_t seconds) {
        // Fifteen turns make about a second, as one takes 0.066 s.
        for (int32_t turn = 0; turn < seconds * 15; ++turn)
            m_Battle->RunTurn();
    }
    static int32_t ShellsOf(const Obj_Tribe& tribe) {
        return tribe.GetSceneItemResNumById(SceneItemId::SHELL_MONEY);
    }

    // Declared before the battle, so the data is there first and goes last.
    GameData m_Data;
    std::optional<LocalBattle> m_Battle;
    int32_t m_NewsCount = 0;

private:
    void OnNews(const Events::BattleEvent& news) {
        EXPECT_EQ(news.Text.find("Invalid"), std::string::npos) << "it has no words";
        ++m_NewsCount;
    }

    // As the last member it is destroyed first, so news from a battle that is being taken down no
    // longer reaches the fixture.
    Listening m_Listening;
};

TEST_F(LootTest, ShellsFlyToWhoStruckAndScatterFromWhoLostThem) {
    Fight(SHELLS, 2);
    RunSeconds(5);
    std::vector<Obj_Tribe*> tribes;
    for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
        tribes.push_back(tribe);
    Obj_Tribe &struck = *tribes.at(0), &striker = *tribes.at(1);
    // The striker stands 9000 away, too far to pick anything up by chance: what he gains has to
    // fly to him.
    const MyInt3 place = struck.Position(), aside = place + MyInt3(9000, 0, 0);
    const int32_t before = ShellsOf(struck), strikersBefore = ShellsOf(striker);
    // The first four name the striker and are his. The twelve after them name nobody and scatter,
    // so that the struck, though he stays on the spot, gets back no more than 3.
    CombatUtil::CreateMixCoin(struck, 4, MixCoins::FromSettings(), SummonSlotType::DEFAULT, striker.ObjID());
    CombatUtil::CreateMixCoin(struck, 12, MixCoins::FromSettings());
    // Both are put back before each turn, so their own steps can't change who is near the shells.
    for (int32_t turn = 0; turn < 30; ++turn) {
        struck.SetPosition(place);
        striker.SetPosition(aside);
        m_Battle->RunTurn();
    }
    EXPECT_EQ(ShellsOf(striker), strikersBefore + 4);
    EXPECT_LE(ShellsOf(struck), before + 3);
}

TEST_F(LootTest, ShellsAreAnybodysOnceWhoStruckHasFallen) {
    Fight(SHELLS, 2);
    RunSeconds(5);
    Obj_Tribe &struck = *ObjManager::Instance().MainPlayer(), *striker = nullptr;
    for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
        striker = tribe != &struck ? tribe : striker;
    const MyInt3 place = struck.Position();
    CombatUtil::CreateMixCoin(struck, 1, MixCoins::FromSettings(), SummonSlotType::DEFAULT, striker->ObjID());
    striker->KillSelf();
    // Twenty seconds in which the struck is held 10000 away: he can't pick the shell up early, and
    // the striker has time to revive.
    for (int32_t turn = 0; turn < 15 * 20; ++turn) {
        struck.SetPosition(place + MyInt3(10000, 0, 0));
        m_Battle->RunTurn();
    }
    ASSERT_FALSE(striker->IsDie());
    const int32_t before = ShellsOf(struck);
    for (int32_t turn = 0; turn < 60; ++turn) { // his people walk over them
        // The offset along z falls by 100 a turn, from 3000 to 3000 - 59 x 100 = -2900, so he
        // crosses the place of the shell at turn 30. He is placed by the unit's position of that
        // very turn, even if it moves.
        for (const Obj_Summoned* unit : ObjRange<Obj_Summoned>())
            if (unit->KillerObjId() == striker->ObjID())
                struck.SetPosition(unit->Position() + MyInt3(0, 0, 3000 - turn * 100));
        m_Battle->RunTurn();
    }
    EXPECT_GT(ShellsOf(struck), before);
}

TEST_F(LootTest, ShellsAreOnlyWhereTheyWin) {
    for (int32_t battle = CASUAL; battle <= TEAMS_FOR_SHELLS; ++battle) {
        m_Battle.reset();
        Fight(battle, 24);
        RunSeconds(150); // in which every kind of beast falls
        int32_t gained = 0;
        for (const PlayerCombatData* player :
             CombatManager::Instance().PlayerCombatDataContainer().PlayerCombatDataList())
            if (const int32_t* count = player->GotResDataDict.Find(SceneItemId::SHELL_MONEY))
                gained += *count;
        // Checked in both directions: battles 11 to 15 must give no shells at all, 16 and 17 must
        // give some and have some lying about.
        EXPECT_EQ(gained > 0, battle >= SHELLS) << battle;
        EXPECT_EQ(ObjManager::Instance().GetSceneItemNum(SceneItemId::SHELL_MONEY) > 0, battle >= SHELLS)
            << battle;
    }
}

// Meat that nobody fetches keeps neither flint away nor, where the sun sinks, more of it.
TEST_F(LootTest, TheGroundGivesToTheEnd) {
    const struct {
        int32_t battle, itemId, littered, from, to;
    } cases[] = {{CASUAL, SceneItemId::FLINT, 150, 60, 90}, {SINKING_SUN, SceneItemId::MEAT, 0, 150, 210}};
    for (const auto& each : cases) {
        m_Battle.reset();
        Fight(each.battle, 24);
        // The litter is there before the first turn, in a far corner. For the second case the
        // count is 0 and nothing is laid out.
        for (int32_t i = 0; i < each.littered; ++i)
            CombatUtil::CreateDelayResource(SceneItemId::MEAT, -1, -60000, -60000, MyFactor::zero,
                                            MyFactor::zero, 0);
        RunSeconds(each.from);
        std::set<int32_t> known;
        // Counts only what it hasn't seen before, as insert tells whether the id is new. It stands
        // last in the condition, so things of another kind or with an owner don't get into the
        // set.
        const auto look = [&] {
            int32_t count = 0;
            for (const Obj_SceneItem* item : ObjRange<Obj_SceneItem>())
                count += item->BaseAttrID() == each.itemId && item->OwnerObjID() == -1 &&
                         known.insert(item->ObjID()).second;
            return count;
        };
        // Only fills the set. What lies there already hasn't grown during the time that is
        // watched.
        look();
        int32_t grown = 0;
        // Looking every second catches things that are soon picked up again; a single look at the
        // end would miss them.
        for (int32_t second = each.from; second < each.to; ++second) {
            RunSeconds(1);
            grown += look();
        }
        EXPECT_GT(grown, 10) << each.battle;
    }
}

// The band opens one offer again and again, as long as it may, and each time has something of it.
TEST_F(LootTest, NoAltarTakesItsPriceForNothing) {
    Fight(CASUAL, 8);
    RunSeconds(5);
    Obj_Tribe& tribe = *ObjManager::Instance().MainPlayer(); // who carries five weapons
    TalentLogic& weapons = *tribe.ObjTalentLogic();
    const auto sum = [&] { // of all that a gift can change
        int64_t total = 0;
        for (const EnumMember& attr : EnumMembers<AttrType>())
            if (static_cast<AttrType>(attr.value) < AttrType::HP) // which rises by itself
                total += tribe.GetAttrValue(static_cast<AttrType>(attr.value)).Value();
        // Each unlocked slot adds 1, so a gift that only unlocks something changes the sum too.
        for (const auto& [slot, isUnlocked] : weapons.WeaponTalentLockFlagDic())
            total += isUnlocked;
        return total;
    };
    tribe.AddMeatLimit(25, AttrDataType::BUFF); // at its own fire
    std::map<int32_t, const Obj_Altar*> altars; // by what they offer, those without a colour first
    // The id of the offer is the key, so of several altars with the same offer one is kept.
    for (const Obj_Altar* altar : ObjRange<Obj_Altar>())
        altars[altar->DropData()->Id] = altar;
    EXPECT_GT(altars.size(), 4u);
    for (const auto& [id, altar] : altars) {
        const Tab_AltarDropData& offer = *altar->DropData();
        if (offer.AltarColor != 0) { // which works with its weapon only
            weapons.UnlockSubWeaponTalent(static_cast<TalentSlot>(offer.AltarColor));
            weapons.EquipTalentCardData(static_cast<TalentSlot>(offer.AltarColor));
        }
        int32_t gifts = 0;
        // Ends only by the break: when the altar refuses, or after 20 gifts. The price is handed
        // out anew before each question, so that an empty purse isn't what stops him.
        for (bool isHave = false, isOverLimit = false;; ++gifts) {
            tribe.ChangeSceneItemResNum(offer.RequireResType, 20, ChangeSceneItemSource::Eat);
            if (gifts == 20 || !altar->CheckCanOpen(&tribe, isHave, isOverLimit))
                break;
            const int64_t before = sum();
            for (const DropResult& gift : DropManager::Instance().GetDropResultByDropListId(offer.DropListId))
                CombatUtil::GiveBuff(tribe, gift.resultId);
            m_Battle->RunTurn();
            const int64_t after = sum();
            EXPECT_NE(after, before) << id << " for the " << gifts + 1 << "th time";
            if (offer.AltarColor == 0)
                continue;
            // Putting the same card on again must neither add the gift a second time nor lose it.
            weapons.EquipTalentCardData(static_cast<TalentSlot>(offer.AltarColor)); // when it is found again
            m_Battle->RunTurn();
            EXPECT_EQ(sum(), after) << id << " for the " << gifts + 1 << "th time";
        }
        // An offer has to be open at least once, and its limit has to close it before the
        // twentieth gift.
        EXPECT_GT(gifts, 0) << id;
        EXPECT_LT(gifts, 20) << id;
    }
}

TEST_F(LootTest, RemainsTellOfWhatOneHasOfThem) {
    Fight(CASUAL, 8);
    RunSeconds(5);
    int32_t kinds = 0;
    for (const auto& [id, rows] : TableManager::GetImpact()) {
        const Tab_Impact& gift = *rows[0];
        // Leaves out what can't be picked from the dead and what has no tip to show, since no news
        // is due for either.
        if (!gift.DeadCanBePick || gift.StartTipId == -1)
            continue;
        ++kinds;
        m_NewsCount = 0;
        // With a limit of 3, four are dropped and three pieces of news expected: the one beyond
        // the limit has to stay silent.
        for (int32_t i = 0; i <= gift.MaxOverlayCount; ++i) // one too many
            CombatUtil::DropItemToTribe(*ObjManager::Instance().MainPlayer(), {}, {gift.ImpactID}, 0, false);
        EXPECT_EQ(m_NewsCount, gift.MaxOverlayCount) << id;
    }
    // Without this, a filter that let nothing through would pass the test with nothing checked.
    EXPECT_GT(kinds, 1);
}

} // namespace
} // namespace client
