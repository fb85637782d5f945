/*
 * Drives the parts that float over the scene, which sit as components on the same node. Nothing
 * moves until InitSceneTip has run, through the combat event or through Start if combat was
 * entered before. From then on Update opens a frame in the shared WordsRoom and passes it from
 * part to part in a fixed order.
 */
#include "hud/overhead/scene_tip_logic.h"

#include "battle/flow/combat_util.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "core/profiler_helper.h"
#include "event/event_define.h"
#include "hud/overhead/flying_resources.h"
#include "hud/overhead/npc_bars.h"
#include "hud/overhead/object_tips.h"
#include "hud/overhead/progress_tips.h"
#include "hud/overhead/tribe_tips.h"
#include "show/shown_scene.h"

namespace client {

CLIENT_COMPONENT_FIELDS(SceneTipLogic)

void SceneTipLogic::Awake() {
    m_Listening.To<&SceneTipLogic::InitSceneTip>(CCEventDefine::UI_CombatEnter, this);
    m_NpcBars = GetComponent<NpcBars>();
    m_ProgressTips = GetComponent<ProgressTips>();
    m_ObjectTips = GetComponent<ObjectTips>();
    m_TribeTips = GetComponent<TribeTips>();
    m_FlyingResources = GetComponent<FlyingResources>();
}

void SceneTipLogic::Start() {
    if (CombatUtil::IsStatusEnter()) // the panel may have loaded longer than the battle
        InitSceneTip();
}

void SceneTipLogic::InitSceneTip() {
    // Event and Start may both get here. The exchange lets only the first through, so what is
    // present is added once.
    if (std::exchange(m_IsCombatEntered, true))
        return;
    m_NpcBars->AddPresent();
    m_ObjectTips->AddPresent();
}

void SceneTipLogic::Update() {
    if (!m_IsCombatEntered || ProfilerHelper::IsElapsedTimeOverLimit())
        return;
    const Obj_Tribe* player = ObjManager::Instance().MainPlayer();
    // Has to come before the parts that use the room. A dead player gives no position, while a
    // missing one still gives the followed position.
    m_WordsRoom.BeginFrame(player != nullptr && player->IsDie()
                               ? std::nullopt
                               : std::optional(ShownScene::Current().FollowedPos));
    m_NpcBars->UpdateForNpc();
    m_ProgressTips->UpdateForResHeap(m_WordsRoom);
    m_ObjectTips->UpdateForAltar(m_WordsRoom);
    m_ProgressTips->UpdateForRefuge(m_WordsRoom);
    m_ObjectTips->UpdateTalentCardItem(m_WordsRoom);
    m_TribeTips->UpdateForPlayer(m_WordsRoom);
    m_FlyingResources->UpdateForFlyElements();
    m_ProgressTips->UpdateForThermonmeter(m_WordsRoom);
    m_ProgressTips->UpdateForLandmarks(m_WordsRoom);
}

} // namespace client
