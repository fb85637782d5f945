/*
 * Keeps the impacts that run on one character: lets them in, ticks them and ends them. An impact
 * on its way in passes group immunity, a chance draw, the colour of the weapon in use and the
 * limits on stacking and priority, in that order. Ending one only marks it; Tick takes the marked
 * ones out of the list and releases them. Gifts of a colour are also kept apart from the running
 * impacts, so that a change of weapon can start them again.
 */
#include "battle/skills/impact/impact_logic.h"

#include "battle/flow/combat_util.h"
#include "battle/objects/obj_cast.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/objects/tribe/talent_logic.h"
#include "config/rows/effect_id.h"
#include "config/rows/text_id.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_impact.h"
#include "config/tables/tab_talent_card.h"
#include "config/tables/table_manager.h"
#include "core/log_util.h"
#include "core/math/seed_random.h"
#include "core/pooled_tool.h"
#include "core/utils_lists.h"
#include "event/event_define.h"

namespace client {

namespace {

const Tab_Impact* RowOf(int32_t impactId) {
    return TableManager::GetImpactByID(impactId, 0);
}

Obj_Tribe* AttackerOf(const ImpactInfo& impactInfo) {
    return ObjManager::Instance().Find<Obj_Tribe>(impactInfo.ExertObjOwnerTribeId);
}

// At the feet of its owner, so that all see who grows strong.
void ShowGift(Obj_Character* owner, const ImpactInfo& gift, bool isShown) {
    constexpr int32_t COLOURS = 4;
    const Tab_Impact* row = RowOf(gift.ImpactId);
    if (!owner || !row || row->AltarColor < 1 || row->AltarColor > COLOURS)
        return;
    // Colours 1 to 4 need effect ids in one unbroken run: colour 3 shows FIRST_GIFT + 2.
    const int32_t effectId = EffectId::FIRST_GIFT + row->AltarColor - 1;
    if (isShown)
        owner->AddBuffEffect(effectId, 1);
    else
        owner->RemoveBuffEffect(effectId);
}

} // namespace

Obj_Tribe* ImpactLogic::OwnerTribe() const {
    return ObjCast<Obj_Tribe>(m_ImpactObj.Get());
}

void ImpactLogic::ReadState(StateReader& reader) const {
    reader.Read<ImpactLogicState>(*this);
    for (const ImpactAction* impact : m_ImpactList)
        impact->ReadState(reader);
}

void ImpactLogic::OnRelease() {
    // The effects come off while the owner is still known, since ShowGift does nothing without it.
    for (const ImpactInfo& gift : m_GotColorBuffList)
        ShowGift(m_ImpactObj.Get(), gift, false);
    m_ImpactObj = nullptr;
    // The list is emptied before the first release, so that nothing called on the way finds a
    // released impact in it. One that is dealing damage puts its release off.
    for (ImpactAction* impact : std::exchange(m_ImpactList, {}))
        impact->ReleaseAfterDamage();
    m_TransferImpactDic.Clear();
}

void ImpactLogic::ReceiveImpact(const ImpactInfo& impactInfo, bool bShowEffect, bool bAddColorBuffList) {
    const Tab_Impact* row = RowOf(impactInfo.ImpactId);
    if (row && IsImmuneToGroup(*row, impactInfo))
        return;
    if (row)
        CountYellowWeapon(*row, impactInfo);
    // Also for an impact without a row: all clients draw alike.
    const MyFactor draw = Singleton<SeedRandom>::GetInstance()->Range(MyFactor(0.0f), MyFactor(1000.0f));
    // SuccessPercent is in thousandths: 300 passes when the draw between 0 and 1000 is at most
    // 300. The owner is asked about only after the draw, so that a missing one does not change the
    // number of draws.
    if (!row || !(draw <= MyFactor(static_cast<float>(row->SuccessPercent))) || !m_ImpactObj)
        return;
    if (row->AltarColor != 0 && OwnerTribe() && !KeepColor(*row, impactInfo, bAddColorBuffList))
        return;

    bool ignoreWithPriority = false;
    // More time for the running impact is tried first, a new impact second. Where neither is
    // possible and MaxOverlayCount is -1, the one in place may take the new data and act again.
    if (CheckCanAddTime(*row)) {
        AddImpactTime(row->ImpactID, impactInfo.RemainTime);
        if (bShowEffect)
            CheckPlaySound(row->StartSoundId);
    } else if (CheckCanReceiveImpact(*row, ignoreWithPriority)) {
        AddImpact(*row, impactInfo);
        if (bShowEffect)
            CheckPlaySound(row->StartSoundId);
    } else if (row->MaxOverlayCount == -1 && row->ImmediateActive) {
        if (ImpactAction* impact = GetImpactById(row->ImpactID)) {
            impact->UpdateImpactInfo(impactInfo);
            impact->OnImpactActivate();
        }
    }
    if (ignoreWithPriority)
        CombatUtil::ShowBodyTip(GlobalConfig::ImmuneBodyTipType(), AttackerOf(impactInfo), OwnerTribe(),
                                TextId::IMMUNE);
}

// A tribe is immune when the impact is in all the groups that the attribute names.
bool ImpactLogic::IsImmuneToGroup(const Tab_Impact& row, const ImpactInfo& impactInfo) const {
    const Obj_Tribe* defender = OwnerTribe();
    const int32_t ignored = defender ? defender->GetAttrValue(AttrType::IGNOREBUFFGROUP).Value() : 0;
    // All the bits named have to be there: IGNOREBUFFGROUP 6 stops GroupId 7 but not GroupId 2.
    if (ignored < 1 || (row.GroupId & ignored) != ignored)
        return false;
    const int32_t textId = GlobalConfig::GetImmuneGroupTipTextId(row.GroupId);
    if (textId != -1)
        CombatUtil::ShowBodyTip(GlobalConfig::ImmuneCtrlBodyTipType(), AttackerOf(impactInfo), defender,
                                textId);
    return true;
}

// Called before the draw, so the weapon's count rises even for an impact that then fails to take
// hold.
void ImpactLogic::CountYellowWeapon(const Tab_Impact& row, const ImpactInfo& impactInfo) const {
    if (row.GroupId != GlobalConfig::YellowBuffGroupId())
        return;
    const Tab_TalentCard* card = TableManager::GetTalentCardByID(impactInfo.TalentCardId, 0);
    const Obj_Tribe* attacker = AttackerOf(impactInfo);
    if (card && attacker && card->TalentSlot == static_cast<int32_t>(TalentSlot::TS_SUBWEAPON_YELLOW))
        CCEventDefine::CombatAddYellowWeaponEffectCount.Dispatch(
            {.Guid = attacker->Guid(), .Id = card->Id, .Number = 1});
}

// Whether the colour is that of the weapon in use, so that the impact works now.
bool ImpactLogic::KeepColor(const Tab_Impact& row, const ImpactInfo& impactInfo, bool bAddColorBuffList) {
    // False when a kept gift is played again, or each change of weapon would add it once more.
    if (bAddColorBuffList) {
        m_GotColorBuffList.push_back(impactInfo);
        ShowGift(m_ImpactObj.Get(), impactInfo, true);
    }
    // The caller has already made sure that there is a tribe.
    const TalentLogic* talents = OwnerTribe()->ObjTalentLogic();
    return talents && talents->CurEquipedTalentSlot() == static_cast<TalentSlot>(row.AltarColor);
}

// One that has ended stays in the list until the next tick.
ImpactAction* ImpactLogic::FindGoingOn(int32_t nImpactId) const {
    for (ImpactAction* impact : m_ImpactList)
        if (impact->GetImpactInfoId() == nImpactId && !impact->IsImpactFadeOut())
            return impact;
    return nullptr;
}

bool ImpactLogic::CheckCanAddTime(const Tab_Impact& row) const {
    return row.CanAddTime && FindGoingOn(row.ImpactID);
}

void ImpactLogic::AddImpactTime(int32_t nImpactId, int32_t nTime) {
    if (ImpactAction* impact = FindGoingOn(nImpactId))
        impact->AddTime(nTime);
    else
        LogUtil::ErrorLog("can not add time to impact {0}", nImpactId);
}

// How many of a kind may run, and who gives way to whom. What ended for a newcomer has ended even when a
// later impact refuses that one.
bool ImpactLogic::CheckCanReceiveImpact(const Tab_Impact& row, bool& ignoreWithPriority) {
    int32_t count = 0;
    // By index, so that the loop holds even if ending an impact lengthens the list.
    for (size_t i = 0; i < m_ImpactList.size(); ++i) {
        ImpactAction& impact = *m_ImpactList[i];
        const Tab_Impact* other = impact.Row();
        if (!other || impact.IsImpactFadeOut())
            continue;
        if (other->ImpactID == row.ImpactID) {
            // With a limit of 1 the running impact gains its full time once more and the newcomer
            // is refused. A limit of 3 refuses the fourth, and 0 sets no limit.
            if (row.MaxOverlayCount == 1)
                impact.AddTime(impact.GetMaxTime());
            if (row.MaxOverlayCount == -1 || row.MaxOverlayCount == 1)
                return false;
            if (row.MaxOverlayCount > 1 && ++count >= row.MaxOverlayCount)
                return false;
        }
        // Priorities below 0 take no part. A newcomer with 5 ends those from 0 to 4, is refused by
        // a 6 and runs beside another 5.
        if (row.MutexPriority < 0)
            continue;
        if (other->MutexPriority > row.MutexPriority) {
            ignoreWithPriority = GlobalConfig::CanShowBreakBodyTip(row.ImpactID);
            return false;
        }
        if (other->MutexPriority >= 0 && other->MutexPriority < row.MutexPriority)
            impact.OnImpactFadeOut();
    }
    return true;
}

void ImpactLogic::AddImpact(const Tab_Impact& row, const ImpactInfo& impactInfo) {
    if (Obj_Tribe* tribe = row.IsBreakSkill ? OwnerTribe() : nullptr) {
        tribe->TryBreakCurPrepareSkill(SkillBreakType::TYPE_IMPACT, -1);
        tribe->TryBreakCurActivateSkill(SkillBreakType::TYPE_IMPACT, -1);
    }
    // Asked only after the skills are broken off, as that may have changed the state of things
    // here.
    if (!IsValid())
        return;
    auto* impact = PooledTool::Create<ImpactAction>();
    // Listed before Init, so that code which Init runs already finds the impact here.
    m_ImpactList.push_back(impact);
    impact->Init(m_ImpactObj.Get(), impactInfo);
}

void ImpactLogic::CheckPlaySound(int32_t nSoundId) {
    Obj_Character* owner = m_ImpactObj.Get();
    if (nSoundId != -1 && owner && owner->GetObjType() == ObjType::OBJ_MAIN_PLAYER)
        owner->PlaySound(nSoundId, true);
}

// Ends all copies of a stacked impact; they stay listed until Tick takes them out.
void ImpactLogic::StopImpactById(int32_t nImpactId) {
    for (size_t i = 0; i < m_ImpactList.size(); ++i)
        if (m_ImpactList[i]->GetImpactInfoId() == nImpactId)
            m_ImpactList[i]->OnImpactFadeOut();
}

void ImpactLogic::StopAllImpact() {
    Tell<&ImpactAction::OnImpactFadeOut>();
}

// The talent logic has to name the new slot already, since KeepColor compares with the slot in
// use. Each gift goes through ReceiveImpact again and so faces immunity and the draw anew.
void ImpactLogic::ChangeImpactForTalentSlot(TalentSlot slot) {
    const int32_t color = static_cast<int32_t>(slot);
    for (size_t i = 0; i < m_ImpactList.size(); ++i) {
        const Tab_Impact* row = m_ImpactList[i]->Row();
        if (row && row->AltarColor != 0) // also of this colour, or the gifts below would come on top
            m_ImpactList[i]->OnImpactFadeOut();
    }
    for (size_t i = 0; i < m_GotColorBuffList.size(); ++i) {
        // A copy, since a reference would dangle if an impact started here added a gift and the
        // list moved.
        const ImpactInfo impactInfo = m_GotColorBuffList[i];
        const Tab_Impact* row = RowOf(impactInfo.ImpactId);
        if (row && row->AltarColor == color)
            ReceiveImpact(impactInfo, false, false);
    }
}

void ImpactLogic::Tick(uint32_t uDeltaTimeMS) {
    Tell<&ImpactAction::OnImpactTick>(uDeltaTimeMS);
    // Backwards, so that erasing does not shift those still to be visited. Impacts that ended
    // during this tick go at once, and the notice below leaves them out.
    for (size_t i = m_ImpactList.size(); i-- > 0;) {
        ImpactAction* impact = m_ImpactList[i];
        if (!impact->IsImpactFadeOut())
            continue;
        m_ImpactList.erase(m_ImpactList.begin() + static_cast<ptrdiff_t>(i));
        impact->Release();
    }
    NotifyUpdateBuffTime(uDeltaTimeMS);
}

bool ImpactLogic::IsOfEquippedColor(const ImpactAction& impact) const {
    const TalentLogic* talents = OwnerTribe() ? OwnerTribe()->ObjTalentLogic() : nullptr;
    return talents && impact.Row() && !impact.Row()->IgnoreBuffIconBar &&
           static_cast<TalentSlot>(impact.Row()->AltarColor) == talents->CurEquipedTalentSlot();
}

// Time is the length of this tick, not what remains. Handlers must not add or remove impacts, as
// the loop runs over the list itself.
void ImpactLogic::NotifyUpdateBuffTime(uint32_t time) {
    for (const ImpactAction* impact : m_ImpactList)
        if (IsOfEquippedColor(*impact))
            CCEventDefine::CombatUpdateBuffRemainTime.Dispatch({.Guid = m_ImpactObj->Guid(),
                                                                .ImpactId = impact->GetImpactInfoId(),
                                                                .AltarColor = impact->Row()->AltarColor,
                                                                .Time = time});
}

// An ended impact counts until the next tick. With includeGotColor, a gift counts even while its
// colour is not in use.
bool ImpactLogic::HasImpact(int32_t nImpactId, bool includeGotColor) const {
    return GetImpactById(nImpactId) ||
           (includeGotColor && std::any_of(m_GotColorBuffList.begin(), m_GotColorBuffList.end(),
                                           [&](const ImpactInfo& got) { return got.ImpactId == nImpactId; }));
}

ImpactAction* ImpactLogic::GetImpactById(int32_t nImpactId) const {
    for (ImpactAction* impact : m_ImpactList)
        if (impact->GetImpactInfoId() == nImpactId)
            return impact;
    return nullptr;
}

// Of stacked copies, the first in the list answers. A 0 may also mean that there is no such
// impact, which the warning tells apart.
int32_t ImpactLogic::GetImpactRemainTime(int32_t nImpactId) const {
    if (const ImpactAction* impact = GetImpactById(nImpactId))
        return impact->GetRemainTime();
    LogUtil::WarningLog("can not get impact {0} remain time!", nImpactId);
    return 0;
}

// The result is one list refilled on each call, so whoever needs it past the next call or
// OnRelease has to copy it.
const OrderedMap<int32_t, int32_t>& ImpactLogic::GetTransferImpactList() {
    m_TransferImpactDic.Clear();
    for (const ImpactAction* impact : m_ImpactList)
        if (impact->IsCanTransfer())
            m_TransferImpactDic.Add(impact->GetImpactInfoId(), impact->GetRemainTime());
    return m_TransferImpactDic;
}

// Stacked copies are listed one by one, so an id can occur more than once. This list, too, is
// refilled on each call.
const std::vector<int32_t>& ImpactLogic::GetAltarBuffs() {
    m_AltarBuffs.clear();
    for (const ImpactAction* impact : m_ImpactList)
        if (IsOfEquippedColor(*impact))
            m_AltarBuffs.push_back(impact->GetImpactInfoId());
    return m_AltarBuffs;
}

// Adds to what the caller's list already holds, without emptying it, and leaves out ids that are
// there.
void ImpactLogic::UpdateDeadImpact(std::vector<int32_t>& impactIds) const {
    for (const ImpactAction* impact : m_ImpactList)
        if (impact->Row() && impact->Row()->DeadCanBePick)
            Utils::AddOnce(impactIds, impact->GetImpactInfoId());
}

void ImpactLogic::UpdateRecoverImpact(std::vector<int32_t>& impactIds) const {
    for (const ImpactAction* impact : m_ImpactList)
        if (impact->Row() && impact->Row()->ReviveCanBePick)
            Utils::AddOnce(impactIds, impact->GetImpactInfoId());
}

} // namespace client
