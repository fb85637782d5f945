/*
 * Plays a short sequence around the player before a battle opens: a fire at his position, then a
 * burst with his band cheering, then smoke that clears. Update is the whole machine. It handles
 * one phase a frame and only moves forward, from NOBODY to SMOKE, until the component disables
 * itself. The battle's status and ObjBehaviourManager's switch for tribe models decide when to go
 * on; only the last phase runs on a timer.
 */
#include "show/scene/band_arrival.h"

#include "battle/flow/combat_util.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "config/rows/animation_id.h"
#include "core/clock.h"
#include "engine/scene/utils_nodes.h"
#include "show/objects/anim_component.h"
#include "show/objects/obj_behaviour.h"
#include "show/objects/obj_behaviour_manager.h"

namespace client {

CLIENT_COMPONENT_FIELDS(BandArrival, m_Fire, m_Burst, m_Smoke)

// One alone, and one of many, stand in the middle.
static bool IsRound(size_t people) {
    // Two to six people leave the middle free, so the fire may go on burning there.
    return people > 1 && people < 7;
}

void BandArrival::Update() {
    constexpr float SMOKE_TIME = 3; // seconds
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    if (player == nullptr)
        return;
    const bool isOpen = CombatUtil::IsStatusOpen();
    switch (m_Phase) {
    case Phase::NOBODY:
        if (isOpen || CombatUtil::IsCanOperate())
            return SetEnabled(false); // he comes late
        GetNode()->SetPosition(player->ShowPos());
        Utils::SetShown(m_Fire, true);
        m_Phase = Phase::FIRE;
        break;
    case Phase::FIRE:
        if (!ObjBehaviourManager::Instance().IsEnableShowTribeModel())
            return;
        Utils::SetShown(m_Burst, true);
        Utils::SetShown(m_Fire, IsRound(player->MercenaryIDList().size()));
        m_Phase = Phase::BAND;
        break;
    case Phase::BAND:
        // Called every frame, so that a mercenary whose visuals appear late joins in too. On the
        // frame in which the battle opens, the same call puts the usual animations back.
        LetCheer(*player, !isOpen);
        if (!isOpen)
            return;
        Utils::SetShown(m_Fire, false);
        Utils::SetShown(m_Smoke, true);
        m_Phase = Phase::SMOKE;
        break;
    case Phase::SMOKE:
        m_Time += Clock::DeltaTime();
        if (m_Time < SMOKE_TIME)
            return;
        Utils::SetShown(m_Smoke, false);
        Utils::SetShown(m_Burst, false);
        SetEnabled(false);
    }
}

// Whoever walks runs as always.
void BandArrival::LetCheer(const Obj_MainPlayer& player, bool isCheering) {
    for (int32_t id : player.MercenaryIDList()) {
        const ObjBehaviour* shown = ObjBehaviourManager::Instance().GetLogicObjBehaviour(id);
        auto* anim = shown ? shown->Get<AnimComponent>() : nullptr;
        if (anim && isCheering)
            anim->SetBaseAnimIdGroup(AnimationId::CHEER_ON, AnimationId::RUN);
        else if (anim)
            anim->ResetBaseAnimIdGroup();
    }
}

} // namespace client
