#pragma once

#include "battle/skills/impact/impact_action.h"

namespace client {

struct ImpactLogicState {
    Ref<Obj_Character> m_ImpactObj;
    std::vector<ImpactInfo>
        m_GotColorBuffList; // altar colours the tribe got; each works with its weapon only

    STATE_MEMBERS(m_ImpactObj, m_GotColorBuffList)
};

// The impacts that run on a character, as they came. It decides which it takes, and what they do to the owner
// together. An impact that ends stays until the next tick; scripts may add and end impacts at any time.
class ImpactLogic final : public Pooled<ImpactLogicState> {
public:
    void Init(Obj_Character* obj) { m_ImpactObj = obj; }
    void Tick(uint32_t uDeltaTimeMS);
    void ReadState(StateReader& reader) const;

    // Refuses it, prolongs or renews one that runs, or adds it.
    void ReceiveImpact(const ImpactInfo& impactInfo, bool bShowEffect, bool bAddColorBuffList);
    void StopImpactById(int32_t nImpactId);
    void StopAllImpact();
    void ChangeImpactForTalentSlot(TalentSlot slot);

    bool HasImpact(int32_t nImpactId, bool includeGotColor) const;
    ImpactAction* GetImpactById(int32_t nImpactId) const; // the first, or none
    int32_t GetImpactRemainTime(int32_t nImpactId) const; // milliseconds
    const std::vector<ImpactAction*>& ImpactList() const { return m_ImpactList; }
    const std::vector<ImpactInfo>& GotColorBuffList() const { return m_GotColorBuffList; }
    // Those that the killer may take over, with the time they have left; until the next call.
    const OrderedMap<int32_t, int32_t>& GetTransferImpactList();
    const std::vector<int32_t>& GetAltarBuffs(); // of the equipped weapon's colour; until the next call
    // Add what the tribe's grave offers, and what the tribe has again after its revival.
    void UpdateDeadImpact(std::vector<int32_t>& impactIds) const;
    void UpdateRecoverImpact(std::vector<int32_t>& impactIds) const;

    void Calculate(ImpactFlag flag); // what the impacts together mean for the owner
    bool HasAny(ImpactFlag flag) const;

    // What happens to the owner goes to the script of every impact.
    void InImpactInGrass() { Tell<&ImpactAction::OnImpactInGrass>(); }
    void OutImpactInGrass() { Tell<&ImpactAction::OnImpactOutGrass>(); }
    void OnImpactInPoison() { Tell<&ImpactAction::OnImpactInPoison>(); }
    void OnImpactOutPoison() { Tell<&ImpactAction::OnImpactOutPoison>(); }
    void OnImpactInResArea(int32_t nResAreaType) { Tell<&ImpactAction::OnImpactInResArea>(nResAreaType); }
    void OnImpactOutResArea(int32_t nResAreaType) { Tell<&ImpactAction::OnImpactOutResArea>(nResAreaType); }
    void OnImpactMoveStart() { Tell<&ImpactAction::OnImpactMoveStart>(); }
    void OnImpactMoveStop() { Tell<&ImpactAction::OnImpactMoveStop>(); }
    void OnImpactKillTribe() { Tell<&ImpactAction::OnImpactKillTribe>(); }
    void OnImpactDamage(int32_t merNum) { Tell<&ImpactAction::OnImpactDamage>(merNum); }
    void OnImpactAttrChange(AttrType attrId, int32_t changeValue) {
        Tell<&ImpactAction::OnImpactAttrChange>(attrId, changeValue);
    }
    void OnImpactHitEnemy(int32_t hitCount) { Tell<&ImpactAction::OnImpactHitEnemy>(hitCount); }
    void OnImpactHitedByEnemy(int32_t hitedCount) { Tell<&ImpactAction::OnImpactHitedByEnemy>(hitedCount); }
    void OnImpactHitEachEnemy(int32_t tribeId) { Tell<&ImpactAction::OnImpactHitEachEnemy>(tribeId); }

protected:
    void OnRelease() override;

private:
    // The list may grow under way, and empties when the owner leaves the battle.
    template <auto Event, typename... P>
    void Tell(P... params) {
        for (size_t i = 0; i < m_ImpactList.size(); ++i)
            (m_ImpactList[i]->*Event)(params...);
    }

    Obj_Tribe* OwnerTribe() const;
    bool IsImmuneToGroup(const Tab_Impact& row, const ImpactInfo& impactInfo) const;
    void CountYellowWeapon(const Tab_Impact& row, const ImpactInfo& impactInfo) const;
    bool KeepColor(const Tab_Impact& row, const ImpactInfo& impactInfo, bool bAddColorBuffList);
    bool CheckCanReceiveImpact(const Tab_Impact& row, bool& ignoreWithPriority);
    ImpactAction* FindGoingOn(int32_t nImpactId) const;
    bool CheckCanAddTime(const Tab_Impact& row) const;
    void AddImpactTime(int32_t nImpactId, int32_t nTime);
    void AddImpact(const Tab_Impact& row, const ImpactInfo& impactInfo);
    void CheckPlaySound(int32_t nSoundId);
    void NotifyUpdateBuffTime(uint32_t time);
    bool IsOfEquippedColor(const ImpactAction& impact) const;

    bool HasActive(ImpactFlag flag) const;
    void CalculateMagnet();
    void CalculateCanSkill(Obj_Tribe& tribe);
    void CalculateActiveSumObj(const Obj_Tribe& tribe);

    std::vector<ImpactAction*> m_ImpactList; // owned
    OrderedMap<int32_t, int32_t> m_TransferImpactDic;
    std::vector<int32_t> m_AltarBuffs;
};

} // namespace client
