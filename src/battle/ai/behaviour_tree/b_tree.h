/*
 * Declares a named behaviour tree and the manager that owns such trees and lends out plain
 * pointers to them.
 */
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "battle/ai/behaviour_tree/composite_node.h"
#include "core/ordered_map.h"

namespace client {

class BTree {
public:
    // The plain CompositeNode accepts children but never runs them, as its Execute only answers
    // FAILURE. Call SetRoot before AddNode, since a new root discards the old one with its
    // children.
    explicit BTree(std::string name) : m_Name(std::move(name)), m_Root(std::make_unique<CompositeNode>()) {}

    const std::string& Name() const { return m_Name; }

    // A node that takes no children can't be a root: the tree is left without one.
    void SetRoot(std::unique_ptr<BNode> node);
    void AddNode(std::unique_ptr<BNode> node);
    void Clear() { m_Root = nullptr; }
    void Run(BInput& input);

private:
    std::string m_Name;
    std::unique_ptr<CompositeNode> m_Root;
};

class BTreeMgr {
public:
    void Add(std::unique_ptr<BTree> tree);
    void Remove(const BTree* tree);
    BTree* GetTree(std::string_view name) const;
    std::vector<BTree*> GetTreeValues() const;
    std::vector<std::string> GetTreeKeys() const;

private:
    OrderedMap<std::string, std::unique_ptr<BTree>> m_mapTree;
};

} // namespace client
