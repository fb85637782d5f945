/*
 * Turns changes of a tribe's hit points into gains and losses of mercenaries, and hands surplus
 * hit points to the shield. Damage, healing and the regeneration that Tick runs meet in the
 * private UpdateHp, which stores HP and lets UpdateMerCount compare the count it makes with the
 * stored MERCOUNT. Losing the last mercenary can lead back in through IsBuffRestore and AddHp, so
 * the count is worked out again afterwards. Maximums have to be set before hit points are added,
 * as UpdateSpecialAttr does.
 */
#include "battle/objects/tribe/attr_logic.h"

#include "battle/ai/ai_logic_base.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "config/settings/global_config.h"
#include "core/log_util.h"
#include "event/event_define.h"

#include <algorithm>

namespace client {

namespace {

constexpr uint32_t ATTR_PERIOD = 1000; // milliseconds

} // namespace

void AttrLogic::ReadState(StateReader& reader) const {
    reader.Read<AttrData>(*this);
    reader.OnMember("m_AttrTimeAccumulator", m_AttrTimeAccumulator);
}

void AttrLogic::Tick(uint32_t uDeltaTimeMS) {
    // With turns of 300 ms the action comes at 1200, and the next one 1200 ms later.
    m_AttrTimeAccumulator += uDeltaTimeMS;
    if (m_AttrTimeAccumulator < ATTR_PERIOD)
        return;
    TickForAttrAction();
    m_AttrTimeAccumulator = 0; // what is over is lost
}

void AttrLogic::TickForAttrAction() {
    const MyFactor correct = GetAttrValue(AttrType::HPUPGAINCORRECT).FactorValue();
    // The correction is a share on top: 0.25 with a HPUPGAIN of 10 gives 12.5, of which 12 are
    // added.
    const MyFactor gain = (correct + 1) * GetTotal(AttrType::HPUPGAIN);
    AddHp(gain.floorInt());
    // Once the tribe is full, the whole gain goes to the shield, even if part of it has just
    // filled up the hit points.
    if (CurHp() >= TotalHpMaxCount() && gain > 0)
        UpdatePermanentShield(gain.floorInt());
}

void AttrLogic::SetMeatLimit(int32_t limit) {
    SetAttrValue(AttrType::MEATLIMIT, limit, AttrDataType::BASE, true);
}

bool AttrLogic::IsFullBlood() const {
    const AttrValue hp = GetAttrValue(AttrType::HP);
    return hp.Value() == hp.Max();
}

MyFactor AttrLogic::CurHpPercent() const {
    const AttrValue hp = GetAttrValue(AttrType::HP);
    // Keeps the division below from having a zero divisor.
    if (hp.Max() == 0)
        return MyFactor::zero;
    return MyFactor(static_cast<float>(hp.Value())) / MyFactor(static_cast<float>(hp.Max()));
}

MyFactor AttrLogic::CurShieldPercent() const {
    const int32_t shield = GetTotal(AttrType::PERMANENTSHIELD);
    const int32_t max = TotalHpMaxCount();
    // The shield is measured against the maximum of the hit points, not against its own.
    return shield >= 1 && max > 0 ? MyFactor(shield, max) : MyFactor::zero;
}

void AttrLogic::UpdateHp(int32_t hp, const HpChange& change) {
    UpdateHp(hp, change, m_OwnerObj.IsOnCampsite());
}

void AttrLogic::AddHp(int32_t hp, std::span<const int32_t> merList) {
    if (hp != 0)
        UpdateHp(CurHp() + hp, {.MerList = merList}, false);
}

void AttrLogic::UpdateHp(int32_t hp, const HpChange& change, bool isAddTeam) {
    // NOTADDHP stops losses as well as gains, since both come through here.
    if (m_OwnerObj.IsDie() || GetTotal(AttrType::NOTADDHP) > 0)
        return;
    const int32_t lastHp = CurHp();
    // An invincible tribe that would drop below 1 is put at the hit points of one mercenary
    // instead.
    SetAttrValue(AttrType::HP, hp < 1 && IsInvincible() ? MerHp() : hp, AttrDataType::TOTAL, true);
    // Read back because the setter bounds the value: what was stored may differ from `hp`.
    const int32_t newHp = CurHp();
    // A hit that the shield took whole leaves HP as it was, but still has to reach the band and
    // the attack handling below.
    if (change.ShieldDamage != 0 || newHp != lastHp)
        UpdateMerCount(change, isAddTeam);
    if (newHp >= 1 && change.IsByOtherPlayer && (change.ShieldDamage > 0 || newHp < lastHp))
        OnAttacked(change);
}

// For those who develop the game.
bool AttrLogic::IsInvincible() const {
    return GlobalConfig::AllInvincible() || (GlobalConfig::SelfInvincible() && m_OwnerObj.IsMainPlayer()) ||
           (GlobalConfig::FriendInvincible() && m_OwnerObj.GetForceType() == ForceType::FRIEND) ||
           (GlobalConfig::TargetAIInvincible() && m_OwnerObj.ObjID() == LogUtil::m_AILogObjId);
}

void AttrLogic::OnAttacked(const HpChange& change) {
    ObjManager::Instance().StopResHeapProgress(m_OwnerObj.ObjID());
    ObjManager::Instance().StopAltarProgress(m_OwnerObj.ObjID());
    if (AILogic_Base* ai = m_OwnerObj.ObjAILogic(); ai && m_OwnerObj.IsAI())
        ai->OnExternalEvent(AIExternalEventType::AIEET_BE_ATTACK, change.KillerTribeObjId);
}

int32_t AttrLogic::HpMerCount() const {
    const int32_t merHp = MerHp();
    // Rounded up, so a wounded mercenary still counts: 250 hit points at 100 each make 3. Without
    // hit points for each there is nothing to divide by, and the count is 0.
    return merHp > 0 ? MyFactor(CurHp(), merHp).ceilInt() : 0;
}

void AttrLogic::UpdateMerCount(const HpChange& change, bool isAddTeam) {
    const int32_t lastCount = MerCount();
    // Falling from 250 to 120 hit points at 100 each takes the count from 3 to 2, a difference of
    // -1. Losses are handed on as this negative number.
    const int32_t difference = HpMerCount() - lastCount;
    if (difference < 0) {
        m_OwnerObj.RemovePassiveMer(difference, change);
        CCEventDefine::CombatAddTotalLostMerNum.Dispatch(m_OwnerObj.Guid(), difference);
    } else if (difference > 0 && !change.IsByEnchanted && !change.IsLeave) {
        m_OwnerObj.AddPassiveMer(difference, isAddTeam);
    }

    const int32_t count = HpMerCount(); // a buff may have restored some
    SetAttrValue(AttrType::STRENGTH, count * MerStrength(), AttrDataType::TOTAL, true);
    // The next change is measured against this count, so it must be stored only after the band was
    // changed.
    SetAttrValue(AttrType::MERCOUNT, count, AttrDataType::TOTAL, true);
    // Set in BASE, unlike the two totals above, so that what the other layers add to it is kept.
    SetAttrValue(AttrType::CHARGECORRECT, GlobalConfig::TribeMemberChargeCorrect() * count,
                 AttrDataType::BASE, true);
    m_OwnerObj.UpdateSpeedWithMerCountCorner();

    if (m_OwnerObj.IsOwnOrFriend())
        CCEventDefine::UI_TribeMerCountChange.Enqueue(
            {.ObjId = m_OwnerObj.ObjID(), .Difference = difference});
    if (m_OwnerObj.IsMainPlayer()) {
        CCEventDefine::UI_MainPlayerMerCountChange.Enqueue();
        Singleton<AsyncShowCenter>::GetInstance()->EnqueueC2LEventAction(
            CLEventDefine::UI_SettingBarLogic_SetPlayerCount, {lastCount});
    }
}

void AttrLogic::AddMerHPOnly(int32_t count, bool bIsAddTeam) {
    if (count == 0)
        return;
    int32_t hp = CurHp() + count * MerHp();
    // After a cut in capacity HP may still be above the new maximum; without this limit the rest
    // would turn into shield below.
    if (count < 0)
        hp = std::min(hp, TotalHpMaxCount());
    UpdateHp(hp, {}, bIsAddTeam);
    // With 250 hit points, a maximum of 400 and 2 mercenaries of 100 each, `hp` is 450: HP stops
    // at 400 and 50 go to the shield.
    if (const int32_t excess = hp - TotalHpMaxCount(); excess >= 1)
        UpdatePermanentShield(excess);
    if (m_OwnerObj.IsOwnOrFriend())
        CCEventDefine::UI_TribeMerMaxCountChange.Enqueue(m_OwnerObj.ObjID());
    if (m_OwnerObj.IsMainPlayer()) {
        CCEventDefine::UI_MainPlayerMaxMerCountChange.Enqueue();
        m_OwnerObj.ChangeCameraZoomByMerCount();
    }
}

void AttrLogic::UpdateSpecialAttr(int32_t count, int32_t merCount) {
    const int32_t capacity = m_OwnerObj.GetMaxMercenryCount();
    const int32_t yellowCount = GetTotal(AttrType::MERCOUNTMAX);
    // The bounds go first: AddMerHPOnly below would otherwise be cut at the old maximum, and its
    // surplus reckoned from it.
    SetAttrMaxValue(AttrType::MERCOUNT, capacity, AttrDataType::TOTAL);
    SetAttrMaxValue(AttrType::HP, capacity * MerHp(), AttrDataType::TOTAL);
    SetAttrMaxValue(AttrType::STRENGTH, yellowCount * MerStrength(), AttrDataType::TOTAL);
    SetAttrValue(AttrType::SPEED, GetAttrValue(AttrType::SPEEDBASE).FactorValue(), AttrDataType::TOTAL, true);

    AddMerHPOnly(merCount != -1 ? merCount : count, false);
    if (CurHp() >= TotalHpMaxCount())
        UpdatePermanentShield(GetTotal(AttrType::PERMANENTSHIELDMAX));
    CCEventDefine::CombatTryChangeMaxMerNum.Dispatch(m_OwnerObj.Guid());
}

bool AttrLogic::IsBuffRestore() {
    if (GetTotal(AttrType::RESTORECOUNT) < 1)
        return false;
    // Taken from BUFF so that the summed total drops by one. The use is spent even if RESTOREHP
    // then turns out to give nothing.
    AddAttrValue(AttrType::RESTORECOUNT, -1, AttrDataType::BUFF, true);
    const int32_t hp = GetTotal(AttrType::RESTOREHP);
    if (hp < 1)
        return false;
    // From a stored count of 0, UpdateMerCount takes all the restored mercenaries as new and adds
    // them to the band.
    SetAttrValue(AttrType::MERCOUNT, 0, AttrDataType::TOTAL, true);
    AddHp(hp);
    return CurHp() > 0;
}

void AttrLogic::UpdatePermanentShield(int32_t changeShield) {
    // The shield's own maximum may have changed since the last call, so it is renewed before the
    // setter bounds the value by it.
    SetAttrMaxValue(AttrType::PERMANENTSHIELD, GetTotal(AttrType::PERMANENTSHIELDMAX), AttrDataType::TOTAL);
    const int32_t shield = std::max(0, GetTotal(AttrType::PERMANENTSHIELD) + changeShield);
    SetAttrValue(AttrType::PERMANENTSHIELD, shield, AttrDataType::TOTAL, true);
    CCEventDefine::UI_RefreshPermanentShield.Enqueue(&m_OwnerObj, CurShieldPercent());
}

} // namespace client
