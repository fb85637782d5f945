#pragma once

#include "core/enum_members.h"
#include "engine/scene/node.h"

namespace client {

// Keeps its node where something else shows: another part of the interface, or a thing in the scene.
class UITargetFollower : public Component {
    CLIENT_COMPONENT(UITargetFollower, Component)
public:
    enum class FollowType : int32_t { NONE = 0, UI_FOLLOW_WORLD_POS = 1, UI_FOLLOW_UI_POS = 2 };

    void FollowTarget(bool isFollow, Node* targetTrans, FollowType followType);

    void OnDisable() override { FollowTarget(false, nullptr, FollowType::NONE); }
    void LateUpdate() override { Follow(); }

private:
    void Follow();

    bool m_IsFollowed = false;
    Ref<Node> m_TargetTrans;
    FollowType m_FollowType = FollowType::NONE;
};

} // namespace client
