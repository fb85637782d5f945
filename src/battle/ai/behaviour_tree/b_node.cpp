/*
 * Takes a node through enter, execute and exit, and finds or removes the children in a list.
 */
#include "battle/ai/behaviour_tree/b_node.h"

namespace client {

BTResult BNode::RunNode(BInput& input) {
    if (m_eState == BTResult::NONE) {
        OnEnter(input);
        m_eState = BTResult::RUNNING;
    }
    const BTResult result = Execute(input);
    if (result != BTResult::RUNNING) {
        OnExit(input);
        // Back at NONE, the node gets OnEnter again at its next run.
        m_eState = BTResult::NONE;
    }
    return result;
}

void BNodeList::RemoveChildNode(const BNode* node) {
    std::erase_if(m_NodeList, [node](const auto& child) { return child.get() == node; });
}

BNode* BNodeList::FindChildNode(int32_t index) const {
    return index >= 0 && index < Count() ? m_NodeList[index].get() : nullptr;
}

} // namespace client
