#pragma once

#include "battle/battle_types.h"
#include "battle/state.h"
#include "core/enum_members.h"
#include "core/pooled_obj.h"

namespace client {

struct Tab_CopySceneEvent;
struct Tab_CopyScenePoint;

// A column of the table of battle events.
CLIENT_ENUM(CombatEventType, INVALID = -1, EVENT_ENABLE_OPERATE = 0, EVENT_COMBAT_START = 1,
            EVENT_REFRESH_TRIBE = 2, EVENT_REFRESH_POINT_NPC = 3, EVENT_INIT_SAFE_AREA = 4,
            EVENT_CREATE_SAFE_AREA = 5, EVENT_SAFE_AREA_COLLAPSE = 6, EVENT_REFRESH_SCENE_ITEM = 7,
            EVENT_CREATE_RES_BUILDING = 8, EVENT_REFRESH_RES_HEAP = 9, EVENT_UPDATE_POISON_DAMAGE = 10,
            EVENT_CREATE_SCENE_BLOCK = 11, EVENT_REMOVE_SCENE_BLOCK = 12, EVENT_BIRTH_SCENE_ANI = 13,
            EVENT_OPEN_SAFE_WAY = 14, EVENT_CREATE_ALTAR = 15, EVENT_CREATE_REFUGE = 16,
            EVENT_UPDATE_SCENE_POISON_DAMAGE = 17, EVENT_UPDATE_SCENE_ITEM_LIMIT = 18,
            EVENT_CREATE_SUNSHINE_AREA = 19, EVENT_CREATE_ENERGY_POINT = 20, EVENT_UPDATE_SUNSHINE_VALUE = 21,
            EVENT_CREATE_SCENE_ITEM = 22, EVENT_CREATE_TALENTCARD_ITEM = 23, EVENT_UPDATE_DROP_TAG = 24,
            EVENT_SORT_PLAYER_RANK = 25, EVENT_AI_ADD_IMPACT = 26, EVENT_CREATE_PEDESTAL = 27);

struct CombatEventInitData {
    const Tab_CopySceneEvent* TabCopySceneEvent = nullptr;
    bool IsCreateOnCombatStart = false;
    int32_t PointId = -1;
    int32_t ObjId = -1;
    uint64_t Guid = 0;
    int32_t ChooseIndex = -1; // of the player in the roster
    int32_t BornImpactId = -1;
};

// Times are milliseconds.
struct CombatEventState {
    const Tab_CopySceneEvent* m_TabCopySceneEvent = nullptr;
    const Tab_CopyScenePoint* m_TabCopyScenePoint = nullptr; // none for an event without a place
    int32_t m_nObjId = -1;                                   // that it made or looks after
    uint64_t m_lGuid = 0;                                    // of the player whose tribe it makes
    bool m_bIsCreateOnCombatStart = false;                   // not added later
    int32_t m_nStartTime = 0;
    int32_t m_nRunTime = 0; // its own clock
    bool m_bHasActivate = false;
    bool m_bIsStopped = false;
    bool m_bIsStartCD = false; // waits to activate again
    int32_t m_nCurCD = 0;      // what is left of that
    int32_t m_nMaxCD = 0;

    STATE_MEMBERS(m_TabCopySceneEvent, m_TabCopyScenePoint, m_nObjId, m_lGuid, m_bIsCreateOnCombatStart,
                  m_nStartTime, m_nRunTime, m_bHasActivate, m_bIsStopped, m_bIsStartCD, m_nCurCD, m_nMaxCD)
};

struct CombatEventView {
    int32_t m_nRealStartTime = 0; // when the countdown that players see began
    int32_t m_nToldCountDown = 0; // what they were told last, 0 while it is far
};

// Something that happens in a battle when its time has come, once or again and again, as a row of the table
// says. The kinds add what happens.
class CombatEvent : public Pooled<CombatEventView, Pooled<CombatEventState>> {
public:
    virtual void Init(const CombatEventInitData& initData);
    virtual void OnEventTick(uint32_t uDeltaTimeMS); // once a second
    virtual void ReadState(StateReader& reader) const;
    bool IsEventFinished() const;

    int32_t CopySceneEventId() const;
    CombatEventType EventType() const;
    int32_t CopyScenePointId() const; // -1 for none
    int32_t ObjId() const { return m_nObjId; }
    uint64_t Guid() const { return m_lGuid; }

    void StartCD(int32_t cdTime); // draws the time when it is negative
    int32_t CurCDTime() const { return m_nCurCD; }
    int32_t GetActivateCountDown() const; // -1 for never
    float GetRemainTimePercent() const;   // that has passed of the countdown
    void SetRealStartTime() { m_nRealStartTime = m_nRunTime; }

protected:
    virtual void OnEventActivate();
    virtual void OnEventStop();
    bool IsWaitingForCombat() const; // its clock stands still

    // The row's numbers as whole ones, rounded.
    int32_t IntParam(int32_t index) const;

private:
    void TickCD(uint32_t uDeltaTimeMS);
    void TickTip();
    void CheckChangeBGM() const;
};

} // namespace client
