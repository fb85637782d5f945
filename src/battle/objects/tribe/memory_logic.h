#pragma once

#include "battle/battle_types.h"
#include "battle/skills/skill/skill_define.h"
#include "battle/state.h"
#include "core/pooled_obj.h"

#include <array>

namespace client {

CLIENT_ENUM(MemoryCmdType, INVALID = 0, MCT_MOVE_START = 1, MCT_SKILL_AIM = 2, MCT_SKILL_USE = 3, MAX = 4);

// A command that a tribe couldn't carry out yet.
struct MemoryData {
    bool IsWaiting = false;
    uint32_t CurTime = 0; // since the player gave it, in milliseconds
    SkillIndex Index = SkillIndex::INVALID;
    MyInt3 Direction;

    STATE_MEMBERS(IsWaiting, CurTime, Index, Direction)
};

struct MemoryState {
    Ref<Obj_Tribe> m_OwnerTribeObj;
    std::array<MemoryData, static_cast<size_t>(MemoryCmdType::MAX)> m_MemoryCmdDic; // by kind
    MemoryCmdType m_Replayed = MemoryCmdType::INVALID;

    STATE_MEMBERS(m_OwnerTribeObj, m_MemoryCmdDic, m_Replayed)
};

// Keeps the last command of each kind that a tribe had to put off, and gives it to the tribe again each turn.
// The tribe takes it back when it carries it out. A skill that had to wait too long is forgotten.
class MemoryLogic final : public Pooled<MemoryState> {
public:
    void Init(Obj_Tribe* owner);
    void ReadState(StateReader& reader) const;
    void TickProcessCmd(uint32_t uDeltaTimeMS);

    void AddMemoryCmd(MemoryCmdType mcType, MyInt3 direction, SkillIndex index = SkillIndex::INVALID);
    void RemoveMemoryCmd(MemoryCmdType mcType);

private:
    void Replay(MemoryCmdType mcType, const MemoryData& data);
};

} // namespace client
