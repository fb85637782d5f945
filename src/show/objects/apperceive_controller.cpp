/*
 * Keeps a stock of arrow effects and, at each Update, sets one between the tribe and each enemy on
 * its list, turned towards that enemy. Init fills the stock and Update adds to it when the list
 * has outgrown it. Arrow i goes with entry i of the list for that Update only, so an arrow may
 * serve another enemy the next time. OnRelease hands the arrows back to EffectInstances.
 */
#include "show/objects/apperceive_controller.h"

#include "battle/flow/combat_util.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_effect.h"
#include "config/tables/table_manager.h"
#include "show/effects/effect_instances.h"
#include "show/objects/obj_behaviour.h"
#include "show/shown_scene.h"

#include <algorithm>

namespace client {

void ApperceiveController::Init(ObjBehaviour* objBehaviour) {
    m_Owner = objBehaviour;
    AddCache(GlobalConfig::ApperceiveArrowCacheNum());
}

// A count of zero or less adds nothing, and Update relies on that: three enemies and five arrows
// ask for -2. If Create fails, the rest is given up until a later call.
void ApperceiveController::AddCache(int32_t count) {
    for (int32_t i = 0; i < count; ++i) {
        Node* arrow = EffectInstances::Create(GlobalConfig::ApperceiveArrowEffectId(),
                                              ShownScene::Current().EffectNode("AppArrowRoot"));
        if (arrow == nullptr)
            return;
        arrow->SetActive(false);
        m_ArrowList.push_back(arrow);
    }
}

void ApperceiveController::Update() {
    const auto* tribe = m_Owner ? dynamic_cast<const Obj_Tribe*>(m_Owner->OwnerObj()) : nullptr;
    const Tab_Effect* row = TableManager::GetEffectByID(GlobalConfig::ApperceiveArrowEffectId(), 0);
    if (tribe == nullptr || row == nullptr)
        return;
    // Once the status has ended the list counts as empty, so the loop below switches off the
    // arrows that are still shown.
    const std::vector<int32_t> none,
        &enemies = CombatUtil::IsStatusEnd() ? none : tribe->ApperceiveEnemyList();
    AddCache(static_cast<int32_t>(enemies.size()) - static_cast<int32_t>(m_ArrowList.size()));

    const float radius = tribe->Radius().single();
    const Vector3 height = AXIS_Y * row->PosY;
    const Vector3 position = m_Owner->GetNode()->Position();
    // Pushed away from the camera, or the band would hide the near ones.
    const Vector3 center = position + height +
                           ShownScene::Current().GetCameraDirOffset(
                               position, radius * GlobalConfig::ApperceiveArrowCameraRate());
    for (size_t i = 0; i < m_ArrowList.size(); ++i) {
        Node* arrow = m_ArrowList[i];
        const Obj_Tribe* enemy =
            i < enemies.size() ? ObjManager::Instance().Find<Obj_Tribe>(enemies[i]) : nullptr;
        if (arrow == nullptr)
            continue;
        if (enemy == nullptr) {
            arrow->SetActive(false);
            continue;
        }
        const Vector3 target = enemy->Position().vec3() + height;
        const Vector3 place =
            center + Normalized(target - center) * (GlobalConfig::ApperceiveArrowOffsetR() + radius);
        // Hidden when it would stand no nearer than its enemy. Leaving height and camera shift
        // aside, a radius of 2 and an offset of 1 put it 3 units out: an enemy at 5 gets an arrow,
        // one at 2.5 doesn't.
        arrow->SetActive(Distance(place, position) < Distance(target, position));
        arrow->SetPosition(place);
        arrow->LookAt(target);
    }
}

void ApperceiveController::OnRelease() {
    std::ranges::for_each(m_ArrowList, &EffectInstances::GiveBack);
    Pooled::OnRelease();
}

} // namespace client
