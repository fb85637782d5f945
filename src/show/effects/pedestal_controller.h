#pragma once

#include "core/enum_members.h"
#include "core/pooled_obj.h"
#include "engine/animation/animation_player.h"

namespace client {

// Waiting, guarded and ready.
CLIENT_ENUM(PedestalStatus, PS_NONE = 0, PS_BLUE = 1, PS_RED = 2, PS_GREEN = 3);

// Stands on a pedestal's model: a light and a clip for each state. Templates fill its members in.
class PedestalController : public Component, public PooledBehaviour {
    CLIENT_COMPONENT(PedestalController, Component)
public:
    Ref<Node> m_BlueLightObj, m_RedLightObj, m_GreenLightObj;
    Ref<AnimationPlayer> m_AnimationPlayer;
    AnimationClipPtr m_BlueAnim, m_RedAnim, m_GreenAnim;

    // The clip lasts as long as the duration, in seconds; without one it keeps its own speed.
    void ChangeState(PedestalStatus status, float duration);
    PedestalStatus CurStatus() const { return m_CurStatus; }

    void Alloc() override {}
    void Release() override { m_CurStatus = PedestalStatus::PS_NONE; }

private:
    PedestalStatus m_CurStatus = PedestalStatus::PS_NONE;
};

} // namespace client
