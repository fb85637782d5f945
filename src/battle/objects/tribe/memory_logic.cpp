/*
 * Gives a tribe its postponed commands again each turn: a waiting move first, then an aim, then a
 * use. Each kind has one slot, so a newer command replaces the older. While a replay runs,
 * m_Replayed names its kind, and by that AddMemoryCmd tells a command that failed again from a
 * fresh one.
 */
#include "battle/objects/tribe/memory_logic.h"

#include "battle/objects/tribe/obj_tribe.h"
#include "config/settings/global_config.h"

namespace client {

void MemoryLogic::Init(Obj_Tribe* owner) {
    m_OwnerTribeObj = owner;
}

void MemoryLogic::ReadState(StateReader& reader) const {
    reader.Read<MemoryState>(*this);
}

void MemoryLogic::TickProcessCmd(uint32_t uDeltaTimeMS) {
    for (MemoryCmdType type :
         {MemoryCmdType::MCT_MOVE_START, MemoryCmdType::MCT_SKILL_AIM, MemoryCmdType::MCT_SKILL_USE}) {
        MemoryData& data = m_MemoryCmdDic[static_cast<size_t>(type)];
        if (!data.IsWaiting)
            continue;
        m_Replayed = type;
        // A copy goes in, since the tribe may write to this very slot during the call.
        Replay(type, MemoryData(data));
        if (!IsValid())
            return; // the tribe died of it
        m_Replayed = MemoryCmdType::INVALID;
        data.CurTime += uDeltaTimeMS;
        // A move has no time limit; it waits until it is removed or replaced.
        if (type != MemoryCmdType::MCT_MOVE_START &&
            static_cast<int64_t>(data.CurTime) >= GlobalConfig::MaxOperateMemoryTime())
            data.IsWaiting = false;
    }
}

void MemoryLogic::Replay(MemoryCmdType mcType, const MemoryData& data) {
    Obj_Tribe* owner = m_OwnerTribeObj;
    if (!owner)
        return;
    if (mcType == MemoryCmdType::MCT_MOVE_START)
        owner->MoveToDirection(data.Direction);
    else if (mcType == MemoryCmdType::MCT_SKILL_AIM)
        owner->AimSkillTargetStart(data.Index, data.Direction);
    else
        owner->UseSkill(data.Index, data.Direction);
}

void MemoryLogic::AddMemoryCmd(MemoryCmdType mcType, MyInt3 direction, SkillIndex index) {
    MemoryData& data = m_MemoryCmdDic[static_cast<size_t>(mcType)];
    // Keeping the age lets the limit be reached: with turns of 50 ms, a skill at 100 goes on to
    // 150 instead of starting over at 0.
    const bool isStillWaiting = mcType == m_Replayed; // a replay that failed again
    data = {true, isStillWaiting ? data.CurTime : 0, index, direction};
}

void MemoryLogic::RemoveMemoryCmd(MemoryCmdType mcType) {
    m_MemoryCmdDic[static_cast<size_t>(mcType)].IsWaiting = false;
}

} // namespace client
