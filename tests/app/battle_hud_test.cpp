/*
 * Puts an opened battle into a known state and compares what its interface draws with what its
 * objects and tables hold. The tests move objects, call a panel's handlers or send events, mostly
 * let frames pass so that the panels catch up, and then read labels, markers and widget bounds.
 * Most of them look below SceneTipRoot, which holds what floats over the scene, or LittleMapRoot,
 * which holds both maps. Waits that depend on the battle go through Until, since bots act
 * meanwhile and texts fade in and out.
 */
#include "battle_hud_fixture.h"

#include "app/touches/touch_script.h"
#include "battle/flow/combat_manager.h"
#include "battle/objects/creation/creation.h"
#include "battle/objects/obj_npc.h"
#include "battle/world/obj_range.h"
#include "battle/world/scene_objects/obj_altar.h"
#include "battle/world/scene_objects/obj_pedestal.h"
#include "battle/world/scene_objects/obj_refuge.h"
#include "config/rows/scene_item_id.h"
#include "config/rows/text_id.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_impact.h"
#include "config/tables/table_manager.h"
#include "config/text/text_helper.h"
#include "engine/render/camera.h"
#include "engine/scene/collider.h"
#include "event/event_define.h"
#include "hud/map/little_map_logic.h"
#include "hud/map/map_path.h"
#include "hud/overhead/npc_bars.h"
#include "hud/overhead/object_tips.h"
#include "hud/overhead/tribe_tips.h"
#include "hud/shown_place.h"
#include "hud/status/team_data.h"
#include "support/table_rows.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_ring.h"
#include "ui/toolkit/ui_root.h"
#include "ui/toolkit/ui_touch_camera.h"

namespace client {
namespace {

// The whole text has to match, and the label has to show at more than half its strength, so one
// that has nearly faded out doesn't count.
bool IsRead(const std::string& text) {
    return std::ranges::any_of(
        UIManager::Instance()->GetNode()->GetComponentsBelow<UILabel>(),
        [&](const UILabel* label) { return label->GetText() == text && label->FinalAlpha() > 0.5f; });
}

// The numbers over the scene, the lowest first.
std::string Damage() {
    std::vector<std::string> texts;
    for (const Node* number : UIManager::Instance()->GetUIObjByPath("SceneTipRoot")->Children()) {
        // Bars, landmark texts and other tips share this parent, so the name picks out the
        // numbers. Inactive ones are passed over, as they may still hold an old text.
        if (number->IsActive() && number->Name().find("Hurt") != std::string::npos)
            texts.push_back(number->GetComponentBelow<UILabel>()->GetText());
    }
    // Sorts them as strings, which makes the result independent of the children's order. It is not
    // the order of their values: 42 comes before 7, because '4' sorts before '7'.
    std::ranges::sort(texts);
    std::string all;
    for (const std::string& text : texts)
        all += (all.empty() ? "" : " ") + text;
    return all;
}

TEST_F(BattleHudTest, PanelsAtTheSideLeaveTheTribeInSight) {
    // The tribe's place across the picture, from 0 at the left edge to 1 at the right, so 0.5 is
    // the middle.
    const auto place = [] { return Camera::Main()->WorldToViewport(Player().ShowPos()).x; };
    constexpr int32_t GLIDE = 40; // frames
    EXPECT_NEAR(place(), 0.5f, 0.05f);
    auto* maps = Panel("LittleMapRoot")->GetComponent<LittleMapLogic>();
    maps->EnlargeButtonClick();
    Frames(GLIDE);
    // The open map has to push the tribe at least 0.07 of the picture's width to the left of the
    // middle.
    EXPECT_LT(place(), 0.43f);
    maps->HideButtonClick();
    Frames(GLIDE);
    EXPECT_NEAR(place(), 0.5f, 0.05f);
    constexpr int32_t POP = 4;
    UIManager::CloseBattleBaseAndTipUI();
    UIManager::ShowUI("Prefab/BattlePop/BattleResultPanel", POP);
    // The panel may not be there at first, so the wait asks whether it exists before it asks
    // whether it is active.
    ASSERT_TRUE(Until([] { return Panel("BattleResultPanel") && Panel("BattleResultPanel")->IsActive(); }));
    Frames(GLIDE);
    EXPECT_NEAR(place(), 0.25f, 0.05f); // below his place
    m_Screen.Keep("result");
}

TEST_F(BattleHudTest, TheBigMapsClocksNeverCoverThePlayer) {
    auto* maps = Panel("LittleMapRoot")->GetComponent<LittleMapLogic>();
    maps->EnlargeButtonClick();
    const MapView& map = *maps->m_BigMap;
    // One corner of the field after another, since the clocks could cover the marker in one of
    // them and leave it free in the rest.
    for (const Vector3 corner : {Vector3{-80, 0, -80}, {-80, 0, 80}, {80, 0, -80}, {80, 0, 80}}) {
        Player().SetPosition(MyInt3(corner));
        Frames(3);
        const Vector2 place = map.GetMapPos(Player().ShowPos());
        // Measured in the space of m_Points, in which the map's markers lie as well, so that the
        // two can be compared.
        const WidgetBounds clocks = WidgetBounds::Of(maps->m_BigMapClocks, map.m_Points);
        // Without this, clocks that aren't shown at all could pass for clocks that cover nothing.
        ASSERT_FALSE(clocks.IsEmpty());
        // A rectangle whose two corners are the same stands for a single point.
        EXPECT_FALSE(clocks.Overlaps({place, place})) << corner.x << ' ' << corner.z;
    }
}

TEST_F(BattleHudTest, TheBigMapMarksEachAltarWhereItStands) {
    // To the other side of the valley, where it won't be safe for long.
    const Vector3 safe = CombatUtil::GetEndCollapseSafeAreaCenterPosition().vec3();
    // Each sign is chosen against that of the circle's centre. For a centre at (20, -10) he goes
    // to (-80, 30), 100 away in x and 40 in z, which leaves a way long enough to measure below.
    Player().SetPosition(MyInt3(Vector3{safe.x > 0 ? -80.0f : 80.0f, 0, safe.z > 0 ? -30.0f : 30.0f}));
    auto* maps = Panel("LittleMapRoot")->GetComponent<LittleMapLogic>();
    maps->EnlargeButtonClick();
    Frames(2);
    const MapView& map = *maps->m_BigMap;
    const std::vector<UISprite*> markers = map.m_Points->GetComponentsBelow<UISprite>();
    size_t altars = 0;
    for (const Obj_Altar* altar : ObjRange<Obj_Altar>()) {
        const Vector2 place = map.GetMapPos(altar->ShowPos());
        // A marker belongs to an altar if it has the altar's icon and lies within 0.1 of its place
        // on the map. The icon alone wouldn't do if two altars shared one.
        const auto isIts = [&](const UISprite* marker) {
            const Vector3 shown = marker->GetNode()->LocalPosition();
            return marker->SpriteName() == altar->Icon() && Distance(Vector2{shown.x, shown.y}, place) < 0.1f;
        };
        // Exactly one: none means a missing marker, two mean that the altar was marked twice.
        EXPECT_EQ(std::ranges::count_if(markers, isIts), 1) << altar->Icon();
        ++altars;
    }
    // With no altars in the battle the loop above would pass without having checked a thing.
    EXPECT_GT(altars, 0u);

    const auto areas = map.GetNode()->Find("Window/Picture/SafeCircle")->GetComponent<UIRing>();
    EXPECT_TRUE(areas->GetNode()->IsActive());
    // The battle gives the radius in its own units; the map's scale turns it into those of the
    // ring.
    EXPECT_NEAR(areas->MinRadius(), CombatUtil::GetSafeAreaRadius().single() * map.Scale(), 1);

    // The way to the next circle ends at its edge.
    const auto* way = map.GetNode()->Find("Window/Picture/SafeLine")->GetComponent<UISprite>();
    const Vector2 player = map.GetMapPos(Player().ShowPos()),
                  centre = map.GetMapPos(CombatUtil::GetEndCollapseSafeAreaCenterPosition().vec3());
    // The line covers the distance to the centre less the circle's radius, both on the map. If the
    // centre lies 200 away and the radius comes to 60, 140 are left.
    const float left =
        Distance(player, centre) - CombatUtil::GetEndCollapseSafeAreaRadius().single() * map.Scale();
    // Inside the circle this would be negative, and just outside it too short to tell a right
    // width from a wrong one.
    ASSERT_GT(left, 10);
    EXPECT_NEAR(float(way->Width()), left, 1.5f);

    // The two maps take turns: hiding the big one has to bring the little one back.
    maps->HideButtonClick();
    EXPECT_FALSE(map.GetNode()->IsActive());
    EXPECT_TRUE(maps->m_LittleMap->GetNode()->IsActive());
}

TEST_F(BattleHudTest, WhatThePlayerGainsFliesToItsCounter) {
    const int32_t meat = CombatManager::Instance().MeatItemId();
    // Builds the text as the counter is expected to write it, from the battle's present values.
    // Each call reads them anew, so it serves both before and after a change.
    const auto count = [&] {
        return std::to_string(Player().GetSceneItemResNumById(meat)) + " /" +
               std::to_string(Player().ObjAttrLogic()->MeatLimit());
    };
    const std::string before = count();
    EXPECT_TRUE(IsRead(before));
    // Worked out before the change below, so that the expected sum doesn't come from the value
    // under test.
    const int32_t flints = Player().GetSceneItemResNumById(SceneItemId::FLINT) + 57;
    Player().ChangeSceneItemResNum(meat, 3, ChangeSceneItemSource::Eat);
    Player().ChangeSceneItemResNum(SceneItemId::FLINT, 57, ChangeSceneItemSource::Eat); // more than fly
    Frames(2);
    // Had the meat not changed, the next check would pass on the old text.
    EXPECT_NE(count(), before);
    EXPECT_TRUE(IsRead(count()));
    EXPECT_TRUE(IsRead(std::to_string(flints)));
    int32_t frames = 0;
    // Both gains have to be readable in the same frame. The loop counts the frames this takes, and
    // a count that reaches 90 fails.
    for (; frames < 90 && !(IsRead("+3") && IsRead("+57")); ++frames)
        Frames(1);
    EXPECT_LT(frames, 90);
    m_Screen.Keep("gains");

    // A fall takes the larder's gifts, but not what lies in it.
    Player().AddMeatLimit(5, AttrDataType::BUFF);
    // Added while the limit is raised by five; then the same five are taken away again. From there
    // on the counter is expected to read "x " and the amount, without the limit it showed before.
    Player().ChangeSceneItemResNum(meat, 99, ChangeSceneItemSource::Eat);
    Player().CutMeatLimit(5, AttrDataType::BUFF);
    Frames(2);
    EXPECT_TRUE(IsRead("x " + std::to_string(Player().GetSceneItemResNumById(meat))));
}

// The news of who comes back to a battle wait until its panels are there, which see for themselves.
TEST_F(BattleHudTest, BeastsThatWereSeenBeforeTheirNewsHaveOneBar) {
    constexpr int32_t BOAR = 1;
    const Vector3 place = Player().Position().vec3();
    CombatUtil::CreateNpcById(BOAR, MyFactor(place.x - 4), MyFactor(place.z + 2), MyFactor::zero, 1, {});
    Node& tips = *Panel("SceneTipRoot");
    // No frame has passed since the boar was made, so this is the count before either way of
    // adding a bar has run.
    const size_t before = tips.ChildCount();
    // Finds the boar by looking at what is present, and adds its bar at once.
    tips.GetComponent<NpcBars>()->AddPresent();
    EXPECT_EQ(tips.ChildCount(), before + 1);
    // Empties the list, so that the check at the end speaks of the three frames alone.
    m_Errors.Take();
    Frames(3);
    // In these frames the news of the boar arrives too. It must neither add a second bar nor log
    // an error.
    EXPECT_EQ(tips.ChildCount(), before + 1);
    EXPECT_EQ(m_Errors.Take(), "");
}

class ShellHudTest : public BattleHudTest {
protected:
    ShellHudTest() : BattleHudTest(SHELLS) {}
};

TEST_F(ShellHudTest, EverybodysNameAndShellsStandOverHisHead) {
    const MyInt3 home = Player().Position();
    std::map<std::string, std::string> expected, read; // shells by name
    const auto gather = [&] {                          // bots have plans of their own
        expected.clear();
        for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>()) {
            // The size of the map serves as the counter. The first tribe gets 70 shells, the next
            // stands 1500 further along x with 71, and the fourth stands at 4500 with 73.
            const auto count = int32_t(expected.size());
            if (count == 4)
                break;
            tribe->SetPosition(home + MyInt3(count * 1500, 0, 1000));
            tribe->SetCurCoinNum(70 + count);
            expected[tribe->GetBaseAttr().m_CharName] = std::to_string(70 + count);
        }
    };
    // Each try places the tribes and sets their shells again, then lets one frame pass and reads.
    // Done once, it could be undone by the bots before the texts are there.
    EXPECT_TRUE(Until([&] {
        gather();
        Frames(1);
        read.clear();
        for (const Node* item : Panel("SceneTipRoot")->GetComponent<TribeTips>()->GetNode()->Children()) {
            const Node* info = item->IsActive() ? item->Find("CoinScoreItem(Clone)/Info") : nullptr;
            if (info && info->IsActive())
                read[info->Find("Name")->GetComponent<UILabel>()->GetText()] =
                    info->Find("Money")->GetComponent<UILabel>()->GetText();
        }
        // Names and shells are compared as pairs, and further tribes may be read as well. The call
        // needs both ranges sorted, which maps are by their keys.
        return std::ranges::includes(read, expected);
    })) << testing::PrintToString(read);
}

TEST_F(ShellHudTest, ATotemStandTellsHowThingsStandBesideTheBand) {
    const Obj_Pedestal& stand = **ObjRange<Obj_Pedestal>().begin();
    const auto reads = [&](int32_t text, MyInt3 place) {
        // Everybody is put in place again on each try: the player at the wanted offset from the
        // stand, the others far off, so that none of them can wander in and change the text.
        return Until([&] {
            for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
                tribe->SetPosition(stand.Position() + (tribe == &Player() ? place : MyInt3(60000, 0, 0)));
            return IsRead(TextHelper::GetStrDicByID(text));
        });
    };
    constexpr int32_t BEAT_THE_GUARD = 56124;
    // Behind, upon, before, beside and aslant of the stand, because the text has to make way
    // differently for each.
    for (const MyInt3& place :
         {MyInt3(0, 0, 3500), {0, 0, 0}, {0, 0, -3500}, {3500, 0, 0}, {-1500, 0, 1500}}) {
        ASSERT_TRUE(reads(TextId::TOTEM_COMES, place));
        Frames(2);
        for (const Node* tip : Panel("SceneTipRoot")->Children()) {
            const Vector3 words = tip->LocalPosition();
            // The point at which the text is placed must lie outside the rectangle of the player's
            // own band. Texts that are switched off may lie anywhere.
            EXPECT_FALSE(tip->IsActive() && tip->Name() == "LandmarkRes(Clone)" &&
                         OwnBand(*Panel("SceneTipRoot")).Overlaps({{words.x, words.y}, {words.x, words.y}}))
                << place.x << ' ' << place.z;
        }
    }
    const MyInt3 beside(-5000, 0, 0);
    ASSERT_TRUE(reads(BEAT_THE_GUARD, beside));
    // With its guard gone the same stand, seen from the same place, has to offer its totem
    // instead.
    ObjManager::Instance().Find<Obj_Npc>(stand.GuardObjId())->Release();
    EXPECT_TRUE(reads(TextId::TAKE_TOTEM, beside));
}

class TeamHudTest : public BattleHudTest {
protected:
    TeamHudTest() : BattleHudTest(MIST_OF_TEAMS) {}
};

TEST_F(TeamHudTest, TheLegendExplainsWhatLiesOnTheMap) {
    Panel("LittleMapRoot")->GetComponent<LittleMapLogic>()->EnlargeButtonClick();
    // Lists the names of the signs that are switched on, in the order of the children and with a
    // space after each. One comparison thus checks both choice and order.
    const auto signs = [] {
        std::string names;
        for (const Node* sign : Panel("LittleMapRoot")->Find("Big/Map/Legend")->Children())
            names += sign->IsActive() ? sign->Name() + " " : "";
        return names;
    };
    constexpr int32_t BOAR = 1; // others roam, and may be away or slain
    const Vector3 place = Player().Position().vec3();
    // Makes sure of a beast close to the player, so that its sign is due in both lists.
    CombatUtil::CreateNpcById(BOAR, MyFactor(place.x - 4), MyFactor(place.z + 2), MyFactor::zero, 1, {});
    Frames(40);
    EXPECT_EQ(signs(), "Me Friend Foe Circle Altar Refuge Beast Den ");
    m_Screen.Keep("legend");
    // The range is made anew on each pass, since a release changes what it runs over. The loop
    // ends when no refuge is left, and then the sign for them has to go while the rest stay.
    while (ObjRange<Obj_Refuge>().begin() != ObjRange<Obj_Refuge>().end())
        (*ObjRange<Obj_Refuge>().begin())->Release();
    Frames(40);
    EXPECT_EQ(signs(), "Me Friend Foe Circle Altar Beast Den ");
}

TEST_F(TeamHudTest, RefugesTellWhatIsLeftOfThem) {
    const Node* panel = Panel("LittleMapRoot")->Find("Little/RefugeTip/Panel");
    const auto* remark = panel->Find("Remark")->GetComponent<UILabel>();
    // Nothing is told as long as he is away from the refuges. The remark is judged by its alpha,
    // because it fades rather than switches.
    EXPECT_LT(remark->FinalAlpha(), 0.05f);
    const Obj_Refuge* refuge = *ObjRange<Obj_Refuge>().begin();
    const MyInt3 home = Player().Position();
    Player().SetPosition(refuge->Position() + MyInt3(3000, 0, 0));
    ASSERT_TRUE(Until([&] { return remark->FinalAlpha() > 0.95f; }));
    EXPECT_EQ(remark->GetText(), TextHelper::GetStrDicByID(29423, 1, 1));
    Frames(90);
    m_Screen.Keep("refuge");
    const std::string name = TextHelper::GetStrDicByID(56083);
    // Three places on the same side of the refuge, from which its name could come to lie under the
    // panel of the little map.
    for (const MyInt3 way : {MyInt3(-6000, 0, -1000), MyInt3(-4000, 0, -2000), MyInt3(-5000, 0, -4000)}) {
        Player().SetPosition(refuge->Position() + way);
        Frames(60);
        const std::vector<UILabel*> labels = Panel("SceneTipRoot")->GetComponentsBelow<UILabel>();
        const auto words = std::ranges::find(labels, name, &UILabel::GetText);
        // The search gives the end if no label has this text, and the lines below dereference what
        // it found.
        ASSERT_NE(words, labels.end());
        // Half the size of the printed words, less one unit on each side. Words of 100 by 20 give
        // (49, 9), so the rectangle runs from (-49, -9) to (49, 9) round the label's origin.
        const Vector2 half = (*words)->PrintedSize() / 2 - Vector2{1, 1}; // they may touch
        // The panel is measured in the label's own space, where the words lie round the origin.
        EXPECT_FALSE(WidgetBounds::Of(panel, (*words)->GetNode()).Overlaps({Vector2() - half, half}))
            << way.x << ' ' << way.z;
    }
    // Leaving has to fade the remark out. He then comes back, so that it is in sight again before
    // he is put out of the battle.
    Player().SetPosition(home);
    EXPECT_TRUE(Until([&] { return remark->FinalAlpha() < 0.05f; }));
    Player().SetPosition(refuge->Position() + MyInt3(3000, 0, 0));
    ASSERT_TRUE(Until([&] { return remark->FinalAlpha() > 0.95f; }));
    // He stays where he is, so it must be this alone that takes the remark away.
    Player().SetIsEliminated(true);
    EXPECT_TRUE(Until([&] { return remark->FinalAlpha() < 0.05f; })) << "he is out";
}

TEST_F(BattleHudTest, WhatRemainsGiveIsTold) {
    constexpr int32_t FURY = 12, BARK = 13;
    CombatUtil::DropItemToTribe(Player(), {}, {FURY, BARK}, 0, false);
    for (const int32_t gift : {FURY, BARK}) {
        const Tab_Impact* row = TableManager::GetImpactByID(gift, 0);
        // The gifts are waited for one after the other; their texts need not be in sight together.
        EXPECT_TRUE(Until([&] { return IsRead(TextHelper::GetStrDicByID(row->StartTipId)); })) << gift;
    }
    m_Screen.Keep("gifts");
}

TEST_F(BattleHudTest, BlowsByAndAgainstThePlayerShowWhatTheyTake) {
    const int32_t own = Player().ObjID();
    const auto hit = [](int32_t attacker, int32_t hurt, int32_t damage) {
        CCEventDefine::CombatDamage.Dispatch({.AttackerObjId = attacker,
                                              .ObjId = hurt,
                                              .Damage = damage,
                                              .MerCountBefore = 1,
                                              .MerCountAfter = 1});
    };
    // A number left over from the opening would spoil the sums below.
    ASSERT_EQ(Damage(), "");
    hit(-1, own, 30);
    hit(-1, own, 12); // of the same blow
    // No frame passed between the two hits, so they make one number: 30 + 12 = 42. It is there as
    // soon as the event has been sent.
    EXPECT_EQ(Damage(), "42");
    Frames(10);
    hit(-1, own, 7);
    // Ten frames later a hit gets a number of its own, while the first is still in sight.
    EXPECT_EQ(Damage(), "42 7");
    Frames(40);
    EXPECT_EQ(Damage(), "");
    for (const Obj_Tribe* other : ObjRange<Obj_Tribe>()) {
        // Here the others hurt themselves, so the player is neither the one who strikes nor the
        // one who is struck.
        if (other->ObjID() != own)
            hit(other->ObjID(), other->ObjID(), 5); // none of the player's business
    }
    EXPECT_EQ(Damage(), "");
}

// Switches of the console, and pictures without words.
TEST_F(BattleHudTest, TheBattleGoesOnWhileItsInterfaceIsHidden) {
    UIManager::EnableAllUIVisible(false);
    // Thirty rounds of ten frames, far longer than a number stays in sight, with every other cut a
    // critical one. What is made while hidden has to come to its end there too.
    for (int32_t i = 0; i < 30; ++i) {
        CCEventDefine::CombatDamage.Dispatch({.AttackerObjId = Player().ObjID(),
                                              .ObjId = Player().ObjID(),
                                              .Damage = 10 + i,
                                              .MerCountBefore = 1,
                                              .MerCountAfter = 1});
        CCEventDefine::CombatCutHp.Dispatch({.NpcObjId = Player().ObjID(),
                                             .Damage = 5,
                                             .AttackerObjId = Player().ObjID(),
                                             .IsCrit = i % 2 == 0});
        Frames(10);
    }
    UIManager::EnableAllUIVisible(true);
    Frames(60);
    // Numbers that had merely waited for the interface to return would still be readable here.
    EXPECT_EQ(Damage(), "");
    EXPECT_EQ(m_Errors.Take(), "");
}

TEST_F(BattleHudTest, WhoIsHurtStillCounts) {
    const Node* own = Panel("TeamDataRoot")->GetComponent<TeamDataLogic>()->SelfRoot;
    const auto count = [&] {
        // Sent by hand, since the label is read straight afterwards, with no frame between in
        // which it could be brought up to date.
        CCEventDefine::UI_TribeMerCountChange.Dispatch({.ObjId = Player().ObjID()});
        return own->GetComponentBelow<TeamDataItem>()->HpLabel->GetText();
    };
    AttrLogic& health = *Player().ObjAttrLogic();
    const int32_t room = Player().GetMaxMercenryCount();
    // Sets the band's health and expects the number of men that go with it, over the most he can
    // have.
    const auto expect = [&](int32_t hp, int32_t shown) {
        health.UpdateHp(hp);
        EXPECT_EQ(count(), std::to_string(shown) + " /" + std::to_string(room)) << hp;
    };
    expect(health.MerHp() * 2, 2);
    // A man who is hurt counts in full, so the division rounds up. At 100 health a man, 200 and
    // 199 both show 2, 1 shows 1, and 0 alone shows 0.
    expect(health.MerHp() * 2 - 1, 2);
    expect(1, 1);
    expect(0, 0);
}

TEST_F(BattleHudTest, TouchesReachAllThatTakesThem) {
    const auto* maps = Panel("LittleMapRoot")->GetComponent<LittleMapLogic>();
    // The button itself has to be found at this point, not something that lies over it.
    EXPECT_EQ(UITouchCamera::NodeAt(TouchScript::ToPixels({-112, -112})), maps->m_EnlargeButton);
    const Node* root = UIManager::Instance()->GetNode();
    // Touches are looked for on the layer of the interface's root, so each box has to be on it.
    // The path tells which one isn't.
    for (const BoxCollider* box : root->GetComponentsBelow<BoxCollider>(true))
        EXPECT_EQ(box->GetNode()->Layer(), root->Layer()) << box->GetNode()->Path();
}

TEST_F(BattleHudTest, WhoIsOutOrReadsTheMapDoesNotTalk) {
    auto* maps = Panel("LittleMapRoot")->GetComponent<LittleMapLogic>();
    const Node* buttons = Panel("SkillBarRoot")->Find("Social");
    EXPECT_TRUE(buttons->IsActive());
    maps->EnlargeButtonClick();
    EXPECT_FALSE(buttons->IsActive());
    maps->HideButtonClick();
    EXPECT_TRUE(buttons->IsActive());
    // After this event the buttons are hidden for a reason of its own. Closing the map may undo
    // just what opening it did, and so must leave them hidden.
    CCEventDefine::UI_CloseEmotionBtn.Dispatch();
    maps->EnlargeButtonClick();
    maps->HideButtonClick();
    EXPECT_FALSE(buttons->IsActive());
}

TEST_F(BattleHudTest, ShortTextsOverATribeStayFew) {
    constexpr int32_t IMMUNE = 42013;
    // One text a frame, faster than they fade, so that the limit comes into play.
    for (int32_t i = 0; i < 9; ++i) {
        CCEventDefine::UI_BodyTip.Dispatch({.ObjId = Player().ObjID(), .TextId = IMMUNE});
        Frames(1);
    }
    const auto count = [] {
        return std::ranges::count(Panel("SceneTipRoot")->GetComponentsBelow<UILabel>(true),
                                  TextHelper::GetStrDicByID(IMMUNE), &UILabel::GetText);
    };
    // With a limit of 3, for instance, nine events would leave 4 labels.
    EXPECT_EQ(count(), GlobalConfig::BodyTipMaxCount() + 1); // one of them is fading
    Player().SetVisible(false);
    Frames(90);
    EXPECT_EQ(count(), 0); // they pass out of sight, too
}

// No beast of the game's own data does either so far.
TEST_F(BattleHudTest, BeastsTellHowManyTheyCallAndWhereTheyGo) {
    const Vector3 place = Player().ShowPos();
    std::vector<TableCells> points;
    // The points form a zigzag by way of NextId: from (x + 4, z + 2) to (x + 12, z - 10) to (x +
    // 4, z - 22). The last has -1, which ends the way.
    for (int32_t i = 0; i < 3; ++i)
        points.push_back({{"Id", std::to_string(i + 1)},
                          {"PosX", std::to_string(place.x + 4 + float(i % 2) * 8)},
                          {"PosZ", std::to_string(place.z + 2 - float(i) * 12)},
                          {"NextId", std::to_string(i < 2 ? i + 2 : -1)}});
    SetTableRows("ObjAIPath", points);
    auto* path = Panel("LittleMapRoot")->GetComponent<MapPath>();
    path->m_PathDelta = 5;
    constexpr int32_t GIANT = 3;
    const int32_t id =
        CombatUtil::CreateNpcById(GIANT, MyFactor(place.x - 3), MyFactor(place.z + 2), MyFactor::zero, 1, {});
    Obj_Npc* giant = ObjManager::Instance().FindNpcObjInScene(id);
    ASSERT_NE(giant, nullptr);
    giant->SetSummonNpcWaveCount(3);
    // Queued, not sent at once, so it is handled while the frames below run. The giant has to
    // exist until then.
    CCEventDefine::UI_AddNpcInfoSummoned.Enqueue(giant);
    Frames(90);
    m_Screen.Keep("beast");
    // None of the three waves set above has been called yet.
    const auto isWave = [](const UILabel* label) { return label->GetText() == "0/3"; };
    EXPECT_EQ(std::ranges::count_if(Panel("SceneTipRoot")->GetComponentsBelow<UILabel>(), isWave), 1);
    EXPECT_EQ(
        Panel("LittleMapRoot")->Find("Little/Window/Picture/Path")->GetComponentsBelow<UISprite>().size(),
        7u); // the giant stands on the first
}

TEST_F(BattleHudTest, ABeastShowsForAWhileWhatABlowLeftOfIt) {
    constexpr int32_t BOAR = 1;
    const Vector3 place = Player().ShowPos();
    const int32_t boar =
        CombatUtil::CreateNpcById(BOAR, MyFactor(place.x - 4), MyFactor(place.z + 2), MyFactor::zero, 1, {});
    // Counts bars that are switched on. Others may be there already, hence the comparison with the
    // count before the blow.
    const auto bars = [] {
        return std::ranges::count_if(Panel("SceneTipRoot")->Children(), [](const Node* tip) {
            return tip->IsActive() && tip->Name() == "Bar(Clone)";
        });
    };
    Frames(20);
    const auto before = bars();
    CCEventDefine::CombatCutHp.Dispatch({.NpcObjId = boar, .Damage = 100, .AttackerObjId = Player().ObjID()});
    Frames(20);
    EXPECT_EQ(bars(), before + 1);
    m_Screen.Keep("beast_hit");
    // With the 20 frames above this makes 150 since the blow, by which time the bar has to be gone
    // again.
    Frames(130);
    EXPECT_EQ(bars(), before);
}

TEST_F(BattleHudTest, AltarsTellWhoeverStandsByThemWhatTheyGive) {
    // Stricter than the function of nearly the same name: it looks just among the tips over the
    // scene and wants the text almost fully faded in.
    const auto isRead = [](const std::string& text) {
        const std::vector<UILabel*> labels = Panel("SceneTipRoot")->GetComponentsBelow<UILabel>();
        return std::ranges::any_of(labels, [&](const UILabel* label) {
            return label->GetText() == text && label->FinalAlpha() > 0.95f;
        });
    };
    const Obj_Altar* altar = *ObjRange<Obj_Altar>().begin();
    const std::string deeds = TextHelper::GetStrDicByID(altar->TipTextId());
    // Shows that it is his coming that brings the text, not the opening of the battle.
    EXPECT_FALSE(isRead(deeds));
    Player().SetPosition(altar->Position() + MyInt3(2500, 0, -1500));
    EXPECT_TRUE(Until([&] { return isRead(deeds); }));
    m_Screen.Keep("altar");
}

// Wherever he stands beside it.
TEST_F(BattleHudTest, WhatAltarsTellLiesNeitherOverButtonsNorBeyondTheScreen) {
    const auto cornersOf = [](const Node* node) {
        const std::array<Vector3, 4> corners = node->GetComponent<UIWidget>()->WorldCorners();
        // Two opposite corners, the lower left one first, which is what the comparisons below rely
        // on.
        return std::pair(corners[0], corners[2]);
    };
    const auto meet = [](const auto& one, const auto& other) {
        // Edges that merely touch don't count: spans from 0 to 10 and from 10 to 20 fail at 10 <
        // 10. A single point given as both corners meets a rectangle if it lies inside.
        return one.first.x < other.second.x && other.first.x < one.second.x && one.first.y < other.second.y &&
               other.first.y < one.second.y;
    };
    const Obj_Altar* altar = *ObjRange<Obj_Altar>().begin();
    Node* voices = Panel("LittleMapRoot")->Find("Voice"); // hidden where there is no microphone
    // Switched on here, so that the text has to leave room for it on every machine.
    voices->SetActive(true);
    const auto stand = [&](int32_t x, int32_t z, bool isCamping) {
        // The round before may have left him camping, so the camp is ended before he is moved.
        Player().EndCampsite(false, false);
        Player().SetPosition(altar->Position() + MyInt3(x, 0, z));
        if (isCamping)
            Player().BeginCampsite(true);
        Frames(60);
        EXPECT_EQ(Player().IsOnCampsite(), isCamping);
        const SceneTipAltarInfo* shown = nullptr;
        for (const SceneTipAltarInfo* tip : Panel("SceneTipRoot")->GetComponentsBelow<SceneTipAltarInfo>())
            if (tip->m_NameLabel->FinalAlpha() > 0.95f)
                shown = tip;
        // A failed assertion leaves this lambda but not the test, so the remaining places are
        // still tried.
        ASSERT_TRUE(shown) << x << ' ' << z;
        const Node* details = shown->m_TipRoot;
        const auto place = cornersOf(details);
        for (const UIWidget* own :
             std::initializer_list<UIWidget*>{shown->m_PercentSprite, shown->m_OpenLabel})
            EXPECT_FALSE(meet(place, cornersOf(own->GetNode())))
                << "over the altar's " << own->GetNode()->Name() << ' ' << x << ' ' << z << ' ' << isCamping;
        // The name has x alone in it, which is enough: just (0, -2800) and (2000, 2000) are kept,
        // each with and without a camp.
        if (x == 2000 || z == -2800)
            m_Screen.Keep("altar" + std::to_string(x) + (isCamping ? "camp" : ""));
        for (const char* button : {"Right/MainWeapon/Button", "Right/SubWeapon/Button", "Right/Dodge/Button"})
            EXPECT_FALSE(meet(place, cornersOf(Panel("SkillBarRoot")->Find(button)->Find("Disc"))))
                << button << ' ' << x << ' ' << z;
        EXPECT_FALSE(meet(place, cornersOf(Panel("LittleMapRoot")->Find("Little/Rim")))) << x << ' ' << z;
        EXPECT_FALSE(meet(place, cornersOf(voices))) << x << ' ' << z;
        // The cards matter while he camps; otherwise the condition stops before it looks for them.
        for (const char* card : {"Camp/Buy/Heal", "Camp/Buy/Recruit", "Camp/Buy/Sack"})
            EXPECT_FALSE(isCamping && meet(place, cornersOf(Panel("SkillBarRoot")->Find(card))))
                << card << ' ' << x << ' ' << z;
        // The leader is a single point, which the text must not cover.
        const Vector3 leader = Utils::WorldPosToUIPos(ShownPlace(Player()));
        EXPECT_FALSE(meet(place, std::pair(leader, leader))) << x << ' ' << z;
        const Vector2 half = UIRoot::ActiveSizeOf(details) / 2;
        // The corners are in world units and the screen's size in those of the interface, so the
        // corners are converted first. A size of 1920 by 1080 would allow x from -960 to 960 and y
        // from -540 to 540.
        const Matrix4 toUnits = Panel("SceneTipRoot")->WorldToLocal();
        const Vector3 low = toUnits.Point(place.first), high = toUnits.Point(place.second);
        EXPECT_TRUE(low.x > -half.x && low.y > -half.y && high.x < half.x && high.y < half.y)
            << x << ' ' << z;
    };
    // Four sides and three slanting places, each without a camp and then with one.
    for (const auto& [x, z] : std::initializer_list<std::pair<int32_t, int32_t>>{
             {2800, 0}, {-2800, 0}, {0, 2800}, {0, -2800}, {-2000, 2000}, {2000, 2000}, {-3000, 3000}}) {
        stand(x, z, false);
        stand(x, z, true);
    }
}

TEST_F(BattleHudTest, CampsTellHowManyTheyHoldAndHeal) {
    // Gives the node of the first label with this name, or null if there is none, so that a part's
    // absence can be tested as well.
    const auto part = [](std::string_view name) -> const Node* {
        for (const UILabel* label : Panel("SceneTipRoot")->GetComponentsBelow<UILabel>()) {
            if (label->GetNode()->Name() == name)
                return label->GetNode();
        }
        return nullptr;
    };
    const int32_t meat = CombatManager::Instance().MeatItemId();
    AttrLogic& health = *Player().ObjAttrLogic();
    // Leaves the band something to heal; the meat below is what it heals with.
    health.UpdateHp(health.CurHp() / 2);
    Player().ChangeSceneItemResNum(meat, 9, ChangeSceneItemSource::Init);
    EXPECT_EQ(part("HpLbl"), nullptr);
    Player().BeginCampsite(true);
    ASSERT_TRUE(Until([&] { return part("Second") != nullptr; }));
    const AttrValue count = Player().GetAttrValue(AttrType::MERCOUNT);
    EXPECT_EQ(part("HpLbl")->GetComponent<UILabel>()->GetText(),
              std::to_string(count.Value()) + "/" + std::to_string(count.Max()));
    Frames(15);
    m_Screen.Keep("campbar");
    // Takes back the nine. The part for healing has to go while the camp still stands, and the
    // number of men goes when the camp ends.
    Player().ChangeSceneItemResNum(meat, -9, ChangeSceneItemSource::Init);
    EXPECT_TRUE(Until([&] { return part("Second") == nullptr; })); // nobody heals without meat
    Player().EndCampsite(false, false);
    EXPECT_TRUE(Until([&] { return part("HpLbl") == nullptr; }));
}

} // namespace
} // namespace client
