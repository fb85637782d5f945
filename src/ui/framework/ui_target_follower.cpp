/*
 * Copies the target's place to the node, once on the call and then in each LateUpdate, until
 * following is switched off or the target is gone.
 */
#include "ui/framework/ui_target_follower.h"

#include "ui/toolkit/utils_widgets.h"

namespace client {

CLIENT_COMPONENT_FIELDS(UITargetFollower)

void UITargetFollower::FollowTarget(bool isFollow, Node* targetTrans, FollowType followType) {
    m_IsFollowed = isFollow;
    m_TargetTrans = targetTrans;
    m_FollowType = followType;
    Follow();
}

void UITargetFollower::Follow() {
    if (!m_IsFollowed || !m_TargetTrans)
        return;
    Node* node = GetNode();
    if (m_FollowType == FollowType::UI_FOLLOW_UI_POS) {
        // The target's offset in the node's own space is added to the node's local place: at local
        // x 10, with an offset of 5, it moves to 15.
        const Vector3 place = node->WorldToLocal().Point(m_TargetTrans->Position()) + node->LocalPosition();
        node->SetLocalPosition({place.x, place.y, 0});
    } else if (m_FollowType == FollowType::UI_FOLLOW_WORLD_POS) {
        const Vector3 place = Utils::WorldPosToUIPos(m_TargetTrans->Position());
        node->SetPosition({place.x, place.y, 0});
    }
}

} // namespace client
