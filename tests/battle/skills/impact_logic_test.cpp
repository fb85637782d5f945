/*
 * Tests how a tribe takes on impacts, runs them and lets them go. Receiving one first settles
 * whether it is refused, merged with one of its kind or added to the list, and the turns then
 * activate and end what was added. Table rows set the rules, Running shows which impacts are
 * alive, and the lines written by the scripts show when their stages were reached. A turn lasts 66
 * ms, which all the expected times are built on.
 */
#include "battle/skills/impact_fixture.h"
#include "event/event_define.h"

namespace client {
namespace {

class ImpactLogicTest : public ImpactTest {
protected:
    // Ids come in the order of the list and without anything between them, so this works for ids
    // of one digit. Impacts that are fading out are still in the list and have to be left out.
    static std::string Running(const Obj_Tribe& tribe) {
        std::string ids;
        for (const ImpactAction* impact : tribe.ObjImpactLogic()->ImpactList())
            if (!impact->IsImpactFadeOut())
                ids += std::to_string(impact->GetImpactInfoId());
        return ids;
    }
};

TEST_F(ImpactLogicTest, ItsRowSaysHowManyOfAKindRun) {
    // Five are received each time. A limit of 0 means none, while -1 and 1 both keep a single one;
    // what differs is how a second one affects it, as the next test shows.
    const struct {
        const char* most;
        const char* running;
    } cases[] = {{"-1", "1"}, {"1", "1"}, {"3", "111"}, {"0", "11111"}};
    for (const auto& each : cases) {
        SetImpacts({{{"MaxOverlayCount", each.most}}});
        Obj_Tribe& tribe = MakeTribeAt(0, 0, TeamType::ONE);
        for (int32_t i = 0; i < 5; ++i)
            Receive(tribe);
        EXPECT_EQ(Running(tribe), each.running) << each.most;
    }
}

TEST_F(ImpactLogicTest, AnotherOfItsKindProlongsOrRenewsIt) {
    // Ten turns leave each of them 340 of its 1000 ms. Another one then renews the first, adds its
    // 200 to the second, which allows that, and leaves the time of the third alone but activates
    // it at once.
    SetImpacts({{{"MaxOverlayCount", "1"}, {"ContinueTime", "1000"}},
                {{"MaxOverlayCount", "1"}, {"ContinueTime", "1000"}, {"CanAddTime", "1"}},
                {{"MaxOverlayCount", "-1"}, {"ContinueTime", "1000"}, {"ImmediateActive", "1"}}});
    Obj_Tribe& tribe = MakeTribeAt(0, 0, TeamType::ONE);
    for (int32_t id : {1, 2, 3})
        Receive(tribe, id);
    Turns(10);
    // Throws away what the first ten turns wrote, so that only the second round is compared.
    TakeLines();
    for (int32_t id : {1, 2, 3})
        Receive(tribe, id, 200);
    const ImpactLogic& impacts = *tribe.ObjImpactLogic();
    EXPECT_EQ(impacts.GetImpactRemainTime(1), 1000); // never more than it had at first
    EXPECT_EQ(impacts.GetImpactRemainTime(2), 1000 - 660 + 200);
    EXPECT_EQ(impacts.GetImpactRemainTime(3), 1000 - 660);
    EXPECT_EQ(TakeLines(), "Activate 3\n");
}

TEST_F(ImpactLogicTest, OneThatHasJustEndedBeginsAnew) {
    SetImpacts({{{"ContinueTime", "1000"}, {"CanAddTime", "1"}}});
    Obj_Tribe& tribe = MakeTribeAt(0, 0, TeamType::ONE);
    Receive(tribe);
    // The stopped impact stays in the list until the next turn. The new one must not be merged
    // into it, or it would vanish with it. After one turn it therefore has its own full time less
    // 66.
    tribe.StopImpactById(1);
    Receive(tribe);
    Turns(1);
    EXPECT_EQ(Running(tribe), "1");
    EXPECT_EQ(tribe.ObjImpactLogic()->GetImpactRemainTime(1), 1000 - 66);
}

TEST_F(ImpactLogicTest, TheStrongerImpactStays) {
    // The columns are priorities, but the result lists ids. The higher number wins, whether it
    // came first or second. Equal ones run side by side, and -1 takes no part in the contest.
    const struct {
        const char* former;
        const char* latter;
        const char* running;
    } cases[] = {{"2", "5", "2"}, {"5", "5", "12"}, {"-1", "5", "12"}, {"7", "5", "1"}, {"7", "-1", "12"}};
    for (const auto& each : cases) {
        SetImpacts({{{"MutexPriority", each.former}}, {{"MutexPriority", each.latter}}});
        Obj_Tribe& tribe = MakeTribeAt(0, 0, TeamType::ONE);
        Receive(tribe, 1);
        Receive(tribe, 2);
        EXPECT_EQ(Running(tribe), each.running) << each.former << " then " << each.latter;
    }
}

TEST_F(ImpactLogicTest, ImmunityIsForAllTheNamedGroupsTogether) {
    // Groups are bits, and an impact is refused only if it has all the bits that the tribe
    // ignores. 6 contains 4, so the first is refused, while 2 doesn't. With 5 ignored, 6 lacks the
    // 1 and is let in, which puts it after the other: "21".
    SetImpacts({{{"GroupId", "6"}}, {{"GroupId", "2"}}});
    Obj_Tribe& tribe = MakeTribeAt(0, 0, TeamType::ONE);
    SetAttr(tribe, AttrType::IGNOREBUFFGROUP, 4);
    Receive(tribe, 1);
    Receive(tribe, 2);
    SetAttr(tribe, AttrType::IGNOREBUFFGROUP, 5);
    Receive(tribe, 1);
    EXPECT_EQ(Running(tribe), "21");
}

// All clients must draw alike, also when one lacks the row.
TEST_F(ImpactLogicTest, EveryAttemptButAnImmuneOnesDrawsOnce) {
    SetImpacts({{{"SuccessPercent", "300"}, {"GroupId", "1"}}});
    Obj_Tribe& tribe = MakeTribeAt(0, 0, TeamType::ONE);
    SeedRandom& random = *Singleton<SeedRandom>::GetInstance();
    SeedRandom expected;
    // A second generator with the same seed predicts every draw. In each round the first draw
    // decides on impact 1, and the second stands for impact 99, which has no row but must use up a
    // number all the same.
    random.SetSeed(7);
    expected.SetSeed(7);
    size_t successes = 0;
    for (int32_t i = 0; i < 100; ++i) {
        successes += expected.Range(MyFactor::zero, MyFactor(1000, 1)) <= MyFactor(300, 1);
        expected.Range(MyFactor::zero, MyFactor(1000, 1));
        Receive(tribe, 1);
        Receive(tribe, 99);
    }
    EXPECT_EQ(Running(tribe).size(), successes);
    SetAttr(tribe, AttrType::IGNOREBUFFGROUP, 1);
    Receive(tribe, 1);
    // The immune attempt above must not have drawn. If the two generators had drawn a different
    // number of times, their next numbers would no longer agree.
    EXPECT_EQ(random.Range(0, 1000000), expected.Range(0, 1000000));
}

TEST_F(ImpactLogicTest, TheKillerIsOfferedWhatCanBeTransferred) {
    // The list is kept by the impacts' own ids, not by those they turn into, and holds the time
    // each has left. The second has no TransferId and is missing. The third lasts for ever and is
    // listed with 0.
    SetImpacts({{{"TransferId", "2"}, {"ContinueTime", "1000"}}, {}, {{"TransferId", "1"}}});
    Obj_Tribe& tribe = MakeTribeAt(0, 0, TeamType::ONE);
    for (int32_t id : {1, 2})
        Receive(tribe, id);
    Turns(5);
    Receive(tribe, 3); // doesn't work yet
    const OrderedMap<int32_t, int32_t>& list = tribe.ObjImpactLogic()->GetTransferImpactList();
    // Stops the test here if the list is wrong, as the lines below use what Find returns without
    // asking.
    ASSERT_EQ(list.Size(), 2u);
    EXPECT_EQ(*list.Find(1), 1000 - 330);
    EXPECT_EQ(*list.Find(3), 0);
}

TEST_F(ImpactLogicTest, ItsTimesSayWhenItWorksAndEnds) {
    // In which turns it activates, and in which it is gone.
    const struct {
        // A time is over in the first turn that reaches it: 15 x 66 = 990 is short of 1000, so the
        // end comes in turn 16. A delay comes on top of the duration: 200 is reached in turn 4,
        // and 200 + 500 in turn 11.
        TableCells row;
        // Intervals are counted from when an activation was due, not from the turn it happened in.
        // After the first at 66 ms they are due at 166, 266, 366 and so on, hence turns 3, 5 and
        // 6. The last, due at 666, falls in turn 11 and still happens although the impact ends
        // there.
        std::vector<int> activations;
        // -1 stands for no end within the 40 turns. IsForever outweighs a duration, and an impact
        // that works once is gone the turn after.
        int end;
    } cases[] = {
        {{{"ContinueTime", "1000"}}, {1}, 16},
        {{{"ContinueTime", "500"}, {"DelayTime", "200"}}, {4}, 11},
        {{{"ContinueTime", "700"}, {"IsIntervaled", "1"}, {"IntervalTime", "100"}},
         {1, 3, 5, 6, 8, 9, 11},
         11},
        {{{"ContinueTime", "-1"}}, {1}, -1},
        {{{"ContinueTime", "100"}, {"IsForever", "1"}}, {1}, -1},
        {{{"ContinueTime", "-1"}, {"IsAffectOnce", "1"}}, {1}, 2},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        SetImpacts({each.row});
        Obj_Tribe& tribe = MakeTribeAt(0, 0, TeamType::ONE);
        Receive(tribe);
        // Starting belongs to receiving and doesn't wait for a turn.
        EXPECT_EQ(TakeLines(), "Start 1\n");
        std::vector<int> activations;
        int end = -1;
        for (int turn = 1; turn <= 40; ++turn) {
            Turns(1);
            const std::string lines = TakeLines();
            if (lines.find("Activate") != std::string::npos)
                activations.push_back(turn);
            if (lines.find("FadeOut") != std::string::npos)
                end = turn;
            // From the very turn in which it fades out, the tribe no longer has it.
            EXPECT_EQ(tribe.HasImpact(1, false), end == -1);
        }
        EXPECT_EQ(activations, each.activations);
        EXPECT_EQ(end, each.end);
    }
}

TEST_F(ImpactLogicTest, AnImpactThatNeverWorkedEndsInSilence) {
    SetImpacts({{{"DelayTime", "1000"}}});
    Obj_Tribe& tribe = MakeTribeAt(0, 0, TeamType::ONE);
    Receive(tribe);
    // The delay of 1000 ms hasn't passed, so there is nothing to undo and FadeOut is not called.
    tribe.StopImpactById(1);
    Turns(1);
    EXPECT_EQ(TakeLines(), "Start 1\n");
    EXPECT_FALSE(tribe.HasImpact(1, false));
}

TEST_F(ImpactLogicTest, ItEndsWithWhoAppliedIt) {
    // This rule ties the impact to the life of its sender. It would otherwise last for ever, and
    // it goes in the turn after the sender's death.
    SetImpacts({{{"FadeOutRule", "1"}}});
    Obj_Tribe& sender = MakeTribeAt(5, 0, TeamType::TWO);
    Obj_Tribe& tribe = MakeTribeAt(0, 0, TeamType::ONE);
    tribe.ReceiveImpact(From(&sender), false);
    Turns(5);
    EXPECT_TRUE(tribe.HasImpact(1, false));
    sender.ObjAttrLogic()->UpdateHp(0);
    Turns(1);
    EXPECT_FALSE(tribe.HasImpact(1, false));
}

TEST_F(ImpactLogicTest, OneOfSeveralFlagsIsEnough) {
    SetImpacts({{}, {}});
    Obj_Tribe& tribe = MakeTribeAt(0, 0, TeamType::ONE);
    for (int32_t id : {1, 2})
        Receive(tribe, id);
    Turns(1);
    ImpactAction& first = *tribe.ObjImpactLogic()->GetImpactById(1);
    ImpactAction& second = *tribe.ObjImpactLogic()->GetImpactById(2);
    // Both impacts set the same flag and one withdraws it. The tribe must keep the effect until
    // the last of them has let go, so a single yes or no per flag would not do.
    for (ImpactFlag flag : {ImpactFlag::DISABLE_MOVE, ImpactFlag::IMMUNE}) {
        first.Set(flag, true);
        second.Set(flag, true);
        first.Set(flag, false);
    }
    EXPECT_TRUE(tribe.IsImmune());
    EXPECT_FALSE(tribe.IsEnableMove());
    second.Set(ImpactFlag::IMMUNE, false);
    second.Set(ImpactFlag::DISABLE_MOVE, false);
    EXPECT_FALSE(tribe.IsImmune());
    EXPECT_TRUE(tribe.IsEnableMove());
}

TEST_F(ImpactLogicTest, WhatEndsTakesOnlyItsOwnAway) {
    SetImpacts({{}, {}});
    Obj_Tribe& tribe = MakeTribeAt(0, 0, TeamType::ONE);
    tribe.SetMagnetRange(MyFactor(3));
    for (int32_t id : {1, 2})
        Receive(tribe, id);
    Turns(1);
    ImpactAction& stun = *tribe.ObjImpactLogic()->GetImpactById(1);
    stun.Set(ImpactFlag::DISABLE_USE_SKILL, true);
    tribe.ObjImpactLogic()->GetImpactById(2)->Set(ImpactFlag::DISABLE_USE_SKILL_EXCEPT_ATK, true);
    // The two flags are separate: the first forbids all skills, the second leaves attacks. Once
    // the first is taken back, skills count as enabled again, but the milder ban of the other
    // impact remains.
    EXPECT_FALSE(tribe.IsEnableUseSkill());
    stun.Set(ImpactFlag::DISABLE_USE_SKILL, false);
    EXPECT_TRUE(tribe.IsEnableUseSkill());
    EXPECT_TRUE(tribe.IsDisableUseSkillExceptAtk());
    // The impact's range replaces the tribe's own for a while. Ending it brings back the 3 set
    // above, not the 0 passed here.
    stun.SetMagnet(true, 5);
    stun.SetMagnet(false, 0);
    EXPECT_EQ(tribe.MagnetRange(), MyFactor(3));
}

TEST_F(ImpactLogicTest, AScriptHearsTheEventsItAskedFor) {
    // This replaces the default script, so no stages are written. The script registers for events
    // as it starts and is then asked, for each by name, whose events it wants to hear.
    LoadScripts(R"(
Buff = {}
function Buff.OnImpactStart(impact)
    impact:ScriptRegisterEvent("ImpactImmune")
    impact:ScriptRegisterEvent("CombatAddHp")
end
function Buff.OnInitEventData(impact, name)
    impact:ScriptSetTargetType(name, name == "CombatAddHp" and 3 or 1)
end
function Buff.OnEventAction(impact, name, ...) Write(table.concat({name, ...}, " ")) end
function Buff.OnImpactHitEnemy(impact, sum) Write("hits " .. sum) end
)");
    SetImpacts({{}});
    Obj_Tribe& sender = MakeTribeAt(5, 0, TeamType::TWO);
    Obj_Tribe& tribe = MakeTribeAt(0, 0, TeamType::ONE);
    tribe.ReceiveImpact(From(&sender), false);
    const auto tellAll = [&] {
        // Each event is sent for both tribes, the sender first, with 2 hit points for the sender
        // and 1 for the owner. The script wants the sender's healing and its owner's immunity, so
        // it writes one line for each, and their order shows that the second came from the owner.
        for (const Obj_Tribe* each : {&sender, &tribe}) {
            CCEventDefine::ImpactImmune.Dispatch(each->ObjID());
            CCEventDefine::CombatAddHp.Dispatch({.NpcObjId = each->ObjID(), .Hp = each == &tribe ? 1 : 2});
        }
    };
    tellAll();
    EXPECT_EQ(TakeLines(), "CombatAddHp 2\nImpactImmune\n");
    // The script is told the sum so far, not the single count.
    tribe.ObjImpactLogic()->OnImpactHitEnemy(2);
    tribe.ObjImpactLogic()->OnImpactHitEnemy(2);
    EXPECT_EQ(TakeLines(), "hits 2\nhits 4\n");
    // An impact that is gone must no longer be called by events it had registered for.
    tribe.StopImpactById(1);
    Turns(1);
    tellAll();
    EXPECT_EQ(TakeLines(), "");
}

} // namespace
} // namespace client
