#pragma once

#include "engine/scene/node.h"

namespace client {

class ParticleSystem;

// Lets an effect's particles rest while no camera sees them, and those that begin far away.
class ParticleSystemOptimizer : public Component {
    CLIENT_COMPONENT(ParticleSystemOptimizer, Component)
public:
    void InitRootTransform(Node* rootGameObj);
    void StopAllPS();

    void OnEnable() override;
    void OnDisable() override { StopAllPS(); }
    void OnSeen() override;
    void OnUnseen() override;

private:
    std::vector<Ref<ParticleSystem>> m_ParticleSystemList;
    Ref<Node> m_RootGameObj;
};

} // namespace client
