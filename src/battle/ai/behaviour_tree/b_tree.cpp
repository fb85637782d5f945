/*
 * Hands a tree's run to its composite root and files trees under their names. Without a root,
 * AddNode destroys the node it was given and Run does nothing.
 */
#include "battle/ai/behaviour_tree/b_tree.h"

#include "core/log_util.h"

namespace client {

void BTree::SetRoot(std::unique_ptr<BNode> node) {
    m_Root.reset(dynamic_cast<CompositeNode*>(node.get()));
    // The root already owns the node, so the argument must let go of it or it would be destroyed
    // twice. After a failed cast the argument keeps it and destroys it.
    if (m_Root)
        static_cast<void>(node.release());
}

void BTree::AddNode(std::unique_ptr<BNode> node) {
    if (m_Root)
        m_Root->ChildNodes().AddChildNode(std::move(node));
}

void BTree::Run(BInput& input) {
    if (m_Root)
        m_Root->RunNode(input);
}

void BTreeMgr::Add(std::unique_ptr<BTree> tree) {
    if (!tree)
        return;
    if (m_mapTree.Find(tree->Name()))
        return LogUtil::ErrorLog("The tree id is exist.");
    // Copied because the tree that holds the name is moved in the next call.
    const std::string name = tree->Name();
    m_mapTree.Add(name, std::move(tree));
}

void BTreeMgr::Remove(const BTree* tree) {
    // Removing destroys the tree, so the key is a copy and the caller's pointer is dead
    // afterwards.
    if (tree && !m_mapTree.Remove(std::string(tree->Name())))
        LogUtil::ErrorLog("The tree id is not exist.");
}

BTree* BTreeMgr::GetTree(std::string_view name) const {
    const std::unique_ptr<BTree>* tree = m_mapTree.Find(std::string(name));
    return tree ? tree->get() : nullptr;
}

std::vector<BTree*> BTreeMgr::GetTreeValues() const {
    std::vector<BTree*> trees;
    for (const auto& [name, tree] : m_mapTree)
        trees.push_back(tree.get());
    return trees;
}

std::vector<std::string> BTreeMgr::GetTreeKeys() const {
    std::vector<std::string> names;
    for (const auto& [name, tree] : m_mapTree)
        names.push_back(name);
    return names;
}

} // namespace client
