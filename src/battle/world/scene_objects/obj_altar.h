#pragma once

#include "battle/flow/combat_drops.h"
#include "battle/world/scene_objects/obj_openable.h"

namespace client {

struct Tab_ObjAltarBaseAttr;

struct AltarState {
    const Tab_ObjAltarBaseAttr* m_Row = nullptr; // none when the table lacks it
    int32_t m_nStayInPoisonTime = 0;             // milliseconds, as is the next
    int32_t m_nCurCD = 0;
    bool m_bIsInCD = false;
    const Tab_AltarDropData* m_DropData = nullptr;             // on offer
    AltarDropBag m_DropDataCandidates;                         // that weren't yet in this round
    bool m_bFirstGenerate = true;                              // the first offer is still to be drawn
    std::vector<std::pair<int32_t, int32_t>> m_RequireAddData; // thresholds, ascending, with what they add
    bool m_bCurFrameCanOpen = false;                           // the opener, as are the next two
    bool m_bCurIsHave = false;
    bool m_bCurIsLimit = false;
    TickTimeAccumulator m_CheckTribeTTA;
    std::vector<int32_t> m_CareAIObjIdList;

    STATE_MEMBERS(m_Row, m_nStayInPoisonTime, m_nCurCD, m_bIsInCD, m_DropData, m_DropDataCandidates,
                  m_bFirstGenerate, m_RequireAddData, m_bCurFrameCanOpen, m_bCurIsHave, m_bCurIsLimit,
                  m_CheckTribeTTA, m_CareAIObjIdList)
};

// Offers one thing at a time to tribes that pay for it, with mercenaries or items. Then it rests for a while
// and offers the next.
class Obj_Altar final : public Pooled<AltarState, Obj_Openable> {
public:
    bool Init(const Obj_Init_Data& initData) override;
    void LateInit() override;
    void Tick(uint32_t uDeltaTimeMS) override;
    void LateTick(uint32_t uDeltaTimeMS) override;
    void ReadState(StateReader& reader) const override;

    // Whether the tribe can have what is on offer now. If not, `isHave` says that it has it already and
    // `isOverLimit` that it has as much as it can carry.
    bool CheckCanOpen(const Obj_Tribe* tribe, bool& isHave, bool& isOverLimit) const;
    int32_t GetRequireCount(const Obj_Tribe* tribe) const;
    bool CanUse() const { return !m_bIsInCD; }
    bool CanShowOpenProgress() const override { return !m_bIsInCD; }

    bool IsInCD() const { return m_bIsInCD; }
    int32_t CurCD() const; // that is left
    const Tab_AltarDropData* DropData() const { return m_DropData; }
    int32_t Color() const;
    MyFactor TipRange() const;
    int32_t TipTextId() const; // of the offer, as are the next two
    std::string_view ResultIcon() const;
    std::string_view RequireIcon() const;
    std::string_view Icon() const;
    int32_t OpenTextId() const; // of the label above it

    // Bots tell when they choose the altar and when they give it up.
    void AddCare(const Obj_Tribe& tribe);
    void CancelCare(const Obj_Tribe& tribe);

protected:
    void OnRelease() override;
    void OnExitSafeArea() override {}
    void OnStayInPoisonArea(uint32_t uDeltaTimeMS) override;
    bool CheckCanAddTime() const override;
    void ShowOpenRange() override;
    void OnOpened(Obj_Tribe& tribe) override;

private:
    void FillCandidates();
    void GenerateDropData();
    void ReadRequireAddData();
    void ShowDropDataEffect();
    void CloseDropDataEffect();
    void TickCD(uint32_t uDeltaTimeMS);
    void DropItemToTribe(Obj_Tribe& tribe);
    bool CutTribeRequire(Obj_Tribe& tribe);
    int32_t CreateHeapItems(OrderedMap<int32_t, int32_t>& items, std::vector<int32_t>& buffs) const;
};

} // namespace client
