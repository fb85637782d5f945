/*
 * Plays, pauses and stops the particle systems below a root together. InitRootTransform gathers
 * them and sets their drawing order. OnEnable sees to it that this has happened, then starts or
 * pauses them by distance, and OnSeen and OnUnseen take over from there.
 */
#include "show/effects/particle_system_optimizer.h"

#include "engine/assets/resource_manager.h"
#include "engine/effects/particle_system.h"
#include "show/shown_scene.h"

namespace client {

CLIENT_COMPONENT_FIELDS(ParticleSystemOptimizer)

namespace {

template <auto Operation>
void ForEach(const std::vector<Ref<ParticleSystem>>& systems) {
    for (const Ref<ParticleSystem>& system : systems)
        if (system)
            (system.Get()->*Operation)();
}

} // namespace

void ParticleSystemOptimizer::InitRootTransform(Node* rootGameObj) {
    m_RootGameObj = rootGameObj;
    const auto systems = rootGameObj->GetComponentsBelow<ParticleSystem>();
    m_ParticleSystemList.assign(systems.begin(), systems.end());
    for (ParticleSystem* system : systems) {
        // The order comes from the first material, so a system without one keeps its own.
        if (system->SharedMaterials().empty())
            continue;
        // Equal ones in a row are drawn at once.
        system->SetSortingFudge(0);
        system->SetSortingOrder(ResourceManager::GetPSSortingOrder(
            static_cast<int32_t>(system->SharedMaterials()[0]->LookNumber())));
    }
}

void ParticleSystemOptimizer::OnEnable() {
    // A root that was given earlier is kept. Later enables reuse the gathered list, so systems
    // added below the root since then need another InitRootTransform.
    if (!m_RootGameObj)
        InitRootTransform(GetNode());
    if (ShownScene::Current().IsFar(GetNode()->Position()))
        OnUnseen();
    else
        OnSeen();
}

void ParticleSystemOptimizer::OnSeen() {
    ForEach<&ParticleSystem::Play>(m_ParticleSystemList);
}

void ParticleSystemOptimizer::OnUnseen() {
    ForEach<&ParticleSystem::Pause>(m_ParticleSystemList);
}

void ParticleSystemOptimizer::StopAllPS() {
    ForEach<&ParticleSystem::Stop>(m_ParticleSystemList);
}

} // namespace client
