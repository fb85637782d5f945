/*
 * Plays battles with simulated fingers and keys and checks what the player's tribe does, what the
 * screen shows and what is heard. The fixture starts a seeded battle for three, waits until it
 * takes orders and goes back to the lobby afterwards. Tests look up a button's place by its path,
 * hand touches to Input and let frames pass, because an effect shows some frames after its cause;
 * then they read positions, counts and shown nodes. Counts run on through a test, so later
 * expectations build on earlier ones. The test of touch scripts needs no battle.
 */
#include "steered_fixture.h"

#include "app/battle/battle_visit.h"
#include "app/procedure/game_procedure.h"
#include "app/procedure/scene_manager.h"
#include "app/touches/battle_thumbs.h"
#include "app/touches/touch_script.h"
#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/lockstep/lockstep_sender.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/objects/tribe/talent_logic.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "battle/world/obj_range.h"
#include "config/rows/sound_id.h"
#include "config/tables/tab_skill_tribe_stage.h"
#include "engine/animation/tweener.h"
#include "engine/render/renderer.h"
#include "engine/render/utils_render.h"
#include "engine/scene/collider.h"
#include "engine/sound/audio_source.h"
#include "event/event_define.h"
#include "lobby/user_preference_data.h"
#include "show/camera/camera_controller.h"
#include "show/objects/obj_behaviour_manager.h"
#include "show/scene/scene_show_manager.h"
#include "ui/framework/ui_manager.h"
#include "ui/toolkit/ui_touch_camera.h"

#include <sstream>

namespace client {
namespace {

constexpr int32_t BATTLE = 12, BATTLE_SCENE = 10;
// Card 12 times ten; Said() adds how often it was said.
constexpr int32_t SECOND_CARD = 120;                               // of the wheel, as Said() counts
constexpr int32_t TRAP = 13, DRUM = 14, FIRE_POT = 15, TOTEM = 16; // on the ground
// IsAimShown() adds "/Aim" to the paths of the weapons and the roll, so these must name the node
// that has the aim below it.
constexpr const char *STICK = "MoveJoyStickRoot/Window/Stick/Ring",
                     *WEAPON = "SkillBarRoot/Right/MainWeapon/Button",
                     *SECOND = "SkillBarRoot/Right/SubWeapon/Button",
                     *ROLL = "SkillBarRoot/Right/Dodge/Button", *CANCEL = "SkillBarRoot/Cancel/Area",
                     *TAUNT = "SkillBarRoot/Social/Taunt", *SAY = "SkillBarRoot/Social/Say",
                     *CAMP = "SkillBarRoot/CampBtn/Start";

// The phone rings: it shows something else, and the game again later.
void Call() {
    // A frame runs in both states, so that the game can react to the pause before it is over.
    for (const bool isPaused : {true, false}) {
        Input::Release();
        Engine::SetPaused(isPaused);
        Engine::RunFrame();
    }
}

// The helpers are static, so that lambdas without captures and plain function pointers can use
// them too.
class ControlsTest : public SteeredFixture {
protected:
    void SetUp() override {
        // A fatal failure leaves just the function it happens in; without the macro this one would
        // go on after a failed start.
        ASSERT_NO_FATAL_FAILURE(SteeredFixture::SetUp());
        LocalBattle::Choose({.CopySceneId = BATTLE, .PlayerCount = 3, .Seed = 1, .HasPlayer = true});
        GameProcedure::ChangeScene(BATTLE_SCENE);
        // Touches that come before the battle takes orders would be lost, and a test would fail
        // for the wrong reason.
        ASSERT_TRUE(Until([] { return CombatUtil::IsStatusOpen() && CombatUtil::IsCanOperate(); }));
        Frames(10);
        ASSERT_NE(ObjManager::Instance().MainPlayer(), nullptr);
    }
    void TearDown() override {
        // A test that an ASSERT has ended may leave fingers or keys down; they are let go before
        // the scene changes.
        Input::Release();
        Frames(2);
        GameProcedure::ChangeToLobbyScene();
        Until([] { return SceneManager::Instance().IsOnLobbyScene(); });
        ApplicationFixture::TearDown();
    }

    static void Touch(TouchPhase phase, Vector2 place, int64_t finger = 1) {
        // The two frames let the game see this touch before the next one comes. A test that wants
        // several touches within one frame calls Input::OnTouch() itself.
        Input::OnTouch(finger, phase, place);
        Frames(2);
    }
    static void Tap(const char* path) {
        // Finger 9 is one that no test holds down meanwhile, so a tap can come while fingers 1 and
        // 2 are busy.
        Touch(TouchPhase::BEGAN, BattleThumbs::CentreOf(path), 9);
        Touch(TouchPhase::ENDED, BattleThumbs::CentreOf(path), 9);
    }
    static const Obj_MainPlayer& Player() { return *ObjManager::Instance().MainPlayer(); }
    // How far the tribe goes in a second.
    static float Way() {
        // Measuring uses up these 30 frames, so whatever is held or waiting goes on meanwhile.
        // What counts is the straight line from start to end, not the path between.
        const Vector3 before = Player().Position().vec3();
        Frames(30);
        return Length(Player().Position().vec3() - before);
    }
    static const PlayerCounts& Counts() {
        return *CombatManager::Instance().PlayerCombatDataContainer().GetTribeCombatData(Player().Guid());
    }
    // Adds up the uses of all cards, so a blow with the main weapon and one with the second make
    // 2. Rolls aren't among them.
    static int32_t Shots() {
        int32_t sum = 0;
        for (const auto& [card, count] : Counts().UsedWeaponDataDict)
            sum += count;
        return sum;
    }
    // Puts the card and its count into one number: card 12 said twice gives 12 * 10 + 2 = 122, and
    // silence gives 0. It can be read back as long as one card was said fewer than ten times.
    static int32_t Said() {
        int32_t sum = 0;
        for (const auto& [card, count] : Counts().SocialSkillCountDict)
            sum += card * 10 + count;
        return sum;
    }
    static bool IsAimShown(const char* button = WEAPON) {
        // Relies on CentreOf() giving a negative x for a node that isn't shown.
        return BattleThumbs::CentreOf((std::string(button) + "/Aim").c_str()).x >= 0;
    }
    static bool IsHeard(std::string_view clip) {
        return std::ranges::any_of(Node::FindActive("Sound")->Children(), [&](const Node* channel) {
            const auto* source = channel->GetComponent<AudioSource>();
            // The clip is looked at after IsPlaying(), so a silent channel's clip isn't touched. A
            // sound that has ended doesn't count, so this has to be asked soon after the cause.
            return source->IsPlaying() && source->m_Clip->Name() == clip;
        });
    }
    // On the ground: how far the weapon reaches, or where it works.
    static bool AreMarksShown() {
        const ObjBehaviour* shown = ObjBehaviourManager::Instance().GetLogicObjBehaviour(Player().ObjID());
        return std::ranges::any_of(shown->GetNode()->GetComponentsBelow<Renderer>(),
                                   [](const Renderer* each) {
                                       // Marks are told by name, their own or their parent's. If
                                       // those names changed, the checks that expect no marks
                                       // would pass for nothing.
                                       return each->GetNode()->Name().starts_with("Reach") ||
                                              each->GetNode()->Parent()->Name().starts_with("Circle");
                                   });
    }
};

TEST_F(ControlsTest, AStickLetsGoWhateverTakesTheFinger) {
    const Vector2 stick = BattleThumbs::CentreOf(STICK);
    // Checks that the tribe really walks before something stops it; otherwise the later 0 would
    // prove nothing. In these coordinates y grows upwards.
    const auto walk = [&] {
        Touch(TouchPhase::BEGAN, stick);
        Touch(TouchPhase::MOVED, stick + Vector2{0, 70});
        EXPECT_GT(Way(), 1);
    };
    walk();
    Touch(TouchPhase::ENDED, stick);
    // The stop takes some frames to reach the battle, but after them the tribe has to stand quite
    // still.
    Frames(10);
    EXPECT_EQ(Way(), 0);

    // No ENDED follows here: the touch is taken away, and the next walk() puts the same finger
    // down anew.
    for (void (*takeFinger)() : {&Input::Release, &Call}) {
        walk();
        takeFinger();
        Frames(10);
        EXPECT_EQ(Way(), 0);
    }

    walk();
    // This time the finger stays down while the stick vanishes under it. The interface is shown
    // again at the end, since the change isn't bound to this test.
    UIManager::EnableAllUIVisible(false);
    Frames(10);
    EXPECT_EQ(Way(), 0);
    UIManager::EnableAllUIVisible(true);
}

TEST_F(ControlsTest, AThumbBesideTheStickIsHeardAndATrembleIsNot) {
    const Vector2 beside = BattleThumbs::CentreOf(STICK) + Vector2{80, -80};
    Touch(TouchPhase::BEGAN, beside);
    // These lie 5, 5.4 and 6.7 pixels from where the thumb came down, and none of them may move
    // the tribe. The 60 pixels further down must.
    for (const Vector2 tremble : {Vector2{4, 3}, Vector2{-5, 2}, Vector2{3, -6}})
        Touch(TouchPhase::MOVED, beside + tremble);
    EXPECT_EQ(Way(), 0);
    Touch(TouchPhase::MOVED, beside + Vector2{60, 0});
    EXPECT_GT(Way(), 1);
    Touch(TouchPhase::ENDED, beside);
    Frames(10);

    Screen::SetDpi(480); // where lists wait for 30 pixels
    const Vector2 stick = BattleThumbs::CentreOf(STICK);
    Touch(TouchPhase::BEGAN, stick);
    Touch(TouchPhase::MOVED, stick + Vector2{0, 15});
    EXPECT_GT(Way(), 1);
    // The density belongs to the whole screen and would outlast the test.
    Screen::SetDpi(0);
}

TEST_F(ControlsTest, AThumbThatPressesAndSlidesWithinAFrameSteersWhereItSlides) {
    const Vector2 stick = BattleThumbs::CentreOf(STICK);
    const Vector3 before = Player().Position().vec3();
    // Both touches arrive before a frame runs; with Touch() two frames would lie between them and
    // the case wouldn't arise.
    Input::OnTouch(1, TouchPhase::BEGAN, stick);
    Input::OnTouch(1, TouchPhase::MOVED, stick + Vector2{70, 0});
    Frames(30);
    const Vector3 way = Player().Position().vec3() - before;
    // The first product tells how far the tribe went to the right, the second how far it strayed
    // up or down.
    EXPECT_GT(Dot(way, Utils::GetSceneOffsetPosByUI(1, 0)), 1);
    EXPECT_NEAR(Dot(way, Utils::GetSceneOffsetPosByUI(0, 1)), 0, 0.1f);
}

// The server's turn went without it.
TEST_F(ControlsTest, ALostTurnOfTheStickIsMadeUpFor) {
    const Vector2 stick = BattleThumbs::CentreOf(STICK);
    Touch(TouchPhase::BEGAN, stick);
    Touch(TouchPhase::MOVED, stick + Vector2{70, 0});
    Frames(10);
    const Vector3 right = Utils::GetSceneOffsetPosByUI(1, 0);
    // Sends the tribe to the left past the stick, while the thumb stays where it was. No new touch
    // comes, so the stick itself has to notice that the tribe goes elsewhere.
    ObjManager::Instance().MainPlayer()->MoveToDirection(MyInt3(-right));
    Frames(10);
    const Vector3 before = Player().Position().vec3();
    // The ten frames before are for turning back; these ten have to lead to the right.
    Frames(10);
    EXPECT_GT(Dot(Player().Position().vec3() - before, right), 0.5f);
}

TEST_F(ControlsTest, OnlyADragAimsAWeapon) {
    const Vector2 weapon = BattleThumbs::CentreOf(WEAPON);
    const Vector3 ahead = Player().Forward().vec3();
    // The thumb first goes 40 pixels to the left, so that an aim has begun before it gets to where
    // it is lifted. The 60 frames let the blow end before the next one.
    const auto shootWith = [&](Vector2 slide) {
        Touch(TouchPhase::BEGAN, weapon);
        Touch(TouchPhase::MOVED, weapon + Vector2{-40, 0});
        Touch(TouchPhase::MOVED, weapon + slide);
        Touch(TouchPhase::ENDED, weapon + slide);
        Frames(60);
        return Player().Forward().vec3();
    };
    // This thumb ends 5.8 pixels from the middle, so the blow goes ahead. Between directions of
    // length 1 a distance of 0.1 is about six degrees. This case has to come first, as the next
    // one turns the tribe.
    EXPECT_LT(Distance(shootWith({3, -5}), ahead), 0.1f); // back to the middle, as well as a thumb can
    EXPECT_LT(Distance(shootWith({60, 0}), Utils::GetSceneOffsetPosByUI(1, 0)), 0.1f);
}

TEST_F(ControlsTest, ATapCountsOnceAndCancelledAimsNever) {
    Tap(WEAPON);
    Frames(60);
    EXPECT_EQ(Shots(), 1);

    const Vector2 weapon = BattleThumbs::CentreOf(WEAPON);
    Touch(TouchPhase::BEGAN, weapon);
    // The finger stays the one that pressed the weapon, though it is lifted over another area.
    // Shots() must stay at the 1 of the tap before.
    Touch(TouchPhase::MOVED, BattleThumbs::CentreOf(CANCEL));
    Touch(TouchPhase::ENDED, BattleThumbs::CentreOf(CANCEL));
    Frames(60);
    EXPECT_EQ(Shots(), 1);

    Touch(TouchPhase::BEGAN, weapon);
    Touch(TouchPhase::MOVED, weapon + Vector2{50, 0});
    // The aim was 50 pixels out, but a touch that is taken away isn't one that is lifted.
    Input::Release();
    Frames(60);
    EXPECT_EQ(Shots(), 1);

    Tap(TAUNT);
    Frames(60);
    EXPECT_EQ(Counts().TauntCount, 1);
}

TEST_F(ControlsTest, KeysDoAsThumbsDo) {
    const auto press = [](bool isDown) { Input::OnKey(KeyCode::SPACE, isDown); };
    // Press and release come before a frame runs, so no frame sees the key held, and it must count
    // all the same.
    press(true); // within one frame
    press(false);
    Frames(60);
    EXPECT_EQ(Shots(), 1);

    press(true);
    Input::OnKey(Key('w'), true);
    Frames(5);
    EXPECT_TRUE(IsAimShown());
    EXPECT_GT(Way(), 1);
    // This drops the keys as well as the fingers: the walk ends, and the aim ends without a blow.
    Input::Release(); // another window has the keyboard
    Frames(60);
    EXPECT_FALSE(IsAimShown());
    EXPECT_EQ(Way(), 0);
    EXPECT_EQ(Shots(), 1);

    press(true);
    Frames(10);
    press(false);
    // Release and press fall into the same frame. The release makes the second blow, and the press
    // that follows begins a new aim, which is still shown because the key stays down.
    press(true); // again, while a slow picture was drawn
    Frames(60);
    EXPECT_EQ(Shots(), 2);
    EXPECT_TRUE(IsAimShown());
}

TEST_F(ControlsTest, ATapAimsAtNothingWhereverItHitsTheButton) {
    const Vector3 ahead = Player().Forward().vec3();
    // The thumb lands 64 pixels from the middle and slides 7. Measured from the middle this would
    // be as long as a drag that aims; measured from where it came down it is a tap.
    const Vector2 edge = BattleThumbs::CentreOf(WEAPON) + Vector2{45, -45};
    Touch(TouchPhase::BEGAN, edge);
    Touch(TouchPhase::MOVED, edge + Vector2{-5, 5});
    Touch(TouchPhase::ENDED, edge + Vector2{-5, 5});
    Frames(60);
    EXPECT_EQ(Shots(), 1);
    EXPECT_LT(Distance(Player().Forward().vec3(), ahead), 0.1f);
}

// Not at one and then at the other of two that are as near.
TEST_F(ControlsTest, ARestingThumbStaysWithWhomItFound) {
    std::vector<Obj_Tribe*> foes;
    for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
        if (tribe->ObjID() != Player().ObjID())
            foes.push_back(tribe);
    // The indices 0 and 1 below need both foes, which are the three players without this one.
    ASSERT_EQ(foes.size(), 2u);
    // Turns the direction ahead by a quarter within the ground: (0, 0, 1) becomes (1, 0, 0).
    const Vector3 ahead = Player().Forward().vec3(), aside{ahead.z, 0, -ahead.x};
    const auto place = [&](float first, float second) { // how far ahead
        // The foes stand three steps to either side, so the sign of aim() tells which one is aimed
        // at: above 0 the first, below 0 the second.
        foes[0]->SetPosition(Player().Position() + MyInt3(ahead * first + aside * 3));
        foes[1]->SetPosition(Player().Position() + MyInt3(ahead * second - aside * 3));
    };
    const auto aim = [&] { return Dot(Player().IndicatorDir().vec3(), aside); };
    place(5, 20);
    Touch(TouchPhase::BEGAN, BattleThumbs::CentreOf(WEAPON));
    // The first foe is 5.8 steps away, from 5 ahead and 3 aside. At 4.8 the second is 5.7 away and
    // so a little nearer, at 5.2 a little farther; the aim must stay with the first throughout.
    for (const float second : {4.8f, 5.2f, 4.5f, 5.5f}) {
        place(5, second);
        Frames(1);
        EXPECT_GT(aim(), 0.05f) << second;
    }
    // Now the first foe is 20 ahead and the second 5, a difference large enough for the aim to
    // change over.
    place(20, 5); // he has gone
    Frames(1);
    EXPECT_LT(aim(), -0.05f);
    Touch(TouchPhase::ENDED, BattleThumbs::CentreOf(CANCEL));
}

// One foe stands three steps behind, one eight steps ahead, where a fire pot comes down. A drum is for the
// own side.
TEST_F(ControlsTest, ATapAimsAtWhomItsWeaponHitsBest) {
    struct Case {
        // Below 0 the main weapon is used and nothing is picked up.
        int32_t found;
        TalentSlot slot;
        bool isAhead;
    };
    Obj_MainPlayer& player = *ObjManager::Instance().MainPlayer();
    const Vector3 ahead = Player().Forward().vec3();
    for (const Case& each : {Case{-1, TalentSlot::TS_MAINWEAPON, false},
                             {TRAP, TalentSlot::TS_SUBWEAPON_WHTITE, false},
                             {DRUM, TalentSlot::TS_SUBWEAPON_WHTITE, true},
                             {FIRE_POT, TalentSlot::TS_SUBWEAPON_RED, true},
                             {TOTEM, TalentSlot::TS_SUBWEAPON_YELLOW, false}}) {
        SCOPED_TRACE(each.found);
        if (each.found >= 0) {
            player.PickWeapon(each.found);
            // Picking up isn't enough to aim with a weapon: its slot has to be put to hand. The
            // trap and the drum share one.
            player.ObjTalentLogic()->EquipTalentCardData(each.slot);
            Frames(10);
        }
        float place = -3;
        // std::exchange hands out -3 and leaves 8 behind, so the first foe of the range stands
        // behind and the next one ahead.
        for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
            if (tribe != &player)
                tribe->SetPosition(Player().Position() + MyInt3(ahead * std::exchange(place, 8.0f)));
        Touch(TouchPhase::BEGAN, BattleThumbs::CentreOf(each.found < 0 ? WEAPON : SECOND));
        EXPECT_EQ(Dot(Player().IndicatorDir().vec3(), ahead) > 0, each.isAhead);
        // Lifting over the cancel area uses nothing up and ends the aim before the next case.
        Touch(TouchPhase::ENDED, BattleThumbs::CentreOf(CANCEL));
        Frames(10);
    }
}

TEST_F(ControlsTest, WhoThrowsAsideRunsOnFaceFirst) {
    const Vector2 stick = BattleThumbs::CentreOf(STICK), weapon = BattleThumbs::CentreOf(WEAPON);
    const Vector3 up = Utils::GetSceneOffsetPosByUI(0, 1), right = Utils::GetSceneOffsetPosByUI(1, 0);
    Touch(TouchPhase::BEGAN, stick);
    Touch(TouchPhase::MOVED, stick + Vector2{0, 70});
    Frames(20);
    // The second finger throws to the right while the first goes on holding the stick up.
    Touch(TouchPhase::BEGAN, weapon, 2);
    Touch(TouchPhase::MOVED, weapon + Vector2{60, 0}, 2);
    Touch(TouchPhase::ENDED, weapon + Vector2{60, 0}, 2);
    // With the two frames of Touch() these make six after the throw, when the tribe still faces
    // the way of the throw. Thirty frames later it must face the way it runs.
    Frames(4);
    EXPECT_LT(Distance(Player().Forward().vec3(), right), 0.1f);
    Frames(30);
    EXPECT_LT(Distance(Player().Forward().vec3(), up), 0.1f);
}

TEST_F(ControlsTest, ATapInVainIsAnswered) {
    const auto tap = [&](const char* button) {
        // The pause lets the last refusal fade, and the check proves it; otherwise an old sound
        // could pass for an answer to this tap.
        Frames(20);
        EXPECT_FALSE(IsHeard("Sound/Panel/Refused.ogg")) << button;
        Tap(button);
        return IsHeard("Sound/Panel/Refused.ogg");
    };
    EXPECT_FALSE(tap(WEAPON));
    EXPECT_TRUE(tap(WEAPON)) << "it waits";
    // Two rolls in a row are granted, and the third finds none left. The weapon and the taunt are
    // refused at the second tap already.
    EXPECT_FALSE(tap(ROLL));
    EXPECT_FALSE(tap(ROLL));
    EXPECT_TRUE(tap(ROLL)) << "none is left";
    EXPECT_FALSE(tap(TAUNT));
    EXPECT_TRUE(tap(TAUNT)) << "it waits";
}

TEST_F(ControlsTest, WhoWatchesAnotherHearsWhatHappensThere) {
    for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>()) {
        if (tribe->ObjID() == Player().ObjID())
            continue;
        // If the two stood closer, the sound would be heard from the start and the camera's change
        // would prove nothing.
        ASSERT_GT(Distance(tribe->ShowPos(), Player().ShowPos()), 55); // too far to be heard
        tribe->PlaySound(SoundId::TRAP_SNAP, true);
        Frames(2);
        EXPECT_FALSE(IsHeard("Sound/Battle/TrapSnap.ogg"));
        SceneShowManager::Instance().GetCameraController()->SetFocusPlayer(tribe);
        // The camera needs time to get there before the same sound is played again.
        Frames(60);
        tribe->PlaySound(SoundId::TRAP_SNAP, true);
        Frames(2);
        EXPECT_TRUE(IsHeard("Sound/Battle/TrapSnap.ogg"));
        break;
    }
}

TEST_F(ControlsTest, WhoLetsWeaponsAimSlidesInVain) {
    // The setting outlives the test, which is why the last line puts it back to 1.
    UserPreferenceData::SetSkillControlType(2);
    const Vector3 ahead = Player().Forward().vec3();
    const Vector2 weapon = BattleThumbs::CentreOf(WEAPON);
    Touch(TouchPhase::BEGAN, weapon);
    Touch(TouchPhase::MOVED, weapon + Vector2{60, 0});
    Touch(TouchPhase::ENDED, weapon + Vector2{60, 0});
    Frames(60);
    EXPECT_EQ(Shots(), 1);
    // A slide of 60 pixels turns the tribe in OnlyADragAimsAWeapon; with this setting the blow has
    // to go ahead.
    EXPECT_LT(Distance(Player().Forward().vec3(), ahead), 0.1f);
    const Vector3 before = Player().Position().vec3();
    Tap(ROLL);
    Frames(20);
    EXPECT_GT(Dot(Player().Position().vec3() - before, ahead), 1);
    UserPreferenceData::SetSkillControlType(1);
}

// Also when the stick turned only just now, and when the last blow went elsewhere.
TEST_F(ControlsTest, ARollGoesWhereTheStickPoints) {
    const Vector2 stick = BattleThumbs::CentreOf(STICK), weapon = BattleThumbs::CentreOf(WEAPON);
    const Vector3 right = Utils::GetSceneOffsetPosByUI(1, 0);
    const auto roll = [] {
        // The second roll can come too early after the first, so this waits until the battle would
        // grant it.
        EXPECT_TRUE(Until([] { return Player().CheckCanActivateSkill(SkillIndex::SI_DODGE, false); }));
        const Vector3 before = Player().Position().vec3();
        Tap(ROLL);
        Frames(10);
        // Just the direction is compared, since the length depends on how far the roll has got
        // after these frames.
        return Normalized(Player().Position().vec3() - before);
    };
    Touch(TouchPhase::BEGAN, stick);
    Touch(TouchPhase::MOVED, stick + Vector2{0, 70});
    Frames(20);
    // Unlike Touch() this adds no frames, so the turn is still fresh when the roll is tapped.
    Input::OnTouch(1, TouchPhase::MOVED, stick + Vector2{70, 0});
    EXPECT_LT(Distance(roll(), right), 0.3f);

    // The stick is let go here, so the roll has to follow the last way, to the right, and not the
    // throw to the left.
    Touch(TouchPhase::ENDED, stick);
    Frames(30);
    Touch(TouchPhase::BEGAN, weapon, 2);
    Touch(TouchPhase::MOVED, weapon + Vector2{-60, 0}, 2);
    Touch(TouchPhase::ENDED, weapon + Vector2{-60, 0}, 2);
    Frames(60);
    EXPECT_LT(Distance(roll(), right), 0.3f);
}

TEST_F(ControlsTest, WhatHidesWhileOneAimsTakesNoTouch) {
    // The camp's place is looked up before the aim begins, because its button hides meanwhile.
    const Vector2 weapon = BattleThumbs::CentreOf(WEAPON), camp = BattleThumbs::CentreOf(CAMP);
    Touch(TouchPhase::BEGAN, weapon, 2);
    Touch(TouchPhase::MOVED, weapon + Vector2{-60, 0}, 2);
    Tap(TAUNT);
    Frames(20);
    EXPECT_EQ(Counts().TauntCount, 0);
    EXPECT_TRUE(IsAimShown());
    Touch(TouchPhase::BEGAN, camp); // the stick lies behind it
    Touch(TouchPhase::MOVED, camp + Vector2{0, 70});
    EXPECT_GT(Way(), 1);
    Touch(TouchPhase::ENDED, camp);
    EXPECT_TRUE(IsAimShown());
    Touch(TouchPhase::ENDED, weapon, 2);
    Frames(60);
    // The same tap counts once the aim is over, so it was the aim that kept the first one out.
    Tap(TAUNT);
    Frames(20);
    EXPECT_EQ(Counts().TauntCount, 1);
}

TEST_F(ControlsTest, WhoIsStunnedAsksOnceAndStrikesWhenItIsOver) {
    Obj_MainPlayer& player = *ObjManager::Instance().MainPlayer();
    const Vector2 weapon = BattleThumbs::CentreOf(WEAPON);
    player.DisableUseSkill();
    Touch(TouchPhase::BEGAN, weapon);
    // The aim must not even flash up, so each frame is looked at, and the failure names the first
    // one where it did.
    for (int32_t i = 0; i < 60; ++i) {
        Frames(1);
        ASSERT_FALSE(IsAimShown()) << i;
    }
    player.EnableUseSkill();
    Frames(20);
    EXPECT_FALSE(IsAimShown()); // until the thumb is lifted
    Touch(TouchPhase::ENDED, weapon);
    Frames(30);
    EXPECT_EQ(Shots(), 0);

    player.DisableUseSkill(); // for a moment: the battle remembers what was asked
    // The stun lasts 14 frames here, the tap's four and ten more, against more than 60 above.
    // Within so short a time the request is kept and carried out afterwards.
    Tap(WEAPON);
    Frames(10);
    player.EnableUseSkill();
    Frames(30);
    EXPECT_EQ(Shots(), 1);
    EXPECT_FALSE(Player().ObjSkillLogic()->IsAlreadyPrepareSkill());
}

// What happens to a thumb that aims the drum, and how many weapons are used once it is lifted.
struct HeldCase {
    const char* what;
    // A plain function pointer, so the lambdas below can't capture and get the player handed in.
    void (*happens)(Obj_MainPlayer& player);
    int32_t shots;
};

// No weapon is used where the touch was taken away or the stun outlasts the thumb. In the other
// cases lifting it uses one weapon, even if another has come to hand meanwhile.
const HeldCase HELD_CASES[] = {
    {"nothing", [](Obj_MainPlayer&) {}, 1},
    {"another window", [](Obj_MainPlayer&) { Input::Release(); }, 0},
    {"a call", [](Obj_MainPlayer&) { Call(); }, 0},
    {"another weapon comes to hand",
     [](Obj_MainPlayer& player) {
         // The red slot holds the fire pot that begin() has picked up.
         player.ObjTalentLogic()->EquipTalentCardData(TalentSlot::TS_SUBWEAPON_RED);
     },
     1},
    {"a weapon of its colour is found", [](Obj_MainPlayer& player) { player.PickWeapon(TRAP); }, 1},
    {"a weapon of another colour is found", [](Obj_MainPlayer& player) { player.PickWeapon(TOTEM); }, 1},
    {"stunned", [](Obj_MainPlayer& player) { player.DisableUseSkill(); }, 0},
    {"stunned for a moment",
     [](Obj_MainPlayer& player) {
         player.DisableUseSkill();
         // Without a frame in between the battle wouldn't notice the stun at all.
         Engine::RunFrame();
         player.EnableUseSkill();
     },
     1},
};

TEST_F(ControlsTest, WhateverHappensToAHeldThumbNoAimOutlastsIt) {
    Obj_MainPlayer& player = *ObjManager::Instance().MainPlayer();
    const Vector2 weapon = BattleThumbs::CentreOf(SECOND);
    // Lifts the thumb at the given place and looks for traces of the aim. Where the touch was
    // already taken away, these touches belong to a finger that is gone and must do nothing.
    const auto end = [&](const char* what, Vector2 place, int32_t shots) {
        const int32_t before = Shots();
        Touch(TouchPhase::MOVED, place);
        Touch(TouchPhase::ENDED, place);
        Frames(45);
        // Ends a stun that a case has left behind. The 30 frames after it would bring to light a
        // blow that was merely put off.
        player.EnableUseSkill();
        Frames(30);
        EXPECT_EQ(Shots() - before, shots) << what;
        // An aim can linger in three places: in the battle, on the ground and on the button.
        EXPECT_FALSE(player.ObjSkillLogic()->IsAlreadyPrepareSkill()) << what;
        EXPECT_FALSE(AreMarksShown()) << what;
        EXPECT_FALSE(IsAimShown(SECOND)) << what;
    };
    const auto begin = [&] {
        // Both are picked up anew for each case, because cases change what the tribe carries.
        for (const int32_t found : {FIRE_POT, DRUM})
            player.PickWeapon(found);
        player.ObjTalentLogic()->EquipTalentCardData(TalentSlot::TS_SUBWEAPON_WHTITE);
        // The blow of the case before would otherwise keep the weapon waiting, and no aim would
        // begin.
        for (int32_t slot = 0; slot < player.ObjSkillLogic()->GetSkillDataLength(); ++slot)
            player.ObjSkillLogic()->ClearCDTime(slot);
        Frames(20);
        Touch(TouchPhase::BEGAN, weapon);
        Frames(10);
        EXPECT_TRUE(player.ObjSkillLogic()->IsAlreadyPrepareSkill());
        // Also shows that AreMarksShown() can find the marks, without which its answer in end()
        // would mean little.
        EXPECT_TRUE(AreMarksShown());
    };
    for (const HeldCase& held : HELD_CASES) {
        begin();
        held.happens(player);
        Frames(20);
        end(held.what, weapon, held.shots);
    }
    begin();
    end("cancelled", BattleThumbs::CentreOf(CANCEL), 0);
}

TEST_F(ControlsTest, AnAimWhoseEndWasLostEndsAllTheSame) {
    const SkillLogic_Tribe& skills = *ObjManager::Instance().MainPlayer()->ObjSkillLogic();
    Touch(TouchPhase::BEGAN, BattleThumbs::CentreOf(WEAPON));
    Touch(TouchPhase::ENDED, BattleThumbs::CentreOf(CANCEL));
    Frames(20);
    EXPECT_FALSE(skills.IsAlreadyPrepareSkill());
    // This goes straight to the battle, with no thumb behind it, so no end will follow. The battle
    // has to drop the aim itself, and without a blow.
    LockstepSender::Aim(SkillIndex::SI_MAIN_WEAPON, {1, 0, 0}); // as if the line had died in between
    EXPECT_TRUE(Until([&] { return skills.IsAlreadyPrepareSkill(); }));
    Frames(60);
    EXPECT_FALSE(skills.IsAlreadyPrepareSkill());
    EXPECT_EQ(Shots(), 0);
}

// Also once the battle has ended the camp that isn't there.
TEST_F(ControlsTest, TheCameraLooksAheadAsLongAsOneAims) {
    // Tells how far the camera's focus lies to the left of the tribe. It is compared with its
    // value at rest, so an offset that is there without an aim doesn't matter.
    const auto ahead = [] {
        const Vector3 way =
            SceneShowManager::Instance().GetCameraController()->CurFocusPos() - Player().ShowPos();
        return Dot(way, Utils::GetSceneOffsetPosByUI(-1, 0));
    };
    const Vector2 weapon = BattleThumbs::CentreOf(WEAPON);
    const float before = ahead();
    Touch(TouchPhase::BEGAN, weapon);
    Touch(TouchPhase::MOVED, weapon + Vector2{-80, 0});
    Frames(60);
    EXPECT_GT(ahead() - before, 2);
    Touch(TouchPhase::ENDED, BattleThumbs::CentreOf(CANCEL));
    Frames(20);
    EXPECT_NEAR(ahead(), before, 0.1f);
}

TEST_F(ControlsTest, AFullyDrawnJavelinEndsWithinThePicture) {
    constexpr int32_t JAVELIN = 2, JAVELIN_SKILL = 111;
    // Replaces the main weapon's skill, so the usual button draws the javelin.
    ObjManager::Instance().MainPlayer()->ObjSkillLogic()->InitSkillDataBySkillId(SkillIndex::SI_MAIN_WEAPON,
                                                                                 JAVELIN_SKILL, JAVELIN);
    const Camera* camera = SceneShowManager::Instance().MainCamera();
    const Vector2 weapon = BattleThumbs::CentreOf(WEAPON);
    for (const Vector2 way : {Vector2{0, -1}, {0, 1}, {-1, 0}, {1, 0}}) {
        Touch(TouchPhase::BEGAN, weapon);
        Touch(TouchPhase::MOVED, weapon + way * 80);
        // This is long enough to draw it fully, which the stage's id confirms; its range is the
        // one that has to fit.
        Frames(60);
        const auto* stage = Player().GetCurSkillStageById(JAVELIN_SKILL);
        EXPECT_EQ(stage->Id, 113);
        // Goes from the tribe as far as the stage reaches in the direction of the thumb and turns
        // that point into pixels.
        const Vector3 end = camera->WorldToScreen(
            Player().ShowPos() + Utils::GetSceneOffsetPosByUI(way.x, way.y) * stage->MaxDamageRange);
        // The picture is 1280 by 720, and 30 pixels are kept free above and below.
        EXPECT_TRUE(end.x > 0 && end.x < 1280 && end.y > 30 && end.y < 690) << end.x << " " << end.y;
        // Cancelled, so that the tribe doesn't throw and the javelin can be drawn anew for the
        // next direction.
        Touch(TouchPhase::ENDED, BattleThumbs::CentreOf(CANCEL));
        Frames(30);
    }
}

// The next weapon waits a moment after each blow.
TEST_F(ControlsTest, AThumbThatComesTooEarlyIsStillFollowed) {
    const Vector2 weapon = BattleThumbs::CentreOf(WEAPON), roll = BattleThumbs::CentreOf(ROLL);
    Touch(TouchPhase::BEGAN, weapon);
    // The blow and the press on the roll fall into the same frame, so the roll is asked for before
    // the battle can grant it.
    Input::OnTouch(1, TouchPhase::ENDED, weapon);
    Input::OnTouch(2, TouchPhase::BEGAN, roll);
    Frames(2);
    Touch(TouchPhase::MOVED, roll + Vector2{-60, 0}, 2);
    Frames(15);
    // Taken just before the thumb is lifted, so that nothing but the roll counts.
    const Vector3 before = Player().Position().vec3();
    Touch(TouchPhase::ENDED, roll + Vector2{-60, 0}, 2);
    Frames(10);
    const Vector3 way = Normalized(Player().Position().vec3() - before);
    EXPECT_LT(Distance(way, Utils::GetSceneOffsetPosByUI(-1, 0)), 0.3f);
}

TEST_F(ControlsTest, OfTwoAimsTheLastCounts) {
    const Vector2 weapon = BattleThumbs::CentreOf(WEAPON), roll = BattleThumbs::CentreOf(ROLL);
    Touch(TouchPhase::BEGAN, weapon, 1);
    Frames(10);
    Touch(TouchPhase::BEGAN, roll, 2);
    Frames(10);
    // Both thumbs are down all the time, and the aim must not jump back to the weapon for a single
    // frame.
    for (int32_t i = 0; i < 30; ++i) {
        Frames(1);
        ASSERT_FALSE(IsAimShown()) << i;
        ASSERT_TRUE(IsAimShown(ROLL)) << i;
    }
    Touch(TouchPhase::ENDED, roll, 2);
    EXPECT_TRUE(Until([] { return IsAimShown(); })); // its thumb never left
    Touch(TouchPhase::ENDED, weapon, 1);
    Frames(60);
    // The roll isn't counted by Shots(), so this 1 is the weapon's.
    EXPECT_EQ(Shots(), 1);
}

TEST_F(ControlsTest, TheWheelsSignTurnsWhileTheWeaponChanges) {
    TalentLogic& talents = *ObjManager::Instance().MainPlayer()->ObjTalentLogic();
    // Two are unlocked, so that at least one of them isn't in hand and can be changed to.
    for (int32_t i = 0; i < 2; ++i)
        talents.TryRandomUnlockSubWeaponTalent();
    Frames(5);
    const std::vector<TalentSlot> slots{TalentSlot::TS_SUBWEAPON_BLUE, TalentSlot::TS_SUBWEAPON_WHTITE,
                                        TalentSlot::TS_SUBWEAPON_RED, TalentSlot::TS_SUBWEAPON_YELLOW};
    const auto other = std::ranges::find_if(slots, [&](TalentSlot slot) {
        return talents.GetTalentUnLockStatus(slot) && slot != talents.CurEquipedTalentSlot();
    });
    ASSERT_NE(other, slots.end());
    const auto* sign =
        UIManager::Instance()->GetUIObjByPath("SkillBarRoot")->Find("Wheel/Icon")->GetComponent<Tweener>();
    EXPECT_FALSE(sign->IsEnabled());
    // The battle and the interface are told separately: the call begins the change, and the event
    // lets the wheel know of it.
    talents.DelayEquipTalentCardData(*other);
    CCEventDefine::GU_ChangeWeaponEvent.Dispatch(static_cast<int32_t>(*other));
    Frames(60);
    EXPECT_TRUE(sign->IsEnabled());
    ObjManager::Instance().MainPlayer()->PickWeapon(TOTEM);
    Frames(5);
    EXPECT_TRUE(sign->IsEnabled()) << "another one was found";
    // The sign may rest when the chosen weapon is really in hand, which can take longer than the
    // frames above.
    ASSERT_TRUE(Until([&] { return talents.CurEquipedTalentSlot() == *other; }));
    Frames(10);
    EXPECT_FALSE(sign->IsEnabled());
}

TEST_F(ControlsTest, FingersComeAndGoInAnyOrder) {
    const Vector2 stick = BattleThumbs::CentreOf(STICK), weapon = BattleThumbs::CentreOf(WEAPON);
    Touch(TouchPhase::BEGAN, weapon, 2);
    Touch(TouchPhase::BEGAN, stick, 1);
    Touch(TouchPhase::MOVED, stick + Vector2{0, 70}, 1);
    Touch(TouchPhase::BEGAN, {640, 500}, 3); // on nothing
    Touch(TouchPhase::ENDED, weapon, 2);
    EXPECT_GT(Way(), 1);
    // A fourth finger lands near the stick and goes again; the first one still holds it and the
    // walk must go on.
    Touch(TouchPhase::BEGAN, stick + Vector2{60, -60}, 4); // the palm
    Touch(TouchPhase::ENDED, stick + Vector2{60, -60}, 4);
    EXPECT_GT(Way(), 1);
    Touch(TouchPhase::BEGAN, weapon, 2);
    // The stick's finger goes before the weapon's, and the one on nothing goes last, though it
    // came before the weapon was pressed again.
    Touch(TouchPhase::ENDED, stick, 1);
    Touch(TouchPhase::ENDED, weapon, 2);
    Touch(TouchPhase::ENDED, {640, 500}, 3);
    Frames(20);
    EXPECT_EQ(Way(), 0);
}

TEST_F(ControlsTest, TheWheelTakesWhatTheFingerPointsAt) {
    const Vector2 say = BattleThumbs::CentreOf(SAY);
    const auto isOpen = [] {
        // The panel may not exist before the wheel is first opened, so a missing node counts as
        // closed.
        const Node* wheel = UIManager::Instance()->GetUIObjByPath("QuickActionPanel");
        return wheel != nullptr && wheel->IsActive();
    };
    Touch(TouchPhase::BEGAN, say);
    ASSERT_TRUE(Until(isOpen));
    Frames(10);
    Touch(TouchPhase::ENDED, say); // in the middle
    Frames(20);
    EXPECT_EQ(Said(), 0);
    Touch(TouchPhase::BEGAN, say);
    ASSERT_TRUE(Until(isOpen));
    Frames(10);
    // The way up leads to a card, so it is the cancelled touch that keeps it unsaid, not the
    // place.
    Touch(TouchPhase::MOVED, say + Vector2{0, 60});
    Touch(TouchPhase::CANCELED, say + Vector2{0, 60}); // a call comes
    Frames(20);
    EXPECT_EQ(Said(), 0);
    EXPECT_FALSE(isOpen());
    Touch(TouchPhase::BEGAN, say);
    ASSERT_TRUE(Until(isOpen));
    Frames(10);
    Touch(TouchPhase::MOVED, say + Vector2{0, 60});
    Touch(TouchPhase::ENDED, say + Vector2{0, 60});
    Frames(20);
    EXPECT_EQ(Said(), SECOND_CARD + 1);
}

// Nobody waits to see a wheel that he knows.
TEST_F(ControlsTest, AFlickOfTheWheelCountsAsWell) {
    const Vector2 say = BattleThumbs::CentreOf(SAY);
    for (int32_t i = 1; i <= 2; ++i) {
        // After something was said the next has to wait, and the second round would come too
        // early.
        ASSERT_TRUE(Until([] { return Player().CanUseSocialSkill(); }));
        Touch(TouchPhase::BEGAN, say);
        // The slide and the lifting fall into one frame, two frames after the press. The rounds
        // give 121 and then 122.
        Input::OnTouch(1, TouchPhase::MOVED, say + Vector2{0, 60});
        Touch(TouchPhase::ENDED, say + Vector2{0, 60});
        Frames(20);
        EXPECT_EQ(Said(), SECOND_CARD + i);
    }
}

TEST_F(ControlsTest, CampIsMadeAndBroken) {
    Tap(CAMP);
    Frames(20);
    EXPECT_TRUE(Player().IsOnCampsite());
    Tap("SkillBarRoot/CampBtn/End");
    Frames(20);
    EXPECT_FALSE(Player().IsOnCampsite());
}

// The battle may take both taps in one turn.
TEST_F(ControlsTest, AfterADoubleTapTheCampsButtonSaysHowThingsStand) {
    const Node& buttons = *UIManager::Instance()->GetUIObjByPath("SkillBarRoot")->Find("CampBtn");
    // Looked up once, as this button hides when the camp is made; the second tap has to hit the
    // same place whatever lies there by then.
    const Vector2 place = BattleThumbs::CentreOf(CAMP);
    // The second tap begins 6 frames after the first, or 20: once close behind it and once well
    // apart.
    for (const int32_t pause : {2, 16}) {
        for (int32_t tap = 0; tap < 2; ++tap) {
            Touch(TouchPhase::BEGAN, place, 9);
            Touch(TouchPhase::ENDED, place, 9);
            Frames(pause);
        }
        Frames(60);
        // Whether a camp stands after two taps is left open; what matters is that the buttons
        // agree with the battle.
        EXPECT_EQ(buttons.Find("End")->IsActive(), Player().IsOnCampsite());
        EXPECT_EQ(buttons.Find("Start")->IsActive(), !Player().IsOnCampsite());
        // The next round has to begin without a camp again.
        if (Player().IsOnCampsite())
            Tap("SkillBarRoot/CampBtn/End");
        Frames(60);
        EXPECT_FALSE(Player().IsOnCampsite());
    }
}

// Thumbs need 80 units, on small screens as on wide ones, away from notches and from each other.
TEST_F(ControlsTest, ButtonsLieWhereThumbsReachOnEveryScreen) {
    struct Size {
        int32_t width, height, notch;
    };
    for (const Size size : {Size{800, 480, 0}, Size{1280, 720, 0}, Size{2400, 1080, 110}}) {
        Screen::SetSize(size.width, size.height);
        // The notch is taken off on both sides: 2400 pixels with 110 on each leave 2180.
        Screen::SetSafeArea({static_cast<float>(size.notch), 0,
                             static_cast<float>(size.width - 2 * size.notch),
                             static_cast<float>(size.height)});
        Frames(5);
        struct Button {
            std::string name;
            Vector2 low, high;
        };
        std::vector<Button> buttons;
        const Camera& camera = *UITouchCamera::CurrentCamera();
        // Pixels for one unit of a screen 720 units high: 1.5 at a height of 1080, so 80 units are
        // 120 pixels there, and about 53 at 480.
        const float unit = static_cast<float>(size.height) / 720;
        for (const BoxCollider* box :
             UIManager::Instance()->GetUIObjByPath("SkillBarRoot")->GetComponentsBelow<BoxCollider>()) {
            const Node* node = box->GetNode();
            // The box is given by its centre and full size, so half the size to either side leads
            // to its corners.
            const Vector3 half = box->m_Size / 2;
            const Vector3 low = camera.WorldToScreen(node->LocalToWorld().Point(box->m_Center - half)),
                          high = camera.WorldToScreen(node->LocalToWorld().Point(box->m_Center + half));
            buttons.push_back({node->Path(), {low.x, low.y}, {high.x, high.y}});
        }
        // With no boxes found the loops below would check nothing and pass.
        EXPECT_GE(buttons.size(), 6u);
        for (size_t i = 0; i < buttons.size(); ++i) {
            const Button& one = buttons[i];
            // The tenth of a unit, like the single pixels below, leaves room for rounding.
            EXPECT_GE(one.high.x - one.low.x, 79.9f * unit) << one.name;
            EXPECT_GE(one.low.x, static_cast<float>(size.notch) - 1) << one.name;
            EXPECT_LE(one.high.x, static_cast<float>(size.width - size.notch) + 1) << one.name;
            for (size_t k = 0; k < i; ++k) {
                const Button& other = buttons[k];
                // Two boxes are apart if there is a gap in one of the two directions. Since k
                // stays below i, each pair is looked at once.
                const bool isApart = one.high.x <= other.low.x + 1 || other.high.x <= one.low.x + 1 ||
                                     one.high.y <= other.low.y + 1 || other.high.y <= one.low.y + 1;
                EXPECT_TRUE(isApart) << one.name << " and " << other.name << " at " << size.width;
            }
        }
    }
    // Other tests count on this size, such as the one that looks where a javelin ends.
    Screen::SetSize(1280, 720);
}

TEST(TouchScriptTest, TellsTheLineOfAMistake) {
    const std::pair<const char*, const char*> cases[] = {
        {"1 down 1 5 5\n0.5 up 1", "a:2: that was before the line above"},
        {"\n1 jump 1", "a:2: a finger can go down, to and up, not \"jump\""},
        {"1 to 1 5", "a:1: a finger needs a place, x and y"},
        {"soon", "a:1: a line needs a time and what happens then"},
    };
    for (const auto& [text, error] : cases) {
        std::istringstream source(text);
        try {
            TouchScript script("a", source);
            // Reached when the constructor accepts the text, which would otherwise pass unnoticed.
            ADD_FAILURE() << text;
        } catch (const std::runtime_error& e) {
            EXPECT_STREQ(e.what(), error);
        }
    }
}

} // namespace
} // namespace client
