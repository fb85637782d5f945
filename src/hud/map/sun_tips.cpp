/*
 * Feeds the sunshine widgets of the map from CombatUtil: the light's next move or shrink, the time
 * until sunset, and the player's own ghost time. UpdateFrame follows the next action, while
 * UpdateSecond drives the ghost, the sun tip and the closing of the action tip. Both compare fresh
 * values with those remembered from the call before, and use the difference to catch a start, an
 * end or a sunset. The close times are plain counters lowered in UpdateSecond, which therefore has
 * to run once a second.
 */
#include "battle/flow/combat_util.h"
#include "battle/flow/modes/combat_logic_sunshine.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "config/rows/text_id.h"
#include "config/settings/global_config.h"
#include "config/text/text_helper.h"
#include "engine/animation/tweener.h"
#include "hud/map/map_areas.h"

namespace client {

CLIENT_COMPONENT_FIELDS(SunTips, m_LittleRoot, m_BigRoot, m_SunTipPanel, m_SunTipTextRoot,
                        m_SunActionTipPanel, m_ActionPanel, m_GhostPanel, m_SunTipIcon, m_SunTipTextIcon,
                        m_ActionIcon, m_SunActionTipIcon, m_SunTipTimeLabel, m_SunTipTextLabel,
                        m_ActionTimeLabel, m_SunActionTipLabel, m_GhostTipLabel, m_ActionCaption)
CLIENT_COMPONENT_METHODS(SunTips, SunTipIconClick, SunActionTipIconClick)

void SunTips::Init() {
    // Without a sunshine area both panels start hidden, and UpdateFrame can bring them out later.
    const bool hasSunshine = CombatUtil::IsHaveSunshineArea();
    m_SunTipPanel->SetActive(hasSunshine);
    m_ActionPanel->SetActive(hasSunshine);
    for (Node* hidden : {m_SunTipTextRoot.Get(), m_SunActionTipPanel.Get(), m_GhostPanel.Get()})
        hidden->SetActive(false);
}

void SunTips::OnCombatEnter() {
    if (m_SunTipPanel->IsActiveSelf())
        ShowSunTipText(true);
}

void SunTips::UpdateSecond() {
    UpdateGhost();
    UpdateSunTip();
    // A close time of 3 goes 2, 1, 0 and hides the panel on the third call.
    if (m_SunActionTipPanel->IsActiveSelf() && --m_SunActionTipCloseTime <= 0)
        m_SunActionTipPanel->SetActive(false);
}

// ---- the next action of the sunshine

// The arrow points where the sun will wander.
void SunTips::ShowWay(const MapView& map, bool isMove) const {
    // Both centres become map positions first, since the arrow has to agree with the map as drawn.
    // A shrinking light has no direction and gets 0.
    const auto place = [&](MyInt3 centre) { return map.GetMapPos(centre.vec3()); };
    const float angle = isMove ? GetAngle(place(CombatUtil::GetSunshineAreaCenterPosition()),
                                          place(CombatUtil::GetTargetSunshineAreaCenterPosition()))
                               : 0;
    for (const UISprite* icon : {m_ActionIcon.Get(), m_SunActionTipIcon.Get()})
        icon->GetNode()->SetLocalEuler({0, 0, angle});
}

void SunTips::UpdateFrame(const MapView& map) {
    if (!CombatUtil::IsHaveSunshineArea())
        return;
    if (!m_SunTipPanel->IsActiveSelf()) { // the light comes just after the battle's start
        m_SunTipPanel->SetActive(true);
        ShowSunTipText(true);
    }
    const SunshineActionType action = CombatUtil::GetSunshineNextActionType();
    const int32_t seconds = CombatUtil::GetSunshineNextActionRemainSecond();
    const bool isMove = action == SunshineActionType::SAT_MOVE;
    // The exchange stores the new action and gives back the old one, so panel and icons are
    // touched just when the action changes.
    if (std::exchange(m_Action, int32_t(action)) != int32_t(action)) {
        m_ActionPanel->SetActive(action != SunshineActionType::SAT_NONE);
        for (UISprite* icon : {m_ActionIcon.Get(), m_SunActionTipIcon.Get()})
            icon->SetSpriteName(isMove ? "sunshine_move" : "sunshine_collapse");
    }
    // With a move 5 seconds away this is MOVES, and at 0 it is LIGHT_IS_MOVING.
    const int32_t caption = seconds > 0 ? (isMove ? TextId::MOVES : TextId::SHRINKS)
                                        : (isMove ? TextId::LIGHT_IS_MOVING : TextId::LIGHT_IS_SHRINKING);
    if (std::exchange(m_CaptionId, caption) != caption)
        m_ActionCaption->SetText(TextHelper::GetStrDicByID(caption));
    // What follows runs once per change of the second, not per frame, and that includes turning
    // the arrow.
    const int32_t shown = std::exchange(m_ActionSeconds, seconds);
    if (shown == seconds)
        return;
    ShowWay(map, isMove);
    // From 1 to 0 the count has run out, from 0 to 30 a new one has begun, and 30 to 29 is
    // neither.
    const bool hasRunOut = seconds <= 0 && shown >= 1, hasBegun = seconds >= 1 && shown <= 0;
    if ((hasRunOut || hasBegun) && action != SunshineActionType::SAT_NONE)
        m_SunActionTipLabel->SetText(TextHelper::GetStrDicByID(
            isMove ? (hasBegun ? TextId::LIGHT_WILL_MOVE : TextId::LIGHT_MOVES)
                   : (hasBegun ? TextId::LIGHT_WILL_SHRINK : TextId::LIGHT_SHRINKS)));
    if (hasRunOut || hasBegun) {
        m_ActionTimeLabel->GetNode()->SetActive(hasBegun);
        for (Tweener* tween : m_ActionPanel->GetComponentsBelow<Tweener>(true))
            tween->Play(hasRunOut);
    }
    // A negative count leaves the last time standing in the label.
    if (seconds >= 0)
        m_ActionTimeLabel->SetText(TextHelper::GetFromatTimeMMSS(seconds));
}

void SunTips::ShowSunActionTipText(bool isVisible) {
    m_SunActionTipPanel->SetActive(isVisible);
    if (isVisible)
        m_SunActionTipCloseTime = GlobalConfig::SunTipAutoCloseTime();
}

// ---- whether the sun still wakes the dead

std::string SunTips::SunText() {
    if (!CombatUtil::HasSunRevive())
        return TextHelper::GetStrDicByID(TextId::SUN_HAS_SET);
    return TextHelper::GetStrDicByID(
        TextId::SUNSET_IN, TextHelper::GetFromatTimeMMSS(CombatUtil::GetSunshineCollapseReamainSec()));
}

// The two members m_HasSun and m_SunSeconds keep the last call's values until the end, and the
// comparisons in between rely on that.
void SunTips::UpdateSunTip() {
    if (!m_SunTipPanel->IsActiveSelf())
        return;
    const bool hasSun = CombatUtil::HasSunRevive();
    const int32_t seconds = CombatUtil::GetSunshineCollapseReamainSec();
    const bool isSunset = m_HasSun && !hasSun;
    if (hasSun != m_HasSun) {
        for (UISprite* icon : {m_SunTipIcon.Get(), m_SunTipTextIcon.Get()})
            icon->SetSpriteName(hasSun ? "icon_sun" : "icon_night");
    }
    // Without the time beside it the icon goes to the middle, x = 0, and keeps its height.
    if (isSunset) {
        m_SunTipTimeLabel->GetNode()->SetActive(false);
        m_SunTipIcon->GetNode()->SetLocalPosition({0, m_SunTipIcon->GetNode()->LocalPosition().y, 0});
    }
    if (hasSun != m_HasSun || seconds != m_SunSeconds)
        m_SunTipTimeLabel->SetText(TextHelper::GetFromatTimeMMSS(seconds));
    // A sunset opens the text whatever CanOpenSunTip says. Otherwise a text that is already open
    // is just refreshed, which doesn't renew its close time.
    if (isSunset || GlobalConfig::CanOpenSunTip(m_SunSeconds, seconds))
        ShowSunTipText(true);
    else if (m_SunTipTextRoot->IsActiveSelf())
        m_SunTipTextLabel->SetText(SunText());
    // A text opened above is counted in the same call: a close time of 5 stands at 4 afterwards.
    if (m_SunTipTextRoot->IsActiveSelf() && --m_SunTipCloseTime <= 0)
        m_SunTipTextRoot->SetActive(false);
    m_HasSun = hasSun;
    m_SunSeconds = seconds;
}

// Showing it again while it is open restarts the close time.
void SunTips::ShowSunTipText(bool isVisible) {
    m_SunTipTextRoot->SetActive(isVisible);
    if (!isVisible)
        return;
    m_SunTipTextLabel->SetText(SunText());
    m_SunTipCloseTime = GlobalConfig::SunTipAutoCloseTime();
}

// ---- the player's ghost

void SunTips::OpenGhostPanel() {
    if (ObjManager::Instance().MainPlayer() == nullptr)
        return;
    m_GhostPanel->SetActive(true);
    ShowGhostTime();
}

// Needs a main player, which both callers have checked. It remembers the second it shows, so
// UpdateGhost can skip an equal one.
void SunTips::ShowGhostTime() {
    m_GhostSeconds = ObjManager::Instance().MainPlayer()->GhostReviveRemainSec();
    m_GhostTipLabel->SetText(
        TextHelper::GetStrDicByID(TextId::GHOST_FADES, TextHelper::GetFromatTimeMMSS(m_GhostSeconds)));
}

void SunTips::UpdateGhost() {
    const Obj_Tribe* player = ObjManager::Instance().MainPlayer();
    if (!m_GhostPanel->IsActiveSelf() || player == nullptr)
        return;
    if (player->IsEliminated() || !player->IsGhost())
        m_GhostPanel->SetActive(false);
    else if (player->GhostReviveRemainSec() != m_GhostSeconds)
        ShowGhostTime();
}

} // namespace client
