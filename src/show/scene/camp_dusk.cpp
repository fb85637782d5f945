/*
 * Blends sun, sky, ground and a fire's light between the day found at Start and the dusk set in
 * the fields. LateUpdate looks for a burning camp each frame and moves m_Dusk toward 1 or back
 * toward 0; Show turns that value into light. Without an environment, a sun or a fire, Start
 * disables the component, so the later code uses both lights unchecked.
 */
#include "show/scene/camp_dusk.h"

#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "config/rows/effect_id.h"
#include "core/clock.h"
#include "show/objects/effect_component.h"
#include "show/objects/obj_behaviour.h"
#include "show/objects/obj_behaviour_manager.h"

#include <algorithm>
#include <cmath>

namespace client {

CLIENT_COMPONENT_FIELDS(CampDusk, m_Sun, m_SunColor, m_SkyLight, m_GroundLight, m_SunIntensity, m_Fire,
                        m_Seconds)

static constexpr float LIT = 0.4f; // dusk has fallen so far when the wood catches fire

void CampDusk::Start() {
    if (const Environment* environment = Environment::Active(); environment && m_Sun && m_Fire) {
        // Show blends from these stored values, not from the current ones, which it changes
        // itself.
        m_Day = {m_Sun->m_Color, environment->m_SkyLight, environment->m_GroundLight, m_Sun->m_Intensity};
        m_FireIntensity = m_Fire->m_Intensity;
    } else {
        SetEnabled(false);
    }
}

const Node* CampDusk::BurningCamp() const {
    if (m_VictoryFire)
        return m_VictoryFire;
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    const ObjBehaviour* shown =
        player ? ObjBehaviourManager::Instance().GetLogicObjBehaviour(player->ObjID()) : nullptr;
    const auto* effects = shown ? shown->Get<EffectComponent>() : nullptr;
    return effects && effects->IsPlaying(EffectId::CAMP_FIRE) ? shown->GetNode() : nullptr;
}

void CampDusk::LateUpdate() {
    const Node* camp = BurningCamp();
    if (camp)
        m_Fire->GetNode()->SetPosition(camp->Position() + AXIS_Y * m_Fire->GetNode()->LocalPosition().y);
    // With 1.2 seconds and a frame of 0.03 seconds, a step is 0.025. The lower bound keeps an
    // m_Seconds of zero from dividing by zero.
    const float step = Clock::DeltaTime() / std::max(m_Seconds, 0.01f);
    const float dusk = std::clamp(m_Dusk + (camp ? step : -step), 0.0f, 1.0f);
    if (std::exchange(m_Dusk, dusk) != dusk)
        Show(dusk);
}

void CampDusk::Show(float dusk) {
    Environment* environment = Environment::Active();
    const float part = dusk * dusk * (3 - 2 * dusk);
    m_Sun->m_Color = Lerp(m_Day.sun, m_SunColor, part);
    m_Sun->m_Intensity = std::lerp(m_Day.intensity, m_SunIntensity, part);
    // Only the share above LIT feeds the fire: at dusk 0.5, part is 0.5 too, and the fire gets
    // (0.5 - 0.4) / 0.6, a sixth of its full intensity.
    m_Fire->m_Intensity = m_FireIntensity * std::max(part - LIT, 0.0f) / (1 - LIT);
    m_Fire->GetNode()->SetActive(dusk > LIT); // from then on shadows are its own
    if (environment) {
        environment->m_SkyLight = Lerp(m_Day.sky, m_SkyLight, part);
        environment->m_GroundLight = Lerp(m_Day.ground, m_GroundLight, part);
    }
}

} // namespace client
