/*
 * Draws the safe area and the sunshine on one map view, as rings and lines, and runs the tip with
 * its countdown; the counters of the living and the beaten stand at the end. Centres go through
 * the view's GetMapPos and radii are multiplied by its Scale, so ShowRing takes a centre in the
 * world but radii on the map. MapAreas::Update does nothing while its view is hidden. Changing
 * texts are set when a remembered value differs, not on each pass.
 */
#include "hud/map/map_areas.h"

#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/modes/combat_logic_base.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/world/obj_range.h"
#include "config/rows/text_id.h"
#include "config/rows/tip_id.h"
#include "config/settings/global_config.h"
#include "config/text/text_helper.h"
#include "core/math/utils_geometry.h"
#include "core/utils_hex.h"
#include "engine/animation/tweener.h"
#include "event/event_define.h"
#include "hud/shown_place.h"
#include "show/effects/particle_ring_controller.h"

#include <algorithm>

namespace client {

CLIENT_COMPONENT_FIELDS(MapAreas, m_SafeEdge, m_SafeCircle, m_TargetSafeCircle, m_UnsafeAreaCircle,
                        m_SunshineCircle, m_TargetSunshineCircle, m_SafeLine, m_SunshineMoveLine,
                        m_SunshinePlayerLine, m_SafeAreaTipPanel, m_SafeAreaTipLabel, m_SafeAreaTipName,
                        m_SafeAreaTipPercent, m_SafeAreaTipIcon, m_SafeIcon)

static constexpr float EVERYTHING = 2500; // beyond any map's edge, in interface units

// The view is kept by pointer and must outlive this component; Update needs it, so Init comes
// first.
void MapAreas::Init(const MapView& map) {
    m_Map = &map;
    for (UIWidget* widget : std::initializer_list<UIWidget*>{
             m_SafeCircle, m_TargetSafeCircle, m_UnsafeAreaCircle, m_SunshineCircle, m_TargetSunshineCircle,
             m_SafeLine, m_SunshineMoveLine, m_SunshinePlayerLine})
        widget->GetNode()->SetActive(false);
    m_SafeAreaTipLabel->SetText("-");
    // Taken before ShowPlaceWords can move the label, since each later height is worked out from
    // this place.
    m_TimePlace = m_SafeAreaTipLabel->GetNode()->LocalPosition();
    m_SafeAreaTipName->SetText(TextHelper::GetStrDicByID(TextId::GET_TO_SAFETY));
    if (m_SafeIcon)
        m_SafeIcon->SetSpriteName("man_danger");
    OnShowSafeAreaTip();
}

void MapAreas::OnShowSafeAreaTip() {
    m_SafeAreaTipPanel->SetActive(CombatUtil::IsHaveSafeArea());
}

void MapAreas::Update() {
    if (!m_Map->IsShown())
        return;
    UpdateSafeArea();
    UpdateSunshineArea();
}

void MapAreas::ShowRing(UIRing* ring, MyInt3 centre, float minRadius, float maxRadius) const {
    // An outer radius of 0 hides the ring, which is how callers switch one off. Its place is set
    // even then.
    ring->GetNode()->SetActive(maxRadius > 0);
    const Vector2 place = m_Map->GetMapPos(centre.vec3());
    ring->GetNode()->SetLocalPosition({place.x, place.y, 0});
    ring->SetRadii(minRadius, maxRadius);
}

// The line's sprite runs from left to right, with its pivot on the left.
void MapAreas::ShowLine(UISprite* line, bool isShown, const Vector3& from, const Vector3& to) const {
    line->GetNode()->SetActive(isShown);
    if (!isShown)
        return;
    const Vector2 begin = m_Map->GetMapPos(from), end = m_Map->GetMapPos(to);
    line->SetWidth(int32_t(Distance(begin, end)));
    line->GetNode()->SetLocalPosition({begin.x, begin.y, 0});
    // A way straight to the right needs no turn, so GetAngle has to give -90 for it.
    line->GetNode()->SetLocalEuler({0, 0, GetAngle(begin, end) + 90});
}

// Needs a main player, which both callers check. The way begins on the rim: with a radius of 30
// and a distance of 40 part is 0.75, three quarters out from the centre, and the line covers the
// last 10 up to the player. With a radius of 0 it begins at the centre.
MapAreas::Way MapAreas::WayToCircle(MyInt3 centre, MyFactor radius) {
    const Obj_Tribe* player = ObjManager::Instance().MainPlayer();
    const MyFactor distance = Utils::GetHorizontalDistance(player->Position(), centre);
    const Vector3 place = ShownPlace(*player);
    if (distance < radius)
        return {true, place, place};
    // Factors of such sizes would lose nearly all digits in a division.
    const float part = distance > MyFactor::zero ? radius.single() / distance.single() : 0;
    return {false, Lerp(centre.vec3(), place, part), place};
}

void MapAreas::UpdateSafeArea() {
    const bool hasArea = CombatUtil::IsHaveSafeArea();
    if (!hasArea) {
        for (UIRing* ring : {m_SafeCircle.Get(), m_TargetSafeCircle.Get(), m_UnsafeAreaCircle.Get()})
            ring->GetNode()->SetActive(false);
        return;
    }
    const float scale = m_Map->Scale(), width = GlobalConfig::MapSafeCircleWidth();
    const float radius = CombatUtil::GetSafeAreaRadius().single() * scale;
    const MyInt3 centre = CombatUtil::GetSafeAreaCenterPosition();
    // The mist begins where the safe ring ends: a radius of 50 at scale 2 with width 3 gives a
    // safe ring from 100 to 103 and mist from 103 on. At radius 0 the mist covers everything and
    // the safe ring is hidden.
    ShowRing(m_UnsafeAreaCircle, centre, radius > 0 ? radius + width : 0, EVERYTHING);
    ShowRing(m_SafeCircle, centre, radius, radius > 0 ? radius + width : 0);
    // Comes after m_SafeCircle is placed, because the edge copies its position.
    UpdateEdge(radius);
    const MyFactor target = CombatUtil::GetEndCollapseSafeAreaRadius();
    const MyInt3 targetCentre = CombatUtil::GetEndCollapseSafeAreaCenterPosition();
    const float targetRadius = target.single() * scale;
    ShowRing(m_TargetSafeCircle, targetCentre, targetRadius, targetRadius > 0 ? targetRadius + width : 0);
    const Obj_Tribe* player = ObjManager::Instance().MainPlayer();
    const bool canWalk = player != nullptr && !player->IsDie(); // the fallen can't get to safety
    m_SafeAreaTipPanel->SetActive(canWalk || radius > 0);
    ShowPlaceWords(canWalk);
    // Runs before the return below, so the time goes on for a fallen player too.
    UpdateClock();
    if (!canWalk) {
        m_SafeLine->GetNode()->SetActive(false);
        return;
    }
    const bool isLast = targetRadius <= 0; // then what is safe now counts
    const Way way =
        isLast ? WayToCircle(centre, CombatUtil::GetSafeAreaRadius()) : WayToCircle(targetCentre, target);
    ShowLine(m_SafeLine, !way.isInside && radius > 0, way.from, way.to);
    TellOfPlace(way.isInside, radius > 0);
}

void MapAreas::UpdateEdge(float radius) const {
    if (!m_SafeEdge)
        return;
    m_SafeEdge->GetNode()->SetActive(radius > 0);
    m_SafeEdge->GetNode()->SetLocalPosition(m_SafeCircle->GetNode()->LocalPosition());
    m_SafeEdge->m_MinRadius = radius;
}

// Without them the time stands in the middle.
void MapAreas::ShowPlaceWords(bool areShown) const {
    Node* name = m_SafeAreaTipName->GetNode();
    name->SetActive(areShown);
    if (m_SafeIcon)
        m_SafeIcon->GetNode()->SetActive(areShown);
    // Reckoned from the saved m_TimePlace: with the time at 40 and the name at 10 it gives 25 on
    // each pass, where the label's own height would creep closer to the name.
    const float height = areShown ? m_TimePlace.y : (m_TimePlace.y + name->LocalPosition().y) / 2;
    m_SafeAreaTipLabel->GetNode()->SetLocalPosition({m_TimePlace.x, height, 0});
}

void MapAreas::UpdateClock() {
    const CombatManager& combat = CombatManager::Instance();
    // Clamped to 0, the seconds can't equal the -1 that m_ShownSeconds starts with, so the first
    // pass sets the text.
    const int32_t seconds = std::max(combat.GetSafeAreaCollapseEventRemainSecond(), 0);
    m_SafeAreaTipPercent->SetFillAmount(combat.GetSafeAreaCollapseEventTimePercent());
    // The tween is touched only when shrinking begins or ends; a Replay on each pass would start
    // the turn anew.
    if (const bool isTurning = seconds < 1; std::exchange(m_IsTurning, isTurning) != isTurning) {
        if (auto* turn = m_SafeAreaTipIcon->GetComponent<TweenRotation>())
            isTurning ? turn->Replay() : turn->Rest();
    }
    if (std::exchange(m_ShownSeconds, seconds) != seconds)
        m_SafeAreaTipLabel->SetText(seconds < 1 ? TextHelper::GetStrDicByID(TextId::SHRINKING)
                                                : TextHelper::GetFromatTimeMMSS(seconds));
}

void MapAreas::TellOfPlace(bool isInside, bool isAnythingSafe) {
    const int32_t name = !isAnythingSafe ? TextId::MIST_EVERYWHERE
                         : isInside      ? TextId::SAFE
                                         : TextId::GET_TO_SAFETY;
    // The id also changes whenever isAnythingSafe does, so this one test is enough for the label's
    // visibility below.
    if (std::exchange(m_NameId, name) == name)
        return;
    m_SafeAreaTipName->SetColor(
        Utils::GetColorForHex(isInside ? GlobalConfig::SafeTextInColor() : GlobalConfig::SafeTextOutColor()));
    m_SafeAreaTipName->SetText(TextHelper::GetStrDicByID(name));
    m_SafeAreaTipLabel->GetNode()->SetActive(isAnythingSafe); // nothing is left that could shrink
    if (m_SafeIcon)
        m_SafeIcon->SetSpriteName(isInside ? "man_safe" : "man_danger");
}

void MapAreas::UpdateSunshineArea() {
    if (!CombatUtil::IsHaveSunshineArea()) {
        for (UIRing* ring : {m_SunshineCircle.Get(), m_TargetSunshineCircle.Get()})
            ring->GetNode()->SetActive(false);
        return;
    }
    const float scale = m_Map->Scale();
    const MyInt3 centre = CombatUtil::GetSunshineAreaCenterPosition(),
                 targetCentre = CombatUtil::GetTargetSunshineAreaCenterPosition();
    const MyFactor target = CombatUtil::GetTargetSunshineAreaRadius();
    const float radius = CombatUtil::GetSunshineAreaRadius().single() * scale,
                targetRadius = target.single() * scale;
    // A minimum of 0 fills the disc for the present sunshine, while the target is a rim as wide as
    // the safe ring's.
    ShowRing(m_SunshineCircle, centre, 0, radius);
    ShowRing(m_TargetSunshineCircle, targetCentre, targetRadius,
             targetRadius > 0 ? targetRadius + GlobalConfig::MapSafeCircleWidth() : 0);
    if (ObjManager::Instance().MainPlayer() == nullptr)
        return;
    const Way way = WayToCircle(targetCentre, target);
    ShowLine(m_SunshinePlayerLine, !way.isInside && radius > 0, way.from, way.to);
    // Centres no more than one unit apart count as standing still, which spares a stub of a line.
    const bool isMoving = Utils::GetHorizontalDistance(centre, targetCentre) > MyFactor::one;
    ShowLine(m_SunshineMoveLine, isMoving, targetCentre.vec3(), centre.vec3());
}

// ---- the counters

CLIENT_COMPONENT_FIELDS(AliveCounter, m_AliveNumLabel, m_KillNumLabel)

void AliveCounter::Init() {
    // Hidden here, the counter is also skipped by UpdateAliveNum, which tests the node's own flag.
    GetNode()->SetActive(CombatUtil::GetCoinCombatLogic() == nullptr);
}

// Bots that come in waves are never out of the battle: there it counts who stands.
std::pair<int32_t, int32_t> AliveCounter::AliveAndBeaten() {
    const CombatDataContainer& books = CombatManager::Instance().PlayerCombatDataContainer();
    const PlayerCombatData* own = books.GetMainPlayerData();
    const int32_t beaten = own ? own->EliminateTribeNum : 0;
    const CombatLogic_Base* logic = CombatManager::Instance().CombatLogic();
    if (logic == nullptr || logic->GetWaves().count == 0)
        return {books.GetUneliminatedPlayerCount(), beaten};
    int32_t alive = 0;
    // Each living tribe adds 1: five tribes with two dead give 3.
    for (const Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
        alive += !tribe->IsDie();
    return {alive, beaten};
}

void AliveCounter::UpdateAliveNum() {
    if (!GetNode()->IsActiveSelf())
        return;
    const auto [alive, kills] = AliveAndBeaten();
    // Both exchanges are run and stored before the test: joined by || in one condition, a new
    // alive number would leave the kills unremembered until a later pass.
    const bool isAliveNew = std::exchange(m_LastAliveNum, alive) != alive,
               isKillNew = std::exchange(m_LastKillNum, kills) != kills;
    if (isAliveNew)
        m_AliveNumLabel->SetText(TextHelper::GetStrDicByID(TextId::ALIVE, std::to_string(alive)));
    if (isKillNew)
        m_KillNumLabel->SetText(TextHelper::GetStrDicByID(TextId::BEATEN, std::to_string(kills)));
    if (isAliveNew || isKillNew)
        Tweener::ReplayAll(*GetNode());
    const Obj_Tribe* own = ObjManager::Instance().MainPlayer();
    // The exchange stands last, so the tip counts as told only once the other conditions hold, and
    // is sent a single time.
    if (own != nullptr && !own->IsDie() && own->IsSensingAll() && !std::exchange(m_IsFewLeftTold, true))
        CCEventDefine::ShowBattleNoticeTip.Dispatch(TipId::FEW_LEFT, {});
}

} // namespace client
