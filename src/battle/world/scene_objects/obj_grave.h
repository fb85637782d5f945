#pragma once

#include "battle/world/scene_objects/obj_trigger.h"
#include "event/time_event_pool.h"

namespace client {

struct Tab_ObjGrave;

struct GraveState {
    const Tab_ObjGrave* m_Row = nullptr; // none when the table lacks it
    Ref<Obj_Tribe> m_OwnerTribe;         // the fallen one
    MyFactor m_fCurLife = MyFactor::zero;
    int32_t m_nHealingMemberObjId = -1; // who helps
    bool m_bIsOver = false;             // the tribe is back, and the grave fades
    bool m_bFirstFrameShow = false;     // done

    STATE_MEMBERS(m_Row, m_OwnerTribe, m_fCurLife, m_nHealingMemberObjId, m_bIsOver, m_bFirstFrameShow)
};

struct GraveView {
    std::vector<int32_t> m_Clothes; // of the fallen
};

// Left by a tribe whose team goes on. Its life runs out, unless a friend stands by: when it is full the tribe
// revives, when it is used up the tribe is out of the battle.
class Obj_Grave final : public Pooled<GraveView, Pooled<GraveState, Obj_Trigger>> {
public:
    bool Init(const Obj_Init_Data& initData) override;
    void LateInit() override;
    void Tick(uint32_t uDeltaTimeMS) override;
    void LateTick(uint32_t uDeltaTimeMS) override;
    void ReadState(StateReader& reader) const override;

    MyFactor CurLife() const { return m_fCurLife; }
    float CurPercent() const;    // from 0 to 1
    int32_t SecondsLeft() const; // while nobody helps
    bool IsMemberHelping() const { return m_nHealingMemberObjId != -1; }
    MyFactor SaveRadius() const;
    float UIHeight() const;
    int32_t TipTextId() const;
    const std::vector<int32_t>& Clothes() const { return m_Clothes; }

protected:
    void OnExitSafeArea() override {}

private:
    MyFactor MaxLife() const;
    MyFactor StartPercent() const;
    void FirstFrameShow();
    void TickLife(uint32_t uDeltaTimeMS);
    void Revive();
    void OnFadedOut(std::span<const int32_t, TIME_EVENT_PARAMS>);
    void CheckIsMemberHelping();
};

} // namespace client
