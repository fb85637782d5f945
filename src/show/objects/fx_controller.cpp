/*
 * Runs one effect from its start until it goes back to the pool. Play copies what it needs from
 * the row into m_Settings, Update counts down first the delay and then the duration, and Stop ends
 * the effect through its EffectComponent, or directly once that is gone. Release clears the
 * settings, which sets the play number back to 0, so that a PlayedEffect from before no longer
 * finds the controller. Showing and hiding switch the node's children, not the node that carries
 * this controller.
 */
#include "show/objects/fx_controller.h"

#include "config/rows/model_point_id.h"
#include "config/tables/tab_effect.h"
#include "core/clock.h"
#include "engine/animation/animation_player.h"
#include "engine/assets/resource_manager.h"
#include "engine/effects/particle_system.h"
#include "engine/effects/ribbon.h"
#include "show/effects/particle_system_optimizer.h"
#include "show/objects/effect_component.h"
#include "show/objects/obj_behaviour.h"

namespace client {

CLIENT_COMPONENT_FIELDS(FXController)

namespace {

constexpr int32_t EFFECT_LINE = 1;             // the row's type
constexpr int32_t MOMENT = 2000;               // ms, at most
constexpr Vector3 LINE_TARGET_HEIGHT{0, 3, 0}; // a line ends over the target's head

} // namespace

void FXController::Awake() {
    m_Parts.assign(GetNode()->Children().begin(), GetNode()->Children().end());
    for (AnimationPlayer* player : GetNode()->GetComponentsBelow<AnimationPlayer>(true))
        if (player->m_PlaysAtOnce)
            m_Players.push_back(player);
    if (const auto* particles = GetNode()->GetComponentBelow<ParticleSystem>()) {
        m_Optimizer = particles->GetNode()->AddComponent<ParticleSystemOptimizer>();
        m_Optimizer->InitRootTransform(GetNode());
    }
}

void FXController::Play(const Tab_Effect& row, EffectComponent* effectComponent, bool isVisible,
                        const ObjBehaviour* source, const ObjBehaviour* target) {
    static int32_t s_PlayNumber = 0;
    // Assigning the whole struct drops what an earlier play left. With the owner hidden, a row of
    // 1500 ms gets IsVisible false and stays unseen even if the owner shows again, while one of
    // 3000 ms, or of 0, which has no end, appears then.
    m_Settings = {.EffectId = row.EffectID,
                  .PlayNumber = ++s_PlayNumber,
                  .RemainDuration = static_cast<float>(row.Duration) * 0.001f,
                  .RemainDelay = static_cast<float>(row.DelayTime) * 0.001f,
                  .IsInScene = row.ModelPointID == ModelPointId::SCENE,
                  .IsAlongTerrain = row.IsAlongTerrain,
                  .IsFollowOwner = row.IsFollowOwner,
                  .IsLine = row.Type == EFFECT_LINE,
                  .IsVisible = isVisible || row.Duration == 0 || row.Duration > MOMENT,
                  .CanSeeMe = isVisible,
                  .StartPos = {},
                  .StartRotation = {},
                  .Component = effectComponent,
                  .LineSource = source ? source->GetNode() : nullptr,
                  .LineTarget = target ? target->GetNode() : nullptr};
    if (m_Settings.RemainDelay != 0)
        ShowParts(false);
    else
        DoPlay();
}

void FXController::DoPlay() {
    ShowParts(m_Settings.IsVisible);
    for (AnimationPlayer* player : m_Players) // who had it before left it in another pose
        if (player != nullptr)
            player->Restart();
    // Taken after the delay, so the effect keeps the place where it really began. It has to stand
    // there by now, as Update may put it back to these values.
    m_Settings.StartPos = GetNode()->Position();
    m_Settings.StartRotation = GetNode()->Rotation();
}

void FXController::ShowWithOwner(bool isVisible) {
    m_Settings.CanSeeMe = isVisible;
    if (isVisible && !m_Settings.IsVisible)
        return;
    // Hiding works at once, but showing waits for the end of a delay, when DoPlay does it.
    if (!isVisible || m_Settings.RemainDelay <= 0)
        ShowParts(isVisible);
}

void FXController::SetVisible(bool isVisible) {
    m_Settings.IsVisible = isVisible;
    if (m_Settings.RemainDelay <= 0)
        ShowParts(isVisible);
}

void FXController::ShowParts(bool isShown) {
    for (const Ref<Node>& part : m_Parts)
        if (part)
            part->SetActive(isShown && m_Settings.CanSeeMe);
}

void FXController::Update() {
    const float passed = Clock::DeltaTime();
    if (m_Settings.RemainDelay > 0) {
        m_Settings.RemainDelay -= passed;
        if (m_Settings.RemainDelay <= 0)
            DoPlay();
        // The frame that ends the delay doesn't count against the duration.
        return;
    }
    if (m_Settings.RemainDuration > 0) {
        m_Settings.RemainDuration -= passed;
        if (m_Settings.RemainDuration <= 0) {
            Stop();
            // The settings may be cleared by now, so nothing below may use them.
            return;
        }
    }
    // The parent may have moved, so an effect that neither follows it nor belongs to the scene is
    // set back to its start in each frame.
    if (!m_Settings.IsInScene && !m_Settings.IsFollowOwner && m_Settings.EffectId != -1) {
        GetNode()->SetPosition(m_Settings.StartPos);
        GetNode()->SetRotation(m_Settings.StartRotation);
    }
    if (m_Settings.IsLine)
        UpdateLine();
}

void FXController::UpdateLine() {
    if (!m_Line)
        m_Line = GetNode()->GetComponentBelow<LineRenderer>(true);
    // Once either end is gone, the line keeps the points it had last.
    if (m_Line && m_Settings.LineSource && m_Settings.LineTarget)
        m_Line->m_Positions = {m_Settings.LineSource->Position(),
                               m_Settings.LineTarget->Position() + LINE_TARGET_HEIGHT};
}

void FXController::LateUpdate() {
    const Vector3 position = GetNode()->Position();
    if (m_Settings.IsAlongTerrain && position.y != 0)
        GetNode()->SetPosition({position.x, 0, position.z});
}

void FXController::Stop() {
    // Both are read first, as stopping clears the settings and may detach the node.
    const Ref<Node> parent = GetNode()->Parent();
    const bool isInScene = m_Settings.IsInScene;
    if (m_Settings.Component)
        m_Settings.Component->StopEffect(m_Settings.EffectId, true);
    else
        Release(); // its object is gone
    if (isInScene && parent && parent->ChildCount() == 0)
        parent->Destroy();
}

void FXController::Release() {
    m_Settings = {};
    if (m_Optimizer)
        m_Optimizer->StopAllPS();
    ResourceManager::DestroyResource(GetNode());
}

} // namespace client
