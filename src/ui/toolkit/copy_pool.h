#pragma once

#include "engine/scene/node.h"

#include <vector>

namespace client {

// Copies of one entry, such as a bar over a head or a marker on the map. Who needs one takes it, who is done
// gives it back; parked copies are hidden and keep their place below the parent.
class CopyPool {
public:
    CopyPool() = default;
    // The original stays hidden and is only copied from.
    CopyPool(Node* original, Node* parent) : m_Original(original), m_Parent(parent) {
        original->SetActive(false);
    }

    // Made ahead, so that a battle needs to copy nothing.
    void Reserve(size_t count) {
        while (m_Parked.size() < count)
            m_Parked.push_back(Copy());
    }

    Node* Take() {
        Node* copy = nullptr;
        while (copy == nullptr && !m_Parked.empty()) {
            copy = m_Parked.back().Get(); // none, if somebody destroyed it
            m_Parked.pop_back();
        }
        if (copy == nullptr)
            copy = Copy();
        copy->SetActive(true);
        return copy;
    }

    void GiveBack(Node* copy) {
        if (copy == nullptr)
            return;
        copy->SetActive(false);
        if (copy->Parent() != m_Parent.Get())
            copy->SetParent(m_Parent.Get());
        m_Parked.push_back(copy);
    }

private:
    Node* Copy() const { return Node::Copy(m_Original.Get(), m_Parent.Get()); }

    Ref<Node> m_Original;
    Ref<Node> m_Parent;
    std::vector<Ref<Node>> m_Parked;
};

} // namespace client
