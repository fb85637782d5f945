#pragma once

#include <memory>
#include <utility>
#include <vector>

namespace client {

// A list for the time of a call; its memory serves again. Made from another list it is a copy, for walks
// whose steps may change the original.
template <typename List>
class Scratch {
public:
    Scratch() : m_List(Take()) { m_List->clear(); }
    explicit Scratch(const List& original) : m_List(Take()) { *m_List = original; }
    ~Scratch() { Idle().push_back(std::move(m_List)); }
    Scratch(const Scratch&) = delete;
    Scratch& operator=(const Scratch&) = delete;

    List& operator*() const { return *m_List; }
    List* operator->() const { return m_List.get(); }
    auto begin() const { return m_List->begin(); }
    auto end() const { return m_List->end(); }

private:
    static std::vector<std::unique_ptr<List>>& Idle() {
        static std::vector<std::unique_ptr<List>> s_Idle;
        return s_Idle;
    }
    static std::unique_ptr<List> Take() {
        if (Idle().empty())
            return std::make_unique<List>();
        std::unique_ptr<List> list = std::move(Idle().back());
        Idle().pop_back();
        return list;
    }

    std::unique_ptr<List> m_List;
};

} // namespace client
