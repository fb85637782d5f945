/*
 * Runs battles turn by turn and checks how thrown units fly and whom they strike: not through
 * walls, as far as their skill stage says, and near the target they hit. The seeded tests share a
 * fixture with a battle of 24 players and stop early once that battle is over. The test of reach
 * drives a lone band by hand through aiming and throwing. For the strikes, a receiver takes the
 * place of the Lua scripts while it lives, looks at each starting impact and hands the events on,
 * so that the battle still gets its scripts.
 */
#include "battle/local_battle.h"
#include "battle/objects/obj_cast.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/skills/impact/impact_action.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "battle/world/collision_manager.h"
#include "battle/world/movement_logic.h"
#include "battle/world/obj_range.h"
#include "config/rows/card_id.h"
#include "config/tables/tab_skill_tribe_stage.h"
#include "core/collision/my_collision_shape.h"
#include "core/math/utils_geometry.h"
#include "event/event_define.h"
#include "support/game_data.h"

#include <gtest/gtest.h>

#include <map>

namespace client {
namespace {

constexpr int32_t CLUB = 121; // a charge, which is no flight
constexpr int32_t STEPS = 10;
constexpr MyInt3 GRAZE(0, 400, 0); // so far a pot falls in a turn

// Pots fly over low ones, and over what is round.
bool IsInWall(MyInt3 place) {
    const auto& walls = *CollisionManager::Instance().GetCollisionListByType(CollisionTriggerType::WALL);
    return std::any_of(walls.begin(), walls.end(), [&](const MyCollisionShape* wall) {
        // For a sphere the distance from its centre, height included, must also be below the
        // average radius, so a place high above a round wall is outside it.
        return wall->Intersects(place) &&
               (wall->GetShapeType() != MyCollisionShapeType::Sphere ||
                (place - wall->WorldPos()).magnitude() < wall->AvgCollisionRadius());
    });
}

// Each seed is another battle: one alone may show nothing.
class ThrownTest : public testing::TestWithParam<int32_t> {
protected:
    static constexpr int32_t TURNS = 2500;

    // Must stay before m_Battle: members are made in this order and destroyed in reverse, so the
    // data outlives the battle.
    GameData m_Data;
    LocalBattle m_Battle{{.CopySceneId = 11, .PlayerCount = 24, .Seed = GetParam()}};
};

// The end of Range is left out, so the seeds are 1 to 8.
INSTANTIATE_TEST_SUITE_P(Seeds, ThrownTest, testing::Range(1, 9));

// From the thrower's own place on, also where a way only cuts a corner between two turns.
TEST_P(ThrownTest, NothingFliesThroughWalls) {
    std::map<int32_t, MyInt3> places; // of all that was there a turn ago
    int32_t flights = 0;
    for (int32_t turn = 0; turn < TURNS && !m_Battle.IsOver(); ++turn) {
        m_Battle.RunTurn();
        for (const Obj_Summoned* unit : ObjRange<Obj_Summoned>()) {
            if (!unit->IsOnMoveTrail() || unit->BaseAttrID() == CLUB)
                continue;
            // A unit without a place of its own from the last turn starts at its owner's, and
            // counts as one flight. It has a place by the next turn, so it isn't counted again.
            const bool isNew = !places.contains(unit->ObjID());
            const auto last = places.find(isNew ? unit->OwnerObjID() : unit->ObjID());
            flights += isNew;
            // No start is known, as in the first turn, when the map is still empty.
            if (last == places.end())
                continue;
            // The start takes the present height, so the way is tested level; GRAZE then lifts it
            // by what a pot may have fallen.
            const MyInt3 place = unit->Position(), from(last->second.x, place.y, last->second.z);
            // Eleven points with both ends: i = 0 is the last place, 5 the middle, 10 the present
            // one.
            for (int32_t i = 0; i <= STEPS; ++i)
                ASSERT_FALSE(IsInWall(MyInt3::Lerp(from, place, i, STEPS) + GRAZE))
                    << "unit " << unit->BaseAttrID() << " in turn " << turn;
        }
        // Built anew after the checks, so whatever has left the battle drops out.
        places.clear();
        // A bound unit is left out, so once let loose it counts as new and starts at its owner.
        for (const Obj_Summoned* unit : ObjRange<Obj_Summoned>())
            if (!unit->IsOnBind())
                places[unit->ObjID()] = unit->Position();
        for (const Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
            places[tribe->ObjID()] = tribe->Position();
        for (const Obj_Npc* beast : ObjRange<Obj_Npc>())
            places[beast->ObjID()] = beast->Position();
    }
    // Without enough flights the wall checks would pass with nothing tested.
    EXPECT_GT(flights, 100);
}

// The lane is what aims and warnings show. A javelin flies farther the longer it was drawn.
TEST(FlightTest, HurtsAsFarAsItsLaneShows) {
    constexpr int32_t STONE = 101, JAVELIN = 111;
    constexpr MyInt3 MEADOW(-62000, 0, -18000);
    const GameData data;
    LocalBattle battle({.CopySceneId = 11, .PlayerCount = 1, .Seed = 1});
    battle.RunTurn();
    Obj_Tribe& tribe = **ObjRange<Obj_Tribe>().begin();
    tribe.EnableAILogic(false);
    const auto run = [&](int32_t turns) {
        for (int32_t i = 0; i < turns; ++i)
            battle.RunTurn();
    };
    run(200); // until weapons are allowed
    struct Case {
        int32_t skill, card, turns, stage;
    };
    // Only the first row names Case; the list takes its type from it, and the other rows convert.
    for (const auto& [skill, card, turns, stageId] : {Case{STONE, CardId::STONE, 1, 101},
                                                      {JAVELIN, CardId::JAVELIN, 1, 111},
                                                      {JAVELIN, CardId::JAVELIN, 12, 112},
                                                      {JAVELIN, CardId::JAVELIN, 25, 113}}) {
        tribe.ObjSkillLogic()->InitSkillDataBySkillId(SkillIndex::SI_MAIN_WEAPON, skill, card);
        tribe.ObjMovementLogic()->ForceMoveToPos(MEADOW);
        run(60);
        tribe.AimSkillTargetStart(SkillIndex::SI_MAIN_WEAPON, MyInt3::right);
        run(turns);
        // Read after drawing and before the throw, as the stage depends on the turns spent aiming:
        // 12 turns of a javelin give 112.
        const Tab_SkillTribeStage& stage = *tribe.GetCurSkillStageById(skill);
        EXPECT_EQ(stage.Id, stageId);
        tribe.UseSkill(SkillIndex::SI_MAIN_WEAPON, MyInt3::right);
        float reach = 0;
        for (int32_t turn = 0; turn < 30; ++turn) {
            battle.RunTurn();
            // The throw goes along x, so reach is the farthest outer edge on that axis: a centre
            // 9500 away with a radius of 500 gives 10.
            for (const Obj_Summoned* unit : ObjRange<Obj_Summoned>())
                if (!unit->IsOnBind())
                    reach = std::max(reach, float(unit->Position().x - tribe.Position().x +
                                                  unit->GetCollisionShape()->AvgCollisionRadius()) /
                                                1000);
        }
        EXPECT_NEAR(reach, stage.MaxDamageRange, 1) << stageId; // less than it flies in a turn
    }
}

// Stands between the battle and its scripts, and looks at whom each unit strikes.
class Strikes : ScriptEventReceiver {
public:
    // The destructor sets the LuaManager, not whoever was there before, so two of these must not
    // overlap.
    Strikes() { GameEventDispatch::SetScripts(this); }
    ~Strikes() override { GameEventDispatch::SetScripts(&m_Scripts); }

    int32_t Count() const { return m_Count; }

private:
    static constexpr float FARTHEST = 7; // a corner of a club's sweep, and half a mammoth

    void DispatchEventToL(std::string_view event, Args params) override {
        m_Scripts.DispatchEventToL(event, params);
    }
    void DispatchEventToLWithLuaTabName(std::string_view table, std::string_view event,
                                        Args params) override {
        // Looked at before the scripts get the event, so places are those at the moment of the
        // strike. The cast throws if the first parameter is no ImpactAction.
        if (event == CLEventDefine::Impact_OnImpactStart)
            Look(dynamic_cast<const ImpactAction&>(*params[0].Get<AnyRef>().Get()));
        m_Scripts.DispatchEventToLWithLuaTabName(table, event, params);
    }
    void Look(const ImpactAction& impact) {
        const Obj_Character* target = impact.Owner();
        const auto* unit = ObjManager::Instance().Find<Obj_Summoned>(impact.GetImpactInfo().ExertObjId);
        if (!unit || !target)
            return;
        ++m_Count;
        const auto to = [unit](const Obj& there) {
            return Utils::GetHorizontalDistance(unit->Position(), there.Position()).single();
        };
        // For a band the nearest of itself and its companions counts: with the band at 9 and a
        // companion at 3, the distance is 3.
        float distance = to(*target);
        if (const auto* band = ObjCast<Obj_Tribe>(target))
            for (int32_t id : band->MercenaryIDList())
                if (const auto* companion = ObjManager::Instance().Find<Obj_Mercenary>(id))
                    distance = std::min(distance, to(*companion));
        EXPECT_LT(distance, FARTHEST) << "unit " << unit->BaseAttrID();
        const bool isBeast = target->GetObjType() == ObjType::OBJ_NPC; // a band heals itself
        EXPECT_FALSE(isBeast && target->ObjID() == unit->OwnerObjID()) << "unit " << unit->BaseAttrID();
    }

    LuaManager& m_Scripts = *Singleton<LuaManager>::GetInstance();
    int32_t m_Count = 0;
};

TEST_P(ThrownTest, StrikesWhoIsThereAndNotWhoThrewIt) {
    // A local of the test body, so it gives the events back before the fixture's battle is
    // destroyed.
    const Strikes strikes;
    for (int32_t turn = 0; turn < TURNS && !m_Battle.IsOver(); ++turn)
        m_Battle.RunTurn();
    EXPECT_GT(strikes.Count(), 100);
}

} // namespace
} // namespace client
