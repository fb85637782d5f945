#include "core/pooled_tool.h"

namespace client {

void PooledObj::Release() {
    if (m_Life != Life::IN_USE)
        return;
    m_Life = Life::ENDING;
    OnRelease();
    m_Life = Life::NONE;
    EndRefs();
    PooledTool::Pool().Release(this);
}

PooledObj* RecycleListBase::Adopt(std::unique_ptr<PooledObj> item) {
    item->m_Id = static_cast<int32_t>(m_Items.size()) + 1;
    item->m_List = this;
    m_Items.push_back(std::move(item));
    return m_Items.back().get();
}

PooledObj* RecycleListBase::TakeFree() {
    PooledObj* item = m_FirstFree;
    m_FirstFree = item->m_Next;
    if (!m_FirstFree)
        m_LastFree = nullptr;
    item->m_Next = nullptr;
    item->m_Life = PooledObj::Life::IN_USE;
    item->RenewRefs();
    return item;
}

void RecycleListBase::AddFree(PooledObj* item) {
    if (m_LastFree)
        m_LastFree->m_Next = item;
    else
        m_FirstFree = item;
    m_LastFree = item;
}

void ClassObjectPool::Release(PooledObj* item) {
    if (m_IsHolding)
        m_Held.push_back(item);
    else if (item->m_List)
        item->m_List->AddFree(item);
}

void ClassObjectPool::HoldReleased(bool isHolding) {
    m_IsHolding = isHolding;
    if (!isHolding)
        ReuseReleased();
}

void ClassObjectPool::ReuseReleased() {
    for (PooledObj* item : m_Held) {
        if (item->m_List)
            item->m_List->AddFree(item);
    }
    m_Held.clear();
}

void ClassObjectPool::CleanUp() {
    ReuseReleased();
    // Strays of earlier clean-ups that were released since then have no user left.
    std::erase_if(m_Strays, [](const auto& stray) { return !stray->IsValid(); });
    for (Entry& entry : m_recycleListDic) {
        *entry.slot = nullptr;
        for (std::unique_ptr<PooledObj>& item : entry.list->m_Items) {
            item->m_List = nullptr;
            if (item->IsValid())
                m_Strays.push_back(std::move(item));
        }
    }
    m_recycleListDic.clear();
}

} // namespace client
