/*
 * Takes one impact through its life: a delay, a working time with optional repeats, and a
 * fade-out. Init reads the times from the table row and starts the impact; OnImpactTick then adds
 * up the time since the start and decides when to activate, repeat or end it. The row's script may
 * end or release the impact while it is being told of a stage, so the stage is set before the
 * call, and validity is tested again where the code goes on with the impact's state. The exerter
 * is kept as ids and looked up at need, so it can be missing. Without a row, ticks do nothing.
 */
#include "battle/skills/impact/impact_action.h"

#include "battle/objects/obj_cast.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/scratch.h"
#include "battle/skills/impact/impact_logic.h"
#include "battle/skills/skill/skill_action.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "battle/world/obj_helper.h"
#include "config/tables/tab_impact.h"
#include "config/tables/table_manager.h"
#include "event/event_define.h"

namespace client {

void ImpactAction::Init(Obj_Character* objChar, const ImpactInfo& impactInfo) {
    m_OwnerObj = objChar;
    m_ImpactInfo = impactInfo;
    m_PImpact = TableManager::GetImpactByID(impactInfo.ImpactId, 0);
    if (m_PImpact) {
        m_strLuaScriptName = m_PImpact->FileName;
        m_nTransferId = m_PImpact->TransferId;
    }
    if (const Obj_Tribe* tribe = GetExertOwnerTribeObj())
        m_ExertOwnerTribeObjPos = tribe->Position();
    // Comes last, because the script hears of the start in here and must find the row and the
    // exerting tribe's position filled in.
    OnImpactStart();
}

void ImpactAction::ReadState(StateReader& reader) const {
    reader.Read<ImpactActionState>(*this);
}

void ImpactAction::OnRelease() {
    m_ImapctStage = ImpactStage::STAGE_FADEOUT;
    m_PImpact = nullptr;
    m_DicDelayInvoke.Clear();
    m_CancelDelayInvoke.clear();
    // The event manager's handlers point into this impact's event entries, so they have to go
    // before the pooled object serves again.
    ClearAllEvent();
}

void ImpactAction::OnImpactStart() {
    m_ImapctStage = ImpactStage::STAGE_START;
    m_uAccumulatorTickTime = 0;
    if (m_PImpact) {
        m_nActivateDelayTime = m_PImpact->DelayTime;
        m_nActivateContinueTime = m_PImpact->ContinueTime;
    }
    Tell(CLEventDefine::Impact_OnImpactStart);
    // The script has just run and may have released the impact.
    if (!IsValid() || !Owner())
        return;
    // BuffIcon is empty when there is no row, so this order of tests also guards the use of
    // m_PImpact.
    if (Owner()->GetObjType() == ObjType::OBJ_MAIN_PLAYER && !BuffIcon().empty() &&
        !m_PImpact->IgnoreBuffIconBar)
        Singleton<AsyncShowCenter>::GetInstance()->EnqueueC2LEventAction(
            CLEventDefine::UI_BuffIconBarRoot_AddNewBuff, {this});
    // On an NPC, an impact without delay activates at once, since 0 elapsed is not less than 0;
    // other owners wait for their next tick.
    if (ObjCast<Obj_Npc>(Owner()))
        OnImpactTick(0);
}

void ImpactAction::OnImpactActivate() {
    m_ImapctStage = ImpactStage::STAGE_ACTIVATE;
    Tell(CLEventDefine::Impact_OnImpactActivate);
}

void ImpactAction::OnImpactTick(uint32_t uDeltaTimeMS) {
    if (!m_PImpact)
        return;
    m_uAccumulatorTickTime += uDeltaTimeMS;
    // A tick either activates or runs the active part, not both. With a delay of 500, a duration
    // of 1000 and ticks of 200, the impact activates at 600 and ends at 1600, the first tick at or
    // past 1500.
    if (m_ImapctStage == ImpactStage::STAGE_ACTIVATE)
        TickActive(uDeltaTimeMS);
    else if (m_ImapctStage == ImpactStage::STAGE_START &&
             int64_t(m_uAccumulatorTickTime) >= m_nActivateDelayTime)
        OnImpactActivate();
}

void ImpactAction::TickActive(uint32_t uDeltaTimeMS) {
    if (m_PImpact->IsIntervaled) {
        m_nIntervalCDTime += static_cast<int32_t>(uDeltaTimeMS);
        if (m_nIntervalCDTime >= m_PImpact->IntervalTime) {
            // The rest is carried over, so the rhythm doesn't drift: with an interval of 1000 and
            // ticks of 300 the fourth tick reaches 1200, fires and keeps 200. One tick fires once
            // at most, however long it was.
            m_nIntervalCDTime -= m_PImpact->IntervalTime;
            OnImpactActivate();
            if (!IsValid())
                return;
        }
    }
    // The sum is made in 64 bits because delay and duration together could overflow an int32_t.
    const int64_t end = int64_t(m_nActivateDelayTime) + m_nActivateContinueTime;
    const bool isOver =
        m_nActivateContinueTime >= 0 && !m_PImpact->IsForever && int64_t(m_uAccumulatorTickTime) >= end;
    // An impact that works once ends in the first tick after its activation, whatever its
    // duration.
    if (isOver || m_PImpact->IsAffectOnce)
        return OnImpactFadeOut();

    // These rules need the exerting side to be found. If the tribe or the exerter is missing, they
    // leave the impact running until its time is up.
    const auto rule = static_cast<ImpactFadeRule>(m_PImpact->FadeOutRule);
    const Obj_Tribe* exertTribe = GetExertOwnerTribeObj();
    if (rule == ImpactFadeRule::SENDER_DEAD && exertTribe && exertTribe->IsDie())
        OnImpactFadeOut();
    else if (rule == ImpactFadeRule::OUT && !IsOwnerInExertRange())
        OnImpactFadeOut();
}

// The range is where the exerting tribe stood when it applied the impact, and a rectangle lies along the
// owner's own direction.
bool ImpactAction::IsOwnerInExertRange() const {
    const Obj* exerter = GetExertObj();
    return !exerter || ObjHelper::IsInModelShape(exerter->LogicModelID(), m_ExertOwnerTribeObjPos,
                                                 Owner()->Forward(), Owner()->Position(), true);
}

void ImpactAction::OnImpactFadeOut() {
    // The stage changes before anyone is told, so a second call, even one made by the script
    // during the first, returns at once.
    const ImpactStage last = std::exchange(m_ImapctStage, ImpactStage::STAGE_FADEOUT);
    if (last == ImpactStage::STAGE_FADEOUT)
        return;
    // An impact that ends during its delay never worked, so its script hears nothing of the end.
    if (last == ImpactStage::STAGE_ACTIVATE)
        Tell(CLEventDefine::Impact_OnImpactFadeOut);
    const Obj_Tribe* tribe = IsValid() ? AliveOwnerTribe() : nullptr;
    if (!tribe || !tribe->ObjSkillLogic())
        return;
    // A skill's reaction may change the tribe's list, so the walk goes over a copy, and each skill
    // is tested for validity when its turn comes.
    const Scratch<std::vector<SkillAction*>> skills(tribe->ObjSkillLogic()->SkillActionList());
    for (SkillAction* skill : skills)
        if (skill->IsValid() && skill->CurSkillStatus() == SkillStatus::STATUS_PREPARE)
            skill->OnSkillByImpactFadeOut(GetImpactInfoId());
    CheckRemoveImpactOnUI();
}

// The interface drops icons of timed impacts by itself.
void ImpactAction::CheckRemoveImpactOnUI() {
    if (IsForever() && Owner() && Owner()->GetObjType() == ObjType::OBJ_MAIN_PLAYER)
        Singleton<AsyncShowCenter>::GetInstance()->EnqueueC2LEventAction(
            CLEventDefine::UI_BuffIconBarRoot_RemoveForeverBuff, {this});
}

std::string_view ImpactAction::BuffIcon() const {
    return m_PImpact ? std::string_view(m_PImpact->BuffIcon) : std::string_view();
}

int32_t ImpactAction::NameId() const {
    return m_PImpact ? m_PImpact->NameId : -1;
}

int32_t ImpactAction::DescId() const {
    return m_PImpact ? m_PImpact->DescId : -1;
}

Obj_Character* ImpactAction::Owner() const {
    return m_OwnerObj.Get();
}

Obj_Tribe* ImpactAction::OwnerTribe() const {
    return ObjCast<Obj_Tribe>(Owner());
}

Obj_Tribe* ImpactAction::AliveOwnerTribe() const {
    Obj_Tribe* tribe = OwnerTribe();
    return tribe && !tribe->IsDie() ? tribe : nullptr;
}

// Looked up anew on each call, since the object can leave the scene while the impact runs; callers
// must expect null.
Obj* ImpactAction::GetExertObj() const {
    return ObjManager::Instance().FindObjInScene(m_ImpactInfo.ExertObjId, m_ImpactInfo.ExertObjType);
}

Obj_Tribe* ImpactAction::GetExertOwnerTribeObj() const {
    return ObjManager::Instance().Find<Obj_Tribe>(m_ImpactInfo.ExertObjOwnerTribeId);
}

Obj_Tribe* ImpactAction::AliveExertOwnerTribe() const {
    Obj_Tribe* tribe = GetExertOwnerTribeObj();
    return tribe && !tribe->IsDie() ? tribe : nullptr;
}

Obj_Npc* ImpactAction::GetExertOwnerNpcObj() const {
    return ObjManager::Instance().Find<Obj_Npc>(m_ImpactInfo.ExertObjOwnerId);
}

void ImpactAction::Set(ImpactFlag flag, bool isSet) {
    const uint32_t bit = 1u << static_cast<int>(flag);
    m_Flags = isSet ? m_Flags | bit : m_Flags & ~bit;
    // The owner's state combines all its impacts, so clearing the bit here need not free the
    // owner: another impact may still hold the same flag.
    if (Owner() && Owner()->ObjImpactLogic())
        Owner()->ObjImpactLogic()->Calculate(flag);
}

void ImpactAction::SetMagnet(bool isMagnet, float range) {
    // The range is stored before the flag, because Set makes the owner recalculate at once and the
    // new range must already be there.
    m_MagnetRange = isMagnet ? MyFactor(range) : MyFactor::zero;
    Set(ImpactFlag::MAGNET, isMagnet);
}

bool ImpactAction::IsForever() const {
    return m_PImpact && (m_PImpact->IsForever || m_PImpact->ContinueTime < 0);
}

int32_t ImpactAction::GetRemainTime() const {
    return m_ImapctStage == ImpactStage::STAGE_ACTIVATE
               ? m_nActivateDelayTime + m_nActivateContinueTime - static_cast<int32_t>(m_uAccumulatorTickTime)
               : 0;
}

// Lengthens the impact by setting its elapsed time back, but not to before the activation, so the
// remaining time can't exceed the full duration. With a delay of 500, a duration of 1000 and 1200
// elapsed, adding 400 gives 800 and leaves 700; adding 900 stops at 500 and leaves 1000. The
// interval's counter stays as it is.
void ImpactAction::AddTime(int32_t nTime) {
    if (m_ImapctStage != ImpactStage::STAGE_ACTIVATE)
        return;
    const int64_t delay = m_nActivateDelayTime;
    m_uAccumulatorTickTime =
        static_cast<uint32_t>(std::max<int64_t>(0, std::max(delay, int64_t(m_uAccumulatorTickTime) - nTime)));
}

float ImpactAction::GetPercent() const {
    if (m_nActivateDelayTime > 0 && int64_t(m_uAccumulatorTickTime) < m_nActivateDelayTime)
        return static_cast<float>(m_uAccumulatorTickTime) / static_cast<float>(m_nActivateDelayTime);
    if (!m_PImpact || m_PImpact->IntervalTime < 1)
        return 0.0f;
    return static_cast<float>(m_nIntervalCDTime) / static_cast<float>(m_PImpact->IntervalTime);
}

float ImpactAction::GetRemainTimePercent() const {
    // The order of the two tests counts: an impact that is endless through a negative duration
    // gives 1, one that is endless by its flag but has a positive duration gives 0.
    if (m_nActivateContinueTime < 1)
        return 1.0f;
    if (IsForever())
        return 0.0f;
    const int64_t remain =
        int64_t(m_nActivateDelayTime) + m_nActivateContinueTime - int64_t(m_uAccumulatorTickTime);
    return static_cast<float>(remain) / static_cast<float>(m_nActivateContinueTime);
}

float ImpactAction::GetBuffIconPercent() const {
    return !m_PImpact || m_PImpact->IsSceneItemBuff ? 1.0f : GetRemainTimePercent();
}

} // namespace client
