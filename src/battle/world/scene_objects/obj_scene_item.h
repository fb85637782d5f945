#pragma once

#include "battle/world/scene_objects/delay_time_info.h"
#include "battle/world/scene_objects/obj_trigger.h"

namespace client {

struct Tab_ObjSceneItemBaseAttr;

struct SceneItemState {
    const Tab_ObjSceneItemBaseAttr* m_tabObjItem = nullptr; // none when the table lacks it
    bool m_bIsTriggeredWall = false;                        // each once in a life
    bool m_bIsTriggeredTerrain = false;
    bool m_bIsTriggeredCharacter = false; // a tribe has it
    int32_t m_nKillerObjId = -1;          // the tribe to which it flies by itself
    int32_t m_nFlyRunTime = 0;            // milliseconds
    bool m_bFirstFlyToKiller = true;
    int32_t m_nMagnetObjId = -1;     // the tribe that pulls it
    int32_t m_nStayInPoisonTime = 0; // or in the dark
    bool m_bIsInPoison = false;
    DelayTimeInfo m_NormalDTI;                    // from landing to lying there
    DelayTimeInfo m_WallTrailDTI;                 // from a wall to falling
    DelayTimeInfo m_ByEatReleaseDTI;              // from being collected to being gone
    MyFactor m_fDropMinDistance = MyFactor::zero; // that it is thrown, in world units
    MyFactor m_fDropMaxDistance = MyFactor::zero;
    bool m_bFirstFrame = false; // still to come

    STATE_MEMBERS(m_tabObjItem, m_bIsTriggeredWall, m_bIsTriggeredTerrain, m_bIsTriggeredCharacter,
                  m_nKillerObjId, m_nFlyRunTime, m_bFirstFlyToKiller, m_nMagnetObjId, m_nStayInPoisonTime,
                  m_bIsInPoison, m_NormalDTI, m_WallTrailDTI, m_ByEatReleaseDTI, m_fDropMinDistance,
                  m_fDropMaxDistance, m_bFirstFrame)
};

// Something to collect: a coin, meat, a card. It is thrown somewhere near and lies there until a tribe's
// magnet pulls it; what a killer is due flies to the killer.
class Obj_SceneItem final : public Pooled<SceneItemState, Obj_Trigger> {
public:
    bool Init(const Obj_Init_Data& initData) override;
    void Tick(uint32_t uDeltaTimeMS) override;
    void LateTick(uint32_t uDeltaTimeMS) override;
    void ReadState(StateReader& reader) const override;

    int32_t KillerObjId() const { return m_nKillerObjId; }
    int32_t MagnetObjId() const { return m_nMagnetObjId; }
    void SetMagnetObjId(int32_t tribeObjId) { m_nMagnetObjId = tribeObjId; }
    SceneItemType ItemType() const;
    bool IsResource() const { return ItemType() == SceneItemType::SIT_RESOURCE; }
    bool IsInPoison() const { return m_bIsInPoison; }
    int32_t GetResValue() const;
    void OnPlayerDie(int32_t nAttackerId, int32_t nDefenderId); // the killer's killer gets it

protected:
    void OnRelease() override;
    void OnMyCollisionEnter(int32_t nCollisionObjId, int32_t nCollisionTriggerType,
                            MyCollisionShape* shape) override;
    void OnEnterSafeArea() override { m_bIsInPoison = false; }
    void OnExitSafeArea() override { m_bIsInPoison = true; }
    void OnStayInPoisonArea(uint32_t uDeltaTimeMS) override;
    void OnStayOutSunshineArea(uint32_t uDeltaTimeMS) override;

private:
    void StartRandomMoveTrail();
    void TriggerTerrain();
    void TriggerWall();
    void TriggerObjTribe(int32_t tribeObjID);
    void TickDelayTimeAction(uint32_t uDeltaTimeMS);
    void TickMagnetLogic(uint32_t uDeltaTimeMS);
    void TickKillerLogic(uint32_t uDeltaTimeMS);
    bool IsOnItsWay() const { return m_nMagnetObjId != -1 || m_nKillerObjId != -1; }
    const Obj_Tribe* FindTarget(int32_t& tribeObjId) const;
    void FlyTo(const Obj_Tribe& tribe, MyFactor factor);
};

} // namespace client
