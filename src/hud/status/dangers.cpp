/*
 * Drives three gauges of danger from the main player's state: the mist's meter with its screen
 * edge, the sun's ring, and a ghost's time with an arrow to the sun. PoisonBar and GhostBar read
 * the player anew in every Update, while SunGauge changes only when an event brings it a new
 * share. PoisonBar mixes both ways: a damage event sets m_Throb back to 0, and the following
 * frames turn that clock into a flash, a throb and a sudden drop of the meter.
 */
#include "hud/status/dangers.h"

#include "battle/flow/combat_util.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "core/clock.h"
#include "engine/animation/tweener.h"
#include "engine/scene/utils_nodes.h"
#include "event/event_define.h"
#include "hud/map/little_map_logic.h"
#include "show/camera/camera_controller.h"
#include "show/scene/scene_show_manager.h"
#include "ui/framework/ui_manager.h"

#include <algorithm>
#include <cmath>

namespace client {

CLIENT_COMPONENT_FIELDS(PoisonBar, m_Meter, m_Ring, m_Edge, m_Fall)
CLIENT_COMPONENT_FIELDS(SunGauge, m_Ring, m_Sun)
CLIENT_COMPONENT_FIELDS(GhostBar, m_Time, m_Warmth, m_Arrow)

// ---- the mist

static constexpr float FADE_TIME = 0.25f, THROB_TIME = 0.3f, FLASH_TIME = 0.15f; // seconds

void PoisonBar::Awake() {
    // Starts at the end of the throb; from the header's 0 the ring would flash white as soon as
    // the bar appears.
    m_Throb = THROB_TIME;
    m_Listening.To<&PoisonBar::OnPoisonDamage>(CCEventDefine::CombatOnPoisionDamage, this);
    m_Listening.To<&PoisonBar::ShowFall>(CCEventDefine::UI_MainPlayerWearsDown, this);
    Utils::SetShown(m_Fall, false);
}

void PoisonBar::OnPoisonDamage(uint64_t guid, int32_t) {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    if (player == nullptr || player->Guid() != guid)
        return;
    // Update takes it from here: the ring is white for 0.15 s, and the edge throbs for 0.3 s.
    m_Throb = 0;
    ShowFall();
}

void PoisonBar::ShowFall() {
    Utils::SetShown(m_Fall, true);
    Tweener::ReplayAll(*m_Fall, true);
}

// The meter rises in steps and shows none. In safety, where the screen's edge is clear, it falls again.
void PoisonBar::Update() {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    const int32_t most = player ? CombatUtil::GetPlayerPoisonMaxValue(player->Guid()) : 0;
    // most is 0 without a player, so the tests after it may use the pointer, and the division
    // below never meets a zero.
    const bool isShown = most > 0 && !player->IsDie() && player->CurSunshineValue() < 1 &&
                         (player->IsInPoison() || player->CurPoisonValue() > 0);
    // A hidden meter aims at its own last value, so it keeps its fill while it fades out.
    const float part =
        isShown ? static_cast<float>(player->CurPoisonValue()) / static_cast<float>(most) : m_Part;
    const float delta = Clock::DeltaTime();
    m_Throb = std::min(m_Throb + delta, THROB_TIME);
    // A drop within the throb is shown at once, since one has just fallen. Otherwise the meter
    // closes a share of the gap, four times the frame's seconds: from 0.2 towards 0.6 in a frame
    // of 0.05 s it goes to 0.28. The cap at 1 keeps a long frame from overshooting.
    m_Part =
        part < m_Part && m_Throb < THROB_TIME ? part : std::lerp(m_Part, part, std::min(delta * 4, 1.0f));
    m_Alpha = std::clamp(m_Alpha + (isShown ? delta : -delta) / FADE_TIME, 0.0f, 1.0f);

    const bool isInside = isShown && player->IsInPoison();
    m_EdgeAlpha = std::clamp(m_EdgeAlpha + (isInside ? delta : -delta) / FADE_TIME, 0.0f, 1.0f);

    Utils::SetShown(m_Meter->GetNode(), m_Alpha > 0);
    Utils::SetShown(m_Edge->GetNode(), m_EdgeAlpha > 0);
    m_Meter->SetAlpha(m_Alpha);
    const bool isFlashing = m_Throb < FLASH_TIME;
    m_Ring->SetFillAmount(isFlashing ? 1 : m_Part);
    m_Ring->SetColor(isFlashing ? Color{1, 1, 1, 1} : Color{0.78f, 0.608f, 1, 1});
    const float throb = std::sin(m_Throb / THROB_TIME * PI) * 0.03f;
    // The edge shrinks from 1.12 when the meter is empty to 1 when it is full, and the throb takes
    // up to 0.03 more, the most at 0.15 s.
    const float scale = std::lerp(1.12f, 1.0f, m_Part) - throb;
    m_Edge->GetNode()->SetLocalScale({scale, scale, 1});
    m_Edge->SetAlpha(m_EdgeAlpha * std::lerp(0.75f, 1.0f, m_Part));
}

// ---- the sun

void SunGauge::Awake() {
    m_Listening.To<&SunGauge::Show>(CCEventDefine::UI_UpdateCampPercent, this);
    Show(0, CampPercentShowType::CPST_NONE);
}

void SunGauge::Show(float part, CampPercentShowType type) {
    // Indexed by the value of the type, so the order must follow CampPercentShowType, and a new
    // type needs a colour here.
    constexpr Color COLORS[] = {
        {1, 1, 1, 1}, {0.78f, 0.608f, 1, 1}, {1, 0.816f, 0.439f, 1}, {0.624f, 0.863f, 0.416f, 1}};
    Utils::SetShown(m_Ring->GetNode(), part > 0);
    m_Ring->SetFillAmount(part);
    m_Ring->SetColor(COLORS[static_cast<size_t>(type)]);
    Utils::SetShown(m_Sun, part > 0 && type == CampPercentShowType::CPST_GREEN);
}

// ---- a ghost

void GhostBar::Update() {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    if (player == nullptr || !player->IsGhost() || player->IsEliminated())
        return UIManager::CloseUI(UIDefine::GhostBarRoot);
    const int32_t seconds = player->GhostReviveRemainSec();
    // The setting is in milliseconds, the player's remainder in seconds. A setting of 0 leaves the
    // ring empty instead of dividing by it.
    const float time = static_cast<float>(CombatUtil::GetGhostEliminateTime()) * 0.001f;
    m_Time->SetFillAmount(time > 0 ? static_cast<float>(seconds) / time : 0);
    m_Warmth->SetFillAmount(player->GhostRevivePercent());
    PointToSun(player->ShowPos());
}

void GhostBar::PointToSun(const Vector3& place) const {
    const Vector3 way = CombatUtil::GetSunshineAreaCenterPosition().vec3() - place;
    // Height doesn't count: only x and z are measured against the radius.
    const bool isOutside = CombatUtil::HasSunRevive() &&
                           Length(Vector2{way.x, way.z}) > CombatUtil::GetSunshineAreaRadius().single();
    const CameraController* camera = SceneShowManager::Instance().GetCameraController();
    Utils::SetShown(m_Arrow, isOutside && camera && !LittleMapLogic::IsBigMapOpen()); // which shows the way
    // Also guards the camera below, because the arrow is shown only if there is one.
    if (!m_Arrow->IsActiveSelf())
        return;
    const Vector3 right = camera->CameraQuaternion() * Vector3{1, 0, 0},
                  up = camera->CameraQuaternion() * AXIS_Z;
    // The way is measured along the camera's own x and z axes, so the arrow turns with the view. A
    // place straight along x gives 0 degrees, one straight along z gives 90.
    const float angle = std::atan2(Dot(way, up), Dot(way, right));
    m_Arrow->SetLocalEuler({0, 0, angle * 180 / PI});
}

} // namespace client
