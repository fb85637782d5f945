#pragma once

#include "battle/world/scene_objects/obj_openable.h"

namespace client {

struct Tab_ObjResHeapBaseAttr;

struct ResourceHeapState {
    const Tab_ObjResHeapBaseAttr* m_Row = nullptr; // none when the table lacks it
    int32_t m_nPointId = -1;
    bool m_bDropResByDropList =
        false;                       // what is in it is rolled when it is opened; else a dead player left it
    int32_t m_nStayInPoisonTime = 0; // milliseconds, as is the next
    int32_t m_nTickAutoReleaseTime = 0;
    OrderedMap<int32_t, int32_t> m_ItemDic;
    std::vector<int32_t> m_BuffList;
    std::vector<int32_t> m_WeaponList;
    int32_t m_nTribeMeatLimit = 0; // of the dead player, as is the next
    int32_t m_WeaponItemId = -1;

    STATE_MEMBERS(m_Row, m_nPointId, m_bDropResByDropList, m_nStayInPoisonTime, m_nTickAutoReleaseTime,
                  m_ItemDic, m_BuffList, m_WeaponList, m_nTribeMeatLimit, m_WeaponItemId)
};

// A pile that gives everything in it to the tribe that opens it. Some lie on the map, others are what a dead
// player carried.
class Obj_ResourceHeap final : public Pooled<ResourceHeapState, Obj_Openable> {
public:
    bool Init(const Obj_Init_Data& initData) override;
    void Tick(uint32_t uDeltaTimeMS) override;
    void LateTick(uint32_t uDeltaTimeMS) override;
    void ReadState(StateReader& reader) const override;

    int32_t AgeId() const;
    int32_t PointId() const { return m_nPointId; }
    int32_t TipTextId() const;

protected:
    void OnRelease() override;
    void OnExitSafeArea() override {}
    void OnStayInPoisonArea(uint32_t uDeltaTimeMS) override;
    void ShowOpenRange() override;
    void OnOpened(Obj_Tribe& tribe) override;

private:
    void TickAutoRelease(uint32_t uDeltaTimeMS);
    void DropItemToTribe(Obj_Tribe& tribe);
    void DropWeapon(int32_t weaponId, int32_t ownerTribeObjId, uint64_t ownerTribeGuid);
    void RollItems();
};

} // namespace client
