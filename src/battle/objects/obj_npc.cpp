/*
 * Runs a neutral unit on a beat of one second, while walking goes on in every turn. Init takes hit
 * points, type, first impact and AI from the table row and spreads the clocks so that NPCs don't
 * all work in the same turn. Tick decides whether the beat falls in this turn, and LateTick relies
 * on that answer. Damage goes from CutHp through SetHp to OnHpChanged, which tells the AI of the
 * hit or, at zero, calls OnCorpse. OnDie then leaves a model if the row names one and releases the
 * object.
 */
#include "battle/objects/obj_npc.h"

#include "battle/ai/ai_logic_npc_001.h"
#include "battle/ai/ai_logic_npc_003.h"
#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/objects/creation/creation.h"
#include "battle/objects/obj_init_data.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/scratch.h"
#include "battle/skills/impact/impact_logic.h"
#include "battle/skills/skill/skill_logic_npc.h"
#include "config/tables/tab_impact.h"
#include "config/tables/tab_npc_ai_rule.h"
#include "config/tables/tab_obj_npc_base_attr.h"
#include "config/tables/table_manager.h"
#include "core/define/turn_time.h"
#include "core/errors.h"
#include "core/log_util.h"
#include "core/math/seed_random.h"
#include "core/pooled_tool.h"
#include "core/singleton.h"
#include "event/event_define.h"

namespace client {

namespace {

constexpr uint32_t PERIOD = 1000;
constexpr uint32_t POISON_PERIOD = 3000;
constexpr int32_t POISON_PHASES = 45; // turns over which the NPCs' work is spread
constexpr int32_t NPC_PHASES = 15;

} // namespace

bool Obj_Npc::Init(const Obj_Init_Data& initData) {
    Obj_Character::Init(initData);
    m_Row = TableManager::GetObjNpcBaseAttrByID(initData.BaseAttrID, 0);
    m_AIFirstPointId = initData.AIFirstPointId;
    if (m_Row)
        InitFromRow();
    m_nGroupId = initData.GroupId;
    m_OwnerTribeGuid = 0;
    InitSkillLogic();
    InitImpactLogic();
    // Has to stay ahead of ReceiveBornImpact and InitAI, which read m_Row without a check.
    // ReceiveBornImpact also needs the impact logic made just above.
    if (!m_Row)
        throw KeyNotFoundError("no row " + std::to_string(initData.BaseAttrID) + " in ObjNpcBaseAttr");
    ReceiveBornImpact();
    InitAI();
    InitClocks();
    CombatManager::Instance().PlayerCombatDataContainer().CountNpc();
    return true;
}

void Obj_Npc::InitFromRow() {
    m_bIsBeKilled = false;
    m_NpcType = static_cast<client::NpcType>(m_Row->NpcType);
    m_nMaxHp = m_nCurHp = m_Row->MaxHp;
    m_fRotateSpeed = Singleton<SeedRandom>::GetInstance()->Range(MyFactor(m_Row->MinRotateSpeed),
                                                                 MyFactor(m_Row->MaxRotateSpeed));
    // An NPC with no hit points can't be attacked and doesn't take its radius from the row.
    if (m_nMaxHp >= 1)
        m_fRadius = MyFactor(m_Row->FootCircleMinRadius);
}

void Obj_Npc::ReceiveBornImpact() {
    if (m_Row->BornImpactId != -1)
        m_objImpactLogic->ReceiveImpact(ImpactInfo::Create(m_Row->BornImpactId, nullptr, -1, -1, 0, true),
                                        true, true);
}

void Obj_Npc::InitAI() {
    const Tab_NpcAIRule* rule = TableManager::GetNpcAIRuleByID(m_Row->AIRuleID, 0);
    if (!rule)
        return;
    // Counts ids up to the first -1, so 101, 102, -1, 103 gives two waves. Without a rule there
    // are no waves and no AI, whatever the type.
    for (int32_t i = 0; i < rule->GetSummonNpcIdCount() && rule->GetSummonNpcIdbyIndex(i) != -1; ++i)
        ++m_nSummonNpcWaveCount;
    InitAILogic();
}

// Other types, such as GRASS, get no AI here, so m_objAILogic may stay null.
void Obj_Npc::InitAILogic() {
    if (m_NpcType == client::NpcType::MONSTER)
        m_objAILogic = PooledTool::Create<AILogic_Npc_003>();
    else if (m_NpcType == client::NpcType::BOX)
        m_objAILogic = PooledTool::Create<AILogic_Npc_001>();
    if (m_objAILogic)
        m_objAILogic->Init(this);
}

void Obj_Npc::InitClocks() {
    // Spread by id: object 47 gets 47 % 45 = 2 turns as its phase.
    m_SafeAreaTTA.Init(static_cast<uint32_t>(m_ObjID % POISON_PHASES * TURN_TIME), POISON_PERIOD);
    // Spread by the number of NPCs at this moment: with 17 of them the phase is 17 % 15 = 2 turns.
    // The common and the AI clock share it.
    const auto phase = static_cast<uint32_t>(CombatUtil::GetCurNpcCount() % NPC_PHASES * TURN_TIME);
    m_CommonTTA.Init(phase, PERIOD);
    m_AI_TTA.Init(phase, PERIOD);
}

void Obj_Npc::LateInit() {
    Obj_Character::LateInit();
    if (m_nMaxHp > 0)
        CCEventDefine::UI_AddNpcInfoHead.Enqueue(this);
    if (m_nSummonNpcWaveCount > 0)
        CCEventDefine::UI_AddNpcInfoSummoned.Enqueue(this);
}

void Obj_Npc::OnRelease() {
    ReleaseAILogic();
    if (m_objSkillLogic)
        std::exchange(m_objSkillLogic, nullptr)->Release();
    ReleaseImpactLogic();
    // Sent for every NPC, also for one without hit points, for which LateInit asked for no head
    // display.
    CCEventDefine::UI_RemoveNpcInfoHead.Enqueue(m_ObjID);
    Pooled::OnRelease();
}

void Obj_Npc::ReadState(StateReader& reader) const {
    Obj_Character::ReadState(reader);
    reader.Read<NpcState>(*this);
    if (const AILogic_Npc_Base* ai = GetNpcAI())
        ai->ReadState(reader);
}

void Obj_Npc::Tick(uint32_t uDeltaTimeMS) {
    m_bIsCanTick = m_CommonTTA.CheckCanTickAfterAccu(uDeltaTimeMS);
    if (m_bIsCanTick) {
        // The time passed on is the whole period, not this turn's share, because the accumulator
        // has gathered the turns between.
        Obj_Character::Tick(PERIOD);
        // Stops at zero: 2500 goes to 1500, 500 and then 0.
        m_nShowBloodCountDown = std::max<int32_t>(m_nShowBloodCountDown - PERIOD, 0);
    }
    if (m_AIFirstPointId != -1 && IsValid() && !IsDie())
        Walk(uDeltaTimeMS);
}

// The class overrides the movement and collision ticks with empty ones, so the base Tick doesn't
// move it. The base versions are therefore called by name; an unqualified call would do nothing.
void Obj_Npc::Walk(uint32_t uDeltaTimeMS) {
    m_CurTickDeltaTime = uDeltaTimeMS; // its speed is measured over this turn
    Obj_Character::TickMovementLogic(uDeltaTimeMS);
    Obj_Character::TickCollisionLogic(uDeltaTimeMS);
}

void Obj_Npc::LateTick(uint32_t /*uDeltaTimeMS*/) {
    // Set by Tick, which has to run first in the same turn.
    if (!m_bIsCanTick)
        return;
    Obj_Character::LateTick(PERIOD);
    if (IsValid())
        TickAILogic(PERIOD);
}

void Obj_Npc::CutHp(int32_t hp, int32_t attackerId) {
    if (!CanChangeHp())
        return;
    // A deadly blow hands over impacts before the hit points fall, while the NPC still has them.
    // That may have effects that release it, hence the check that follows.
    if (m_nCurHp <= hp)
        TransferImpacts(attackerId);
    if (IsValid())
        SetHp(std::max(m_nCurHp - hp, 0), attackerId);
}

void Obj_Npc::AddHp(int32_t hp) {
    if (CanChangeHp())
        SetHp(std::min(m_nCurHp + hp, m_nMaxHp), -1);
}

// Some of a dying NPC's impacts go over to its killer.
void Obj_Npc::TransferImpacts(int32_t attackerId) {
    // Only a living tribe can inherit; with another kind of attacker nothing goes over.
    Obj_Tribe* attacker = ObjManager::Instance().Find<Obj_Tribe>(attackerId);
    if (!m_objImpactLogic || !attacker || attacker->IsDie())
        return;
    const Scratch<std::vector<ImpactAction*>> impacts(m_objImpactLogic->ImpactList());
    for (const ImpactAction* impact : impacts) {
        const Tab_Impact* row =
            impact->IsCanTransfer() ? TableManager::GetImpactByID(impact->TransferId(), 0) : nullptr;
        // Asked for each impact, since one just received may have released the attacker.
        if (row && attacker->IsValid())
            attacker->ReceiveImpact(
                ImpactInfo::Create(row->ImpactID, nullptr, -1, -1, row->ContinueTime, true), true);
    }
}

void Obj_Npc::SetHp(int32_t hp, int32_t nResObjId) {
    // Stored before it is reported, so whatever reacts to the change reads the new value from
    // CurHp().
    const int32_t lastHp = std::exchange(m_nCurHp, hp);
    OnHpChanged(lastHp, hp, nResObjId);
}

void Obj_Npc::OnHpChanged(int32_t nLastHp, int32_t nCurHp, int32_t nResObjId) {
    // Healing and blows that take nothing end here, without showing the blood bar or telling the
    // AI.
    if (nCurHp >= nLastHp || m_nMaxHp <= 0)
        return;
    if (!m_Row->AlwaysShowBlood)
        m_nShowBloodCountDown = m_Row->HideBloodTime;
    if (nCurHp >= 1) {
        // The attacker is null for the AI when the id isn't that of a tribe.
        NotifyAIBeHit(nLastHp, nCurHp, ObjManager::Instance().Find<Obj_Tribe>(nResObjId));
        return;
    }
    if (IsDie())
        return; // one death a life, however often the dead are hit
    // Must be set before OnCorpse, which goes by it to tell the AI of a death rather than a
    // disappearance.
    m_bIsBeKilled = true;
    OnCorpse();
    CCEventDefine::CombatOnNpcDie.Dispatch(
        {.BaseAttrId = m_BaseAttrID, .NameId = NameId(), .KillerObjId = nResObjId});
}

void Obj_Npc::OnCorpse() {
    Obj_Character::OnCorpse();
    StopMove();
    if (m_objSkillLogic)
        m_objSkillLogic->TryBreakActivateSkill(SkillBreakType::NONE, -1); // a blow that was under way
    if (m_bIsBeKilled)
        NotifyAIDead();
    else
        NotifyAIDisappear();
}

bool Obj_Npc::OnDie() {
    if (!Obj_Character::OnDie())
        return false;
    CheckDeadCreateModel();
    CCEventDefine::CombatResetRefreshEventDataCD.Dispatch(m_ObjID, std::nullopt); // its place fills again
    Release();
    return true;
}

void Obj_Npc::CheckDeadCreateModel() {
    // Positions are held in thousandths: an x of 12500 is passed on as 12.5.
    if (m_Row && m_Row->DeadCreateModelId != -1)
        CombatUtil::CreateSceneModel(m_Row->DeadCreateModelId, MyFactor(m_Position.x, 1000),
                                     MyFactor(m_Position.z, 1000), m_Forward);
}

void Obj_Npc::OnStayInPoisonArea(uint32_t uDeltaTimeMS) {
    m_nStayInPoisonTime += static_cast<int32_t>(uDeltaTimeMS);
    // The time adds up over calls: with steps of 3000 and a limit of 7000, the third call reaches
    // 9000 and releases it. This goes past OnCorpse, so no CombatOnNpcDie is sent.
    if (!m_Row || m_nStayInPoisonTime >= m_Row->PoisonLiveTime)
        Release();
}

void Obj_Npc::SetSummonedOwner(int32_t nOwnerObjId, bool bCanDestroyByFinalEvent) {
    m_nOwnerNpcObjId = nOwnerObjId;
    m_bCanDestroyByFinalEvent = bCanDestroyByFinalEvent;
}

void Obj_Npc::DieByFinalEvent() {
    const Obj_Npc* owner = ObjManager::Instance().Find<Obj_Npc>(m_OwnerObjID);
    if ((!owner || owner->IsDie()) && m_bCanDestroyByFinalEvent)
        OnCorpse();
}

void Obj_Npc::InitSkillLogic() {
    // Existing logic is kept and only set up again.
    if (!m_objSkillLogic)
        m_objSkillLogic = PooledTool::Create<SkillLogic_Npc>();
    m_objSkillLogic->Init(this);
}

void Obj_Npc::TickSkillLogic(uint32_t uDeltaTimeMS) {
    if (m_objSkillLogic)
        m_objSkillLogic->Tick(uDeltaTimeMS);
}

void Obj_Npc::LateTickSkillLogic(uint32_t uDeltaTimeMS) {
    if (m_objSkillLogic)
        m_objSkillLogic->LateTick(uDeltaTimeMS);
}

void Obj_Npc::UseSkill(int32_t skillId, MyInt3 skillDir) {
    if (m_objSkillLogic)
        m_objSkillLogic->UseSkill(skillId, skillDir);
}

void Obj_Npc::UseSkill(const OperateSkillData& operateSkillData) {
    if (m_objSkillLogic)
        m_objSkillLogic->UseSkill(operateSkillData);
}

const Tab_SkillNpc* Obj_Npc::GetCanActivateSkillTab() const {
    // Null also when the skill logic is gone after release.
    return m_objSkillLogic ? m_objSkillLogic->GetCanActivateSkillTab() : nullptr;
}

} // namespace client
