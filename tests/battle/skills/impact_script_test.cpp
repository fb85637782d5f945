/*
 * Runs short script orders from an impact's start handler and checks what they do to the tribe
 * that carries the impact, to its sender and to tribes around it. A run loads a script built
 * around the order, lets the tribe receive impact 1 and takes the lines that were written; the
 * test then reads attributes or held impacts. What a run changes stays for the next run of the
 * same test, so their order matters. The last two tests bring whole scripts of their own, for
 * delayed calls and for a pull that works at intervals.
 */
#include "battle/flow/scene_logic_manager.h"
#include "battle/objects/obj_npc.h"
#include "battle/skills/impact_fixture.h"
#include "event/event_define.h"

namespace client {
namespace {

using enum AttrType;

// What scripts order. Tribes have two mercenaries of 100 hit points and room for three more.
class ImpactScriptTest : public ImpactTest {
protected:
    void SetUp() override {
        ImpactTest::SetUp();
        // These are impacts 1, 2 and 3. No script here has a table named Other, so 2 and 3 call no
        // handler, and the success percent of -1 keeps 3 from taking hold.
        SetImpacts({{}, {{"FileName", "Other"}}, {{"FileName", "Other"}, {"SuccessPercent", "-1"}}});
        m_Sender = &MakeTribeAt(5, 0, TeamType::TWO, 2, 3);
        m_Tribe = &MakeTribeAt(0, 0, TeamType::ONE, 2, 3);
    }

    // As the impact 1 of the tribe, applied by the sender, and answers what the text writes.
    std::string Run(const std::string& body, Obj_Character* owner = nullptr) {
        // This replaces the script of the run before, so a body must bring all that it needs. The
        // handler runs within ReceiveImpact, which is why its lines can be taken right afterwards.
        LoadScripts("Buff = {}\nfunction Buff.OnImpactStart(impact) " + body + " end");
        (owner ? owner : m_Tribe)->ReceiveImpact(From(m_Sender), false);
        EXPECT_EQ(m_Errors.Take(), "") << body;
        return TakeLines();
    }
    // Write takes text, so a boolean has to pass through tostring. The line break that Write adds
    // stays in the answer.
    std::string Ask(const std::string& question) { return Run("Write(tostring(impact:" + question + "))"); }

    Obj_Tribe* m_Sender = nullptr;
    Obj_Tribe* m_Tribe = nullptr;
};

TEST_F(ImpactScriptTest, AttributesReturnToWhatTheyWere) {
    // The second order comes with a later run than the first, so the change must outlast the
    // handler that made it. ScriptReSetTribeAttr is given 0 and not the 40 that were added, and
    // still has to bring the attribute back.
    const struct {
        const char* add;
        const char* sub;
        std::vector<AttrType> changed;
        int32_t by;
    } cases[] = {
        {"ScriptAddAttackPercent(3)",
         "ScriptSubAttackPercent(3)",
         {MELEEATTACKPERCENT, REMOTELYATTACKPERCENT},
         3},
        {"ScriptAddDefensePercent(7)",
         "ScriptSubDefensePercent(7)",
         {MELEEDEFENSEPERCENT, REMOTELYDEFENSEPERCENT},
         7},
        {"ScriptAddSpeedPercent(100, 100)",
         "ScriptSubSpeedPercent(100, 100)",
         {SPEEDCORRECT, SPEEDBASE},
         100},
        {"ScriptChangeTribeAttrib(3, 40, false)", "ScriptReSetTribeAttr(3, 0, false)", {MELEEATTACK}, 40},
        {"ScriptAddTribeMeatLimit(5)", "ScriptCutTribeMeatLimit(5)", {MEATLIMIT}, 5},
    };
    std::vector<TableCells> attrs;
    for (const EnumMember& attr : EnumMembers<AttrType>())
        attrs.push_back({{"Id", std::to_string(attr.value)},
                         {"Max", "-1"},
                         {"IsOpen", "1"},
                         {"IsPercent", attr.value >= 8 && attr.value <= 12 ? "1" : "0"}});
    SetTableRows("Attr", attrs);
    // Made anew after the rows are set, so that the tribe under test is created with them.
    m_Tribe = &MakeTribeAt(0, 0, TeamType::ONE, 2, 3);
    for (const auto& each : cases) {
        std::vector<int32_t> before;
        for (AttrType attr : each.changed)
            before.push_back(Attr(*m_Tribe, attr));
        Run(std::string("impact:") + each.add);
        for (size_t i = 0; i < before.size(); ++i)
            EXPECT_EQ(Attr(*m_Tribe, each.changed[i]), before[i] + each.by) << each.add;
        Run(std::string("impact:") + each.sub);
        for (size_t i = 0; i < before.size(); ++i)
            EXPECT_EQ(Attr(*m_Tribe, each.changed[i]), before[i]) << each.sub;
    }
}

TEST_F(ImpactScriptTest, HealingTellsWhetherItWasNeeded) {
    // From 150 of 500 hit points, with 10 more for each healing.
    const struct {
        const char* order;
        const char* answer;
        int32_t hp;
    } cases[] = {{"ScriptAddHp(100)", "true", 260},       {"ScriptAddHp(0)", "true", 150},
                 {"ScriptAddHp(-20)", "true", 130},       {"ScriptAddHp(1000)", "true", 500},
                 {"ScriptAddPercentHp(25)", "true", 285}, {"ScriptAddPercentHp(0)", "true", 160}};
    // The extra 10 come only with a healing above 0: 150 + 100 + 10 = 260, while 0 leaves 150 and
    // -20 gives 130. A percentage is of the 500 and gets the extra even at 0: 25 gives 150 + 125 +
    // 10 = 285, and 0 gives 160. The order of 1000 stops at the maximum.
    SetAttr(*m_Tribe, ADDEXTRAHP, 10);
    for (const auto& each : cases) {
        m_Tribe->ObjAttrLogic()->UpdateHp(150);
        EXPECT_EQ(Ask(each.order), std::string(each.answer) + "\n") << each.order;
        EXPECT_EQ(Attr(*m_Tribe, HP), each.hp) << each.order;
    }
    m_Tribe->ObjAttrLogic()->UpdateHp(500);
    EXPECT_EQ(Ask("ScriptIsFullBlood()"), "true\n");
    // At 500 of 500 the answer turns to false, even for the order of 0 that was answered with true
    // at 150.
    for (const char* order : {"ScriptAddHp(0)", "ScriptAddPercentHp(50)"})
        EXPECT_EQ(Ask(order), "false\n") << order;
}

TEST_F(ImpactScriptTest, MercenariesComeAndLeave) {
    // Two join the two from SetUp, which makes 400 hit points. Sending off 100 leaves 300; sending
    // off 300 would leave nobody and so changes nothing.
    Run("impact:ScriptAddOwnMercenary(11, 2, true)");
    EXPECT_EQ(Ask("ScriptGetCurMerCount()"), "4\n");
    Run("impact:ScriptLeaveMer(100)");
    EXPECT_EQ(Attr(*m_Tribe, HP), 300);
    Run("impact:ScriptLeaveMer(300)"); // never all
    EXPECT_EQ(Attr(*m_Tribe, HP), 300);
    // This order and the next act on the sender, which starts with 2 * 100 hit points: down to
    // 100, then up by 50.
    Run("impact:ExertTribeSubHp()");
    EXPECT_EQ(Attr(*m_Sender, HP), 100);
    Run("impact:ScriptExertTribeAddHp(50)");
    EXPECT_EQ(Attr(*m_Sender, HP), 150);
}

TEST_F(ImpactScriptTest, AGiftOfCompanionsFillsTheRoomThatThereIs) {
    const int32_t before = Attr(*m_Tribe, REDMERCOUNT);
    m_Tribe->ObjAttrLogic()->SetAttrMaxValue(REDMERCOUNT, before + 3, AttrDataType::TOTAL);
    // The second number is the gain since the start, not that of the single gift. With room for 3,
    // the second gift of 2 adds 1 and the third adds none; taking 2 away then leaves 1.
    const std::pair<int32_t, int32_t> gifts[] = {{2, 2}, {2, 3}, {2, 3}, {-2, 1}};
    for (const auto& [count, gained] : gifts) {
        Run("impact:ScriptAddRedMerCount(" + std::to_string(count) + ")");
        EXPECT_EQ(Attr(*m_Tribe, REDMERCOUNT), before + gained) << count;
    }
}

TEST_F(ImpactScriptTest, ResourcesArePaidInFullOrNotAtAll) {
    m_Tribe->ObjAttrLogic()->SetMeatLimit(10);
    Run("impact:ScriptAddResNum(1, 3)");
    // Asking for 4 when there are 3 must leave the 3 untouched, or the payment of exactly 3 below
    // would fail.
    EXPECT_EQ(Ask("ScriptSubResNum(1, 4)"), "false\n");
    EXPECT_EQ(MeatOf(*m_Tribe), 3);
    EXPECT_EQ(Ask("ScriptSubResNum(1, 3)"), "true\n");
    EXPECT_EQ(MeatOf(*m_Tribe), 0);
}

TEST_F(ImpactScriptTest, ImpactsSpread) {
    Obj_Tribe& friendly = MakeTribeAt(2, 0, TeamType::ONE);
    Obj_Tribe& distant = MakeTribeAt(30, 0, TeamType::TWO);
    Turns(2);
    // Names the holders in the order of the list, with a space after each, and takes the impact
    // off them by a stop and a tick. The next case thus starts without it, and a second question
    // about the same impact finds nobody.
    const auto holders = [&](int32_t impactId) {
        std::string names;
        const std::pair<const char*, Obj_Tribe*> all[] = {
            {"own ", m_Tribe}, {"sender ", m_Sender}, {"friend ", &friendly}, {"distant ", &distant}};
        for (const auto& [name, tribe] : all) {
            if (tribe->HasImpact(impactId, false))
                names += name;
            tribe->StopImpactById(impactId);
            tribe->ObjImpactLogic()->Tick(TURN);
        }
        return names;
    };
    const struct {
        const char* order;
        const char* holders;
    } cases[] = {
        {"ScriptAddImapct(2)", "own "},
        {"ScriptExertTribeAddImpact(2, false)", "sender "},
        {"ScriptAddImpactToEnemyInCircleRange(2, 10)", "sender "},
        {"ScriptAddImpactToFriendsInCircleRange(2, 10)", "own friend "},
        {"ScriptAddImpactToEnemyInCircleRange(3, 10)", ""},
    };
    // Within 10 of the tribe at 0 are the friend at 2 and the sender at 5, but not the enemy at
    // 30. The circle for friends includes the tribe itself. The last case repeats the circle for
    // enemies with impact 3, so only the impact can be the reason that nobody has it.
    for (const auto& each : cases) {
        Run(std::string("impact:") + each.order);
        EXPECT_EQ(holders(2) + holders(3), each.holders) << each.order;
    }
    // An order by id reaches the tribe at 30 that the circle left out.
    Run("impact:ScriptAddImpactByTribeId(" + std::to_string(distant.ObjID()) + ", 2)");
    EXPECT_EQ(holders(2), "distant ");
    Run("impact:ScriptRemoveCurrentImpact()");
    m_Tribe->ObjImpactLogic()->Tick(TURN);
    EXPECT_EQ(holders(1), "");
}

TEST_F(ImpactScriptTest, ACalledOffCallIsLeftOut) {
    SceneLogicManager::Instance().PreStart();
    m_Sender = &MakeTribeAt(5, 0, TeamType::TWO);
    m_Tribe = &MakeTribeAt(0, 0, TeamType::ONE);
    LoadScripts(R"(
Buff = {}
function Buff.OnImpactStart(impact)
    impact:ScriptDelayInvoke(0, "Now")
    Write("started")
    impact:ScriptCancelDelayInvoke("Never")
    impact:ScriptDelayInvoke(100, "Later")
    impact:ScriptDelayInvoke(200, "Later")
    impact:ScriptCancelDelayInvoke("Later")
    impact:ScriptDelayInvoke(1000, "Never")
end
function Buff.Now() Write("now") end
function Buff.Later(impact) Write("later " .. impact:GetImpactInfoId()) end
function Buff.Never() Write("never") end
)");
    // A delay of 0 calls at once, before the script's next statement. The cancel takes one of the
    // two calls of Later, the one due at 100: nothing comes at 150, and at 250 the one due at 200
    // has run.
    Receive(*m_Tribe);
    EXPECT_EQ(TakeLines(), "now\nstarted\n");
    SceneLogicManager::Instance().Tick(150);
    EXPECT_EQ(TakeLines(), "");
    SceneLogicManager::Instance().Tick(100);
    EXPECT_EQ(TakeLines(), "later 1\n");
    // Never is due at 1000 and only 250 have passed. Stopping the impact must take the call along,
    // or the ticks below would write its line.
    m_Tribe->StopImpactById(1);
    SceneLogicManager::Instance().Tick(TURN);
    SceneLogicManager::Instance().Tick(2000); // it has gone
    EXPECT_EQ(TakeLines(), "");
    SceneLogicManager::Instance().Stop();
}

TEST_F(ImpactScriptTest, APullEndsNearTheSender) {
    // The handler holds no order to end the impact, so the pull itself has to end it.
    LoadScripts("Buff = {}\nfunction Buff.OnImpactActivate(impact) impact:ScriptMoveToSender(5, 1, 1) end");
    SetImpacts({{{"IsIntervaled", "1"}, {"IntervalTime", "66"}}});
    m_Tribe->ReceiveImpact(From(m_Sender), false);
    EXPECT_LT(TurnsUntil([&] { return !m_Tribe->HasImpact(1, false); }), 100);
    // The sender stands at 5, which is 5000 in positions. The tribe must come within 1100 of it
    // and not pass it.
    EXPECT_GE(m_Tribe->Position().x, 3900);
    EXPECT_LE(m_Tribe->Position().x, 5000);
}

} // namespace
} // namespace client
