#include "core/pooled_tool.h"

namespace client {

PooledObj* RecycleListBase::Adopt(std::unique_ptr<PooledObj> item) {
    item->m_Id = static_cast<int32_t>(m_Items.size()) + 1;
    item->m_List = this;
    m_Items.push_back(std::move(item));
    return m_Items.back().get();
}

PooledObj* RecycleListBase::TakeFree() {
    PooledObj* item = m_FirstFree;
    if (item) {
        m_FirstFree = item->m_Next;
        if (!m_FirstFree)
            m_LastFree = nullptr;
        item->m_Next = nullptr;
    }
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
    if (!item || !item->m_IsInUse)
        return;
    item->m_IsInUse = false;
    item->ForgetRefs();
    if (item->m_List)
        item->m_List->AddFree(item);
}

void ClassObjectPool::CleanUp() {
    // Strays of earlier clean-ups that were released since then have no user left.
    std::erase_if(m_Strays, [](const auto& stray) { return !stray->m_IsInUse; });
    for (Entry& entry : m_recycleListDic) {
        *entry.slot = nullptr;
        for (std::unique_ptr<PooledObj>& item : entry.list->m_Items) {
            item->m_List = nullptr;
            if (item->m_IsInUse)
                m_Strays.push_back(std::move(item));
        }
    }
    m_recycleListDic.clear();
}

} // namespace client
