#pragma once

#include "battle/state.h"

#include <span>

namespace client {

// Whether a skill that strikes so many at most can strike one more; -1 is no limit.
inline bool HasRoom(size_t count, int32_t most) {
    return most == -1 || std::cmp_less(count, most);
}

// A character that a skill hits.
struct SkillTargetData {
    int32_t CharacterId = -1;
    std::vector<int32_t> MerObjIDList; // of a tribe: those of its mercenaries that are hit, closest first
    std::vector<int32_t> NpcObjIDList; // of an NPC: itself

    STATE_MEMBERS(CharacterId, MerObjIDList, NpcObjIDList)
};

// Each character once, in the order in which they were found. Keeps its memory when it is emptied.
class SkillTargetDic {
public:
    SkillTargetDic() = default;
    SkillTargetDic(const SkillTargetDic& other) { *this = other; }
    SkillTargetDic& operator=(const SkillTargetDic& other);

    SkillTargetData* Find(int32_t characterId);
    SkillTargetData& Add(int32_t characterId); // with empty lists; it must not be there yet
    void Clear() { m_Count = 0; }

    size_t Size() const { return m_Count; }
    bool IsEmpty() const { return m_Count == 0; }
    std::span<SkillTargetData> Entries() { return {m_Entries.data(), m_Count}; }
    auto begin() const { return m_Entries.begin(); }
    auto end() const { return m_Entries.begin() + static_cast<ptrdiff_t>(m_Count); }

private:
    std::vector<SkillTargetData> m_Entries; // idle ones behind those in use
    size_t m_Count = 0;
};

} // namespace client
