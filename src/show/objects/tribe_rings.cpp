#include "show/objects/tribe_rings.h"

#include "battle/objects/obj.h"
#include "config/settings/global_config.h"
#include "core/clock.h"
#include "engine/render/renderer.h"
#include "show/objects/effect_component.h"
#include "show/objects/fx_controller.h"
#include "show/objects/obj_behaviour.h"

#include <algorithm>
#include <array>

namespace client {

void TribeRings::Init(EffectComponent* effects, const ObjBehaviour* owner) {
    m_Effects = effects;
    m_Owner = owner;
}

void TribeRings::InitRingMesh() {
    const Node* place = m_Effects->CommonEffectTransform();
    if (place == nullptr)
        return;
    m_RingMeshList.Collect(*place);
    if (!m_RingMeshList.IsEmpty())
        InitArrow();
    m_RingMeshList.SetActive(false);
}

void TribeRings::InitArrow() {
    const Obj* tribe = m_Owner->OwnerObj();
    if (tribe == nullptr)
        return;
    int32_t effectId = -1;
    switch (tribe->GetForceType()) {
    case ForceType::OWN:
        effectId = GlobalConfig::OwnArrowEffectId();
        break;
    case ForceType::FRIEND:
        effectId = GlobalConfig::FriendArrowEffectId();
        break;
    case ForceType::ENEMY:
        effectId = GlobalConfig::EnemyArrowEffectId();
        break;
    default:
        return;
    }
    m_Effects->PlayEffect(effectId, PlayEffectDelegate::Of<&TribeRings::OnLoadArrow>(this));
}

void TribeRings::OnLoadArrow(Node* arrow) {
    m_ArrowObj = arrow;
    m_ArrowMaterialList.clear();
    if (arrow == nullptr)
        return;
    for (Renderer* renderer : arrow->GetComponentsBelow<Renderer>(true))
        for (const MaterialPtr& material : renderer->Materials())
            m_ArrowMaterialList.push_back(material);
    arrow->SetActive(false);
}

void TribeRings::SetActive(bool isActive) {
    m_RingMeshList.SetActive(isActive);
    if (m_ArrowObj)
        m_ArrowObj->SetActive(isActive);
}

void TribeRings::ShowRingMesh() {
    SetActive(m_Effects->IsVisible());
    if (auto* arrow = m_ArrowObj ? m_ArrowObj->GetComponent<FXController>() : nullptr)
        arrow->SetVisible(m_Effects->IsVisible());
}

void TribeRings::CloseRingMesh() {
    SetActive(false);
}

void TribeRings::BeginFade(FadeState state) {
    m_ArrowFadeState = state;
    m_ArrowFadeRunTime = 0;
}

void TribeRings::Update() {
    const RingMesh* ring = m_RingMeshList.First();
    if (!m_ArrowObj || ring == nullptr || !m_Owner->IsCurNeedUpdateEffect())
        return;
    m_ArrowObj->SetLocalPosition({0, 0, ring->m_MaxRadius + GlobalConfig::ArrowDistance()});
    if (m_ArrowFadeState == FadeState::NONE)
        return;
    const bool isFadeIn = m_ArrowFadeState == FadeState::FADE_IN;
    const float length = isFadeIn ? GlobalConfig::ArrowFadeInTime() : GlobalConfig::ArrowFadeOutTime();
    m_ArrowFadeRunTime += Clock::DeltaTime();
    const float share = length > 0 ? std::min(m_ArrowFadeRunTime / length, 1.0f) : 1;
    SetArrowAlpha(GlobalConfig::ArrowNormalAlpha() * (isFadeIn ? share : 1 - share));
    if (share == 1)
        BeginFade(FadeState::NONE);
}

void TribeRings::SetArrowAlpha(float alpha) {
    for (const MaterialPtr& material : m_ArrowMaterialList) {
        for (const std::string_view name : std::array{"_Color", "_TintColor"}) {
            if (!material->HasProperty(name))
                continue;
            Color color = material->GetColor(name);
            color.a = alpha;
            material->SetColor(name, color);
        }
    }
}

} // namespace client
