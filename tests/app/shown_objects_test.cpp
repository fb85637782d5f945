/*
 * Checks, in a launched client with a real battle, what the visuals make of the battle's objects:
 * clips, pooled models, arrows, rings, lights, the camera and places on the ground. Tests change
 * an object or its visual, let some frames pass and look at the nodes that belong to it. The AI is
 * switched off in SetUp and on again in TearDown, so that the tribes stand until a test moves
 * them. SetUp returns before the battle opens, and tests that need it open wait for that
 * themselves.
 */
#include "launched_fixture.h"

#include "app/procedure/game_procedure.h"
#include "app/procedure/scene_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/local_battle.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "battle/world/movement_logic.h"
#include "battle/world/obj_range.h"
#include "battle/world/obstacle_manager.h"
#include "config/rows/animation_id.h"
#include "config/settings/global_config.h"
#include "engine/animation/animation_player.h"
#include "engine/effects/particle_system.h"
#include "engine/effects/ring_mesh.h"
#include "engine/platform/screen.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/scene/collider.h"
#include "event/show_actions.h"
#include "show/camera/camera_controller.h"
#include "show/objects/light_progress.h"
#include "show/objects/obj_behaviour_manager.h"
#include "show/objects/step_dust.h"
#include "show/scene/scene_show_manager.h"
#include "show/shown_scene.h"

namespace client {
namespace {

constexpr int32_t VALLEY = 11, BATTLE_SCENE = 10, CAMP_FIRE = 61;

// A person among tribes that stand still, with the visuals of a real battle.
class ShownObjectsTest : public LaunchedFixture {
protected:
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(LaunchedFixture::SetUp());
        LocalBattle::Choose({.CopySceneId = VALLEY, .PlayerCount = 4, .Seed = 5, .HasPlayer = true});
        // Has to come before the scene changes, so that the tribes stand still from the first
        // turn.
        SetAI("False");
        GameProcedure::ChangeScene(BATTLE_SCENE);
        // Operating is possible before the battle opens, and the test of the cheering band needs
        // that time in between.
        ASSERT_TRUE(Until([] { return CombatUtil::IsCanOperate(); }));
        Frames(30);
    }
    void TearDown() override {
        SetAI("True");
        GameProcedure::ChangeToLobbyScene();
        EXPECT_TRUE(Until([] { return SceneManager::Instance().IsOnLobbyScene(); }));
        ApplicationFixture::TearDown();
    }
    // AddOrUpdate stores the text, and InitConfig then takes it over. The setting outlives a test,
    // so TearDown has to put it back.
    static void SetAI(const char* isOpen) {
        GlobalConfig::AddOrUpdate("DEBUG", "IsOpenAI", isOpen);
        GlobalConfig::InitConfig();
    }
    static Obj_MainPlayer& Player() { return *ObjManager::Instance().MainPlayer(); }
    // There must be a visual, and the reference is good only until that visual is destroyed or
    // exchanged.
    static ObjBehaviour& Shown(const Obj& object) {
        return *ObjBehaviourManager::Instance().GetLogicObjBehaviour(object.ObjID());
    }
    // How many of a band move like that.
    static size_t Playing(const Obj_Tribe& tribe, const std::string& clip) {
        return static_cast<size_t>(std::ranges::count_if(tribe.MercenaryIDList(), [&](int32_t id) {
            const auto* shown = ObjBehaviourManager::Instance().GetLogicObjBehaviour(id);
            return shown->GetNode()->GetComponentBelow<AnimationPlayer>()->IsPlaying(clip);
        }));
    }
};

TEST_F(ShownObjectsTest, ABandMovesOtherwiseWhileItCarriesWhatItWillThrow) {
    // Not the player's own, which stops when no finger steers it.
    Obj_Tribe* tribe = nullptr;
    // Keeps the last tribe that isn't the player's: with A, the player's and B in that order the
    // result goes A, A, B.
    for (Obj_Tribe* each : ObjRange<Obj_Tribe>())
        tribe = each->IsMainPlayer() ? tribe : each;
    // Near the player it is in the picture, where visuals are kept up to date.
    tribe->ObjMovementLogic()->ForceMoveToPos(Player().Position() - MyInt3::forward * 8);
    Frames(60);
    const size_t band = tribe->MercenaryIDList().size();
    EXPECT_EQ(Playing(*tribe, "Stand"), band);
    tribe->AimSkillTargetStart(SkillIndex::SI_MAIN_WEAPON, MyInt3::forward);
    Frames(15);
    EXPECT_EQ(Playing(*tribe, "CarryStand"), band);
    tribe->MoveTo(MyInt3::zero, {});
    Frames(15);
    EXPECT_EQ(Playing(*tribe, "CarryRun"), band);
    // The throw ends the carrying while the tribe still moves, so the clip goes back to Run and
    // not to Stand.
    tribe->UseSkill(SkillIndex::SI_MAIN_WEAPON, MyInt3::forward);
    Frames(45);
    EXPECT_EQ(Playing(*tribe, "Run"), band);
}

// A horn's call takes the whole body.
TEST_F(ShownObjectsTest, ARunningBandRunsOnAfterACheer) {
    Obj_Tribe* tribe = nullptr;
    for (Obj_Tribe* each : ObjRange<Obj_Tribe>())
        tribe = each->IsMainPlayer() ? tribe : each;
    tribe->MoveTo(MyInt3::zero, {});
    Frames(15);
    const size_t band = tribe->MercenaryIDList().size();
    ASSERT_EQ(Playing(*tribe, "Run"), band);
    for (const int32_t id : tribe->MercenaryIDList())
        ObjManager::Instance().Find<Obj_Mercenary>(id)->PlayAnimation(AnimationId::CHEER);
    Frames(15);
    EXPECT_EQ(Playing(*tribe, "Cheer"), band);
    EXPECT_TRUE(Until([&] { return Playing(*tribe, "Cheer") == 0; }));
    Frames(2);
    // In the battle it is still moving, and nobody has ordered it to move again; the visuals have
    // to go back to Run by themselves.
    EXPECT_TRUE(tribe->IsMoving());
    EXPECT_EQ(Playing(*tribe, "Run"), band);
}

TEST_F(ShownObjectsTest, EverybodyHasAModelOfHisOwnHoweverOftenTheyAreUsedAgain) {
    ObjBehaviourManager& visuals = ObjBehaviourManager::Instance();
    const std::vector<int32_t>& band = Player().MercenaryIDList();
    for (int32_t round = 0; round < 3; ++round) {
        // The whole band goes back before anybody is made again, so that the pool could mix up who
        // gets which model.
        for (const int32_t id : band)
            visuals.DestroyLogicObjBehaviour(id);
        for (const int32_t id : band)
            visuals.CreateLogicObjBehaviour(id, ObjType::OBJ_MERCENARY, Player().ShowPos(), AXIS_Z);
        // Looked at only when all are made, because a later one could take the model of an earlier
        // one.
        for (const int32_t id : band) {
            const Node* model = visuals.GetLogicObjBehaviour(id)->GetNode()->Find("Model");
            EXPECT_TRUE(model != nullptr && model->IsActive()) << "companion " << id << ", round " << round;
        }
    }
}

TEST_F(ShownObjectsTest, WhoJoinsStandsThoughHisModelHadFallen) {
    ObjBehaviourManager& visuals = ObjBehaviourManager::Instance();
    const int32_t id = Player().MercenaryIDList()[0];
    // Asks for the visual each time, as it is exchanged below.
    const auto clips = [&] {
        return visuals.GetLogicObjBehaviour(id)->GetNode()->GetComponentBelow<AnimationPlayer>();
    };
    clips()->Play("Fall");
    Frames(30);
    ASSERT_TRUE(clips()->IsPlaying("Fall"));
    const Node* model = clips()->GetNode();
    visuals.DestroyLogicObjBehaviour(id);
    visuals.CreateLogicObjBehaviour(id, ObjType::OBJ_MERCENARY, Player().ShowPos(), AXIS_Z);
    // Only if the pool gives out the same model again does the test say anything about the fall.
    ASSERT_EQ(clips()->GetNode(), model);
    Frames(1);
    EXPECT_FALSE(clips()->IsPlaying("Fall"));
}

TEST_F(ShownObjectsTest, WhoeverIsInThePictureMovesHoweverWideItIs) {
    // Nobody moves on his own then, and the camera can come to rest.
    ObjManager::Instance().SetEnableAllTick(false);
    Obj_Tribe* far = nullptr;
    for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
        far = tribe->IsMainPlayer() ? far : tribe;
    Frames(90); // the camera comes to rest
    for (const int32_t width : {1280, 2560}) {
        Screen::SetSize(width, 720);
        Frames(2);
        const Ray ray = Camera::Main()->ScreenToRay({10, 710});
        // Follows the ray to the ground at y = 0: from a height of 20 with a direction of -0.5 in
        // y, 20 / -0.5 = -40, so 40 lengths along the ray the height is 20 - 20 = 0. The ray must
        // not be level.
        const Vector3 corner = ray.origin - ray.direction * (ray.origin.y / ray.direction.y);
        far->SetPosition(MyInt3(corner));
        Frames(40);
        EXPECT_TRUE(Shown(*far).IsCurNeedUpdateTrans()) << width;
    }
    // The size holds for the whole process, so the next test gets the usual one back.
    Screen::SetSize(1280, 720);
}

// A revival gives him another visual.
TEST_F(ShownObjectsTest, TheCameraStaysWithAFriendWhoComesBack) {
    Obj_Tribe* watched = nullptr;
    for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
        watched = tribe->IsMainPlayer() ? watched : tribe;
    CameraController& camera = *SceneShowManager::Instance().GetCameraController();
    camera.SetFocusPlayer(watched);
    Frames(2);
    ObjBehaviourManager& visuals = ObjBehaviourManager::Instance();
    const Ref<Node> before = Shown(*watched).GetNode();
    // The pool may hand back the same node, so this tries up to nine times until the node is
    // another one.
    for (int32_t i = 0; i < 9 && Shown(*watched).GetNode() == before; ++i)
        visuals.CreateLogicObjBehaviour(watched->ObjID(), ObjType::OBJ_TRIBE, watched->ShowPos(), AXIS_Z);
    ASSERT_NE(Shown(*watched).GetNode(), before);
    // Moved after the exchange, so that a camera that held on to the old visual would be left
    // behind.
    watched->ObjMovementLogic()->ForceMoveToPos(Player().Position() - MyInt3::forward * 8);
    Frames(60);
    EXPECT_LT(Distance(camera.CurFocusPos(), watched->ShowPos()), 3);
}

TEST_F(ShownObjectsTest, ArrowsLeadFromATribeToTheEnemiesItSenses) {
    const Vector3 own = Player().ShowPos();
    for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>()) {
        if (tribe->IsMainPlayer())
            continue;
        // All enemies go to one spot, 12 along x, so that every arrow has to point along x.
        tribe->ObjMovementLogic()->ForceMoveToPos(MyInt3(own + Vector3{12, 0, 0}));
        tribe->SetTracedBy(Player(), true);
    }
    Shown(Player()).AddPart(ShowPart::APPERCEIVE);
    Frames(60);
    const size_t sensed = Player().ApperceiveEnemyList().size();
    EXPECT_GT(sensed, 0u);
    size_t arrows = 0;
    for (const Node* arrow : ShownScene::Current().EffectNode("AppArrowRoot")->Children()) {
        if (!arrow->IsActive())
            continue;
        ++arrows;
        // More than 0.9 means less than about 26 degrees off.
        EXPECT_GT(Dot(arrow->Forward(), AXIS_X), 0.9f);
        EXPECT_NEAR(Distance(arrow->Position(), own),
                    Player().Radius().single() + GlobalConfig::ApperceiveArrowOffsetR(), 1);
    }
    EXPECT_EQ(arrows, sensed);
}

// As one is when he falls and comes back: all effects end, and the pool gives them out anew.
TEST_F(ShownObjectsTest, WhoComesBackHasHisRingHisArrowAndHisAims) {
    const auto shownBelow = [](const Node& node, std::string_view part) {
        int32_t count = 0;
        for (const Renderer* renderer : node.GetComponentsBelow<Renderer>())
            count += renderer->GetNode()->Name() == part;
        return count;
    };
    for (int32_t life = 0; life < 3; ++life) {
        for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>()) {
            tribe->StopAllEffect();
            tribe->CloseRingMesh();
            tribe->PlayRingMesh();
            tribe->ShowRingMesh();
        }
        QueueShow(Show::CleanSkillIndicatorIndexCache());
        Frames(2);
        Player().ObjSkillLogic()->UpdateAllSkillShowData();
        Frames(20);
        // Exactly one: none would mean that it was lost, two that the one of an earlier life was
        // left over.
        for (const Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
            EXPECT_EQ(shownBelow(*Shown(*tribe).GetNode(), "Head"), 1) << "arrows in life " << life;
        QueueShow(Show::ShowSkillIndicator{0, MyInt3::forward, false, true}); // of the main weapon
        // What is queued needs frames to take effect, so the count comes after them.
        Frames(2);
        EXPECT_EQ(shownBelow(*Shown(Player()).GetNode(), "Reach(Clone)"), 1) << "in life " << life;
        QueueShow(Show::HideSkillIndicator());
    }
}

TEST_F(ShownObjectsTest, ABandCheersRoundAFireUntilTheBattleOpens) {
    const Node* fire = Node::FindActive("Arrival") ? Node::FindActive("Arrival")->Find("Fire") : nullptr;
    ASSERT_NE(fire, nullptr);
    ASSERT_FALSE(CombatUtil::IsStatusOpen());
    EXPECT_LT(Distance(fire->Position(), Player().ShowPos()), 0.1f);
    EXPECT_TRUE(fire->IsActive());
    EXPECT_EQ(Playing(Player(), "Cheer"), Player().MercenaryIDList().size());
    ASSERT_TRUE(Until([] { return CombatUtil::IsStatusOpen(); }));
    Frames(30);
    EXPECT_FALSE(fire->IsActive());
    EXPECT_EQ(Playing(Player(), "Cheer"), 0u);
}

TEST_F(ShownObjectsTest, NobodyRunsThroughARockBesideHisLeader) {
    const auto isInRock = [](MyInt3 place) {
        const NavMesh& ground = ObstacleManager::Instance().Mesh();
        return !ground.IsWalkable(ground.GetNearest(place));
    };
    // A place where the leader has room but some of his companions' places reach into the rock.
    Player().ObjMovementLogic()->ForceMoveToPos(MyInt3(Vector3{-80.2f, 0, -12}));
    Frames(60);
    int32_t inRock = 0;
    for (int32_t id : Player().MercenaryIDList()) {
        const auto* companion = ObjManager::Instance().Find<Obj_Mercenary>(id);
        inRock += isInRock(companion->Position());
        EXPECT_FALSE(isInRock(MyInt3(Shown(*companion).GetNode()->Position())));
    }
    // In the battle some do stand in the rock; were there none, the check of the visuals above
    // would prove nothing.
    EXPECT_GT(inRock, 0);
}

// Most of these places lie in the water.
TEST_F(ShownObjectsTest, AtTheWatersEdgeNobodyStandsOnAnothersSpot) {
    Player().ObjMovementLogic()->ForceMoveToPos(MyInt3(Vector3{35.4f, 0, -53.4f}));
    Frames(60);
    std::vector<Vector3> places;
    for (int32_t id : Player().MercenaryIDList())
        places.push_back(Shown(*ObjManager::Instance().Find<Obj_Mercenary>(id)).GetNode()->Position());
    ASSERT_EQ(places.size(), 6u);
    // Compares each pair once, 15 pairs for six companions. Moving each to the nearest dry ground
    // could put several on one point.
    for (size_t i = 0; i < places.size(); ++i)
        for (size_t j = 0; j < i; ++j)
            EXPECT_GT(Distance(places[i], places[j]), 0.3f) << i << " and " << j;
}

TEST_F(ShownObjectsTest, RingsTellMineFromTheirs) {
    ASSERT_TRUE(Until([] { return CombatUtil::IsStatusOpen(); })); // no white domes any more
    for (const Obj_Tribe* tribe : ObjRange<Obj_Tribe>()) {
        const std::vector<RingMesh*> rings = Shown(*tribe).GetNode()->GetComponentsBelow<RingMesh>();
        EXPECT_FALSE(rings.empty());
        const bool isMine = tribe == &Player();
        for (RingMesh* ring : rings) {
            // Gold has much green, red has little. A green between 0.4 and 0.6 is neither, and
            // fails for whichever tribe has it.
            const Color color = ring->SharedMaterials().at(0)->GetColor("_Color");
            EXPECT_EQ(color.r > 0.9f && color.g > 0.6f, isMine) << ring->GetNode()->Path(); // gold
            EXPECT_EQ(color.r > 0.9f && color.g < 0.4f, !isMine);                           // red
        }
    }
}

TEST_F(ShownObjectsTest, AStandingBandRaisesNoDustWhenItIsSeenAgain) {
    ObjBehaviour& band = Shown(Player());
    const StepDust* dust = band.GetNode()->GetComponentBelow<StepDust>(true);
    ASSERT_TRUE(dust && dust->m_ParticleSystem);
    // Out of sight for two frames without a step, so coming back must not be taken for one.
    band.SetVisible(false);
    Frames(2);
    band.SetVisible(true);
    Frames(30);
    EXPECT_EQ(dust->m_ParticleSystem->ParticleCount(), 0);
}

// A palisade as high as a man, before his feet.
TEST_F(ShownObjectsTest, WhatStandsRightBeforeTheBandLetsItBeSeen) {
    const Vector3 way = Camera::Main()->GetNode()->Position() - Player().ShowPos();
    // The way to the camera along the ground, with the height left out, so that the wall stands
    // before the band and not above it.
    const Vector3 towards = Normalized(Vector3{way.x, 0, way.z});
    Node* wall = Node::Create("Wall");
    // Raised by 1 because the box is 2 high and has its middle here, so that it reaches up from
    // the feet.
    wall->SetPosition(Player().ShowPos() + towards * 2.6f + AXIS_Y);
    wall->AddComponent<BoxCollider>()->m_Size = {1, 2, 0.3f};
    auto* renderer = wall->AddComponent<MeshRenderer>();
    renderer->SetSharedMaterials({std::make_shared<Material>(Shader::Find("Kestlow/Character"))});
    Frames(3);
    EXPECT_EQ(renderer->Materials()[0]->GetShader()->Name(), "Kestlow/ForegroundCulling");
    // The same wall on the far side of the band hides nothing, so it must get its own shader back.
    wall->SetPosition(Player().ShowPos() - towards * 3 + AXIS_Y);
    Frames(30);
    EXPECT_EQ(renderer->Materials()[0]->GetShader()->Name(), "Kestlow/Character") << "behind it";
}

TEST_F(ShownObjectsTest, DuskFallsAroundOnesOwnCamp) {
    const Environment& scene = *Environment::Active();
    // A copy, since the light that scene refers to changes below.
    const Color day = scene.m_SkyLight;
    const Node* fire = Node::FindActive("Dusk")->Find("Fire");
    Player().BeginCampsite(true);
    Frames(60);
    EXPECT_LT(scene.m_SkyLight.r, day.r);
    EXPECT_TRUE(fire->IsActive());
    EXPECT_NEAR(fire->Position().x, Player().ShowPos().x, 0.1f);
    Player().EndCampsite(false, false);
    Frames(90);
    // Exactly the old light and not nearly, or each camp could leave the day a little darker.
    EXPECT_EQ(scene.m_SkyLight, day);
    EXPECT_FALSE(fire->IsActive());
}

TEST_F(ShownObjectsTest, LightsGoOnRoundAnObjectOneByOne) {
    ObjBehaviour& shown = Shown(*ObjManager::Instance().Find<Obj_Mercenary>(Player().MercenaryIDList()[0]));
    shown.AddPart(ShowPart::LIGHT_PROGRESS);
    auto* lights = shown.Get<LightProgress>();
    lights->InitProgress(CAMP_FIRE, CAMP_FIRE, -1, 4, 2, 0.5f);
    const std::vector<Node*>& all = shown.GetNode()->Find("Model/LightProgressRoot")->Children();
    ASSERT_EQ(all.size(), 8u) << "what stands there, and what burns on it";
    // The four nodes that hold the fires stay active and are taken off: six active nodes mean two
    // fires.
    const auto burning = [&] { return std::ranges::count_if(all, &Node::IsActiveSelf) - 4; };
    EXPECT_EQ(burning(), 2);
    lights->UpdateProgress(1);
    EXPECT_EQ(burning(), 4);
    lights->UpdateProgress(0);
    EXPECT_EQ(burning(), 0);
    EXPECT_EQ(LightProgress::GetLightOnIndexByPercent(0, 1), 0) << "a single one always burns";
}

} // namespace
} // namespace client
