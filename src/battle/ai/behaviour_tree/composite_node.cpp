/*
 * Decides which child a composite node runs and what it makes of the answer. OrderedNode keeps the
 * position, and its subclasses judge each finished child through AfterChild.
 */
#include "battle/ai/behaviour_tree/composite_node.h"

#include "core/math/seed_random.h"
#include "core/singleton.h"

namespace client {

BTResult OrderedNode::Execute(BInput& input) {
    BNode* child = ChildNodes().FindChildNode(m_iRunningIndex);
    if (!child)
        return PastLast();
    const BTResult result = child->RunNode(input);
    if (!IsOver(result))
        return BTResult::RUNNING;
    const BTResult answer = AfterChild(result);
    // The next child waits for the next run, so a sequence of three children that succeed at once
    // answers SUCCESS only at its fourth run.
    if (answer == BTResult::RUNNING)
        ++m_iRunningIndex;
    return answer;
}

BTResult SelectorNode::AfterChild(BTResult result) {
    return result == BTResult::SUCCESS ? BTResult::SUCCESS : BTResult::RUNNING;
}

BTResult SequenceNode::AfterChild(BTResult result) {
    return result == BTResult::FAILURE ? BTResult::FAILURE : BTResult::RUNNING;
}

BTResult IteratorNode::Execute(BInput& input) {
    const BTResult result = OrderedNode::Execute(input);
    // With m_Num at 2, the second success ends the node in that same run.
    return result == BTResult::RUNNING && m_iRunningNum >= m_Num ? BTResult::SUCCESS : result;
}

BTResult IteratorNode::AfterChild(BTResult result) {
    if (result == BTResult::FAILURE)
        return BTResult::FAILURE;
    ++m_iRunningNum;
    return BTResult::RUNNING;
}

void RandomNode::OnEnter(BInput&) {
    // Drawn once on entry, so a running child is continued and not swapped for another.
    m_iRunningIndex = Singleton<SeedRandom>::GetInstance()->Range(0, ChildNodes().Count());
}

BTResult RandomNode::Execute(BInput& input) {
    BNode* child = ChildNodes().FindChildNode(m_iRunningIndex);
    return child ? child->RunNode(input) : BTResult::FAILURE;
}

} // namespace client
