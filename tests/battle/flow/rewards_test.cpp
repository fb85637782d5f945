/*
 * Checks that an NPC leaves items when its hit points pass certain shares of the maximum, and
 * another when they run out. The fixture leads each of the two drop lists to an item of its own,
 * so the number of items 71 tells of the steps and that of items 72 of the end. Each case makes a
 * new NPC, brings it to its starting hit points and then dispatches the cut event by hand.
 */
#include "battle/books/combat_data_container.h"
#include "battle/objects/creation/creation.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_npc.h"
#include "event/event_define.h"
#include "support/battle_fixture.h"

namespace client {
namespace {

class RewardsTest : public BattleFixture {
protected:
    RewardsTest() {
        SetTableRows("DropData", {{{"Id", "1"}, {"Candidates001", "1:0,71,1,1"}},
                                  {{"Id", "2"}, {"Candidates001", "1:0,72,1,1"}}});
        SetTableRows("DropList", {{{"Id", "1"}, {"Data01", "1"}, {"Rate01", "100"}},
                                  {{"Id", "2"}, {"Data01", "2"}, {"Rate01", "100"}}});
        SetTableRows("ObjSceneItemBaseAttr", {{{"Id", "71"}}, {{"Id", "72"}}});
    }
};

TEST_F(RewardsTest, AnNpcDropsSomethingAtEachStepAndAtItsEnd) {
    // A quarter of 1000 puts the steps at 750, 500, 250 and 0. From 760 to 240 three are passed,
    // and from 200 to 0 the last one, together with the end.
    SetTableRows("ObjNpcBaseAttr", {{{"Id", "5"},
                                     {"MaxHp", "1000"},
                                     {"DamageEventPercent", "0.25"},
                                     {"DamageEventDropListId", "1"},
                                     {"DeadDropListId", "2"}}});
    Prepare(BattleType::CASUAL);
    const struct {
        int32_t before, after, steps, ends;
    } cases[] = {
        {1000, 700, 1, 0},
        {760, 240, 3, 0},
        {750, 740, 0, 0}, // it stood on the step already
        {200, 0, 1, 1},
    };
    for (const auto& [before, after, steps, ends] : cases) {
        const int32_t npc =
            CombatUtil::CreateNpcById(5, MyFactor::zero, MyFactor::zero, MyFactor::zero, -1, nullptr);
        if (before < 1000)
            ObjManager::Instance().Find<Obj_Npc>(npc)->CutHp(1000 - before, -1);
        // Counted after the preparing cut and compared as differences, so that items from that cut
        // or from earlier cases do not matter.
        const int32_t items = ObjManager::Instance().GetSceneItemNum(71);
        const int32_t lastItems = ObjManager::Instance().GetSceneItemNum(72);
        CCEventDefine::CombatCutHp.Dispatch({.NpcObjId = npc, .Damage = before - after});
        EXPECT_EQ(ObjManager::Instance().GetSceneItemNum(71) - items, steps) << before;
        EXPECT_EQ(ObjManager::Instance().GetSceneItemNum(72) - lastItems, ends) << before;
    }
    EXPECT_EQ(errors.Take(), "");
}

} // namespace
} // namespace client
