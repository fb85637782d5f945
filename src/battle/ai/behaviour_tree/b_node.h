#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <vector>

namespace client {

enum class BTResult : int32_t { NONE = 0, FAILURE = 1, RUNNING = 2, SUCCESS = 3 };

// What a tree's owner hands to its nodes on every run.
class BInput {
public:
    virtual ~BInput() = default;
};

class BNode {
public:
    virtual ~BNode() = default;

    // A node that answers RUNNING goes on at the next run; any other answer ends it.
    BTResult RunNode(BInput& input);

    virtual void Clear() {}

protected:
    virtual void OnEnter(BInput&) {}
    virtual void OnExit(BInput&) {}
    virtual BTResult Execute(BInput&) { return BTResult::FAILURE; }

private:
    BTResult m_eState = BTResult::NONE;
};

class ActionNode : public BNode {};
class ConditionNode : public BNode {};
class DecoratorNode : public BNode {};

class BNodeList {
public:
    void AddChildNode(std::unique_ptr<BNode> node) { m_NodeList.push_back(std::move(node)); }
    void RemoveChildNode(const BNode* node);
    BNode* FindChildNode(int32_t index) const;
    int32_t Count() const { return static_cast<int32_t>(m_NodeList.size()); }
    void Clear() { m_NodeList.clear(); }

private:
    std::vector<std::unique_ptr<BNode>> m_NodeList;
};

} // namespace client
