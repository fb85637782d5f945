/*
 * Shows a progress as a ring of effects that light up step by step. InitProgress sets a base and a
 * loop effect at each place of a circle, and UpdateProgress switches the loops by the index that
 * GetLightOnIndexByPercent gives. m_LightOnIndex keeps that index between calls, so that newly lit
 * places can be told from those that burned before. InitProgress has to come first, and once in a
 * life, as it appends to the lists.
 */
#include "show/objects/light_progress.h"

#include "config/tables/tab_effect.h"
#include "config/tables/table_manager.h"
#include "core/log_util.h"
#include "show/effects/effect_instances.h"
#include "show/objects/model_component.h"
#include "show/objects/obj_behaviour.h"

#include <algorithm>
#include <cmath>

namespace client {

void LightProgress::Init(ObjBehaviour* objBehaviour) {
    constexpr const char* NAME = "LightProgressRoot";
    const ModelComponent* shown = objBehaviour->Get<ModelComponent>();
    Node* model = shown ? shown->ModelTransform() : nullptr;
    if (model == nullptr)
        return; // the lights stand free in the scene
    // A model may bring a root along already, which is then used again.
    m_Root = model->Find(NAME);
    if (!m_Root)
        m_Root = Node::Create(NAME, model);
}

int32_t LightProgress::GetLightOnIndexByPercent(float percent, int32_t count) {
    if (count < 2)
        return 0;
    if (percent <= 0)
        return -1;
    // With 5 lights the step is 0.25: 0.6 gives 2, so lights 0 to 2 burn, and 1 gives 4. The
    // minimum holds values above 1 at the last light.
    const float step = 1.0f / static_cast<float>(count - 1);
    return std::min(static_cast<int32_t>(percent / step), count - 1);
}

Node* LightProgress::CreateLight(int32_t effectId, float x, float z) const {
    Node* light = EffectInstances::Create(effectId, m_Root);
    if (light != nullptr) {
        light->SetLocalPosition({x, light->LocalPosition().y, z});
        light->SetLocalScale(ONES * TableManager::GetEffectByID(effectId, 0)->GetStandardSizeParambyIndex(0));
    }
    return light;
}

void LightProgress::InitProgress(int32_t baseEffectId, int32_t loopEffectId, int32_t onEffectId,
                                 int32_t count, float radius, float percent) {
    m_LightOnEffectId = onEffectId;
    m_LightCount = count;
    m_LightOnIndex = GetLightOnIndexByPercent(percent, count);
    for (int32_t i = 0; i < count; ++i) {
        // Four lights stand at 0, 90, 180 and 270 degrees, starting on the x axis.
        const float angle = 2 * PI * static_cast<float>(i) / static_cast<float>(count);
        const float x = radius * std::cos(angle), z = radius * std::sin(angle);
        Node* base = CreateLight(baseEffectId, x, z);
        Node* loop = CreateLight(loopEffectId, x, z);
        if (base == nullptr || loop == nullptr)
            return; // which the next update reports
        loop->SetActive(i <= m_LightOnIndex);
        m_LightBase.push_back(base);
        m_LightLoop.push_back(loop);
    }
}

void LightProgress::UpdateProgress(float percent) {
    const auto bases = static_cast<int32_t>(m_LightBase.size()),
               loops = static_cast<int32_t>(m_LightLoop.size());
    if (bases != m_LightCount || loops != m_LightCount) {
        LogUtil::ErrorLog("light progress count error.init count {0} base count {1} loop count {2}",
                          m_LightCount, bases, loops);
        return;
    }
    const int32_t index = GetLightOnIndexByPercent(percent, loops);
    for (int32_t i = 0; i < loops; ++i) {
        Node* loop = m_LightLoop[static_cast<size_t>(i)];
        if (loop == nullptr)
            continue;
        loop->SetActive(i <= index);
        // Going from index 1 to 3 plays it at lights 2 and 3 only; a falling percentage just
        // switches loops off.
        if (i > m_LightOnIndex && i <= index)
            CreateLight(m_LightOnEffectId, loop->LocalPosition().x, loop->LocalPosition().z);
    }
    // Set only now, since the loop compares with the old one.
    m_LightOnIndex = index;
}

void LightProgress::OnRelease() {
    std::ranges::for_each(m_LightBase, &EffectInstances::GiveBack);
    std::ranges::for_each(m_LightLoop, &EffectInstances::GiveBack);
    Pooled::OnRelease();
}

} // namespace client
