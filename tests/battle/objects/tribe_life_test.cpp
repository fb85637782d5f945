/*
 * Covers what happens to a tribe beyond its band: dying and being revived, the streaks of kills
 * and deaths, the meters of poison and sunshine, and who can see it. The first two run through the
 * fixture's tribes and the ObjManager. For the others, OpenTribe writes protected fields directly,
 * so that each case can start from any state without the battle that would lead to it.
 */
#include "support/tribe_fixture.h"

namespace client {
namespace {

// Shows what a tribe keeps to itself.
struct OpenTribe : Obj_Tribe {
    using Obj_Tribe::OnPoisonSunshineValueChanged;
    // Sets both meters without the rule that one cancels the other, which is what the test is
    // about.
    void SetMeters(int32_t poison, int32_t sunshine) {
        m_nCurPoisonValue = poison;
        m_nCurSunshineValue = sunshine;
    }
    // A grass id of -1 means being in no grass, and the flag for hiding is derived from it so that
    // the two can't disagree. Invisibility is stored the other way round, as being visible.
    void Hide(int32_t objId, TeamType team, int32_t grassId, bool isInvisible) {
        m_ObjID = objId;
        m_TeamType = team;
        m_nGrassId = grassId;
        m_bIsHideInGrass = grassId != -1;
        m_bIsImpactEnableVisible = !isInvisible;
    }
};

class TribeLifeTest : public TribeFixture {
protected:
    // Id and Guid are those of the dead tribe, as the revival has to find that very object. The
    // test goes on using its old reference.
    static Obj_Init_Data ReviveData(const Obj_Tribe& tribe) {
        Obj_Init_Data data;
        data.ObjID = tribe.ObjID();
        data.Guid = tribe.Guid();
        data.BaseAttrID = 1;
        data.ObjType = ObjType::OBJ_OTHER_PLAYER;
        return data;
    }
};

TEST_F(TribeLifeTest, ARevivedTribeHasTheRoomItHad) {
    Obj_Tribe& tribe = MakeTribe(5, 3);
    // The tribe now has room for five red and two yellow mercenaries. It comes back with a single
    // one, but the room of both kinds must outlast the death.
    tribe.ChangeCurYellowMer(2, false);
    tribe.ObjAttrLogic()->UpdateHp(0);
    ObjManager::Instance().RevivePlayer(ReviveData(tribe));
    tribe.UpdateTribeAttr(false, true, 1, 1, false);
    EXPECT_FALSE(tribe.IsDie());
    EXPECT_EQ(tribe.GetCurRedMerUpperLimit(), 5);
    EXPECT_EQ(tribe.GetCurYellowMerUpperLimit(), 2);
    EXPECT_EQ(tribe.MercenaryIDList().size(), 1u);
    // A death in the former life must not prevent one in the new life.
    tribe.ObjAttrLogic()->UpdateHp(0);
    EXPECT_TRUE(tribe.IsDie());
}

TEST_F(TribeLifeTest, StreaksAreToldOneLower) {
    Obj_Tribe& killer = MakeTribe(5, 3);
    killer.SetContineKillCount(3);
    killer.SetContineDieCount(2);
    Obj_Tribe& dead = MakeTribe(5, 3);
    // The killer has to be known before the blow, because the streaks are settled inside
    // UpdateHp(0).
    dead.SetKillerObjId(killer.ObjID());
    dead.SetContineKillCount(4);
    dead.SetCanAddContineDieCount(true);
    dead.ObjAttrLogic()->UpdateHp(0);
    // The 3 set above would be told as 2. The kill makes it 4, told as 3. It also ends the
    // killer's streak of deaths, just as dying ends the victim's streak of kills.
    EXPECT_EQ(killer.ContineKillCount(), 3);
    EXPECT_EQ(killer.ContineDieCount(), 0);
    EXPECT_EQ(dead.ContineKillCount(), 0);
    // This was the first death in a row, and a streak of one is told as 0.
    EXPECT_EQ(dead.ContineDieCount(), 0);
    dead.SetContineDieCount(2);
    EXPECT_EQ(dead.ContineDieCount(), 1);
}

TEST_F(TribeLifeTest, PoisonAndSunshineCancelEachOther) {
    const struct {
        // The result is all poison less all sunshine, old and new: above zero it is left as
        // poison, below zero as sunshine. So 30 + 5 - 15 leaves 20 poison, and 30 against 50
        // leaves 20 sunshine. Equal additions, 20 and 20, leave the 7 as they were.
        int32_t poison, sunshine, addPoison, addSunshine, newPoison, newSunshine;
    } cases[] = {{30, 0, 0, 50, 0, 20}, {0, 15, 40, 0, 25, 0}, {0, 15, 10, 0, 0, 5},
                 {30, 0, 5, 15, 20, 0}, {7, 0, 20, 20, 7, 0},  {0, 0, 3, 1, 2, 0}};
    for (const auto& each : cases) {
        auto& tribe = *PooledTool::Create<OpenTribe>();
        tribe.SetMeters(each.poison, each.sunshine);
        tribe.OnPoisonSunshineValueChanged(each.addPoison, each.addSunshine);
        EXPECT_EQ(tribe.CurPoisonValue(), each.newPoison);
        EXPECT_EQ(tribe.CurSunshineValue(), each.newSunshine);
    }
}

TEST_F(TribeLifeTest, WhoSeesAHiddenTribe) {
    auto& hidden = *PooledTool::Create<OpenTribe>();
    auto& viewer = *PooledTool::Create<OpenTribe>();
    constexpr int32_t NO_GRASS = -1;
    // Members of the team see the tribe in every case. Others see into grass only from the same
    // grass or with a granted view, and the last case shows that such a view doesn't help against
    // invisibility.
    const struct {
        int32_t grass, viewersGrass;
        bool isInvisible, isGranted, isSeen, isSeenByTeam;
    } cases[] = {
        {NO_GRASS, NO_GRASS, false, false, true, true},
        {4, NO_GRASS, false, false, false, true},
        {4, 5, false, false, false, true},
        {4, 4, false, false, true, true},
        {4, NO_GRASS, false, true, true, true},
        {NO_GRASS, NO_GRASS, true, true, false, true},
    };
    for (const auto& each : cases) {
        for (const bool isTeamMember : {false, true}) {
            hidden.Alloc();
            hidden.Hide(70, TeamType::ONE, each.grass, each.isInvisible);
            viewer.Hide(71, isTeamMember ? TeamType::ONE : TeamType::TWO, each.viewersGrass, false);
            // The view is granted to an object id, here the 71 that Hide has just given to the
            // viewer.
            if (each.isGranted)
                hidden.AddViewTime(71, 100);
            EXPECT_EQ(hidden.CanSeeMe(&viewer), isTeamMember ? each.isSeenByTeam : each.isSeen)
                << &each - cases << isTeamMember;
        }
    }
    // The last case has left the tribe invisible, yet it still sees itself. Without a viewer the
    // answer is no.
    EXPECT_TRUE(hidden.CanSeeMe(&hidden));
    EXPECT_FALSE(hidden.CanSeeMe(nullptr));
}

} // namespace
} // namespace client
