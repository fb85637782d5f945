/*
 * Copies a node with all below it in two passes. CopyTree first builds the same tree apart from
 * the world and copies the fields as they are; RedirectFields then turns references within the
 * original towards their counterparts in the copy. Counterparts are found by position, so both
 * trees must have the same shape until the second pass is done. Only then does Copy let the new
 * tree enter the world, where callbacks may run.
 */
#include "engine/scene/node_tree.h"

#include <algorithm>

namespace client {

namespace {

// What stands in the copy where the given one stands in the original; none for a node outside of it.
Node* Counterpart(Node* node, const Node* original, Node* copy) {
    // Climbs to the original's top and comes back down by the same child indices: the third child
    // of the first child leads to the third child of the copy's first child. Whoever reaches a top
    // node without meeting the original lies outside.
    if (node == original)
        return copy;
    Node* parent = node->Parent() ? Counterpart(node->Parent(), original, copy) : nullptr;
    return parent ? parent->Child(node->Index()) : nullptr;
}

// References within the original lead to the copies from here on; those that lead out of it stay.
void Redirect(const ComponentFieldKind& kind, void* member, const Node* original, Node* copy) {
    if (kind.form == FieldForm::NODE) {
        FieldTarget target = kind.target(member);
        // The assignment makes the target null for a node outside the original, but then setTarget
        // isn't called and the member keeps its old reference.
        if (target.node && (target.node = Counterpart(target.node, original, copy)))
            kind.setTarget(member, target);
    } else if (kind.form == FieldForm::COMPONENT || kind.form == FieldForm::METHOD) {
        auto [unused, component, method] = kind.target(member);
        Node* node = component ? Counterpart(component->GetNode(), original, copy) : nullptr;
        if (!node)
            return;
        const std::vector<Component*>& all = component->GetNode()->Components();
        // A node may hold several components of one type, so the place in the list tells which is
        // meant. CopyTree adds them in the same order.
        size_t index = static_cast<size_t>(std::find(all.begin(), all.end(), component) - all.begin());
        kind.setTarget(member, {nullptr, node->Components().at(index), method});
    } else if (kind.form == FieldForm::LIST) {
        // Lists and records hold no reference themselves but may contain some at any depth.
        for (size_t i = 0; i < kind.size(member); ++i)
            Redirect(*kind.element, kind.at(member, i), original, copy);
    } else if (kind.form == FieldForm::RECORD) {
        for (const ComponentField& field : kind.members())
            Redirect(*field.kind, field.In(member), original, copy);
    }
}

template <typename F>
void ForEachField(const ComponentType& first, F use) {
    // Follows the base types as well, so inherited fields are visited after the type's own.
    for (const ComponentType* type = &first; type; type = type->base) {
        for (const ComponentField& field : type->fields)
            use(field);
    }
}

} // namespace

Node* Node::CopyTree() const {
    Node* copy = CreateApart(m_Name);
    copy->m_Tag = m_Tag;
    copy->m_Layer = m_Layer;
    copy->m_IsActiveSelf = m_IsActiveSelf;
    copy->m_Local = m_Local;
    copy->m_Rotation = m_Rotation;
    copy->m_Scale = m_Scale;
    for (const Component* component : m_Components) {
        // The copy isn't active yet, so this runs no Awake. The fields below are filled in before
        // any callback can read them.
        Component* made = copy->AddComponent(component->GetType());
        made->m_IsEnabled = component->m_IsEnabled;
        ForEachField(component->GetType(), [&](const ComponentField& field) {
            // References still lead to the original here. They can't be redirected yet, as one may
            // point to a sibling whose copy isn't made.
            field.kind->copy(field.In(made), field.In(component));
        });
    }
    copy->m_Children.reserve(m_Children.size());
    for (const Node* child : m_Children) {
        Node* made = child->CopyTree();
        // Linked by hand instead of through NodeTree::Enter, which is left to the finished tree's
        // top.
        made->m_Parent = copy;
        copy->m_Children.push_back(made);
    }
    return copy;
}

void Node::RedirectFields(const Node* original, Node* copy) {
    for (Component* component : m_Components) {
        ForEachField(component->GetType(), [&](const ComponentField& field) {
            Redirect(*field.kind, field.In(component), original, copy);
        });
    }
    for (Node* child : m_Children)
        child->RedirectFields(original, copy);
}

Node* Node::CopyApart() const {
    Node* copy = CopyTree();
    // Starts at the copy's top and hands the same pair down, so a field deep in the tree can lead
    // to a node anywhere in it.
    copy->RedirectFields(this, copy);
    return copy;
}

Node* Node::Copy(const Node* original, Node* parent) {
    Node* copy = original->CopyApart();
    // Only the top node gets the suffix; those below keep their names, so paths below it still
    // work.
    copy->m_Name += "(Clone)";
    NodeTree::Enter(copy, parent);
    return copy;
}

} // namespace client
