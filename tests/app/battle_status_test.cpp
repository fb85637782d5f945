/*
 * Plays battles and checks that what the HUD panels print, fill, colour or hide agrees with what
 * the battle holds. A test changes the battle through the player, the combat logic or an event,
 * usually lets frames pass with Frames or Until, and then reads panel nodes through Part, Words,
 * Filled and Buffs. Most panels follow the battle only on a later frame, so the waits between a
 * change and its check matter, while the direct reads after a Dispatch rely on the panel handling
 * that event at once. The smaller fixtures further down choose another battle mode through their
 * constructor, and a single battle runs on through all the steps of a test.
 */
#include "battle_hud_fixture.h"

#include "app/battle/battle_report.h"
#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/modes/combat_logic_coin.h"
#include "battle/flow/modes/combat_logic_poison.h"
#include "battle/flow/modes/combat_logic_sunshine.h"
#include "battle/objects/creation/creation.h"
#include "battle/objects/tribe/talent_logic.h"
#include "battle/skills/impact/impact_logic.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "battle/world/obj_range.h"
#include "battle/world/scene_objects/obj_altar.h"
#include "battle/world/scene_objects/obj_grave.h"
#include "battle/world/scene_objects/obj_refuge.h"
#include "battle/world/scene_objects/obj_resource_heap.h"
#include "battle/world/scene_objects/obj_talent_card_item.h"
#include "config/rows/scene_item_id.h"
#include "config/rows/text_id.h"
#include "config/tables/tab_altar_drop_data.h"
#include "config/tables/tab_impact.h"
#include "config/tables/tab_obj_talent_card_item_base_attr.h"
#include "config/tables/tab_talent_card.h"
#include "config/tables/table_manager.h"
#include "config/text/text_helper.h"
#include "core/text.h"
#include "engine/effects/ring_mesh.h"
#include "engine/render/renderer.h"
#include "event/event_define.h"
#include "hud/controls/skill_button_face.h"
#include "hud/controls/wheel_choice_panel.h"
#include "hud/map/little_map_logic.h"
#include "hud/map/map_areas.h"
#include "hud/opening/weapon_display.h"
#include "hud/status/flint_count.h"
#include "show/camera/camera_controller.h"
#include "show/scene/scene_show_manager.h"
#include "ui/toolkit/ui_button.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_picture.h"

namespace client {
namespace {

// What the battle's panels say is what the battle holds.
class BattleStatusTest : public BattleHudTest {
protected:
    using BattleHudTest::BattleHudTest;

    // Throws where the panel or node is absent, so a renamed node ends the test with both names in
    // the message instead of a null dereference. Hidden nodes are found too, which the checks for
    // inactive nodes need. The reference is to the live node, so a test can keep it over many
    // frames and see it switch on and off.
    static const Node& Part(std::string_view panel, std::string_view path) {
        const Node* part = Panel(panel) ? Panel(panel)->Find(path) : nullptr;
        if (part == nullptr)
            throw std::runtime_error(std::string(panel) + " has no " + std::string(path));
        return *part;
    }
    // The node at the path must itself carry the label; one on a child isn't looked for.
    static std::string Words(std::string_view panel, std::string_view path) {
        return Part(panel, path).GetComponent<UILabel>()->GetText();
    }
    // The share of the sprite that is drawn, from 0 for an empty ring or bar to 1 for a full one.
    static float Filled(std::string_view panel, std::string_view path) {
        return Part(panel, path).GetComponent<UISprite>()->FillAmount();
    }
    // The effects that show, harmful ones with a mark.
    static std::string Buffs() {
        // Joined in the order of the places, so one comparison checks names, order and marks
        // together. Burning in the first place and healing in the second give "buff_burn!
        // buff_heal ", with a space after each; no effect at all gives an empty string.
        std::string buffs;
        for (const char* place : {"First", "Second", "Third"}) {
            const Node& buff = Part("StatusRoot", std::string("Buffs/") + place);
            if (buff.IsActive())
                buffs += buff.Find("Icon")->GetComponent<UISprite>()->SpriteName() +
                         (buff.Find("Bad")->IsActive() ? "! " : " ");
        }
        return buffs;
    }
};

TEST_F(BattleStatusTest, WhatWorksOnThePlayerShowsHarmFirst) {
    // Whatever the battle's beginning put on him would take up places and spoil the exact strings
    // below.
    Player().ObjImpactLogic()->StopAllImpact();
    Frames(3);
    EXPECT_EQ(Buffs(), "");
    constexpr int32_t BURNING = 3, STUNNED = 4, IN_A_HURRY = 6, HEALING = 8; // 1.3, 1.9, 4.5 and 3.5 seconds
    // The helpful ones come first, so that harm can only get ahead of them later by being sorted
    // there.
    for (const int32_t impact : {HEALING, IN_A_HURRY})
        Player().ReceiveOwnImpact(impact);
    Frames(4);
    EXPECT_EQ(Buffs(), "buff_heal buff_haste ");
    // Measured before any harm arrives, since the first place then passes to another effect and
    // its time would no longer be that of the healing.
    const float before = Filled("StatusRoot", "Buffs/First/Good/Time");
    Frames(20);
    EXPECT_LT(Filled("StatusRoot", "Buffs/First/Good/Time"), before);
    for (const int32_t impact : {BURNING, STUNNED})
        Player().ReceiveOwnImpact(impact);
    Frames(4);
    // Four effects work now but there are three places, so the haste is the one left out.
    EXPECT_EQ(Buffs(), "buff_burn! buff_stun! buff_heal ");
    m_Screen.Keep("buffs");
    // Thirty frames make a second. The haste lasts longest with 4.5 seconds, and 4 + 20 + 4 + 120
    // = 148 frames since it began are about 4.9.
    Frames(120);
    EXPECT_EQ(Buffs(), "");
}

TEST_F(BattleStatusTest, TheMistShowsHowSoonTheNextOneFalls) {
    const Node& meter = Part("StatusRoot", "Mist/Corner/Meter");
    EXPECT_FALSE(meter.IsActive());
    // There is no ring to compare with until the mist has a safe area, whose radius is 0 before.
    ASSERT_TRUE(Until([] { return CombatUtil::GetSafeAreaRadius() > 0; }));
    const Node* edge = Node::FindActive("UnsafeRing");
    ASSERT_NE(edge, nullptr);
    // The ring's hole is the safe area, so its inner radius is what must match, not the outer one.
    EXPECT_NEAR(edge->GetComponent<RingMesh>()->m_MinRadius, CombatUtil::GetSafeAreaRadius().single(), 0.5f);
    const Vector3 centre = CombatUtil::GetPoisonCombatLogic()->CurSafeAreaCenter().vec3();
    EXPECT_LT(Length(edge->Position() - centre), 0.5f);
    // Called again on each pass of the waits below, so that he is still outside whatever moves him
    // in between.
    const auto leave = [] { Player().SetPosition(MyInt3(Vector3{500, 0, 500})); };
    ASSERT_TRUE(Until([&] {
        leave();
        return Player().CurPoisonValue() >= 50;
    }));
    Frames(30);
    // Both are cast before the division, as whole numbers would give 0 for anything less than a
    // full meter. 50 of 200, say, must fill a quarter of the ring.
    const float part = static_cast<float>(Player().CurPoisonValue()) /
                       static_cast<float>(CombatUtil::GetPlayerPoisonMaxValue(Player().Guid()));
    EXPECT_NEAR(Filled("StatusRoot", "Mist/Corner/Meter/Ring"), part, 0.1f);
    EXPECT_TRUE(Part("StatusRoot", "Mist/Edge/Cloud").IsActive());
    // Taken while the band is still whole enough to compare with; the mark for a fallen man has to
    // be off before the first loss and on right after it.
    const int32_t count = Player().GetAliveMercenryCount();
    const Node& fall = Part("StatusRoot", "Mist/Corner/Fall");
    EXPECT_FALSE(fall.IsActive());
    ASSERT_TRUE(Until([&] { return Player().GetAliveMercenryCount() < count; }));
    EXPECT_TRUE(fall.IsActive());
    m_Screen.Keep("mist");
    // The meter must hold something again before he walks in, or there would be nothing to watch
    // wearing off.
    ASSERT_TRUE(Until([&] {
        leave();
        return Player().CurPoisonValue() >= 50;
    }));
    // Back inside, the cloud at the screen's edge goes soon, while the meter stays and drains
    // slowly until it is empty and hides.
    Player().SetPosition(CombatUtil::GetPoisonCombatLogic()->CurSafeAreaCenter());
    Frames(30);
    EXPECT_FALSE(Part("StatusRoot", "Mist/Edge/Cloud").IsActive());
    const float left = Filled("StatusRoot", "Mist/Corner/Meter/Ring");
    m_Screen.Keep("mist_wears_off");
    Frames(90);
    EXPECT_LT(Filled("StatusRoot", "Mist/Corner/Meter/Ring"), left);
    EXPECT_TRUE(Until([&] { return !meter.IsActive(); }));
}

TEST_F(BattleStatusTest, WhoStandsInTheLastCircleIsSafe) {
    CombatLogic_Poison& mist = *CombatUtil::GetPoisonCombatLogic();
    // Takes the mist one stage further without waiting, as both the collapse and its tick are
    // given a time of zero.
    const auto closeIn = [&] {
        mist.StartSafeAreaCollapse(0);
        mist.OnSafeAreaTick(0);
    };
    // This radius is the one the area is heading for, not the present one. When it reaches 0 the
    // last circle still stands, and one more step is needed to shut it.
    while (CombatUtil::GetEndCollapseSafeAreaRadius() > 0)
        closeIn();
    // The tip is rewritten as frames pass, so the words are read two frames after the move.
    const auto wordsAt = [](const MyInt3& place) {
        Player().SetPosition(place);
        Frames(2);
        return Words("LittleMapRoot", "Little/Tip/Name");
    };
    EXPECT_EQ(wordsAt(mist.CurSafeAreaCenter()), TextHelper::GetStrDicByID(TextId::SAFE));
    m_Screen.Keep("last_circle");
    // Raw positions count in thousandths, so 40000 is 40 units aside, which is outside the last
    // circle.
    EXPECT_EQ(wordsAt(mist.CurSafeAreaCenter() + MyInt3(40000, 0, 0)),
              TextHelper::GetStrDicByID(TextId::GET_TO_SAFETY));
    // The centre is the same kind of place that was called safe above; only the last step of the
    // mist changes the words.
    closeIn();
    EXPECT_EQ(wordsAt(mist.CurSafeAreaCenter()), TextHelper::GetStrDicByID(TextId::MIST_EVERYWHERE));
}

// Else a dark disc would lie over whatever waits there.
TEST_F(BattleStatusTest, ProgressRingsHaveAGroundOnceThereIsProgress) {
    // The heaps come some time after the battle begins, and the loop below dereferences the first
    // one.
    ASSERT_TRUE(Until([] { return ObjRange<Obj_ResourceHeap>().begin() != nullptr; }));
    for (const int32_t item : {SceneItemId::MEAT, SceneItemId::FLINT}) // whichever the altar asks for
        Player().ChangeSceneItemResNum(item, 10, ChangeSceneItemSource::Eat);
    // Counts by node name over all the tips. If that node were renamed, the expectation of 0 would
    // still hold and only the one of 1 would tell.
    const auto grounds = [] {
        return std::ranges::count_if(
            Panel("SceneTipRoot")->GetComponentsBelow<UISprite>(),
            [](const UISprite* sprite) { return sprite->GetNode()->Name() == "PercentBase"; });
    };
    // The list's type is spelled out because an altar and a heap are different pointer types, from
    // which no common base would be deduced.
    for (const Obj_Openable* thing : std::initializer_list<const Obj_Openable*>{
             *ObjRange<Obj_Altar>().begin(), *ObjRange<Obj_ResourceHeap>().begin()}) {
        // From 7 units away nothing opens and no ground may show; from 2 units away the opening
        // starts by itself. Waiting for a progress above 0.3 leaves the ring time to appear.
        Player().SetPosition(thing->Position() + MyInt3(7000, 0, 0));
        Frames(10);
        ASSERT_EQ(thing->GetProgress(), 0);
        EXPECT_EQ(grounds(), 0);
        Player().SetPosition(thing->Position() + MyInt3(2000, 0, 0));
        ASSERT_TRUE(Until([&] { return thing->GetProgress() > 0.3f; }));
        EXPECT_EQ(grounds(), 1);
        m_Screen.Keep("opening");
    }
}

TEST_F(BattleStatusTest, FlintsLightUpWhereTheyBuySomething) {
    const Node* light = Panel("TeamDataRoot")->GetComponentBelow<FlintCount>()->m_Asked;
    // Gives the panel about a second to notice where he stands before the light is read.
    const auto isLitAt = [&](const MyInt3& place) {
        Player().SetPosition(place);
        Frames(30);
        return light->IsActive();
    };
    // Any altar that asks for flints will do, so the last one found is kept. Other altars ask for
    // something else and would not light the flints.
    const Obj_Altar* altar = nullptr;
    for (const Obj_Altar* each : ObjRange<Obj_Altar>())
        if (each->DropData()->RequireResType == SceneItemId::FLINT)
            altar = each;
    ASSERT_NE(altar, nullptr);
    // His starting place serves as the spot where nothing is for sale, and is visited again to
    // show that the light also goes out.
    const MyInt3 meadow = Player().Position();
    EXPECT_FALSE(isLitAt(meadow));
    EXPECT_TRUE(isLitAt(altar->Position() + MyInt3(2500, 0, 0)));
    EXPECT_FALSE(isLitAt(meadow));
    // He stands where the light was off a moment ago, so only the camp can account for it now.
    Player().BeginCampsite(true);
    EXPECT_TRUE(isLitAt(meadow));
}

TEST_F(BattleStatusTest, TheKillFeedKeepsWhatThePlayerDid) {
    // Each number serves twice, as the weapon in the message and as the text that names it, which
    // is how the player's line is told from the others.
    constexpr int32_t STONE = 56026, CLUB = 56032;
    std::vector<int32_t> foes;
    for (const Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
        if (tribe != &Player())
            foes.push_back(tribe->ObjID());
    // All twelve come within one frame, more than the feed shows together, so they have to queue.
    // Number 3, counted from 0, is the player's own and the only one with the club.
    for (int32_t i = 0; i < 12; ++i) // of which the fourth must wait and could be dropped first
        CCEventDefine::ShowBattleKillTip.Dispatch({.Type = BattleKillTipType::TribeKill,
                                                   .KillerObjId = i == 3 ? Player().ObjID() : foes[0],
                                                   .DeadObjId = foes[1],
                                                   .WeaponId = i == 3 ? CLUB : STONE});
    // Looks for the club's name within the lines, as killer and victim stand in the same line.
    const auto isRead = [] {
        return std::ranges::any_of(
            Panel("BattleKillTipUI")->GetComponentsBelow<UILabel>(), [](const UILabel* line) {
                return line->GetText().find(TextHelper::GetStrDicByID(CLUB)) != std::string::npos;
            });
    };
    // Looks after every frame, since a line may be gone again soon. If it doesn't show within 300
    // frames, some ten seconds, the loop ends at 300 and the expectation below fails.
    int32_t frames = 0;
    for (; frames < 300 && !isRead(); ++frames)
        Frames(1);
    EXPECT_LT(frames, 300);
}

TEST_F(BattleStatusTest, ButtonsShowWhatIsForbiddenAndTheUsesLeft) {
    // One sign for each button in the order of the list, # for forbidden. "###--" thus means both
    // weapons and the roll, but neither the camp nor the wheel.
    const auto marks = [] {
        std::string shown;
        for (const char* button : {"Right/MainWeapon/Button", "Right/SubWeapon/Button", "Right/Dodge/Button",
                                   "CampBtn/Start", "Wheel"})
            shown += Part("SkillBarRoot", std::string(button) + "/Forbidden").IsActive() ? "#" : "-";
        return shown;
    };
    EXPECT_EQ(marks(), "-----");
    // This event is about skills alone; the camp and the wheel have events of their own and must
    // stay unmarked until those come.
    CCEventDefine::UI_Impact_SkillDisable.Dispatch(true);
    EXPECT_EQ(marks(), "###--");
    CCEventDefine::UI_Impact_CampsiteDisable.Dispatch(true);
    CCEventDefine::UI_Impact_ChangeTalentCardDisable.Dispatch(true);
    EXPECT_EQ(marks(), "#####");
    // No skill of the game's own data has more than one use so far.
    OwnSkillData skill;
    // A skill made up for the button's face alone, with one of three uses left; the player's own
    // skills stay as they are.
    skill.SetMaxChargeCount(3);
    skill.SetCurChargeCount(1);
    const Node& button = Part("SkillBarRoot", "Right/MainWeapon/Button");
    button.GetComponent<SkillButtonFace>()->ShowSkill(skill);
    Frames(2);
    // Markers that are switched off add nothing, so the length of the string is the number of uses
    // and each + is one that is left. One of three reads "+--".
    std::string uses;
    for (const Node* use : button.Find("Uses")->Children())
        uses += !use->IsActive() ? "" : use->Find("FullIcon")->IsActive() ? "+" : "-";
    EXPECT_EQ(uses, "+--");
    m_Screen.Keep("forbidden");
}

TEST_F(BattleStatusTest, WhoIsStunnedSeesItOnHisSkillsAndNotOnWhatHisCampOffers) {
    constexpr int32_t STUNNED = 4;
    const Node& mask = Part("SkillMaskUI", "Mask");
    Player().ReceiveOwnImpact(STUNNED);
    Frames(4);
    EXPECT_TRUE(mask.IsActive());
    // Only 8 frames, about a quarter of a second, lie between the blow and the check below. The
    // stun lasts 1.9 seconds, so it still works when the mask has to be gone.
    Player().BeginCampsite(true);
    Frames(4);
    m_Screen.Keep("stunned_at_the_camp");
    EXPECT_TRUE(Part("SkillBarRoot", "Camp").IsActive());
    EXPECT_FALSE(mask.IsActive());
    Player().EndCampsite(false, true); // by a blow, which stuns him anew
    // Leaving takes a while, and until he has left the camp's buttons still keep the mask away.
    ASSERT_TRUE(Until([] { return !Player().IsOnCampsite(); }));
    Frames(2);
    EXPECT_TRUE(mask.IsActive());
    EXPECT_TRUE(Until([&] { return !mask.IsActive(); }));
}

TEST_F(BattleStatusTest, TheGaugeAtTheCampSaysInColoursWhatFillsIt) {
    const std::string gauge = "SkillBarRoot", ring = "CampBtn/Start/Gauge/Ring",
                      sun = "CampBtn/Start/Gauge/Sun";
    // Collects the colours seen so far; none may come back, or two kinds of filling would look
    // alike.
    std::vector<Color> colours;
    for (const auto& [type, hasSun] : {std::pair(CampPercentShowType::CPST_RED, false),
                                       {CampPercentShowType::CPST_YELLOW, false},
                                       {CampPercentShowType::CPST_GREEN, true}}) {
        CCEventDefine::UI_UpdateCampPercent.Dispatch(0.4f, type);
        EXPECT_FLOAT_EQ(Filled(gauge, ring), 0.4f);
        // Asks for the node's own switch, as the sun and the ring may lie below something hidden
        // at the moment.
        EXPECT_EQ(Part(gauge, sun).IsActiveSelf(), hasSun);
        const Color colour = Part(gauge, ring).GetComponent<UISprite>()->GetColor();
        EXPECT_EQ(std::ranges::count(colours, colour), 0);
        colours.push_back(colour);
    }
    // Without a kind there is nothing to fill, and the ring must go rather than stay empty.
    CCEventDefine::UI_UpdateCampPercent.Dispatch(0, CampPercentShowType::CPST_NONE);
    EXPECT_FALSE(Part(gauge, ring).IsActiveSelf());
}

TEST_F(BattleStatusTest, AFoundWeaponFliesToTheWheelThatHoldsIt) {
    constexpr int32_t HORN = 11;
    const Node& shown = Part("SkillBarRoot", "Found/Item");
    CCEventDefine::UI_ShowWeaponFlyEffect.Dispatch(HORN);
    EXPECT_TRUE(shown.IsActive());
    m_Screen.Keep("found");
    const Vector3 wheel = Part("SkillBarRoot", "Wheel").Position();
    // Finds the copy that is under way by its name and gives null before it starts and after it
    // has landed, so it serves both as a condition and as a way to the node.
    const auto flying = [] {
        for (const Node* each : Part("SkillBarRoot", "Found").Children())
            if (each->Name() == "Flying(Clone)" && each->IsActive())
                return each;
        // The cast gives both returns the same type, without which the lambda's type could not be
        // deduced.
        return static_cast<const Node*>(nullptr);
    };
    ASSERT_TRUE(Until(flying));
    EXPECT_FALSE(shown.IsActive());
    // No frame passes between the wait and this line, so the copy it found is still there.
    float left = Length(flying()->Position() - wheel);
    const float all = left;
    // The distance is taken while the copy still flies, so after the loop it holds the last one
    // seen. A flight that begins 800 from the wheel must be seen less than 200 from it before it
    // ends.
    for (; flying(); Frames(1))
        left = Length(flying()->Position() - wheel);
    EXPECT_LT(left, all / 4);
}

TEST_F(BattleStatusTest, WhoHasAWeaponReadsWhatAnotherOneBringsHim) {
    const auto text = [](int32_t id) { return TextHelper::GetStrDicByID(id); };
    // Looks through the whole interface, not one panel, for exactly these words. Labels faded to
    // half or less don't count, so news that are going away stop being read.
    const auto isRead = [](const std::string& words) {
        return std::ranges::any_of(
            UIManager::Instance()->GetNode()->GetComponentsBelow<UILabel>(),
            [&](const UILabel* label) { return label->GetText() == words && label->FinalAlpha() > 0.5f; });
    };
    // He stands where it has fallen, and reads what it is, what it does, and what he has gained.
    const auto reads = [&](const Tab_ObjTalentCardItemBaseAttr& item, const std::string& mark,
                           const std::string& details, const std::string& news, const char* picture) {
        const Obj_MainPlayer& player = Player();
        // The place is given as fractions over 1000, since positions hold thousandths. The item
        // belongs to the player himself, and its id is kept to find it again.
        const int32_t id = CombatUtil::CreateTalentCardItem(
            item.Id, MyFactor(player.Position().x, 1000), MyFactor(player.Position().z, 1000),
            player.GetForceType(), player.GetTeamType(), player.ObjID(), player.ObjID(), player.Guid());
        bool hasReadIt = false;
        EXPECT_TRUE(Until([&] {
            // Asked for by id on each pass, because the object is gone once it is picked up and a
            // kept pointer would not tell.
            const auto* weapon = ObjManager::Instance().Find<Obj_TalentCardItem>(id);
            if (weapon)
                Player().SetPosition(weapon->Position() + MyInt3(1000, 0, 0));
            // Name and description must be readable in the same frame. Once noted, the result
            // stays, since both vanish when the weapon is taken.
            if (!hasReadIt && isRead(mark) && isRead(details)) {
                hasReadIt = true;
                m_Screen.Keep(picture);
            }
            return !weapon;
        }));
        EXPECT_TRUE(hasReadIt) << picture;
        // The news is looked for only after the item is gone. Where tip and news have the same
        // words, this keeps the tip from being mistaken for the news before the taking.
        EXPECT_TRUE(Until([&] { return isRead(news); })) << picture;
        m_Screen.Keep(std::string(picture) + "_taken");
        // The next case may look for these very words, so they have to fade before it begins.
        EXPECT_TRUE(Until([&] { return !isRead(news); })) << picture;
    };
    const TalentLogic& talents = *Player().ObjTalentLogic();
    // Goes from the card to the number of its item and from there to the item's row, for a card as
    // it is first made, without improvements.
    const auto itemOf = [](int32_t card) -> const Tab_ObjTalentCardItemBaseAttr& {
        return *TableManager::GetObjTalentCardItemBaseAttrByID(
            TalentLogic::GetTalentCardAttrIdByTalentCard(TalentCard::Create(card, 0)), 0);
    };
    constexpr int32_t HORN = 11, TRAP = 13;
    // Has to be a weapon he doesn't own yet, or the first case would not be news to him: the horn,
    // or the trap if he started with the horn.
    const int32_t other = talents.HasWeapon(HORN) ? TRAP : HORN, own = talents.GetCurEquipedTalentCardId();
    const Tab_TalentCard *otherCard = TableManager::GetTalentCardByID(other, 0),
                         *ownCard = TableManager::GetTalentCardByID(own, 0);
    reads(itemOf(other), text(itemOf(other).TipTextId), text(otherCard->Desc),
          TextHelper::GetStrDicByID(TextId::UNLOCKED, text(otherCard->Name)), "new_weapon");
    // The case before gave him this weapon, so the same item now brings nothing. The order of
    // these cases can't be changed.
    reads(itemOf(other), text(TextId::HAS_IT_ALREADY), text(TextId::NOTHING_NEW),
          text(TextId::HAS_IT_ALREADY), "same_weapon");
    OwnSkillData& skill = *Player().ObjSkillLogic()->GetSkillDataByIndex(SkillIndex::SI_SUB_WEAPON);
    // Long enough that it can't run out by itself during the test, so a 0 further down can only
    // come from picking up the weapon.
    skill.SetCDTime(1000000);
    reads(itemOf(own), text(TextId::HAS_IT_ALREADY), text(TextId::READIES_YOURS),
          TextHelper::GetStrDicByID(TextId::READY_AGAIN, text(ownCard->Name)), "weapon_in_hand");
    EXPECT_EQ(skill.CDTime(), 0);
    // Comes last, because it changes the card in his hand and with it what the earlier cases would
    // read.
    Player().ObjTalentLogic()->TryMakeMainWeaponTalentLevelUp(1);
    // Read anew from the slot after the improvement, as the card there may have another id than
    // before.
    const int32_t improved = talents.GetTalentCardBySlot(TalentSlot::TS_MAINWEAPON).TabTalentCardId();
    reads(itemOf(improved), text(TextId::HAS_IT_ALREADY), text(TextId::YOURS_IS_BETTER),
          text(TextId::HAS_IT_ALREADY), "better_weapon");
}

TEST_F(BattleStatusTest, TheWeaponWheelTellsWhatAWeaponAndItsGiftsDo) {
    constexpr int32_t RED_GIFT = 23, RED = 3;
    // Opens the panel, waits until it is there and tells whether it offers its hint. The three
    // calls differ only in what the player owns and who is near.
    const auto isExplained = [] {
        UIManager::ShowUI(UIDefine::WeaponQuickActionPanel);
        EXPECT_TRUE(Until(
            [] { return Panel("WeaponQuickActionPanel") && Panel("WeaponQuickActionPanel")->IsActive(); }));
        Frames(2);
        return Part("WeaponQuickActionPanel", "Wheel/Hint").IsActive();
    };
    EXPECT_FALSE(isExplained()) << "there is nothing to choose";
    m_Screen.Keep("one_weapon");
    UIManager::CloseUI(UIDefine::WeaponQuickActionPanel);
    // With one weapon the wheel had nothing to explain; these unlock enough for a choice.
    for (int32_t i = 0; i < 4; ++i)
        Player().ObjTalentLogic()->TryRandomUnlockSubWeaponTalent();
    EXPECT_TRUE(isExplained());
    m_Screen.Keep("four_weapons");
    // Everybody hostile is set 5 units beside him, which counts as a fight.
    for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
        if (!tribe->IsOwnOrFriend())
            tribe->SetPosition(Player().Position() + MyInt3(5000, 0, 0));
    Frames(10);
    EXPECT_FALSE(isExplained()) << "who fights has no time to read";
    // Given twice so that the wheel has to show one line with " ×2" instead of two lines.
    for (int32_t i = 0; i < 2; ++i)
        Player().ReceiveOwnImpact(RED_GIFT);
    // The event takes y before x, so the lambda swaps them and the calls below can read as x and
    // y.
    const auto point = [](float x, float y) {
        CCEventDefine::UI_JoyStickArrowChange.Dispatch(y, x, false, 0, WheelType::WeaponChange);
        Frames(3);
    };
    // Left is where the weapon of the red slot lies, the one the two gifts belong to.
    point(-1, 0);
    m_Screen.Keep("weapon_wheel");
    const Tab_TalentCard* card =
        Player().ObjTalentLogic()->GetTalentCardBySlot(TalentSlot{RED}).TabTalentCard();
    EXPECT_EQ(Words("WeaponQuickActionPanel", "Wheel/Tip/Words"), TextHelper::GetStrDicByID(card->Desc));
    EXPECT_EQ(Words("WeaponQuickActionPanel", "Wheel/Tip/Gifts/Words"),
              TextHelper::GetStrDicByID(TableManager::GetImpactByID(RED_GIFT, 0)->DescId) + " ×2");
    // The weapon on the right has a description but no gifts, so only the lower part of the tip
    // goes.
    point(1, 0);
    EXPECT_TRUE(Part("WeaponQuickActionPanel", "Wheel/Tip").IsActive());
    EXPECT_FALSE(Part("WeaponQuickActionPanel", "Wheel/Tip/Gifts").IsActive());
    // A stick at rest points at no weapon.
    point(0, 0);
    EXPECT_FALSE(Part("WeaponQuickActionPanel", "Wheel/Tip").IsActive());
}

TEST_F(BattleStatusTest, NewsThatComeTogetherStandAboveEachOther) {
    CCEventDefine::UI_ShowCommmonTextTip.Dispatch("first");
    Frames(2);
    CCEventDefine::UI_ShowCommmonTextTip.Dispatch("second");
    Frames(2);
    m_Screen.Keep("news");
    // The label is found by its words, as the nodes of the news don't tell which came first. The
    // 0.0f has the type of y, as a lambda's returns must agree.
    const auto height = [](const std::string& text) {
        for (UILabel* label : Part("SceneTipRoot", "News").GetComponentsBelow<UILabel>())
            if (label->GetText() == text)
                return label->GetNode()->LocalPosition().y;
        return 0.0f;
    };
    // The older line has moved up. The 30 asks for a real gap, not merely for another height.
    EXPECT_GT(height("first"), height("second") + 30);
}

TEST_F(BattleStatusTest, AltarsGiftsTurnAboutWhoeverGotThem) {
    constexpr int32_t BLUE_GIFT = 21, RED_GIFT = 23;
    // The red one comes twice and must make two gems, so three are expected and not two.
    for (const int32_t gift : {BLUE_GIFT, RED_GIFT, RED_GIFT})
        Player().ReceiveOwnImpact(gift);
    Frames(5);
    // Counts what is drawn below the circle's root, one renderer for each gem. The root must stay
    // when its gems go, as it is looked up again after the death.
    const auto gems = [] {
        return Node::FindActive("BuffCircleRoot")->GetComponentsBelow<Renderer>().size();
    };
    EXPECT_EQ(gems(), 3);
    m_Screen.Keep("gifts");
    Player().KillSelf();
    Frames(5);
    EXPECT_EQ(gems(), 0) << "they end with their owner's life";
}

TEST_F(BattleStatusTest, ATotemTellsItsOwnerWhoComesNear) {
    constexpr int32_t GREAT_TOTEM = 405;
    Obj_Tribe* foe = nullptr;
    for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
        if (tribe != &Player())
            foe = tribe;
    const MyInt3 totem = Player().Position();
    CombatUtil::CreateSummonedOnPosition(GREAT_TOTEM, ObjOwner::Of(Player()), ObjPlace::OnGround(totem),
                                         SummonSlotType::DEFAULT);
    EXPECT_TRUE(Until([&] {
        // He stands 26 units from the totem and the foe 8 units from it at a right angle, so some
        // 27 units lie between them and only the totem can be near enough. Both are put back on
        // each pass, as they would walk on otherwise.
        Player().SetPosition(totem - MyInt3(0, 0, 26000)); // too far to sense anybody himself
        foe->SetPosition(totem + MyInt3(8000, 0, 0));
        return Player().CanApperceiveTribe(foe, false);
    }));
    Frames(20);
    m_Screen.Keep("totem");
}

class ShellsTest : public BattleStatusTest {
protected:
    ShellsTest() : BattleStatusTest(SHELLS) {}
    // Sets the number, it doesn't add to it. The lists hand out constant data, so the entry that
    // can be changed is looked up by its Guid.
    static void Give(const PlayerCombatData& player, int32_t count) {
        CombatManager::Instance()
            .PlayerCombatDataContainer()
            .GetTribeCombatData(player.Guid)
            ->SetCoinNum(count);
    }
};

TEST_F(ShellsTest, TheBoardTellsWhoLeadsAndWhoIsAboutToWin) {
    // This halts the objects only: the board and the countdown at the end of this test go on.
    ObjManager::Instance().SetEnableAllTick(false); // so that nobody finds any
    const CombatDataContainer& books = CombatManager::Instance().PlayerCombatDataContainer();
    const PlayerCombatData& own = *books.GetMainPlayerData();
    // Holds the others in the order of the books; which of them gets which number makes no
    // difference, as the board is checked by places.
    std::vector<const PlayerCombatData*> rivals;
    for (const PlayerCombatData* player : books.PlayerCombatDataList()) {
        Give(*player, 0);
        if (player != &own)
            rivals.push_back(player);
    }
    // 36, 20 and 9 put the player third. The board's first row is the leader's and the second his
    // own, with a 3 as his place.
    Give(*rivals[0], 36);
    Give(*rivals[1], 20);
    Give(own, 9);
    Frames(1);
    const int32_t goal = CombatUtil::GetCoinCombatLogic()->CombatEndCoinNum();
    const std::string board = "CoinScoreBarRoot", first = "Score/Rows/First/",
                      second = "Score/Rows/Below/Second/";
    // Read together, so it doesn't matter which of the two labels holds the stroke between the
    // numbers.
    EXPECT_EQ(Words(board, first + "Count") + Words(board, first + "Goal"), "36/" + std::to_string(goal));
    EXPECT_NEAR(Filled(board, first + "Bar/Fill"), 36.0f / static_cast<float>(goal), 0.01f);
    EXPECT_EQ(Words(board, second + "Count"), "9");
    EXPECT_NE(Words(board, second + "Place").find('3'), std::string::npos);
    m_Screen.Keep("shells");

    // Now he leads, so the second row turns from his own number to that of his closest rival, 36.
    Give(own, goal);
    const Node& winning = Part(board, "Score/Rows/Winning");
    // The books have changed but no frame has passed, so the board can't know yet.
    EXPECT_FALSE(winning.IsActive());
    Frames(1);
    EXPECT_EQ(Words(board, second + "Count"), "36"); // whom he must watch
    Frames(60);
    EXPECT_TRUE(winning.IsActive());
    // Sixty frames are two seconds, so the number read here must have gone down by exactly 2 after
    // them.
    const int32_t left = std::stoi(Words(board, "Score/Rows/Winning/Seconds"));
    Frames(60);
    EXPECT_EQ(std::stoi(Words(board, "Score/Rows/Winning/Seconds")), left - 2);
    m_Screen.Keep("winning");
}

TEST_F(ShellsTest, TheRichestIsMarkedAsLongAsHeStands) {
    const CombatDataContainer& books = CombatManager::Instance().PlayerCombatDataContainer();
    // Everybody has 0 at the beginning, and such a tie marks nobody.
    EXPECT_FALSE(Player().IsTopPlayer()) << "nobody has any";
    for (const PlayerCombatData* player : std::vector(books.PlayerCombatDataList())) // they change places
        Give(*player, player->Guid == Player().Guid() ? 30 : 5);
    EXPECT_TRUE(Until([] { return Player().IsTopPlayer(); }));
    m_Screen.Keep("richest");
    Player().KillSelf();
    // His number alone no longer counts once he has fallen.
    EXPECT_TRUE(Until([] { return !Player().IsTopPlayer(); }));
    Frames(1);
    EXPECT_EQ(Words("CoinScoreBarRoot", "Score/Rows/Below/Second/Count"),
              std::to_string(books.GetMainPlayerData()->CoinNum()));
}

// Also where turns wait, as while the battle opens.
TEST_F(BattleStatusTest, TheRollsArcIsFullWhenTheRollIsThere) {
    const OwnSkillData& roll = *Player().ObjSkillLogic()->GetSkillDataByIndex(SkillIndex::SI_DODGE);
    const auto arc = [] { return Filled("SkillBarRoot", "Right/Dodge/Button/Charge"); };
    // The share of the recharge that is done. With 3000 left of 4000 it is 1 - 0.75 = 0.25, so the
    // arc grows while the remaining time falls.
    const auto part = [&] {
        return 1 - static_cast<float>(roll.ChargeCDTime()) / static_cast<float>(roll.CurTotalChargeCDTime());
    };
    // With all rolls there nothing would be recharging, and the comparison would say nothing about
    // a moving arc.
    ASSERT_LT(roll.CurChargeCount(), roll.MaxChargeCount());
    EXPECT_NEAR(arc(), part(), 0.03f);
    // Compared once more a second later, so an arc that stands still is caught too.
    Frames(30);
    EXPECT_NEAR(arc(), part(), 0.03f);
}

class WearyTest : public BattleStatusTest {
protected:
    WearyTest() : BattleStatusTest(CASUAL) {}
};

TEST_F(WearyTest, TheScreenTellsThatTheBattleWearsEverybodyDown) {
    constexpr int32_t HARM_BEGINS = 118, LOSSES_BEGIN = 360; // seconds
    // Hands the battle one long tick in milliseconds, 118 seconds being 118000, instead of playing
    // through them. The sixty frames after it let the effects and panels follow.
    const auto pass = [](int32_t seconds) {
        CombatManager::Instance().CombatLogic()->OnCombatTick(static_cast<uint32_t>(seconds) * 1000);
        Frames(60);
    };
    const Node& fall = Part("StatusRoot", "Mist/Corner/Fall");
    Frames(60);
    EXPECT_EQ(Buffs(), "");
    pass(HARM_BEGINS);
    EXPECT_EQ(Buffs(), "buff_weary! ");
    // The first stage only weakens; the mark for a fallen man may not show before men are really
    // lost.
    EXPECT_FALSE(fall.IsActive());
    pass(LOSSES_BEGIN);
    // Taken after the long tick, so that the loss waited for is one that happens while the screen
    // is running.
    const int32_t count = Player().GetAliveMercenryCount();
    ASSERT_TRUE(Until([&] { return Player().GetAliveMercenryCount() < count; }));
    Frames(3);
    EXPECT_TRUE(fall.IsActive());
    m_Screen.Keep("weary");
    pass(LOSSES_BEGIN); // by now it takes whole bands
    ASSERT_TRUE(Until([] { return Player().IsDie(); }));
    Frames(30);
    const std::vector<UILabel*> feed = Panel("BattleKillTipUI")->GetComponentsBelow<UILabel>();
    // The line begins with whoever fell, so only its end, the reason, is compared.
    EXPECT_TRUE(std::ranges::any_of(feed, [](const UILabel* line) {
        return line->GetText().ends_with(TextHelper::GetStrDicByID(TextId::WORN_OUT));
    }));
    m_Screen.Keep("worn_out");
}

class WavesTest : public BattleStatusTest {
protected:
    WavesTest() : BattleStatusTest(WAVES) {}
};

TEST_F(WavesTest, WhomThePlayerFelledAreBeatenThoughBotsAreNeverOut) {
    const AliveCounter& counter = *Panel("LittleMapRoot")->GetComponentBelow<AliveCounter>();
    const auto beaten = [](int32_t count) {
        return TextHelper::GetStrDicByID(TextId::BEATEN, std::to_string(count));
    };
    EXPECT_EQ(counter.m_KillNumLabel->GetText(), beaten(0));
    // Fells just one foe and stops, so that the counter must say exactly one.
    for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>()) {
        if (!tribe->IsOwnOrFriend()) {
            // Has to be set before the death, which is credited to whoever is entered here at that
            // moment.
            tribe->SetKillerObjId(Player().ObjID());
            tribe->KillSelf();
            break;
        }
    }
    EXPECT_TRUE(Until([&] { return counter.m_KillNumLabel->GetText() == beaten(1); }));
}

// Online the panel loads longer than the battle takes to begin.
TEST_F(WavesTest, WhoOnlyLastsHasNotBeatenThem) {
    // Ends the battle from outside, with no wave beaten, as if time had merely run out.
    CombatManager::Instance().CombatLogic()->OnCambatEnd();
    Frames(60);
    const Node* victory = Panel("BattleResultTipUI");
    // Both a panel that hasn't been loaded and one that is hidden are right here.
    EXPECT_FALSE(victory && victory->IsActive());
}

TEST_F(WavesTest, APanelThatComesLateTellsTheWave) {
    // Removal takes a frame, and the panel must really be gone, or the next call would just show
    // the old one. The new one comes after the wave was announced and has to ask for it.
    Panel("SceneTipRoot")->Destroy();
    Frames(1);
    ASSERT_FALSE(Panel("SceneTipRoot"));
    UIManager::ShowUI(UIDefine::SceneTipRoot);
    ASSERT_TRUE(Until([] { return Panel("SceneTipRoot"); }));
    // The words are those of wave 1 of 5, built from the same text the panel uses.
    EXPECT_EQ(Words("SceneTipRoot", "Wave/Label"), TextHelper::GetStrDicByID(TextId::WAVE, 1, 5));
    EXPECT_TRUE(Part("SceneTipRoot", "Wave").IsActive());
}

class GhostTest : public BattleStatusTest {
protected:
    GhostTest() : BattleStatusTest(SUN) {}
};

TEST_F(GhostTest, TheBattleTellsItsRuleAsItBegins) {
    // No frames are let pass first, since the rule has to be there from the start.
    EXPECT_TRUE(Panel("LittleMapRoot")->GetComponentBelow<SunTips>()->m_SunTipTextRoot->IsActive());
}

TEST_F(GhostTest, WithTheSunItsClockGoes) {
    const SunTips& clock = *Panel("LittleMapRoot")->GetComponentBelow<SunTips>();
    EXPECT_TRUE(clock.m_SunTipTimeLabel->GetNode()->IsActive());
    // Each tick takes a second, given as 1000 milliseconds, until the sun's time is used up.
    while (CombatUtil::GetSunshineCollapseReamainSec() > 0)
        CombatUtil::GetSunShineCombatLogic()->OnSunshineTick(1000);
    EXPECT_FALSE(CombatUtil::HasSunRevive());
    Frames(40);
    EXPECT_FALSE(clock.m_SunTipTimeLabel->GetNode()->IsActive());
    EXPECT_EQ(clock.m_SunTipTextLabel->GetText(), TextHelper::GetStrDicByID(TextId::SUN_HAS_SET));
    m_Screen.Keep("sunset");
}

TEST_F(GhostTest, AGhostSeesHisTimeAndHisWayBack) {
    const auto canFight = [] { return Part("SkillBarRoot", "Right").IsActive(); };
    EXPECT_TRUE(canFight());
    Player().KillSelf();
    // Becoming a ghost and the loading of its panel end at different times, and both are needed
    // below.
    ASSERT_TRUE(Until([] { return Player().IsGhost() && Panel("GhostBarRoot"); }));
    Frames(60);
    EXPECT_FALSE(canFight());
    m_Screen.Keep("ghost");
    EXPECT_FALSE(Panel("TeamDataRoot")->Find("Corner/Me")->IsActive());
    EXPECT_TRUE(Part("LittleMapRoot", "Ghost").IsActive());
    const Node& arrow = Part("GhostBarRoot", "Middle/Arrow");
    const auto way = [] { return Words("SkillBarRoot", "Revive/Tip"); };
    // Twelve places around the sunlit area, each 30 degrees on, so the arrow is seen pointing in
    // all directions, also across the words.
    for (int32_t angle = 0; angle < 360; angle += 30) {
        // Ten units beyond the edge. The radius is asked for each time, as the area may have
        // changed in the frames between.
        const float far = CombatUtil::GetSunshineAreaRadius().single() + 10;
        Player().SetPosition(CombatUtil::GetSunshineAreaCenterPosition() +
                             MyInt3(Quaternion::FromEuler({0, float(angle), 0}) * AXIS_Z * far));
        Frames(5);
        EXPECT_TRUE(arrow.IsActive());
        EXPECT_EQ(way(), TextHelper::GetStrDicByID(TextId::GO_INTO_SUN));
        const Node& words = Part("SkillBarRoot", "Revive/Tip");
        // The size of the printed words, not of their widget. Words of 200 by 40 give a box from
        // (-100, -20) to (100, 20) around their middle, and the arrow's bounds are taken in the
        // same space.
        const Vector2 half = words.GetComponent<UILabel>()->PrintedSize() / 2;
        EXPECT_FALSE(WidgetBounds::Of(&arrow, &words).Overlaps({Vector2() - half, half})) << angle;
        if (angle == 30)
            m_Screen.Keep("ghosts_way");
    }
    Player().SetPosition(CombatUtil::GetSunshineAreaCenterPosition());
    Frames(10);
    EXPECT_EQ(way(), TextHelper::GetStrDicByID(TextId::STAY_IN_SUN));
    // Standing in the sun takes time to work; only then are bar and button ready, and there is no
    // way left to point out.
    ASSERT_TRUE(Until([] { return Player().CanGhostRevive(); }));
    Frames(5);
    EXPECT_FALSE(arrow.IsActive());
    EXPECT_EQ(Filled("GhostBarRoot", "Middle/Way/Bar/Fill"), 1);
    EXPECT_TRUE(Part("SkillBarRoot", "Revive/Ready").IsActive());
    m_Screen.Keep("waking");
    // Calls what a press would call; the battle then needs some frames to bring him back.
    Part("SkillBarRoot", "Revive").GetComponent<UIButton>()->OnClick();
    ASSERT_TRUE(Until([] { return !Player().IsDie(); }));
    Frames(5);
    EXPECT_TRUE(canFight());
    EXPECT_FALSE(Part("SkillBarRoot", "Revive").IsActive());
    // After the revival the panel may have been removed or only hidden.
    const Node* panel = Panel("GhostBarRoot");
    EXPECT_TRUE(panel == nullptr || !panel->IsActive());
    const auto entries = Panel("TeamDataRoot")->Find("Corner")->Children();
    EXPECT_EQ(std::ranges::count_if(entries, [](const Node* entry) { return entry->IsActive(); }),
              2); // and the team
}

class TeamRowsTest : public BattleStatusTest {
protected:
    TeamRowsTest() : BattleStatusTest(MIST_OF_TEAMS) {}
};

TEST_F(TeamRowsTest, RowsTellHowStrongEachIsAndHowLongTheFallenWait) {
    Obj_Tribe* mate = nullptr;
    // Takes the first friend in the range, and the first row is then held against him, so the two
    // orders must agree.
    for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>()) {
        if (tribe->GetForceType() == ForceType::FRIEND && mate == nullptr)
            mate = tribe;
    }
    ASSERT_NE(mate, nullptr);
    Node* row = Panel("TeamDataRoot")->Find("Corner/Team")->Children()[0];
    const auto count = [&] { return row->Find("Plain/Count")->GetComponent<UILabel>()->GetText(); };
    Frames(2);
    EXPECT_EQ(count(), std::to_string(mate->GetAliveMercenryCount()));
    const auto* bar = row->Find("Bar") ? row->Find("Bar")->GetComponent<UISprite>() : nullptr;
    ASSERT_NE(bar, nullptr);
    // Worked out anew at each call, since his band shrinks during the test. One man left of five
    // would be 0.2.
    const auto part = [&] {
        return static_cast<float>(mate->GetAliveMercenryCount()) /
               static_cast<float>(mate->GetMaxMercenryCount());
    };
    EXPECT_NEAR(bar->FillAmount(), part(), 0.01f);
    const Color whole = bar->GetColor();
    // Leaves him a single man, which must change the number, the bar and its colour together.
    mate->ObjAttrLogic()->UpdateHp(1);
    Frames(20);
    EXPECT_EQ(count(), "1");
    EXPECT_NEAR(bar->FillAmount(), part(), 0.01f);
    EXPECT_FALSE(bar->GetColor() == whole); // he may fall any moment
    // The message covers the row's plain part for 1000 milliseconds. After 4 frames it still does;
    // after 44, about a second and a half, the part must be back.
    mate->SendTeamMessage(56241, -1, 1000);
    Frames(4);
    EXPECT_FALSE(row->Find("Plain")->IsActive());
    m_Screen.Keep("team");
    Frames(40);
    EXPECT_TRUE(row->Find("Plain")->IsActive());
    mate->KillSelf();
    Frames(40);
    // He is the first to fall here, so the first grave is his. The label that counted his men now
    // counts the seconds until he returns.
    const auto graves = ObjRange<Obj_Grave>();
    ASSERT_NE(graves.begin(), graves.end());
    EXPECT_EQ(count(), std::to_string((*graves.begin())->SecondsLeft()));
    EXPECT_TRUE(row->Find("Skull")->IsActive());
    m_Screen.Keep("fallen_mate");
    const Node& safety = Part("LittleMapRoot", "Little/Tip");
    EXPECT_TRUE(Until([&] { return safety.IsActive(); }));
    Player().KillSelf();
    ASSERT_TRUE(Until([] { return Panel("DeathBarRoot") && Panel("DeathBarRoot")->IsActive(); }));
    Frames(60);
    // There are more graves than one by now, so the player's own is found by its owner.
    const Obj_Grave* grave = nullptr;
    for (const Obj_Grave* each : ObjRange<Obj_Grave>())
        if (each->OwnerObjID() == Player().ObjID())
            grave = each;
    ASSERT_NE(grave, nullptr);
    // One second apart is allowed, as the label and the grave may be read on either side of a
    // change.
    EXPECT_NEAR(std::stoi(Words("DeathBarRoot", "Time")), grave->SecondsLeft(), 1);
    // The time of the mist still matters to a fallen player, unlike the way to go.
    EXPECT_TRUE(safety.Find("Time")->IsActive());
    for (const char* part : {"Name", "Man"})
        EXPECT_FALSE(safety.Find(part)->IsActive()) << "he can't walk there";
    m_Screen.Keep("fallen");
}

TEST_F(TeamRowsTest, WhomOthersFinishedThePlayerHasNotBeaten) {
    CombatDataContainer& books = CombatManager::Instance().PlayerCombatDataContainer();
    std::vector<const Obj_Tribe*> foes;
    for (const Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
        if (!tribe->IsOwnOrFriend())
            foes.push_back(tribe);
    // The player only brings the first foe down and another finishes him, so that one isn't his;
    // the second foe is. At least three foes are needed.
    books.RecordKillData(&Player(), foes[0], PlayerDieType::DOWN);
    books.RecordKillData(foes[2], foes[0], PlayerDieType::DIE);
    books.RecordKillData(&Player(), foes[1], PlayerDieType::DIE);
    EXPECT_EQ(BattleReport::Beaten(), std::vector{foes[1]->GetBaseAttr().m_CharName});
    // A name written from right to left. Isolate keeps its direction from reaching the " x2"
    // behind it, which could otherwise be drawn on the wrong side.
    books.GetTribeCombatData(foes[1]->Guid())->RoleName = "אריה";
    // Beating the same foe again raises the number behind his name instead of adding a second
    // entry.
    books.RecordKillData(&Player(), foes[1], PlayerDieType::DIE);
    EXPECT_EQ(BattleReport::Beaten(), std::vector{Text::Isolate("אריה") + " x2"});
}

TEST_F(TeamRowsTest, WhoIsOutWatchesUndisturbed) {
    const auto isShown = [](const char* panel) { return Panel(panel) && Panel(panel)->IsActive(); };
    constexpr int32_t TRAP = 13, FIRE_POT = 15;
    // Two at once, so that one is shown and the other still waits when he falls; neither may show
    // after that.
    for (const int32_t found : {TRAP, FIRE_POT})
        Player().PickWeapon(found);
    Frames(3);
    const Node* found = Panel("SkillBarRoot")->GetComponentBelow<ShowFlyWeapon>()->m_FlyItem;
    EXPECT_TRUE(found->IsActive());
    Player().KillSelf();
    Frames(3);
    EXPECT_FALSE(found->IsActive());
    // The range is asked for anew each time, because releasing a refuge takes it out of the range
    // that an iterator would still walk.
    while (ObjRange<Obj_Refuge>().begin() != ObjRange<Obj_Refuge>().end())
        (*ObjRange<Obj_Refuge>().begin())->Release(); // or one of them would wake him
    CombatManager::Instance().CombatLogic()->TryEliminatePlayer(&Player());
    ASSERT_TRUE(Player().IsEliminated());
    // The look panel and the result come together; after four more seconds only the former may
    // remain.
    ASSERT_TRUE(Until([&] { return isShown("EliminateLookPanel") && isShown("BattleResultTipUI"); }));
    Frames(15);
    m_Screen.Keep("out");
    Frames(120);
    EXPECT_FALSE(isShown("BattleResultTipUI"));
    EXPECT_TRUE(Part("EliminateLookPanel", "Bar").IsActive());
    m_Screen.Keep("watching");
    const CameraController& camera = *SceneShowManager::Instance().GetCameraController();
    Obj_Tribe* watched = camera.FocusPlayer();
    ASSERT_TRUE(watched && watched != &Player());
    // The one watched falls and is put out, so the camera has to choose somebody else by itself.
    watched->KillSelf();
    CombatManager::Instance().CombatLogic()->TryEliminatePlayer(watched);
    Frames(2);
    EXPECT_NE(camera.FocusPlayer(), watched); // there is nothing to see any more

    // The large map covers the screen, so the panel's bar and button must give way while it is
    // open.
    auto& maps = *Panel("LittleMapRoot")->GetComponent<LittleMapLogic>();
    maps.EnlargeButtonClick();
    Frames(2);
    for (const char* part : {"Bar", "Leave"})
        EXPECT_FALSE(Part("EliminateLookPanel", part).IsActive()) << part << " lies over the map's signs";
    m_Screen.Keep("watching_map");
    maps.HideButtonClick();

    for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>()) {
        if (tribe->IsOwnOrFriend())
            continue;
        // First felled, then put out, in the same order as with the watched one above. With all
        // hostile tribes gone the battle ends, and the look panel closes with it.
        tribe->KillSelf();
        CombatManager::Instance().CombatLogic()->TryEliminatePlayer(tribe);
    }
    ASSERT_TRUE(CombatUtil::IsStatusEnd());
    Frames(3);
    EXPECT_FALSE(isShown("EliminateLookPanel"));
    m_Screen.Keep("team_won");
}

} // namespace
} // namespace client
