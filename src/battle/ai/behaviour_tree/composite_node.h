#pragma once

#include "battle/ai/behaviour_tree/b_node.h"

namespace client {

class CompositeNode : public BNode {
public:
    BNodeList& ChildNodes() { return m_ChildNodes; }

private:
    BNodeList m_ChildNodes;
};

// Runs one child at each run, in order, and remembers which.
class OrderedNode : public CompositeNode {
protected:
    void OnEnter(BInput&) override { m_iRunningIndex = 0; }
    BTResult Execute(BInput& input) override;

    virtual BTResult PastLast() const = 0;
    virtual bool IsOver(BTResult result) const {
        return result == BTResult::SUCCESS || result == BTResult::FAILURE;
    }
    // After a child that isn't running any more: RUNNING lets the next one follow.
    virtual BTResult AfterChild(BTResult result) = 0;

private:
    int32_t m_iRunningIndex = 0;
};

// Succeeds with its first child that does.
class SelectorNode : public OrderedNode {
protected:
    BTResult PastLast() const override { return BTResult::FAILURE; }
    BTResult AfterChild(BTResult result) override;
};

// Succeeds when every child has.
class SequenceNode : public OrderedNode {
protected:
    BTResult PastLast() const override { return BTResult::SUCCESS; }
    BTResult AfterChild(BTResult result) override;
};

// The parallel nodes run all children whatever these answer, but one after another too.
class ParallelNode : public OrderedNode {
protected:
    BTResult PastLast() const override { return BTResult::SUCCESS; }
    bool IsOver(BTResult result) const override { return result != BTResult::RUNNING; }
    BTResult AfterChild(BTResult) override { return BTResult::RUNNING; }
};

template <BTResult Unwanted>
class ParallelAll : public ParallelNode {
protected:
    void OnEnter(BInput& input) override {
        ParallelNode::OnEnter(input);
        m_eResult = BTResult::SUCCESS;
    }
    BTResult PastLast() const override { return m_eResult; }
    BTResult AfterChild(BTResult result) override {
        if (result == Unwanted)
            m_eResult = BTResult::FAILURE;
        return BTResult::RUNNING;
    }

private:
    BTResult m_eResult = BTResult::SUCCESS;
};

using ParallelAllSuccess = ParallelAll<BTResult::FAILURE>;
using ParallelAllFailure = ParallelAll<BTResult::SUCCESS>;

// Succeeds after `num` successes, with none needed after its first run; one failure ends it.
class IteratorNode : public OrderedNode {
public:
    explicit IteratorNode(int32_t num) : m_Num(num) {}

protected:
    void OnEnter(BInput& input) override {
        OrderedNode::OnEnter(input);
        m_iRunningNum = 0;
    }
    BTResult Execute(BInput& input) override;
    BTResult PastLast() const override { return BTResult::FAILURE; }
    BTResult AfterChild(BTResult result) override;

private:
    int32_t m_Num;
    int32_t m_iRunningNum = 0;
};

// Runs one child, chosen by the battle's random numbers.
class RandomNode : public CompositeNode {
protected:
    void OnEnter(BInput& input) override;
    BTResult Execute(BInput& input) override;

private:
    int32_t m_iRunningIndex = 0;
};

} // namespace client
