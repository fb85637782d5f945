/*
 * Shows the ring meshes and the arrow of a tribe, which live in effects owned by the
 * EffectComponent. InitRingMesh collects the meshes once their effect is there and asks for the
 * arrow, which arrives through OnLoadArrow. Both start hidden until ShowRingMesh. Update then sets
 * the ring's light, keeps the arrow in front of the ring and runs its fade, while Forget lets go
 * of nodes and materials that are no longer this object's own.
 */
#include "show/objects/tribe_rings.h"

#include "battle/objects/obj.h"
#include "config/settings/global_config.h"
#include "core/clock.h"
#include "engine/render/renderer.h"
#include "show/objects/effect_component.h"
#include "show/objects/fx_controller.h"
#include "show/objects/obj_behaviour.h"
#include "show/side_look.h"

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
    m_RingMeshList.Shrink();
    // The radii may have been asked for before there were meshes; UpdateRingMeshScale has kept
    // them for this.
    m_RingMeshList.Smooth(m_MinRadius, m_MaxRadius);
    if (!m_RingMeshList.IsEmpty())
        InitArrow();
    m_RingMeshList.SetActive(false);
}

void TribeRings::InitArrow() {
    const Obj* tribe = m_Owner->OwnerObj();
    if (tribe == nullptr)
        return;
    // A side may have no arrow, and then only its rings are shown.
    if (const auto arrow = SideLook::Of(tribe->GetForceType()).Arrow)
        m_Effects->PlayEffect(arrow(), PlayEffectDelegate::Of<&TribeRings::OnLoadArrow>(this));
}

void TribeRings::OnLoadArrow(Node* arrow) {
    m_ArrowObj = arrow;
    // Materials of an earlier arrow go even if the new one failed to load, so that no fade touches
    // them.
    m_ArrowMaterialList.clear();
    if (arrow == nullptr)
        return;
    for (Renderer* renderer : arrow->GetComponentsBelow<Renderer>(true))
        for (const MaterialPtr& material : renderer->Materials())
            m_ArrowMaterialList.push_back(material);
    // The arrow takes the colour of the first ring, so the two match.
    if (RingMesh* ring = m_RingMeshList.First(); ring && !ring->SharedMaterials().empty())
        for (const MaterialPtr& material : m_ArrowMaterialList)
            material->SetColor("_Color", ring->SharedMaterials()[0]->GetColor("_Color"));
    arrow->SetActive(false);
}

void TribeRings::Forget() {
    m_RingMeshList = {};
    m_ArrowObj = nullptr;
    m_ArrowMaterialList.clear();
}

void TribeRings::UpdateRingMeshScale(float minRadius, float maxRadius) {
    m_MinRadius = minRadius;
    m_MaxRadius = maxRadius;
    m_RingMeshList.Smooth(minRadius, maxRadius);
}

void TribeRings::SetActive(bool isActive) {
    m_RingMeshList.SetActive(isActive);
    if (m_ArrowObj)
        m_ArrowObj->SetActive(isActive);
}

void TribeRings::ShowRingMesh() {
    SetActive(m_Effects->IsVisible());
    // The arrow's effect has a visibility of its own besides the node's active state, so both are
    // set.
    if (auto* arrow = m_ArrowObj ? m_ArrowObj->GetComponent<FXController>() : nullptr)
        arrow->SetVisible(m_Effects->IsVisible());
}

void TribeRings::CloseRingMesh() {
    SetActive(false);
}

void TribeRings::BeginFade(FadeState state) {
    m_ArrowFadeState = state;
    // Each fade counts from its own beginning, even if it breaks off another.
    m_ArrowFadeRunTime = 0;
}

// A ring that swings all the time would draw the eye, so it is softer then.
void TribeRings::LightRing(RingMesh& ring) {
    constexpr float SWINGING = 0.45f, SPEED = 3; // its share of light, and of change in a second
    const float wanted = ring.IsShocking() ? SWINGING : 1, step = SPEED * Clock::DeltaTime();
    // A negative m_RingLight means that none was set yet, so the first value is taken at once.
    // Later ones move by a step at most: from 1 towards 0.45, a frame of 0.02 s gives 0.94.
    const float light = m_RingLight < 0 ? wanted : std::clamp(wanted, m_RingLight - step, m_RingLight + step);
    // The material is written only when the light has changed.
    if (std::exchange(m_RingLight, light) == light || ring.Materials().empty())
        return;
    Color color = ring.Materials()[0]->GetColor("_Color");
    color.a = light;
    ring.Materials()[0]->SetColor("_Color", color);
}

void TribeRings::Update() {
    RingMesh* ring = m_RingMeshList.First();
    if (!m_ArrowObj || ring == nullptr || !m_Owner->IsCurNeedUpdateEffect())
        return;
    LightRing(*ring);
    // Set in each update, as the outer radius may change while the ring is shown.
    m_ArrowObj->SetLocalPosition({0, 0, ring->m_MaxRadius + GlobalConfig::ArrowDistance()});
    if (m_ArrowFadeState == FadeState::NONE)
        return;
    const bool isFadeIn = m_ArrowFadeState == FadeState::FADE_IN;
    const float length = isFadeIn ? GlobalConfig::ArrowFadeInTime() : GlobalConfig::ArrowFadeOutTime();
    m_ArrowFadeRunTime += Clock::DeltaTime();
    // A length of 0 finishes the fade at once instead of dividing by it. The limit makes the last
    // share exactly 1, which the comparison below relies on. After 0.1 s of a fade-out of 0.5 s
    // the share is 0.2, leaving 0.8 of the normal alpha.
    const float share = length > 0 ? std::min(m_ArrowFadeRunTime / length, 1.0f) : 1;
    SetArrowAlpha(GlobalConfig::ArrowNormalAlpha() * (isFadeIn ? share : 1 - share));
    if (share == 1)
        BeginFade(FadeState::NONE);
}

void TribeRings::SetArrowAlpha(float alpha) {
    for (const MaterialPtr& material : m_ArrowMaterialList) {
        // Shaders name their colour differently, so whichever of the two a material has is set,
        // and only its alpha changes.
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
