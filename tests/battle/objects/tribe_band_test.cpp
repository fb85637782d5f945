/*
 * Checks how a tribe's list of mercenaries keeps step with its hit points, at 100 for each
 * mercenary. Most tests set the total through the tribe's AttrLogic and then read the ids back
 * with Ids, so a change of hit points is expected to add or remove mercenaries within the same
 * call. Losses and deaths are told by events, which the fixture adds up in m_Heard. Those who are
 * left behind return only as the ObjManager ticks.
 */
#include "event/listening.h"
#include "support/tribe_fixture.h"

namespace client {
namespace {

// Adds up the counts of both events. A loss is told as a negative number, so one mercenary lost
// makes lost -1.
struct Listener {
    void OnLost(uint64_t, int32_t count) { lost += count; }
    void OnDie(uint64_t, int32_t count) { deaths += count; }
    int32_t lost = 0, deaths = 0;
};

class TribeBandTest : public TribeFixture {
protected:
    void SetUp() override {
        TribeFixture::SetUp();
        // Both handlers write to m_Heard by its address. It is declared before m_Listening and
        // therefore destroyed after it.
        m_Listening.To<&Listener::OnLost>(CCEventDefine::CombatAddTotalLostMerNum, &m_Heard);
        m_Listening.To<&Listener::OnDie>(CCEventDefine::CombatAddDieTimes, &m_Heard);
    }
    static std::vector<int32_t> Ids(const Obj_Tribe& tribe) { return tribe.MercenaryIDList(); }

    Listener m_Heard;
    Listening m_Listening;
};

TEST_F(TribeBandTest, TheBandFollowsTheHitPoints) {
    Obj_Tribe& tribe = MakeTribe(5, 3);
    AttrLogic& attrs = *tribe.ObjAttrLogic();
    EXPECT_EQ(Ids(tribe).size(), 3u);
    // The list rounds up: 201 hit points are two whole mercenaries and a third with 1 left, so
    // nobody has gone yet.
    attrs.UpdateHp(201);
    EXPECT_EQ(Ids(tribe).size(), 3u);
    EXPECT_EQ(tribe.GetCurHpMerCount(), 2); // whole ones only
    // At exactly 200 the third one goes. The sum of -1 also shows that the step from 300 to 201
    // told of no loss.
    attrs.UpdateHp(200);
    EXPECT_EQ(Ids(tribe).size(), 2u);
    EXPECT_EQ(m_Heard.lost, -1);
    // More than the band can hold is cut to 5 x 100, and the free places are filled in the same
    // call.
    attrs.UpdateHp(9999);
    EXPECT_EQ(attrs.CurHp(), 500);
    EXPECT_EQ(Ids(tribe).size(), 5u);
    EXPECT_TRUE(tribe.IsMercenaryFull());
}

TEST_F(TribeBandTest, ThoseThatWereHitGoFirst) {
    Obj_Tribe& tribe = MakeTribe(5, 4);
    const std::vector<int32_t> ids = Ids(tribe);
    const int32_t hit[] = {ids[0]};
    // Going from 400 to 200 costs two mercenaries. The one named in MerList goes first, then the
    // last of the list, so the second and third remain in their order.
    tribe.ObjAttrLogic()->UpdateHp(200, {.MerList = hit});
    EXPECT_EQ(Ids(tribe), (std::vector{ids[1], ids[2]}));
}

TEST_F(TribeBandTest, ATribeDiesOnceInEachLife) {
    Obj_Tribe& tribe = MakeTribe(5, 2);
    tribe.ObjAttrLogic()->UpdateHp(0);
    EXPECT_TRUE(tribe.IsDie());
    // The tribe has died within UpdateHp(0). Further calls must neither report a new death nor
    // dispatch the event again.
    EXPECT_FALSE(tribe.OnDie());
    tribe.RemovePassiveMer(-1, {});
    EXPECT_EQ(m_Heard.deaths, 1);
    EXPECT_TRUE(Ids(tribe).empty());
}

TEST_F(TribeBandTest, ABuffRestoresTheBandButNobodyWhoIsEliminated) {
    for (const bool isEliminated : {false, true}) {
        Obj_Tribe& tribe = MakeTribe(5, 3);
        // One restoration of 150 hit points brings back two mercenaries, with 100 and 50. An
        // eliminated tribe has the same buff but stays dead, and SetIsEliminated alone is enough
        // to empty it.
        tribe.SetAttrValue(AttrType::RESTORECOUNT, 1, AttrDataType::BUFF, true);
        tribe.SetAttrValue(AttrType::RESTOREHP, 150, AttrDataType::BUFF, true);
        if (isEliminated)
            tribe.SetIsEliminated(true);
        else
            tribe.ObjAttrLogic()->UpdateHp(0);
        EXPECT_EQ(tribe.IsDie(), isEliminated);
        EXPECT_EQ(Ids(tribe).size(), isEliminated ? 0u : 2u);
    }
}

TEST_F(TribeBandTest, RoomForRedMercenariesGrowsOnlyUpToItsLimit) {
    Obj_Tribe& tribe = MakeTribe(5, 5);
    tribe.ObjAttrLogic()->SetAttrMaxValue(AttrType::REDMERCOUNT, 8, AttrDataType::TOTAL);
    // Each pair is a change and the room after it. A change that would leave the range is dropped
    // whole, not cut: 5 + 4 is over 8 and leaves 5, 5 + 3 gives 8, and 8 - 9 leaves 8. The band
    // itself follows the room each time.
    const std::pair<int32_t, int32_t> changes[] = {{4, 5}, {3, 8}, {1, 8}, {-9, 8}, {-2, 6}};
    for (const auto& [change, count] : changes) {
        tribe.ChangeCurRedMer(change, false);
        EXPECT_EQ(tribe.GetCurRedMerUpperLimit(), count) << change;
        EXPECT_EQ(std::ssize(Ids(tribe)), count);
    }
}

TEST_F(TribeBandTest, WhatThereIsNoRoomForBecomesShield) {
    Obj_Tribe& tribe = MakeTribe(5, 4);
    AttrLogic& attrs = *tribe.ObjAttrLogic();
    tribe.SetAttrValue(AttrType::PERMANENTSHIELDMAX, 120, AttrDataType::BUFF, true);
    // Two mercenaries are worth 200: 100 fill the band from 400 to 500, the other 100 become
    // shield. The second call finds no room at all, and its 200 raise the shield only to the
    // maximum of 120.
    attrs.AddMerHPOnly(2, false);
    EXPECT_EQ(attrs.CurHp(), 500);
    EXPECT_EQ(attrs.CurShieldPercent(), MyFactor(100, 500));
    attrs.AddMerHPOnly(2, false);
    EXPECT_EQ(attrs.CurShieldPercent(), MyFactor(120, 500));
}

TEST_F(TribeBandTest, MercenariesLeftBehindComeBackWithTheirHitPoints) {
    Obj_Tribe& tribe = MakeTribe(5, 3);
    AttrLogic& attrs = *tribe.ObjAttrLogic();
    // With IsLeave the lost mercenary is kept in a list of its own, and four ticks of 66 are
    // enough for it to return with its 100 hit points.
    attrs.UpdateHp(200, {.IsLeave = true});
    EXPECT_EQ(tribe.LeaveMercenaryIDList().size(), 1u);
    EXPECT_EQ(Ids(tribe).size(), 2u);
    for (int i = 0; i < 4; ++i)
        ObjManager::Instance().Tick(66);
    EXPECT_EQ(Ids(tribe).size(), 3u);
    EXPECT_EQ(attrs.CurHp(), 300);
    EXPECT_TRUE(tribe.LeaveMercenaryIDList().empty());

    attrs.UpdateHp(200, {.IsLeave = true});
    attrs.UpdateHp(450); // others took all places, and one of them is hurt
    for (int i = 0; i < 4; ++i)
        ObjManager::Instance().Tick(66);
    EXPECT_EQ(tribe.LeaveMercenaryIDList().size(), 1u);
    EXPECT_EQ(attrs.CurHp(), 450);
    // 350 hit points need four mercenaries, which frees a place. The one who waited takes it and
    // brings its own 100, hence 450 again.
    attrs.UpdateHp(350);
    for (int i = 0; i < 4; ++i)
        ObjManager::Instance().Tick(66);
    EXPECT_EQ(Ids(tribe).size(), 5u);
    EXPECT_EQ(attrs.CurHp(), 450);
}

} // namespace
} // namespace client
