/*
 * Plays the newcomer's lesson in a launched application by sending touches and running frames.
 * Step gives the name of the current guide action and Reach waits for one, so the tests follow the
 * lesson by names such as LessonWalk. Touch places are worked out from where buttons, player and
 * targets are at that moment: finger 1 holds the stick, 2 the weapon, and 9 taps. Helpers with an
 * ASSERT leave only themselves when it fails, so callers wrap them or check the step afterwards.
 */
#include "application_fixture.h"
#include "picture_screen.h"

#include "app/client_data.h"
#include "app/procedure/game_procedure.h"
#include "app/procedure/scene_manager.h"
#include "app/touches/battle_thumbs.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/world/obj_range.h"
#include "battle/world/scene_objects/obj_altar.h"
#include "battle/world/scene_objects/obj_scene_item.h"
#include "bridge/guide/guide_manager.h"
#include "core/clock.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "event/game_event_dispatch.h"
#include "lobby/user_preference_data.h"
#include "support/temp_roots.h"
#include "ui/framework/ui_manager.h"
#include "ui/toolkit/ui_touch_camera.h"

namespace client {
namespace {

// Paths of interface nodes, which BattleThumbs::CentreOf turns into places on the screen.
constexpr const char *STICK = "MoveJoyStickRoot/Window/Stick/Ring",
                     *WEAPON = "SkillBarRoot/Right/MainWeapon/Button", *FIRE = "SkillBarRoot/CampBtn/Start",
                     *SKIP = "GuidePanel/Skip", *YES = "CMessageBoxPanel/Box/OK",
                     *CHINESE = "LanguagePanel/Box/Chinese";

// A newcomer's first start, played by touches alone. RENDER_PICTURES=folder shows each step, and
// SCREEN=800x480 on another screen.
class LessonTest : public ApplicationFixture {
protected:
    // With a fixed step, frame counts in these tests are times: 30 frames are one second of the
    // game.
    LessonTest() { Clock::SetFixedDelta(1.0f / 30); }
    ~LessonTest() override { Clock::SetFixedDelta(0); }

    // The roots come first, so that scripts and launch find an empty folder. With preferences from
    // an earlier run the player would be no newcomer.
    void SetUp() override {
        ClientData::SetRoots(m_Roots.Folder());
        ClientData::PrepareScripts();
        ApplicationFixture::SetUp();
        ASSERT_TRUE(Launch());
    }
    // Also runs after a failed test, so it lifts fingers still down and leaves a battle still
    // going on. The result of the waiting is ignored, as the base must be torn down in any case.
    void TearDown() override {
        Input::Release();
        if (!SceneManager::Instance().IsOnLobbyScene())
            GameProcedure::ChangeToLobbyScene();
        Until([] { return SceneManager::Instance().IsOnLobbyScene(); });
        ApplicationFixture::TearDown();
    }

    // Empty when no guide is running, which tests use to see that the lesson has stopped.
    static std::string Step() {
        const GuideAction* guide = Singleton<GuideManager>::GetInstance()->CurGuideAction();
        return guide ? guide->TabNewPlayerGuide()->LuaFileName : "";
    }
    static bool Reach(const std::string& step) {
        return Until([&] { return Step() == step; });
    }
    // Runs frames until the lobby is there, so it waits and does not merely ask.
    static bool IsHome() {
        return Until([] { return SceneManager::Instance().IsOnLobbyScene(); });
    }
    // Needs a main player: call it only while a battle scene stands.
    static const Obj_MainPlayer& Player() { return *ObjManager::Instance().MainPlayer(); }

    // Moves the game on by 20 frames, two thirds of a second, before the picture is kept. Steps
    // that follow count on that time as well.
    void Picture(const std::string& name) {
        Frames(20);
        m_Screen.Keep(name);
    }

    // Waits until the node has a place on the screen and touches are taken again. The centre is
    // asked for a second time after five more frames, since a panel may still be moving in.
    static void Tap(const char* path) {
        ASSERT_TRUE(Until([&] { return BattleThumbs::CentreOf(path).x > 0 && !UITouchCamera::IsResting(); }))
            << path;
        Frames(5);
        Tap(BattleThumbs::CentreOf(path));
    }
    // Beginning and end lie two frames apart, so that each phase is seen in a frame of its own.
    static void Tap(Vector2 place) {
        Input::OnTouch(9, TouchPhase::BEGAN, place);
        Frames(2);
        Input::OnTouch(9, TouchPhase::ENDED, place);
        Frames(2);
    }
    // From the button or stick towards the place, as the screen shows it.
    static Vector2 Towards(const char* path, Vector3 place) {
        // The ground's x and z become the screen's x and y; height plays no part in aiming.
        Vector3 way = place - Player().Position().vec3();
        way.y = 0;
        way = Normalized(way);
        // Distances are meant for a screen 720 high and scaled to the real one: at 480 the finger
        // moves 70 * 2 / 3, about 47 pixels.
        const float unit = static_cast<float>(Screen::Height()) / 720;
        return BattleThumbs::CentreOf(path) + Vector2{way.x, way.z} * (70 * unit);
    }
    template <typename F>
    static bool WalkTo(Vector3 place, F isDone) {
        // The stick's rest is taken once, before the touch, and all later moves are measured from
        // it, even if the ring follows the finger.
        const Vector2 rest = BattleThumbs::CentreOf(STICK);
        Input::OnTouch(1, TouchPhase::BEGAN, rest);
        Frames(2);
        const bool isThere = Until([&] {
            // The direction is worked out anew in each round, so he corrects his way as he goes.
            // Nearness is judged before normalizing, which would make each length 1; within 0.4
            // the finger returns to rest and he stops there instead of running past.
            Vector3 way = place - Player().Position().vec3();
            way.y = 0;
            const bool isNear = Length(way) < 0.4f;
            way = Normalized(way);
            Input::OnTouch(1, TouchPhase::MOVED,
                           rest + (isNear ? Vector2() : Vector2{way.x, way.z} * (0.09f * Screen::Height())));
            return isDone();
        });
        // The finger is lifted whether he got there or the waiting gave up.
        Input::OnTouch(1, TouchPhase::ENDED, rest);
        Frames(5);
        return isThere;
    }
    // Aims there, and lets go.
    static void Throw(Vector3 place) {
        Input::OnTouch(2, TouchPhase::BEGAN, BattleThumbs::CentreOf(WEAPON));
        Frames(3);
        Input::OnTouch(2, TouchPhase::MOVED, Towards(WEAPON, place));
        Frames(18);
        // Aimed again at the moment of release, because the player may have moved during the 18
        // frames. The target is a copy and stays where it was when Throw was called.
        Input::OnTouch(2, TouchPhase::ENDED, Towards(WEAPON, place));
        Frames(80); // until the next one is at hand
    }
    // The first object of the type, or the zero vector if there is none. Callers compare with
    // Vector3() before they rely on it.
    template <typename T>
    static Vector3 PlaceOf() {
        for (const T* each : ObjRange<T>())
            return each->Position().vec3();
        return {};
    }

    // The first tribe that is neither own nor friend, with the zero vector for none, as in
    // PlaceOf.
    static Vector3 Rivals() {
        for (const Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
            if (!tribe->IsOwnOrFriend())
                return tribe->Position().vec3();
        return {};
    }

    void WalkIntoTheLight() {
        ASSERT_TRUE(Reach("LessonWalk")) << m_Errors.Take();
        Picture("walk");
        // The buttons exist already but are scaled to nothing, so looking for the node alone would
        // not show that they are hidden.
        for (const char* weapon : {"Right/MainWeapon", "Right/SubWeapon"}) {
            const Node* button = UIManager::Instance()->GetUIObjByPath("SkillBarRoot")->Find(weapon);
            EXPECT_EQ(button->LocalScale().x, 0) << weapon << " comes later";
        }
        // The walk ends as soon as the step changes, so the place needs only to lie where the
        // light is noticed.
        ASSERT_TRUE(WalkTo({-10, 0, -5.5f}, [] { return Step() != "LessonWalk"; }));
    }
    void FellTheBoar() {
        ASSERT_TRUE(Reach("LessonStrike"));
        Picture("strike");
        // The boar moves, so its place is asked for before each throw. One throw takes 3 + 18 + 80
        // frames; twelve take about 40 seconds.
        for (int32_t i = 0; i < 12 && Step() == "LessonStrike"; ++i)
            Throw(PlaceOf<Obj_Npc>());
        ASSERT_EQ(Step(), "LessonGather");
    }
    void Gather() {
        ASSERT_TRUE(Reach("LessonGather"));
        Picture("gather");
        // Without this wait PlaceOf could give the zero vector, and he would walk to the middle of
        // the map.
        ASSERT_TRUE(Until([] { return PlaceOf<Obj_SceneItem>() != Vector3(); }));
        ASSERT_TRUE(WalkTo(PlaceOf<Obj_SceneItem>(), [] { return Step() != "LessonGather"; }));
    }

    // ---- somebody who does as he is told, and knows nothing else

    static const Node* Shown(const char* part) {
        // Null if the panel is missing, the part is missing or the part is not active, so callers
        // need a single test.
        const Node* panel = Node::FindActive("GuidePanel");
        const Node* node = panel ? panel->Find(part) : nullptr;
        return node && node->IsActive() ? node : nullptr;
    }
    static Vector2 OnScreen(Vector3 place, const Camera& camera) {
        const Vector3 point = camera.WorldToScreen(place);
        return {point.x, point.y};
    }
    // Where the arrow points, from the tribe; none without one.
    static Vector2 WayOfArrow() {
        const Node* mark = Shown("Mark");
        if (!mark)
            return {};
        // The mark belongs to the interface and the player to the world, so each goes through its
        // own camera. Only on the screen can the two places be subtracted.
        const Vector2 way = OnScreen(mark->Position(), *UITouchCamera::CurrentCamera()) -
                            OnScreen(Player().Position().vec3(), *Camera::Main());
        // Gives length 1 for all but the nearest marks: (30, 40) becomes (0.6, 0.8). Below one
        // pixel the divisor stays 1, which avoids dividing by zero.
        return way * (1 / std::max(Length(way), 1.0f));
    }
    // Holds the stick one way for a number of frames, with no goal. A way of length 1 moves the
    // finger 0.09 of the screen's height.
    static void Walk(Vector2 way, int32_t frames) {
        const Vector2 rest = BattleThumbs::CentreOf(STICK);
        Input::OnTouch(1, TouchPhase::BEGAN, rest);
        Frames(2);
        Input::OnTouch(1, TouchPhase::MOVED, rest + way * (0.09f * Screen::Height()));
        Frames(frames);
        Input::OnTouch(1, TouchPhase::ENDED, rest);
        Frames(2);
    }
    // The boar goes before the rivals, so one function serves both steps with throwing.
    static Vector3 Foe() {
        const Vector3 boar = PlaceOf<Obj_Npc>();
        return boar != Vector3() ? boar : Rivals();
    }
    // Makes one decision a call, so it belongs in a loop. A hand with a halo means the camp
    // button, except in the two throwing steps; then comes a foe within reach, then the arrow, and
    // with none of these he waits ten frames.
    void DoAsTold() {
        constexpr float REACH = 6;
        const Vector3 foe = Foe();
        if (Shown("Hand") && Shown("Halo") && Step() != "LessonStrike" && Step() != "LessonWin")
            Tap(FIRE);
        else if (foe != Vector3() && Length(foe - Player().Position().vec3()) < REACH)
            Throw(foe);
        else if (const Vector2 way = WayOfArrow(); way != Vector2())
            Walk(way, 10);
        else
            Frames(10);
    }

    TempRoots m_Roots; // with preferences of its own
    PictureScreen m_Screen;
};

TEST_F(LessonTest, ANewcomerPlaysItThrough) {
    Tap(CHINESE);
    ASSERT_NO_FATAL_FAILURE(WalkIntoTheLight());
    ASSERT_NO_FATAL_FAILURE(FellTheBoar());
    ASSERT_NO_FATAL_FAILURE(Gather());
    ASSERT_TRUE(Reach("LessonCamp"));
    Picture("camp");
    Tap(FIRE);
    ASSERT_TRUE(Reach("LessonEat"));
    Frames(40);
    Picture("eat");
    ASSERT_TRUE(Reach("LessonAltar"));
    Picture("altar");
    // The goal lies beside the altar, 2 along x and 1 along z from its centre, and the step ends
    // the walk.
    ASSERT_TRUE(WalkTo(PlaceOf<Obj_Altar>() - Vector3{2, 0, 1}, [] { return Step() != "LessonAltar"; }));
    ASSERT_TRUE(Reach("LessonWin"));
    ASSERT_TRUE(Until([] { return Shown("Bubble"); }));
    const Vector2 cry = OnScreen(Shown("Bubble/Face")->Position(), *UITouchCamera::CurrentCamera());
    // The bubble must stay below the top tenth of the screen, under 648 on one 720 high.
    EXPECT_LT(cry.y, 0.9f * Screen::Height()) << "he is read while he comes";
    Picture("rivals");
    Frames(80);
    Picture("win");
    // Nine throws of 101 frames each are 909 frames, or about 30 seconds.
    constexpr int32_t HALF_A_MINUTE = 9; // throws
    for (int32_t i = 0; i < HALF_A_MINUTE && Step() == "LessonWin"; ++i)
        Throw(Rivals());
    ASSERT_EQ(Step(), "LessonOver");
    const Node* count = Shown("Top/Count");
    ASSERT_NE(count, nullptr);
    for (int32_t i = 0; i < count->ChildCount(); ++i)
        EXPECT_TRUE(count->Child(i)->Find("Done")->IsActiveSelf()) << i;
    Frames(20);
    Picture("over");
    ASSERT_TRUE(IsHome());
    EXPECT_TRUE(UserPreferenceData::GetNewPlayerGuideFinishFlag("GuideStartEvent_OpenCombatGuide"));
    // The expression has to match the whole text and its parts cannot cross a line end. So the one
    // line about entering the lobby is allowed, and any further error fails the test.
    EXPECT_THAT(m_Errors.Take(), testing::MatchesRegex("[^\n]*enter ChangeToLobbyScene[^\n]*\n"));
}

TEST_F(LessonTest, WhoAlwaysThrowsTheWrongWayIsShownAndComesThrough) {
    Tap(CHINESE);
    ASSERT_TRUE(Reach("LessonWalk"));
    // Ends the earlier steps by their events, such as GuideFinishEvent_LessonWalk, without playing
    // them.
    for (const char* step :
         {"LessonWalk", "LessonStrike", "LessonGather", "LessonCamp", "LessonEat", "LessonAltar"})
        GameEventDispatch::DispatchEventToCGuide(std::string("GuideFinishEvent_") + step, {});
    ASSERT_TRUE(Reach("LessonWin"));
    Frames(150);                     // until they have come
    constexpr int32_t A_MINUTE = 20; // throws
    int32_t shown = 0, throws = 0;
    for (; throws < A_MINUTE && Step() == "LessonWin"; ++throws) {
        // The rival's place mirrored at the player: with the player at x 1 and the rival at x 4 it
        // gives 1 * 2 - 4 = -2, as far off on the other side.
        Throw(Player().Position().vec3() * 2 - Rivals());
        // The help is looked for while the weapon is held. This touch is cancelled and not ended,
        // so that it does not count as a throw.
        Input::OnTouch(2, TouchPhase::BEGAN, BattleThumbs::CentreOf(WEAPON)); // at once the next one
        Frames(5);
        shown += Shown("Hand") != nullptr;
        if (throws == 5)
            Picture("wrong_way");
        Input::OnTouch(2, TouchPhase::CANCELED, BattleThumbs::CentreOf(WEAPON));
    }
    // The hand must be there in more than half of the throws, with whole numbers: 20 throws need
    // at least 11. The lesson must end all the same, though he never aims right.
    EXPECT_GT(shown, throws / 2);
    EXPECT_EQ(Step(), "LessonOver");
}

TEST_F(LessonTest, WhoWalksOffAndLeavesAtEachStepFinishesIt) {
    Tap(CHINESE);
    for (const char* step : {"LessonWalk", "LessonStrike", "LessonGather", "LessonCamp", "LessonEat",
                             "LessonAltar", "LessonWin"}) {
        ASSERT_TRUE(Reach(step));
        Frames(15);
        // The way has length 1, so the stick is pushed fully, for two seconds. He is then off the
        // spot from which the step would be easy.
        Walk({0.6f, -0.8f}, 60);
        GameProcedure::ChangeToLobbyScene();
        ASSERT_TRUE(IsHome());
        Frames(10);
        // Beginning again must lead to the step he left, not to the first. He walks off once more,
        // so that the hints have to bring him back from elsewhere.
        GameEventDispatch::DispatchEventToLWithLuaTabName("Lesson", "Begin");
        ASSERT_TRUE(Reach(step));
        Frames(15);
        Walk({0.6f, -0.8f}, 60);
        Picture(std::string("away_") + step);
        // At most 200 decisions for a step; a guide that leads nowhere fails at the check below
        // instead of running on.
        for (int32_t i = 0; i < 200 && Step() == step; ++i)
            DoAsTold();
        ASSERT_NE(Step(), step);
    }
    // No call to leave is needed after the last step: winning brings him home by itself.
    EXPECT_TRUE(IsHome());
    EXPECT_TRUE(UserPreferenceData::GetNewPlayerGuideFinishFlag("GuideStartEvent_OpenCombatGuide"));
}

TEST_F(LessonTest, WhoLeavesGoesOnWhereHeWasAndMaySkipTheRest) {
    Tap(CHINESE);
    ASSERT_NO_FATAL_FAILURE(WalkIntoTheLight());
    ASSERT_NO_FATAL_FAILURE(FellTheBoar());
    GameProcedure::ChangeToLobbyScene();
    ASSERT_TRUE(IsHome());
    EXPECT_EQ(Step(), "");
    Frames(100); // nothing calls him back
    EXPECT_TRUE(SceneManager::Instance().IsOnLobbyScene());

    GameEventDispatch::DispatchEventToLWithLuaTabName("Lesson", "Begin"); // as the settings do
    // Walking and striking were done before he left, so the lesson goes on with the third step.
    ASSERT_TRUE(Reach("LessonGather"));
    Tap(SKIP);
    Picture("skip");
    // The first tap only asks. The step must still be running until YES is pressed.
    EXPECT_EQ(Step(), "LessonGather");
    Tap(YES);
    ASSERT_TRUE(IsHome());
    // Skipping sets the same flag as playing to the end.
    EXPECT_TRUE(UserPreferenceData::GetNewPlayerGuideFinishFlag("GuideStartEvent_OpenCombatGuide"));
    EXPECT_TRUE(Reach("ShowStartMatchGuide")); // a hand on the way into a battle
    Frames(300);
    Picture("hint");
    const auto isHandShown = [] {
        const Node* guide = Node::FindActive("GuidePanel");
        return guide != nullptr && guide->Find("Hand")->IsActive();
    };
    EXPECT_TRUE(Until(isHandShown));
    // The mode button's place comes from the interface's camera, and that point is tapped
    // directly.
    const Vector3 mode = UITouchCamera::CurrentCamera()->WorldToScreen(
        Node::FindActive("LobbyPanel")->Find("Content/Mode")->Position());
    Tap({mode.x, mode.y});
    Picture("modes");
    EXPECT_FALSE(isHandShown()); // the list lies over what it points to
}

TEST_F(LessonTest, WhoIsBackInTheCampMayBeginAnewAtOnce) {
    Tap(CHINESE);
    ASSERT_TRUE(Reach("LessonWalk"));
    Tap(SKIP);
    Tap(YES);
    ASSERT_TRUE(IsHome());
    // The hint has become the current guide although its panel may not be there yet. Beginning the
    // lesson now must replace it, and since skipping counted as finishing, it starts with the
    // first step again.
    ASSERT_TRUE(Reach("ShowStartMatchGuide")); // whose panel is still on its way
    GameEventDispatch::DispatchEventToLWithLuaTabName("Lesson", "Begin");
    EXPECT_TRUE(Reach("LessonWalk"));
}

} // namespace
} // namespace client
