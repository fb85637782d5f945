#pragma once

#include "battle/flow/events/combat_event.h"

namespace client {

struct CombatEventPoolState {
    std::vector<CombatEvent*> m_CombatEventList; // owned, as they were made
    int32_t m_nBornImpactID = -1;
    bool m_bIsHaveSortPlayerRank = false; // has had an event that shows the ranks

    STATE_MEMBERS(m_CombatEventList, m_nBornImpactID, m_bIsHaveSortPlayerRank)
};

// The events of the running battle.
class CombatEventPool : protected CombatEventPoolState {
public:
    CombatEventPool() = default;
    ~CombatEventPool();
    CombatEventPool(const CombatEventPool&) = delete;
    CombatEventPool& operator=(const CombatEventPool&) = delete;
    void ReadState(StateReader& reader) const;

    void InitCombatSceneEvent(); // those that come by themselves
    void AddCombatEventById(int32_t copySceneEventId);
    void TickCombatSceneEvent(uint32_t uDeltaTimeMS);

    void TriggerResetRefreshEventDataCD(int32_t objID, int32_t time);
    void TriggerReviveTribeObj(int32_t objID, MyFactor posX, MyFactor posZ, bool isResetMerMaxCount);

    bool IsHaveSortPlayerRank() const { return m_bIsHaveSortPlayerRank; }
    // The event of that type, but not of that row, that activates next; none when none will.
    CombatEvent* GetLessTimeEventByType(CombatEventType type, int32_t nExceptEventId) const;

    // The next event of a kind, for the interface's countdown: none from its beginning to its end.
    class Countdown {
    public:
        explicit Countdown(CombatEventType type) : m_Type(type) {}
        void Clean() { m_Event = nullptr; }
        void Update(const CombatEventPool& pool); // to the next one after it
        int32_t RemainSecond() const;             // -1 without an event
        float TimePercent() const;                // 1 without an event

    private:
        CombatEventType m_Type;
        Ref<CombatEvent> m_Event;
    };
    Countdown& SafeAreaCollapse() { return m_SafeAreaCollapse; }
    Countdown& RemoveSceneBlock() { return m_RemoveSceneBlock; }

private:
    void CreateCombatEvent(const Tab_CopySceneEvent& row, bool isCreateOnCombatStart);
    void CreateTribeEvents(CombatEventInitData initData);
    void CreateNpcEvents(CombatEventInitData initData);
    void Add(const CombatEventInitData& initData);

    std::vector<CombatEvent*> m_CacheReadyToRemoveList;
    Countdown m_SafeAreaCollapse{CombatEventType::EVENT_SAFE_AREA_COLLAPSE};
    Countdown m_RemoveSceneBlock{CombatEventType::EVENT_REMOVE_SCENE_BLOCK};
};

} // namespace client
