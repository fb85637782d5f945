/*
 * Follows the damage of an impact from its base value to the hit points that are left. Each test
 * makes an attacker and a defender with chosen attributes, applies an impact to the defender and
 * then calls its damage method itself, so no turn has to run. Attributes of both sides, charges,
 * shield and the number of mercenaries change the result on the way. Scripts and events are
 * checked for what they are told about it.
 */
#include "battle/objects/obj_npc.h"
#include "battle/skills/impact_fixture.h"
#include "event/event_define.h"
#include "event/listening.h"

namespace client {
namespace {

using enum AttrType;

// Hits of 100 by a tribe whose attack makes them 150 from afar and 160 close by. Everybody has five
// mercenaries of 100 hit points.
class ImpactDamageTest : public ImpactTest {
protected:
    using Attrs = std::vector<std::pair<AttrType, int32_t>>;

    // Every attribute gets a row without a maximum, built from the enum itself. The listed ones
    // are marked as percentages, and these count in thousandths: 500 is a half, 1000 the whole.
    // The one impact has only the fixture's default cells.
    void SetUp() override {
        ImpactTest::SetUp();
        const std::vector<AttrType> percentages{REMOTELYATTACKPERCENT,
                                                REMOTELYDEFENSEPERCENT,
                                                MELEEATTACKPERCENT,
                                                MELEEDEFENSEPERCENT,
                                                HURTDEEPENED,
                                                HURTAGAINST,
                                                SELFHURTDEEP,
                                                CIRTPRECENT,
                                                CRITDAMAGERATE,
                                                SHIELDDEFPERCENT,
                                                REBATEHP};
        std::vector<TableCells> attrs;
        for (const EnumMember& attr : EnumMembers<AttrType>())
            attrs.push_back({{"Id", std::to_string(attr.value)},
                             {"Max", "-1"},
                             {"IsOpen", "1"},
                             {"IsPercent", std::count(percentages.begin(), percentages.end(),
                                                      static_cast<AttrType>(attr.value))
                                               ? "1"
                                               : "0"}});
        SetTableRows("Attr", attrs);
        SetImpacts({{}});
    }

    // Both sides get the same basic values, and the given ones are set after them so that they
    // win. A hit is multiplied by attack and divided by defence: from afar 50 and a fifth more are
    // 60, and 100 x 60 / 40 = 150. Close by it is 100 x 40 / 25 = 160.
    Obj_Tribe& Make(TeamType team, const Attrs& attrs) {
        Obj_Tribe& tribe = MakeTribeAt(team == TeamType::ONE ? 0 : 5, 0, team, 5);
        for (const auto& [attr, value] : Attrs{{REMOTELYATTACK, 50},
                                               {REMOTELYATTACKPERCENT, 200},
                                               {REMOTELYDEFENSE, 40},
                                               {MELEEATTACK, 40},
                                               {MELEEDEFENSE, 25}})
            SetAttr(tribe, attr, value);
        for (const auto& [attr, value] : attrs)
            SetAttr(tribe, attr, value);
        // The shield is filled up to its maximum, so that attribute must have been set before.
        tribe.ObjAttrLogic()->UpdatePermanentShield(Attr(tribe, PERMANENTSHIELDMAX));
        return tribe;
    }

    // The impact just received is the last in the owner's list. The result is a reference to the
    // action there, not a copy, so it shows what becomes of it.
    static ImpactAction& Apply(Obj_Character& owner, const Obj_Character& exerter, int32_t base = 100,
                               ImpactDamageType type = ImpactDamageType::NOT_MELEE_DAMAGE) {
        ImpactInfo info = From(&exerter);
        info.BaseDamage = MyFactor(base, 1);
        info.DamageType = type;
        owner.ReceiveImpact(info, false);
        return *owner.ObjImpactLogic()->ImpactList().back();
    }
};

TEST_F(ImpactDamageTest, AttributesChangeAHitInTheirOrder) {
    // Damage is 500 less hpLeft. Half as much defence again makes 60, and 100 x 60 / 60 = 100. A
    // defence of 0 lets no damage through rather than dividing by it. IGNOREDAMAGE is compared
    // with the base of 100, not with the 150 it becomes, and stops a hit that is equal to it.
    const struct {
        const char* name;
        // Protection from melee does nothing against these hits from afar. A spike of 500 kills a
        // tribe with 500 hit points and one of 499 has no effect, but a charge of NOTREMOTELYHURT
        // stops even the former.
        Attrs attacker, defender;
        // HURTAGAINST of 200 takes off a fifth: 150 x 0.8 = 120. HURTDEEPENED of 500 adds a half:
        // 225. The defender's own share doubles the hit before the fixed 7 are added: 150 x 2 + 7
        // = 307, not 314.
        int32_t hpLeft;
        // With a base of 10 the hit would be about 16, but it is raised to the 100 of one
        // mercenary. HURTREDUCEMER takes one mercenary off: 150 - 100 = 50. A base of 1000 is more
        // than the tribe has, and NOTDIE then leaves one mercenary's 100.
        int32_t base = 100;
    } cases[] = {
        {"plain", {}, {}, 350},
        {"defence", {}, {{REMOTELYDEFENSEPERCENT, 500}}, 400},
        {"no defence", {}, {{REMOTELYDEFENSE, 0}}, 500},
        {"not hurt", {}, {{NOTHURT, 1}}, 500},
        {"melee only", {}, {{NOTMELEEHURT, 1}}, 350},
        {"too weak", {}, {{IGNOREDAMAGE, 100}}, 500},
        {"not too weak", {}, {{IGNOREDAMAGE, 99}}, 350},
        {"spike", {{SPIKE, 500}}, {}, 0},
        {"no spike", {{SPIKE, 499}}, {}, 350},
        {"spared from the spike", {{SPIKE, 500}}, {{NOTREMOTELYHURT, 1}}, 500},
        {"against", {}, {{HURTAGAINST, 200}}, 380},
        {"puncture", {{PUNCTUREHURT, 1}, {ADDHURT, 50}}, {{HURTAGAINST, 200}}, 350},
        {"added", {{ADDHURT, 1}}, {}, 349},
        {"at least one mercenary", {{ADDHURT, 1}}, {}, 400, 10},
        {"deepened", {{HURTDEEPENED, 500}}, {}, 275},
        {"deepened by the defender", {}, {{SELFHURTDEEP, 1000}, {ADDSELFHURT, 7}}, 193},
        {"critical", {{CIRTPRECENT, 1000}, {CRITDAMAGERATE, 2000}}, {}, 200},
        // ((150 + 10) x 2) x 0.9 = 288
        {"all", {{ADDHURT, 10}, {CIRTPRECENT, 1000}, {CRITDAMAGERATE, 2000}}, {{HURTAGAINST, 100}}, 212},
        // 150 - 30 - 50
        {"shield", {}, {{PERMANENTSHIELDMAX, 50}, {SHIELDDEFPERCENT, 200}}, 430},
        {"one mercenary less", {}, {{HURTREDUCEMER, 1}}, 450},
        {"deadly", {}, {}, 0, 1000},
        {"not to die", {}, {{NOTDIE, 1}}, 100, 1000},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        Obj_Tribe& attacker = Make(TeamType::ONE, each.attacker);
        Obj_Tribe& defender = Make(TeamType::TWO, each.defender);
        Apply(defender, attacker, each.base).HandleNormalDamage(MyFactor::one);
        EXPECT_EQ(Attr(defender, HP), each.hpLeft);
        EXPECT_EQ(defender.IsDie(), each.hpLeft == 0);
        // Only one case has a shield, and its hit must have used it up.
        EXPECT_EQ(Attr(defender, PERMANENTSHIELD), 0);
    }
}

TEST_F(ImpactDamageTest, AllHearOfTheBlowThatKills) {
    LoadScripts(R"(
Buff = {}
function Buff.OnImpactKillMercenary(impact) Write("killed by " .. impact:GetImpactInfoId()) end
function Buff.OnCurImpactGetDamageByEnemy(impact, count) Write(impact:GetImpactInfoId() .. " took " .. count) end
function Buff.OnImpactDamage(impact, count) Write(impact:GetImpactInfoId() .. " heard of " .. count) end
)");
    SetImpacts({{}, {}});
    Obj_Tribe& attacker = Make(TeamType::ONE, {});
    Obj_Tribe& defender = Make(TeamType::TWO, {});
    // Impact 2 belongs to the attacker and isn't the one that strikes, yet its script is to hear
    // of the damage too.
    Receive(attacker, 2);
    ImpactAction& blow = Apply(defender, attacker, 1000);
    blow.HandleNormalDamage(MyFactor::one);
    EXPECT_TRUE(defender.IsDie());
    // The number is that of the mercenaries lost, five, not of the hit points. The scripts of both
    // sides still run although the defender is dead by then.
    EXPECT_EQ(TakeLines(), "killed by 1\n1 took 5\n2 heard of 5\n");
    // The death ends the impact while it is handling its own damage, so code that goes on after
    // the blow can't count on it being valid.
    EXPECT_FALSE(blow.IsValid());
}

TEST_F(ImpactDamageTest, TheRateIsForHitsFromAfarAndRedoublingForAll) {
    const struct {
        ImpactDamageType type;
        int32_t hpLeft;
    } cases[] = {{ImpactDamageType::NOT_MELEE_DAMAGE, 500 - 450},
                 {ImpactDamageType::MELEE_DAMAGE, 500 - 240}};
    for (const auto& each : cases) {
        Obj_Tribe& defender = Make(TeamType::TWO, {});
        ImpactAction& impact = Apply(defender, Make(TeamType::ONE, {}), 100, each.type);
        // This is a copy, so the new rate takes effect only when it is handed back.
        ImpactInfo info = impact.GetImpactInfo();
        info.DamageRedoubleRate = MyFactor(1, 2);
        impact.UpdateImpactInfo(info);
        impact.HandleNormalDamage(MyFactor(2, 1));
        EXPECT_EQ(Attr(defender, HP), each.hpLeft);
    }
}

TEST_F(ImpactDamageTest, ChargesOfImmunityWearOut) {
    Obj_Tribe& defender = Make(TeamType::TWO, {{NOTREMOTELYHURT, 1}, {NOTHURT, 1}});
    ImpactAction& impact = Apply(defender, Make(TeamType::ONE, {}));
    // Both kinds of immunity would stop the first hit, but it uses up only one charge. The second
    // hit takes the other, and the third does its full 150.
    for (int32_t hpLeft : {500, 500, 350}) {
        impact.HandleNormalDamage(MyFactor::one);
        EXPECT_EQ(Attr(defender, HP), hpLeft);
    }
}

TEST_F(ImpactDamageTest, AnAttackerLivesOnWhatItDeals) {
    Obj_Tribe& attacker = Make(TeamType::ONE, {{REBATEHP, 500}});
    // The attacker is weakened first so that there is room for what it gains. Half of 150 is 75,
    // and 175 hit points need a second mercenary.
    attacker.ObjAttrLogic()->UpdateHp(100);
    Obj_Tribe& defender = Make(TeamType::TWO, {});
    Apply(defender, attacker).HandleNormalDamage(MyFactor::one);
    EXPECT_EQ(Attr(attacker, HP), 175);
    EXPECT_EQ(Attr(attacker, MERCOUNT), 2);

    // The 100 are taken as they are, without attack, defence or a further gain: 175 + 100 on one
    // side and 350 - 100 on the other.
    Apply(defender, attacker).HandleEnchantDamage(100); // goes from one to the other
    EXPECT_EQ(Attr(attacker, HP), 275);
    EXPECT_EQ(Attr(defender, HP), 250);
}

TEST_F(ImpactDamageTest, NpcsAreHitAndHit) {
    struct Listener {
        // The handler is bound to this object's address, so the listener must stay where it was
        // made as long as it is used.
        Listener() { m_Listening.To<&Listener::OnCut>(CCEventDefine::CombatCutHp, this); }
        void OnCut(const Events::NpcDamage& damage) { damages.push_back(damage.Damage); }
        std::vector<int32_t> damages;
        Listening m_Listening;
    } listener;
    SetTableRows("ObjNpcBaseAttr", {{{"Id", "1"},
                                     {"CharModelID", "1"},
                                     {"MaxHp", "100"},
                                     {"SkillID", "-1"},
                                     {"AIRuleID", "-1"},
                                     {"BornImpactId", "-1"},
                                     {"RemotelyAttack", "60"},
                                     {"RemotelyDefence", "100"}}});
    Obj_Tribe& tribe = Make(TeamType::ONE, {{HURTAGAINST, 100}});
    Obj_Npc& npc = *ObjManager::Instance().Find<Obj_Npc>(MakeNpcAt(3, 0));
    Apply(npc, tribe).HandleNormalDamage(MyFactor::one); // 100 x 60 / 100
    // The npc's row gives no defence against melee. Unlike a tribe without defence, which takes
    // nothing, it still loses 1.
    Apply(npc, tribe, 100, ImpactDamageType::MELEE_DAMAGE).HandleNormalDamage(MyFactor::one);
    EXPECT_EQ(listener.damages, (std::vector{60, 1}));

    Apply(tribe, npc).HandleNormalDamage(MyFactor::one); // 100 x 60 / 40, and a tenth less
    EXPECT_EQ(Attr(tribe, HP), 500 - 135);
}

} // namespace
} // namespace client
