/*
 * Checks in running battles what the HUD shows of others: team colours, paled heads, a fallen
 * friend's skull, news beside the open map and the arrow on the small map's rim. The tests set up
 * a situation by moving the player, killing a tribe or changing the books, then let frames pass
 * until the HUD has followed. Marks on the map carry no owner that a test could ask for, so they
 * are found by picture and place. Each fixture below only picks the battle; the shared searching
 * is done by TeamMarksTest.
 */
#include "battle_hud_fixture.h"

#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/world/obj_range.h"
#include "battle/world/scene_objects/obj_energy_point.h"
#include "config/tables/tab_obj_tribe_base_attr.h"
#include "core/text.h"
#include "engine/effects/ring_mesh.h"
#include "engine/render/renderer.h"
#include "event/event_define.h"
#include "hud/map/little_map_logic.h"
#include "hud/map/map_objects.h"
#include "hud/shown_place.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_picture.h"
#include "ui/toolkit/widget_bounds.h"

#include <map>
#include <set>

namespace client {
namespace {

// Whose somebody is, and how he is, on the maps and around him. The player is in neither the first team nor
// the last.
class TeamMarksTest : public BattleHudTest {
protected:
    explicit TeamMarksTest(int32_t battle) : BattleHudTest(battle, 2, 24) {}

    // Opens the big map as a press on the button would and gives it a few frames to fill. The
    // reference belongs to the HUD and holds as long as the panel does.
    static const MapView& OpenMap() {
        auto* maps = Panel("LittleMapRoot")->GetComponent<LittleMapLogic>();
        maps->EnlargeButtonClick();
        Frames(3);
        return *maps->m_BigMap;
    }
    // Of those on the map that show such a picture, the one at that place.
    static const UISprite* MarkerAt(const MapView& map, const Vector3& place, std::string_view picture) {
        const UISprite* nearest = nullptr;
        // Also the limit: a marker 2 or more away on the map is somebody else's. With markers at
        // 1.5 and then 0.5 the second wins, and another at 0.5 after it changes nothing.
        float least = 2;
        for (const UISprite* sprite : map.m_Points->GetComponentsBelow<UISprite>()) {
            const Node* marker = sprite->GetNode();
            // A sprite may lie deep within its marker. Only the marker right below m_Points has a
            // local position that can be compared with GetMapPos.
            while (marker->Parent() != map.m_Points)
                marker = marker->Parent();
            const Vector3 shown = marker->LocalPosition();
            const float away = Distance(Vector2{shown.x, shown.y}, map.GetMapPos(place));
            if (sprite->SpriteName() != picture || away >= least)
                continue;
            nearest = sprite;
            least = away;
        }
        return nearest;
    }
    // Maps follow whoever runs a little behind him.
    static const UISprite& MarkerOf(const MapView& map, const Obj_Tribe& tribe, std::string_view picture) {
        const UISprite* marker = nullptr;
        // Looks again each time, as both the marker and the shown place move. It throws when none
        // turns up, because a reference can't say "nothing".
        if (!Until([&] { return (marker = MarkerAt(map, ShownPlace(tribe), picture)) != nullptr; }))
            throw std::runtime_error("the map has no " + std::string(picture) + " for " +
                                     tribe.GetBaseAttr().m_CharName);
        return *marker;
    }
    static const std::string& HeadOf(const Obj_Tribe& tribe) { return tribe.ObjTribeBaseAttr()->HeadIcon; }
    static std::string Hex(Color color) {
        // Rounds each channel to a step from 0 to 17, so colours that differ by a trifle give the
        // same text: 0.44, 0.74 and 1 become "7 13 17". Alpha is left out, so a paler mark still
        // has its team's colour.
        constexpr float STEP = 17; // of what the eye takes for the same
        return Text::Format("{0} {1} {2}", std::lround(color.r * STEP), std::lround(color.g * STEP),
                            std::lround(color.b * STEP));
    }
};

class ShellTeamsTest : public TeamMarksTest {
protected:
    ShellTeamsTest() : TeamMarksTest(SHELLS_OF_TEAMS) {}

    // While one can read his name.
    static const UISprite* BarOver(const Obj_Tribe& tribe) {
        // Goes from the label with the tribe's name to the first health bar beside it. Null means
        // that no such name is shown at the moment, and callers wait for it.
        for (const UILabel* name : Panel("SceneTipRoot")->GetComponentsBelow<UILabel>())
            if (name->GetNode()->Name() == "Name" && name->GetText() == tribe.GetBaseAttr().m_CharName)
                return name->GetNode()
                    ->Parent()
                    ->Find("HpGrid")
                    ->Child(0)
                    ->Find("Hp")
                    ->GetComponent<UISprite>();
        return nullptr;
    }
};

TEST_F(ShellTeamsTest, EachTeamHasOneColourWhereverItIsSeen) {
    // Each team gathers the colours of its bars, map marks and foot rings. A set that stays at one
    // entry means that all of them agree.
    std::map<TeamType, std::set<std::string>> colours;
    for (const Obj_Tribe* tribe : ObjRange<Obj_Tribe>()) {
        // One bar for each team is enough. The player's own team gets its bar from a friend, as he
        // himself is passed over.
        if (tribe == &Player() || colours.contains(tribe->GetTeamType()))
            continue;
        const UISprite* bar = nullptr;
        ASSERT_TRUE(Until([&] {
            // Set anew at every look, since the tribe may walk on and its name is only shown to
            // somebody near.
            Player().SetPosition(tribe->Position() + MyInt3(6000, 0, 0));
            return (bar = BarOver(*tribe)) != nullptr;
        }));
        colours[tribe->GetTeamType()].insert(Hex(bar->GetColor()));
    }
    const MapView& map = OpenMap();
    for (const Obj_Tribe* tribe : ObjRange<Obj_Tribe>()) {
        if (tribe == &Player())
            continue;
        const bool isFriend = tribe->GetTeamType() == Player().GetTeamType();
        std::set<std::string>& seen = colours[tribe->GetTeamType()];
        seen.insert(Hex(MarkerOf(map, *tribe, isFriend ? "team_friend" : "team_foe").GetColor()));
        // Friends and foes have rings of different names, but both count for the team's colour.
        for (RingMesh* foot : ShownAs(*tribe)->GetNode()->GetComponentsBelow<RingMesh>())
            if (const std::string& effect = foot->GetNode()->Parent()->Name();
                effect == "Friend(Clone)" || effect == "Enemy(Clone)") // else what he uses just now
                seen.insert(Hex(foot->SharedMaterials().at(0)->GetColor("_Color")));
    }
    ASSERT_EQ(colours.size(), 5u);
    std::set<std::string> all;
    for (const auto& [team, seen] : colours) {
        EXPECT_EQ(seen.size(), 1u) << testing::PrintToString(seen);
        // Five teams with one colour each make five entries here only if no two teams share one.
        all.insert(seen.begin(), seen.end());
    }
    EXPECT_EQ(all.size(), 5u) << testing::PrintToString(all);
    EXPECT_EQ(*colours[Player().GetTeamType()].begin(), Hex({0.44f, 0.74f, 1, 1})); // blue
    m_Screen.Keep("teams");
}

// Else a random half of the heads would.
TEST_F(ShellTeamsTest, OnceATeamMayWinSoonAllOthersTurnPale) {
    const MapView& map = OpenMap();
    const auto isPale = [&](const Obj_Tribe& tribe) {
        // Judged by the head's alpha, with some room below the full 1.
        return MarkerOf(map, tribe, HeadOf(tribe)).GetColor().a < 0.9f;
    };
    const Obj_Tribe* rich = nullptr;
    for (const Obj_Tribe* tribe : ObjRange<Obj_Tribe>()) {
        EXPECT_FALSE(isPale(*tribe));
        // Ends with the last foe met; the player's own team can't be the rich one, so his friends
        // must turn pale too.
        if (!tribe->IsOwnOrFriend())
            rich = tribe;
    }
    const CombatDataContainer& books = CombatManager::Instance().PlayerCombatDataContainer();
    // Just enough coins for the warning. The check below makes sure that they don't win the
    // battle, which would end what is to be seen.
    books.GetTribeCombatData(rich->Guid())->SetCoinNum(CombatUtil::GetCurBattleTipCoinCount());
    EXPECT_LT(CombatUtil::GetCurBattleTipCoinCount(), CombatUtil::GetCurBattleWinCoinCount());
    // The books must put the team first before the heads can follow.
    ASSERT_TRUE(Until([&] { return books.GetTeamIndex(rich->GetTeamType()) == 0; }));
    Frames(3);
    // Only the rich team and the player himself keep their full colour.
    for (const Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
        EXPECT_EQ(isPale(*tribe), tribe != &Player() && tribe->GetTeamType() != rich->GetTeamType());
    m_Screen.Keep("pale");
}

class FallenFriendTest : public TeamMarksTest {
protected:
    FallenFriendTest() : TeamMarksTest(MIST_OF_TEAMS) {}
};

TEST_F(FallenFriendTest, HisSkullCoversHisHeadAndNotThePlayers) {
    const MapView& map = OpenMap();
    Obj_Tribe* fallen = nullptr;
    for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
        if (tribe->GetForceType() == ForceType::FRIEND)
            fallen = tribe;
    fallen->KillSelf();
    // The skull comes first, as waiting for it also waits for the death to reach the map. The
    // heads are looked up after that, so all three depths are of the same state.
    const UISprite &skull = MarkerOf(map, *fallen, "heap_dead"),
                   &head = MarkerOf(map, *fallen, HeadOf(*fallen)),
                   &own = MarkerOf(map, Player(), HeadOf(Player()));
    // The greater depth is drawn on top: the friend's head lies lowest, his skull over it, and the
    // player's head over both.
    EXPECT_GT(skull.Depth(), head.Depth());
    EXPECT_GT(own.Depth(), skull.Depth());
    Player().SetPosition(fallen->Position() + MyInt3(5000, 0, 0));
    Frames(40);
    m_Screen.Keep("fallen_friend");
}

TEST_F(FallenFriendTest, NewsStandBesideTheOpenMap) {
    const Node* map = OpenMap().GetNode()->Find("Ground");
    const Obj_Tribe& victim = **ObjRange<Obj_Tribe>().begin();
    // One piece of news of each kind, so that all three panels are open at the same time.
    CCEventDefine::ShowBattleKillTip.Dispatch({.Type = BattleKillTipType::TribeKill,
                                               .KillerObjId = Player().ObjID(),
                                               .DeadObjId = victim.ObjID(),
                                               .WeaponId = 56048});
    CCEventDefine::ShowBattleNoticeTip.Dispatch(1, {});
    CCEventDefine::ShowBattleStageTip.Dispatch(
        {.Type = BattleStageTipType::WORD, .Duration = 5, .Text = "Seconds left: 10"});
    const char* NEWS[] = {"BattleKillTipUI", "BattleNoticeTipUI", "BattleStageTipUI"};
    ASSERT_TRUE(Until([&] {
        // A panel may not exist before its first news, so it is looked for before it is asked.
        return std::ranges::all_of(NEWS,
                                   [](const char* name) { return Panel(name) && Panel(name)->IsActive(); });
    }));
    Frames(20);
    // Words and map are both measured against this node, or their bounds couldn't be compared.
    const Node* screen = UIManager::Instance()->GetNode();
    for (const char* name : NEWS)
        for (UILabel* words : Panel(name)->GetComponentsBelow<UILabel>()) {
            WidgetBounds place = WidgetBounds::Of(words->GetNode(), screen);
            // Takes the empty half off the right side: in a box 200 wide, words of 120 leave 80,
            // so the edge moves in by 40. The left edge stays where it is.
            if (words->Pivot() == UISide::CENTER) // its box is wider than its words
                place.high.x -= (place.Size().x - words->PrintedSize().x) / 2;
            EXPECT_FALSE(place.Overlaps(WidgetBounds::Of(map, screen))) << words->GetText();
        }
    m_Screen.Keep("news_beside_the_map");
}

class SunWheelTest : public TeamMarksTest {
protected:
    SunWheelTest() : TeamMarksTest(SUN) {}
};

TEST_F(SunWheelTest, TheSmallMapsRimLeadsToOneThatDrinksHoweverFar) {
    const Obj_EnergyPoint* wheel = *ObjRange<Obj_EnergyPoint>().begin();
    // Puts the player that far from the wheel, lets the map follow for 40 frames and tells whether
    // the rim's arrow is shown.
    const auto standAt = [&](float away) {
        Player().SetPosition(wheel->Position() + MyInt3(Vector3{0, 0, away}));
        Frames(40);
        return Panel("LittleMapRoot")
            ->GetComponentBelow<MapObjects>()
            ->m_BossArrowPoint->GetNode()
            ->IsActive();
    };
    // Far enough for an arrow, so only the wheel's sleep can keep it away; the same distance must
    // show one once it drinks.
    EXPECT_FALSE(standAt(100)); // it sleeps
    ASSERT_TRUE(Until([&] { return wheel->CanShowProgressInSunshine(); }));
    EXPECT_TRUE(standAt(100));
    m_Screen.Keep("wheel");
    // standAt runs frames of its own, so each look here gives the map 40 more of them.
    EXPECT_TRUE(Until([&] { return !standAt(10); })); // the map only looks again after a while
}

} // namespace
} // namespace client
