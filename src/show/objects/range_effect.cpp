/*
 * Keeps one effect below the owner's common effect node and sets its size, colour and visibility.
 * Init has to find that node first, since InitScale creates the effect under it when there is none
 * yet; later calls resize and recolour what is there.
 */
#include "show/objects/range_effect.h"

#include "show/effects/effect_instances.h"
#include "show/objects/effect_component.h"
#include "show/objects/obj_behaviour.h"

namespace client {

void RangeEffect::Init(ObjBehaviour* objBehaviour) {
    if (const EffectComponent* effects = objBehaviour->Get<EffectComponent>())
        m_Root = effects->CommonEffectTransform();
}

void RangeEffect::InitEffect(int32_t effectId) {
    m_EffectObj = EffectInstances::Create(effectId, m_Root);
    if (m_EffectObj)
        m_MaterialList = EffectInstances::OwnMaterials(m_EffectObj);
}

void RangeEffect::InitScale(int32_t effectId, float scale, const Color& color) {
    if (!m_EffectObj)
        InitEffect(effectId);
    if (m_EffectObj)
        m_EffectObj->SetLocalScale(ONES * scale);
    ChangeColor(color);
}

void RangeEffect::ChangeColor(const Color& color) {
    // The list is empty until an effect has been created, so a colour given before that changes
    // nothing.
    for (const MaterialPtr& material : m_MaterialList)
        EffectInstances::SetColor(*material, color);
}

void RangeEffect::SetVisible(bool isVisible) {
    if (m_EffectObj)
        m_EffectObj->SetActive(isVisible);
}

void RangeEffect::OnRelease() {
    EffectInstances::GiveBack(m_EffectObj);
    Pooled::OnRelease();
}

} // namespace client
