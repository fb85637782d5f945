/*
 * Times whole turns of a crowded map. Crowd loads the rows, starts the managers and places tribes,
 * NPCs and items; RunTurn then gives new directions, shifts the items and ticks the scene logic,
 * in that order. Positions and steps come from a generator with a fixed seed, so changing the
 * number or the order of the draws makes another crowd, whose times do not compare with earlier
 * ones. The Box2D peer steps the same number of bodies over a map of the same size.
 */
#include "battle/flow/scene_logic_manager.h"
#include "battle/objects/obj_init_data.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/world/collision_manager.h"
#include "battle/world/movement_logic.h"
#include "battle/world/obstacle_manager.h"
#include "config/settings/global_config.h"
#include "core/allocation_count.h"
#include "core/id_generator.h"
#include "core/math/seed_random.h"
#include "event/async_show_center.h"
#include "support/sample_map.h"
#include "support/table_rows.h"

#include <benchmark/benchmark.h>
#include <box2d/box2d.h>

namespace client {
namespace {

constexpr uint32_t TURN = 66;
constexpr int32_t TRIBES = 30, MERCENARIES = 12, NPCS = 60, ITEMS = 200;
constexpr int32_t HALF_MAP = 90; // world units

// Must run before the managers start and before objects are made.
void LoadRows() {
    std::vector<TableCells> attrs;
    for (const EnumMember& attr : EnumMembers<AttrType>())
        attrs.push_back({{"Id", std::to_string(attr.value)}, {"Max", "-1"}, {"IsOpen", "1"}});
    SetTableRows("Attr", attrs);
    SetTableRows("ObjTribeBaseAttr",
                 {{{"Id", "1"}, {"MerRadius", "0.5"}, {"AttrLv1", "1"}, {"MerDataID01", "11"}}});
    SetTableRows("ObjTribeLvAttr", {{{"Id", "1"}, {"Attr18", "100"}}});
    // The ids form a chain: mercenary 11 has model 1, whose collider is row 1 of ModelCollider,
    // with the size 0.4 that the Box2D circles use as well.
    SetTableRows("ObjMerBaseAttr", {{{"Id", "11"},
                                     {"CharModelID", "1"},
                                     {"MoveSpeed", "6"},
                                     {"MinRotateSpeed", "9"},
                                     {"MaxRotateSpeed", "9"}}});
    // Leaves these tables without rows, even if something in the same process filled them before.
    for (const char* name :
         {"CampsiteConfig", "CopyScene", "Impact", "MoveTrail", "NpcAIRule", "SkillNpc", "TribeAIRule"})
        SetTableRows(name, {});
    SetTableRows("ObjNpcBaseAttr", {{{"Id", "1"}, {"MaxHp", "100"}}});
    SetTableRows("ObjSceneItemBaseAttr", {{{"Id", "1"}, {"OutTrailId", "-1"}}});
    SetTableRows("ModelCollider", {{{"Id", "1"}, {"SizeParam_1", "0.4"}}});
    SetTableRows("Model", {{{"Id", "1"}, {"ModelColliderScale", "1"}, {"ModelColliderID_1", "1"}}});
    GlobalSettings settings;
    settings.SpeedRate = {1.0f};
    settings.TribeMemberChargeCorrect = settings.MagnetSpeed = MyFactor::zero;
    settings.TribeModelColliderId = 1;
    GlobalConfig::Use(settings);
}

// Everybody on the move, and nobody fights.
class Crowd {
public:
    Crowd() {
        LoadRows();
        // Seeds the crowd's own generator and the shared one, so that neither carries numbers over
        // from an earlier run.
        m_Random.SetSeed(1);
        Singleton<SeedRandom>::GetInstance()->SetSeed(1);
        ObjManager::Instance().Init();
        ObstacleManager::Instance().Init(SampleMap());
        CollisionManager::Instance().Init();
        for (int32_t i = 0; i < TRIBES; ++i) {
            m_Tribes.push_back(static_cast<Obj_Tribe*>(Make(ObjType::OBJ_OTHER_PLAYER)));
            m_Tribes.back()->UpdateTribeAttr(false, false, MERCENARIES, MERCENARIES, false);
        }
        // Nobody keeps the NPCs, since they get no orders here. They take part through the tick of
        // the scene.
        for (int32_t i = 0; i < NPCS; ++i)
            Make(ObjType::OBJ_NPC);
        for (int32_t i = 0; i < ITEMS; ++i)
            m_Items.push_back(Make(ObjType::OBJ_SCENE_ITEM));
    }
    // The objects go first, while the collision and obstacle managers are still up; those two then
    // go in the reverse of their start. The vectors hold plain pointers, which must not be used
    // from here on.
    ~Crowd() {
        ObjManager::Instance().Release();
        CollisionManager::Instance().Release();
        ObstacleManager::Instance().Release();
    }

    void RunTurn() {
        for (size_t i = 0; i < m_Tribes.size(); ++i) {
            // Spreads the orders out. With 30 tribes just one gets a new direction each turn:
            // tribe 0 on turn 0, tribe 29 on turn 1, tribe 28 on turn 2, and tribe 0 again on turn
            // 30, about two seconds later.
            if ((m_Turn + i) % 30 == 0)
                m_Tribes[i]->ObjMovementLogic()->MoveToDirection(Step(1000));
            m_Tribes[i]->SetAttrMoveSpeed(MyFactor(6, 1));
        }
        // A random walk, which changes the places of all the items each turn.
        for (Obj* item : m_Items)
            item->SetPosition(item->Position() + Step(200));
        SceneLogicManager::Instance().Tick(TURN);
        Singleton<AsyncShowCenter>::GetInstance()->CleanUp(); // nobody looks
        ++m_Turn;
    }

private:
    Obj* Make(ObjType type) {
        Obj_Init_Data data;
        data.ObjID = IDGenerator::GenerateObjID();
        data.Guid = IDGenerator::GenerateGuid();
        data.BaseAttrID = data.ObjModelID = 1;
        // Two declarators are evaluated in order, so x always gets the earlier draw. As two
        // arguments of one call their order would be open, and the layout could differ between
        // compilers.
        const int32_t x = m_Random.Range(-HALF_MAP, HALF_MAP), z = m_Random.Range(-HALF_MAP, HALF_MAP);
        data.PosX = MyFactor(x, 1);
        data.PosZ = MyFactor(z, 1);
        data.ForceType = ForceType::ENEMY;
        data.FirstInit = true;
        ObjManager::Instance().CreateNewObj(type, data);
        return ObjManager::Instance().FindObjInScene(data.ObjID);
    }
    // An offset along the ground; the height stays as it is.
    MyInt3 Step(int32_t length) {
        const int32_t x = m_Random.Range(-length, length + 1), z = m_Random.Range(-length, length + 1);
        return {x, 0, z};
    }

    // Used for the places and the steps alike, so each turn continues the sequence that the setup
    // began.
    SeedRandom m_Random;
    std::vector<Obj_Tribe*> m_Tribes;
    std::vector<Obj*> m_Items;
    size_t m_Turn = 0;
};

void BattleTurn(benchmark::State& state) {
    Crowd crowd;
    // 150 turns give each tribe five orders before anything is measured.
    for (int i = 0; i < 150; ++i) // until all lists have their sizes
        crowd.RunTurn();
    const size_t before = AllocationCount();
    for (auto _ : state)
        crowd.RunTurn();
    state.counters["allocations"] = benchmark::Counter(static_cast<double>(AllocationCount() - before),
                                                       benchmark::Counter::kAvgIterations);
}
BENCHMARK(BattleTurn)->Unit(benchmark::kMicrosecond);

// As many circles that only notice each other.
void Box2DStep(benchmark::State& state) {
    b2World world({0, 0});
    SeedRandom random;
    random.SetSeed(1);
    std::vector<b2Body*> bodies;
    // The + 1 counts the tribe itself beside its mercenaries: 30 * 13 + 60 + 200 makes 650 bodies.
    for (int32_t i = 0; i < TRIBES * (MERCENARIES + 1) + NPCS + ITEMS; ++i) {
        b2BodyDef body;
        body.type = b2_dynamicBody;
        body.position.Set(static_cast<float>(random.Range(-HALF_MAP, HALF_MAP)),
                          static_cast<float>(random.Range(-HALF_MAP, HALF_MAP)));
        b2CircleShape circle;
        circle.m_radius = 0.4f;
        b2FixtureDef fixture;
        // CreateFixture clones the shape, so the local circle may go at the end of the pass.
        fixture.shape = &circle;
        fixture.density = 1;
        fixture.isSensor = true;
        bodies.push_back(world.CreateBody(&body));
        bodies.back()->CreateFixture(&fixture);
    }
    size_t turn = 0;
    for (auto _ : state) {
        // Staggered like the tribes' orders: of 650 bodies 21 or 22 change their velocity in a
        // turn.
        for (size_t i = 0; i < bodies.size(); ++i)
            if ((turn + i) % 30 == 0)
                bodies[i]->SetLinearVelocity(
                    {static_cast<float>(random.Range(-6, 7)), static_cast<float>(random.Range(-6, 7))});
        // Box2D wants seconds, so 66 becomes 0.066. Sensors give the solver no contacts to work
        // on, so one iteration of each kind is enough.
        world.Step(TURN * 0.001f, 1, 1);
        ++turn;
    }
}
BENCHMARK(Box2DStep)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace client
