/*
 * Stores a skill's targets in a vector that never shrinks, where a count tells how many entries at
 * the front are in use.
 */
#include "battle/skills/skill/skill_target_data.h"

namespace client {

SkillTargetDic& SkillTargetDic::operator=(const SkillTargetDic& other) {
    if (m_Entries.size() < other.m_Count)
        m_Entries.resize(other.m_Count);
    std::copy(other.begin(), other.end(), m_Entries.begin());
    m_Count = other.m_Count;
    return *this;
}

SkillTargetData* SkillTargetDic::Find(int32_t characterId) {
    for (SkillTargetData& entry : Entries())
        if (entry.CharacterId == characterId)
            return &entry;
    return nullptr;
}

SkillTargetData& SkillTargetDic::Add(int32_t characterId) {
    // Growing the vector may move it, so references from earlier calls to Find or Add can't be
    // kept across this one.
    if (m_Count == m_Entries.size())
        m_Entries.emplace_back();
    SkillTargetData& entry = m_Entries[m_Count++];
    entry.CharacterId = characterId;
    // A reused entry still has the lists of an earlier character.
    entry.MerObjIDList.clear();
    entry.NpcObjIDList.clear();
    return entry;
}

} // namespace client
