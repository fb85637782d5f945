/*
 * Shows an object's buffs as icons spread evenly on a turning ring. AddBuff and RemoveBuff change
 * m_BuffDataList, and UpdateCircle then fits the ring and m_IconList to it. The nodes are made
 * with the first buff and hang under a root in the scene, not under the owner, so Update has to
 * carry that root along. It also has the circle laid out anew when the owner's foot radius
 * changes.
 */
#include "show/objects/buff_circle.h"

#include "battle/objects/tribe/obj_tribe.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_effect.h"
#include "config/tables/table_manager.h"
#include "core/clock.h"
#include "core/log_util.h"
#include "core/utils_hex.h"
#include "show/effects/effect_instances.h"
#include "show/objects/obj_behaviour.h"
#include "show/shown_scene.h"
#include "show/side_look.h"

#include <algorithm>
#include <cmath>

namespace client {

void BuffCircle::OnRelease() {
    // The root isn't below the owner's node, so it has to be destroyed here; the ring and the
    // icons hang below it.
    if (m_IconRoot)
        m_IconRoot->Destroy();
    Pooled::OnRelease();
}

void BuffCircle::InitTransform() {
    m_IconRoot = Node::Create(m_Owner->GetNode()->Name(), ShownScene::Current().EffectNode("BuffCircleRoot"));
    // Without a template there is just no ring: m_CircleRingMesh stays null, UpdateCircle passes
    // over it and the icons still show.
    const Node* ring = EffectInstances::Template(GlobalConfig::BuffCircleId());
    if (ring == nullptr)
        return;
    Node* copy = Node::Copy(ring, m_IconRoot);
    copy->SetName("CircleRoot");
    copy->SetActive(true);
    m_CircleRingMesh = copy->GetComponentBelow<RingMesh>(true);
    for (const MaterialPtr& material : EffectInstances::OwnMaterials(copy))
        EffectInstances::SetColor(*material, GetTeamColor());
}

Color BuffCircle::GetTeamColor() const {
    const auto* tribe = dynamic_cast<const Obj_Tribe*>(m_Owner->OwnerObj());
    if (tribe == nullptr)
        return Utils::GetColorForHex(GlobalConfig::OtherBuffColor());
    return SideLook::ColorOf(tribe->GetForceType(), tribe->GetTeamType());
}

void BuffCircle::AddBuff(int32_t effectId) {
    if (m_Owner == nullptr || m_Owner->OwnerObj() == nullptr)
        return;
    if (!m_IconRoot)
        InitTransform();
    const Tab_Effect* row = TableManager::GetEffectByID(effectId, 0);
    Node* made = row ? EffectInstances::Template(effectId) : nullptr;
    if (made == nullptr)
        return;
    // Only buffs with a row and a template get this far, so removing one that was turned away
    // above finds nothing and logs an error.
    m_BuffDataList.push_back({effectId, made, row->GetStandardSizeParambyIndex(0), row->PosY});
    UpdateCircle();
}

void BuffCircle::RemoveBuff(int32_t effectId) {
    const auto last = std::find_if(m_BuffDataList.rbegin(), m_BuffDataList.rend(),
                                   [&](const BuffEffectData& data) { return data.EffectId == effectId; });
    if (last == m_BuffDataList.rend()) {
        LogUtil::ErrorLog("can not find buff {0} on circle!", effectId);
        return;
    }
    // The base of a reverse iterator lies one past its element, hence the step back. With the ids
    // 7, 9, 7, removing 7 takes the third entry and leaves 7, 9.
    m_BuffDataList.erase(std::prev(last.base()));
    if (m_Owner != nullptr && m_Owner->OwnerObj() != nullptr)
        UpdateCircle();
}

void BuffCircle::UpdateCircle() {
    if (!m_IconRoot)
        return;
    m_IconRoot->SetActive(!m_BuffDataList.empty());
    if (m_BuffDataList.empty())
        return;
    const Obj& object = *m_Owner->OwnerObj();
    m_LastRadius = object.GetFootCircleMinRadius();
    if (m_CircleRingMesh) {
        m_CircleRingMesh->m_MinRadius = m_LastRadius + object.GetBuffCircleMinLength();
        m_CircleRingMesh->m_MaxRadius = m_CircleRingMesh->m_MinRadius + object.GetBuffCircleWidth();
    }
    const float radius = m_LastRadius + object.GetFootBuffIconLength();
    const size_t count = m_BuffDataList.size();
    // The list grows but never shrinks; a new slot has no node yet and gets one in the loop.
    m_IconList.resize(std::max(m_IconList.size(), count), {-1, nullptr});
    for (size_t i = 0; i < m_IconList.size(); ++i) {
        Icon& icon = m_IconList[i];
        if (i >= count) { // kept for the next buff
            if (icon.Object)
                icon.Object->SetActive(false);
            continue;
        }
        const BuffEffectData& data = m_BuffDataList[i];
        // A slot keeps its node only while the same effect falls to it. When 7 goes from 7, 9, 4,
        // the first two slots are copied anew for 9 and 4, and the third, which holds a 4, is just
        // switched off.
        if (icon.EffectId != data.EffectId || !icon.Object) {
            if (icon.Object)
                icon.Object->Destroy();
            icon = {data.EffectId, Node::Copy(data.Template, m_IconRoot)};
        }
        // Four buffs stand at 0, 90, 180 and 270 degrees, so one more or less moves the others,
        // too.
        const float angle = 2 * PI * static_cast<float>(i) / static_cast<float>(count);
        icon.Object->SetActive(true);
        icon.Object->SetLocalPosition({radius * std::cos(angle), data.Height, radius * std::sin(angle)});
        icon.Object->SetLocalScale(ONES * data.Scale);
    }
}

void BuffCircle::Update() {
    if (!m_IconRoot || m_Owner == nullptr)
        return;
    m_IconRoot->SetPosition(m_Owner->GetNode()->Position());
    const Obj* object = m_Owner->OwnerObj();
    // The exact comparison works because m_LastRadius was copied from the same getter. A change
    // while the root is switched off is noticed once it is active again.
    if (m_IconRoot->IsActive() && object != nullptr && object->GetFootCircleMinRadius() != m_LastRadius)
        UpdateCircle();
    const float turn = GlobalConfig::BuffEffectCircleSpeed() * Clock::DeltaTime();
    m_IconRoot->SetLocalRotation(m_IconRoot->LocalRotation() * Quaternion::FromAxis(AXIS_Y, turn));
}

void BuffCircle::SetVisible(bool isVisible) {
    // Without buffs the root stays off, as UpdateCircle left it.
    if (m_IconRoot && !m_BuffDataList.empty())
        m_IconRoot->SetActive(isVisible);
}

} // namespace client
