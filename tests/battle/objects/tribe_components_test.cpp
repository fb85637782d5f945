/*
 * Tests three parts of a tribe one by one: the memory that repeats failed commands, the store of
 * picked up items and the camp. Each is driven directly, by its own Tick or by calls that change
 * it, with times and table rows chosen so that the limits fall between two steps. BusyTribe stands
 * in for a tribe that can refuse commands, and the other two tests use one from the fixture.
 */
#include "battle/objects/tribe/campsite_logic.h"
#include "battle/objects/tribe/memory_logic.h"
#include "battle/objects/tribe/pick_item_logic.h"
#include "support/tribe_fixture.h"

namespace client {
namespace {

class TribeComponentsTest : public TribeFixture {};

// Does what it is told in no or in every turn.
struct BusyTribe : Obj_Tribe {
    void MoveToDirection(MyInt3) override { Try("move", MemoryCmdType::MCT_MOVE_START); }
    bool AimSkillTargetStart(SkillIndex, MyInt3) override { return Try("aim", MemoryCmdType::MCT_SKILL_AIM); }
    bool UseSkill(SkillIndex, MyInt3) override { return Try("use", MemoryCmdType::MCT_SKILL_USE); }
    // Notes the attempt, then leaves the command in the memory if it failed or takes it out if it
    // succeeded. The memory calls back into this while it processes its commands, so its content
    // changes during a tick.
    bool Try(const char* what, MemoryCmdType type) {
        tried += std::string(what) + " ";
        if (isBusy)
            memory.AddMemoryCmd(type, MyInt3::forward);
        else
            memory.RemoveMemoryCmd(type);
        return !isBusy;
    }
    // Empties the record while returning it, so each call shows only what was tried since the last
    // one.
    std::string TriedIn(uint32_t milliseconds) {
        memory.TickProcessCmd(milliseconds);
        return std::exchange(tried, {});
    }
    MemoryLogic& memory = *PooledTool::Create<MemoryLogic>();
    std::string tried;
    bool isBusy = true;
};

TEST_F(TribeComponentsTest, WhatCouldNotBeDoneIsTriedAgain) {
    GlobalSettings settings;
    // A command may wait for 200 ms, which is two of the ticks of 100 below.
    settings.MaxOperateMemoryTime = 200;
    GlobalConfig::Use(settings);
    auto& tribe = *PooledTool::Create<BusyTribe>();
    tribe.memory.Init(&tribe);
    // All three fail and are thus remembered. The record is cleared afterwards, so that only the
    // repeated attempts are compared. These come as move, aim, use, whatever the order in which
    // they were given.
    tribe.UseSkill(SkillIndex::SI_DODGE, MyInt3::forward);
    tribe.AimSkillTargetStart(SkillIndex::SI_DODGE, MyInt3::forward);
    tribe.MoveToDirection(MyInt3::forward);
    tribe.tried.clear();
    EXPECT_EQ(tribe.TriedIn(100), "move aim use ");
    tribe.AimSkillTargetStart(SkillIndex::SI_DODGE, MyInt3::forward); // the player wants it again
    // The first "aim" is the direct call above, the rest comes from the tick. That call starts the
    // waiting time of the aim anew, whereas a failed repetition doesn't, although it adds the
    // command again too.
    EXPECT_EQ(tribe.TriedIn(100), "aim move aim use ");
    EXPECT_EQ(tribe.TriedIn(100), "move aim "); // the use waited too long
    // The aim was renewed at 100 ms, so it was still tried at 300 and is dropped at 400. The move
    // has no such limit here.
    EXPECT_EQ(tribe.TriedIn(100), "move ");
    tribe.isBusy = false;
    // The move succeeds now and removes itself, which leaves nothing for the next tick.
    EXPECT_EQ(tribe.TriedIn(100), "move ");
    EXPECT_EQ(tribe.TriedIn(100), "");
}

TEST_F(TribeComponentsTest, ATribeCarriesMeatUpToItsLimit) {
    SetTableRows("ObjSceneItemBaseAttr", {{{"Id", "3"}, {"ResType", "6"}, {"ResValue", "2"}},
                                          {{"Id", "4"}, {"ResType", "5"}, {"ResValue", "10"}}});
    Obj_Tribe& tribe = MakeTribe();
    PickItemLogic& items = *tribe.ObjPickItemLogic();
    tribe.ObjAttrLogic()->SetMeatLimit(10);
    // Eight pieces worth 2 each make 16, over the limit of 10, though there are only eight. The
    // number of pieces has the same limit: 8 + 5 stops at 10, and five more change nothing.
    items.AddSceneItem(3, 8, ChangeSceneItemSource::Eat);
    EXPECT_TRUE(items.IsMeatFull()); // by what it is worth
    items.AddSceneItem(3, 5, ChangeSceneItemSource::Eat);
    items.AddSceneItem(3, 5, ChangeSceneItemSource::Eat);
    EXPECT_EQ(items.GetSceneItemNumById(3), 10);
    // Taking away more than there is stops at zero instead of leaving a debt.
    items.AddSceneItem(3, -30, ChangeSceneItemSource::Poison);
    EXPECT_EQ(items.GetSceneItemNumById(3), 0);
    EXPECT_EQ(items.GetHungerPercent(), 0.0f);

    tribe.SetAttrValue(AttrType::SUNMEATADDPERCENT, 1, AttrDataType::BUFF, true); // not a percentage here
    // The attribute of 1 adds the whole amount once more: 3 pieces become 6, and at 10 each they
    // bring 60 coins.
    items.AddSceneItem(4, 3, ChangeSceneItemSource::Sunshine);
    EXPECT_EQ(items.GetSceneItemNumById(4), 6);
    EXPECT_EQ(tribe.CurCoinNum(), 60);
}

TEST_F(TribeComponentsTest, ACampIsBuiltStandsAndIsStruck) {
    SetTableRows("CampsiteConfig", {{{"Id", "1"},
                                     {"BuildingTime", "300"},
                                     {"DestroyTime", "200"},
                                     {"MinBreakTime", "150"},
                                     {"ImpactId", "-1"},
                                     {"StunImpactId", "-1"}}});
    SetTableRows("Impact", {});
    Obj_Tribe& tribe = MakeTribe(5, 3);
    CampsiteLogic& camp = *tribe.ObjCampsiteLogic();
    camp.BeginCampsite();
    EXPECT_TRUE(tribe.IsOnCampsite());
    EXPECT_EQ(tribe.Radius(), 3);
    // The camp needs 300 ms to be built and can't be broken off before 150. So at 100 it refuses,
    // at 200 it is still being built, and at 300 it stands.
    camp.Tick(100);
    EXPECT_FALSE(camp.EndCampsite(true, false)); // too early
    camp.Tick(100);
    EXPECT_FALSE(camp.IsIdle());
    camp.Tick(100);
    EXPECT_TRUE(camp.IsIdle());
    EXPECT_TRUE(camp.EndCampsite(true, false));
    // It is already being struck, so a second order to end it is refused.
    EXPECT_FALSE(camp.EndCampsite(false, true));
    camp.Tick(100);
    // Halfway through the 200 ms of striking, a new camp can't begin, and the striking goes on.
    camp.BeginCampsite();
    EXPECT_TRUE(camp.IsDestroy());
    // Asking for a newcomer's place must not keep the tribe in the shape of the camp. Once the
    // camp is gone the radius falls from 3 to that of an ordinary band of three.
    tribe.GetNewBornMerRandomAbsorbedPosition({}, {}); // somebody joins before it is gone
    camp.Tick(100);
    EXPECT_FALSE(tribe.IsOnCampsite());
    EXPECT_LT(tribe.Radius(), 2);
}

} // namespace
} // namespace client
