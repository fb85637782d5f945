// What an NPC's row and its AI say.
#include "battle/ai/ai_logic_npc_base.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_npc.h"
#include "config/tables/tab_obj_npc_base_attr.h"
#include "core/log_util.h"

namespace client {

// Two columns decide together: with RemotelyAttack 1 and SkillID 0 the answer is still false, as
// it is without a row.
bool Obj_Npc::IsMonster() const {
    return m_Row && m_Row->RemotelyAttack >= 1 && m_Row->SkillID > 0;
}

int32_t Obj_Npc::NameId() const {
    return m_Row ? m_Row->NameId : -1;
}

bool Obj_Npc::CanAimByAI() const {
    return m_Row && m_Row->CanAimByAI;
}

bool Obj_Npc::IsSkillCloseIgnore() const {
    return m_Row && m_Row->IsSkillCloseIgnore;
}

MyFactor Obj_Npc::CircleRange() const {
    return m_Row ? MyFactor(static_cast<float>(m_Row->CircleRange)) : MyFactor::zero;
}

MyFactor Obj_Npc::DropItemMinDistance() const {
    return m_Row ? MyFactor(m_Row->DropItemMinDistance) : MyFactor::zero;
}

MyFactor Obj_Npc::DropItemMaxDistance() const {
    return m_Row ? MyFactor(m_Row->DropItemMaxDistance) : MyFactor::zero;
}

// The table can say in two ways that there is no icon, with an empty text or with the text "null",
// and both keep the NPC off the little map.
bool Obj_Npc::CanShowInLittleMap() const {
    return m_Row && !m_Row->HeadIcon.empty() && m_Row->HeadIcon != "null";
}

int32_t Obj_Npc::GetAnimationTimeByType(int32_t nAnimationType) const {
    // Without a row the switch runs on -1 instead of the requested type, so no case may have the
    // value -1: the cases read m_Row without asking again.
    switch (static_cast<NpcAnimationType>(m_Row ? nAnimationType : -1)) {
    case NpcAnimationType::NAT_APPEAR:
        return m_Row->AppearAnimTime;
    case NpcAnimationType::NAT_BE_HIT:
        return m_Row->BeHitAnimTime;
    case NpcAnimationType::NAT_SCARE:
        return m_Row->ScareAnimTime;
    case NpcAnimationType::NAT_DISAPPEAR:
        return m_Row->DisappearAnimTime;
    case NpcAnimationType::NAT_DEAD:
        return m_Row->DeadAnimTime;
    case NpcAnimationType::NAT_ATTACK:
        return m_Row->AttackAnimTime;
    }
    // A missing row ends here just as an unknown type does. The log prints the requested type, so
    // a number that has a case above points to the row.
    LogUtil::ErrorLog("npc {0} can not find animation type {1}", m_ObjID, nAnimationType);
    return 0;
}

bool Obj_Npc::CanAddBloodUI() const {
    return m_Row && (m_Row->AlwaysShowBlood || m_Row->HideBloodTime != 0);
}

bool Obj_Npc::CanShowBloodUI() const {
    return m_nMaxHp >= 1 && m_nCurHp < m_nMaxHp && (m_Row->AlwaysShowBlood || m_nShowBloodCountDown != 0);
}

float Obj_Npc::GetFootCircleMinRadius() const {
    return m_fRadius.single();
}

float Obj_Npc::GetFootCircleWidth() const {
    return m_Row ? m_Row->FootCircleWidth : 0;
}

float Obj_Npc::GetFootBuffIconLength() const {
    return m_Row ? m_Row->FootBuffIconLength : 0;
}

float Obj_Npc::GetBuffCircleMinLength() const {
    return m_Row ? m_Row->FootBuffCircleLength : 0;
}

float Obj_Npc::GetBuffCircleWidth() const {
    return m_Row ? m_Row->FootBuffCircleWidth : 0;
}

AILogic_Npc_Base* Obj_Npc::GetNpcAI() const {
    // The cast checks nothing at run time, so whatever sets m_objAILogic has to keep to this kind.
    // Null stays null, and the callers below test for it.
    return static_cast<AILogic_Npc_Base*>(m_objAILogic); // it never has another kind
}

MyFactor Obj_Npc::GetSummondNpcPercent() const {
    const AILogic_Npc_Base* ai = GetNpcAI();
    return ai ? ai->GetSummonedNpcPercent() : MyFactor::zero;
}

int32_t Obj_Npc::GetCurSummondNpcWave() const {
    const AILogic_Npc_Base* ai = GetNpcAI();
    return ai ? ai->GetCurSummondNpcWave() : 0;
}

void Obj_Npc::NotifyAIBeHit(int32_t nLastHp, int32_t nCurHp, Obj_Character* attacker) {
    if (AILogic_Npc_Base* ai = GetNpcAI())
        ai->TriggerBeHitAI(nLastHp, nCurHp, attacker);
}

void Obj_Npc::NotifyAIDead() {
    if (AILogic_Npc_Base* ai = GetNpcAI())
        ai->TriggerUseCorpseAI();
}

void Obj_Npc::NotifyAIDisappear() {
    if (AILogic_Npc_Base* ai = GetNpcAI())
        ai->TriggerUseDisappearAI();
}

void Obj_Npc::NotifyAISkillEnd(int32_t nSkillId) {
    if (AILogic_Npc_Base* ai = GetNpcAI())
        ai->ReceiveSkillEnd(nSkillId);
}

void Obj_Npc::NotifyGroupScare(int32_t nSourceObjId) {
    // -1 stands for no group and saves the lookup.
    const std::vector<int32_t>* group =
        m_nGroupId == -1 ? nullptr : ObjManager::Instance().GetNpcGroup(m_nGroupId);
    if (!group)
        return;
    // One list serves the whole round. It goes by reference to each member in turn, so what one
    // leaves in it the next can read; clearing it inside the loop would lose that.
    m_CacheNotifyIdList.clear();
    for (int32_t id : *group) {
        // Its own id counts as not found, so the scare reaches only others that can be found and
        // are not dead.
        Obj_Npc* other = id == m_ObjID ? nullptr : ObjManager::Instance().Find<Obj_Npc>(id);
        if (other && !other->IsDie())
            other->NotifyGroupBeHited(nSourceObjId, m_CacheNotifyIdList);
    }
}

// The receiving end of NotifyGroupScare: notifyIds is the list of the NPC that calls, not this
// one's m_CacheNotifyIdList.
void Obj_Npc::NotifyGroupBeHited(int32_t nSourceObjId, std::vector<int32_t>& notifyIds) {
    if (AILogic_Npc_Base* ai = GetNpcAI())
        ai->TriggerScareAI(nSourceObjId, notifyIds);
}

} // namespace client
