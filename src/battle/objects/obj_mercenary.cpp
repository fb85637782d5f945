/*
 * Keeps a mercenary's side, formation place and look in step with the tribe it follows, and moves
 * it from one tribe to another. The link to the tribe is m_OwnerPlayer. Joining sets the ids and
 * that link first and then signs up through AddSelfToTeam; leaving signs off first and clears the
 * link after, because both calls reach the tribe through it. StayPut, ReturnToTribe and
 * ChangeOwnerTeam then tell the AI, which decides the movement. A hit runs from OnBeHit to
 * OnCorpse, which takes the mercenary off its tribe's list, and OnDie releases the object.
 */
#include "battle/objects/obj_mercenary.h"

#include "battle/ai/ai_logic_mercenary.h"
#include "battle/objects/obj_init_data.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/skills/skill/skill_logic_mercenary.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "battle/world/obj_helper.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_obj_mer_base_attr.h"
#include "config/tables/table_manager.h"
#include "core/math/seed_random.h"
#include "core/pooled_tool.h"
#include "core/singleton.h"

namespace client {

bool Obj_Mercenary::Init(const Obj_Init_Data& initData) {
    Obj_Character::Init(initData);
    m_bIsAddTeam = initData.IsAddTeam;
    m_Clothes = initData.Clothes;
    // Without a row, profession, move speed and rotate speed aren't set here, and Init still
    // succeeds.
    if (const Tab_ObjMerBaseAttr* row = TableManager::GetObjMerBaseAttrByID(m_BaseAttrID, 0)) {
        m_profession = row->Profession;
        m_BaseAttr.m_fMoveSpeed = MyFactor(static_cast<float>(row->MoveSpeed));
        // Drawn from the shared SeedRandom, so an extra, missing or reordered draw here can change
        // what later callers get.
        m_fRotateSpeed = Singleton<SeedRandom>::GetInstance()->Range(MyFactor(row->MinRotateSpeed),
                                                                     MyFactor(row->MaxRotateSpeed));
    }
    // Has to be set before LateInit, since both ways of joining there do nothing without an owner.
    m_OwnerPlayer = GetOwnerTribeObj();
    InitAILogic();
    return true;
}

// Either signs up with the tribe at once, or only readies the AI for being absorbed, without a
// call to AddMercenary.
void Obj_Mercenary::LateInit() {
    Obj_Character::LateInit();
    if (m_bIsAddTeam)
        AddSelfToTeam(false);
    else
        ReadyAddSelfToTeam();
}

void Obj_Mercenary::Tick(uint32_t uDeltaTimeMS) {
    Obj_Character::Tick(uDeltaTimeMS);
    if (IsValid())
        TickAILogic(uDeltaTimeMS);
    // The base tick or the AI may have released this object, so it is asked again before
    // collisions are handled.
    if (!IsValid())
        return;
    TickCollisionLogic(uDeltaTimeMS);
    CheckImmuneBuff();
}

// The skill logic's field is emptied before its Release runs, so nothing called from there can
// reach it through ObjSkillLogic(). The base release comes last, after the parts that this class
// owns are gone.
void Obj_Mercenary::OnRelease() {
    ReleaseAILogic();
    if (m_objSkillLogic)
        std::exchange(m_objSkillLogic, nullptr)->Release();
    Pooled::OnRelease();
}

void Obj_Mercenary::ReadState(StateReader& reader) const {
    Obj_Character::ReadState(reader);
    reader.Read<MercenaryState>(*this);
    if (const AILogic_Mercenary* ai = GetAIMercenary())
        ai->ReadState(reader);
    if (m_objSkillLogic)
        m_objSkillLogic->ReadState(reader);
}

Obj_Tribe* Obj_Mercenary::OwnerPlayer() const {
    return m_OwnerPlayer;
}

// False without an owner or when AddMercenary turns it down. Being turned down leaves
// m_OwnerPlayer set, so a caller that cares has to call LeaveOwner, as ChangeOwnerTeam does.
bool Obj_Mercenary::AddSelfToTeam(bool /*isInit*/) {
    Obj_Tribe* owner = m_OwnerPlayer;
    if (!owner)
        return false;
    const bool isAdded = owner->AddMercenary(m_ObjID);
    OnJoinedBirthIdle();
    UpdateMaterial();
    return isAdded;
}

void Obj_Mercenary::ReadyAddSelfToTeam() {
    if (!m_OwnerPlayer)
        return;
    if (AILogic_Mercenary* ai = GetAIMercenary())
        ai->TriggerReadyAbsorbedAI();
    // Comes after the ready trigger, so that with a tribe in its birth idle the birth idle trigger
    // is the last one the AI gets.
    OnJoinedBirthIdle();
    UpdateMaterial();
}

void Obj_Mercenary::OnJoinedBirthIdle() {
    const Obj_Tribe* tribe = GetOwnerTribeObj();
    AILogic_Mercenary* ai = GetAIMercenary();
    if (tribe && tribe->IsBirthIdle() && ai)
        ai->TriggerTribeBirthIdleAI();
}

// Takes the id off the tribe's list but keeps m_OwnerPlayer and the owner ids; LeaveOwner clears
// those. StayPut passes true for isLeave, a death or a change of tribe passes false.
void Obj_Mercenary::RemoveSelfOutOfTeam(bool isLeave) {
    Obj_Tribe* owner = m_OwnerPlayer;
    if (!owner)
        return;
    // The tribe is told whether this one stood in its formation place, so the flag may be cleared
    // only after the call.
    owner->RemoveMercenary(m_ObjID, m_bIsInTeamShapePos, isLeave);
    m_bIsInTeamShapePos = false;
}

// Copies the tribe's ids and side but doesn't sign up with it: AddSelfToTeam has to follow. The
// offset restarts at zero because the old one belonged to another formation.
void Obj_Mercenary::JoinTribe(const Obj_Tribe& tribe) {
    m_bIsInTeamShapePos = false;
    m_OwnerObjID = tribe.ObjID();
    m_OwnerTribeObjID = tribe.OwnerTribeObjID();
    m_OwnerTribeGuid = tribe.OwnerTribeGuid();
    m_ForceType = tribe.GetForceType();
    m_TeamType = tribe.GetTeamType();
    m_TeamColor = tribe.GetTeamColor();
    m_PosOffSetToOwner = MyInt3::zero;
    m_OwnerPlayer = GetOwnerTribeObj();
}

// Force type, team type and colour stay, so a mercenary on its own still counts for the side it
// was last given.
void Obj_Mercenary::LeaveOwner() {
    m_OwnerObjID = -1;
    m_OwnerTribeObjID = -1;
    m_OwnerTribeGuid = 0;
    m_OwnerPlayer = nullptr;
}

void Obj_Mercenary::ChangeOwnerTeam(int32_t tribeObjId) {
    // Must come before JoinTribe, which overwrites m_OwnerPlayer; the other way round, the old
    // tribe would keep the id on its list.
    RemoveSelfOutOfTeam(false);
    if (const Obj_Tribe* tribe = ObjManager::Instance().Find<Obj_Tribe>(tribeObjId);
        tribe && !tribe->IsDie()) {
        JoinTribe(*tribe);
        if (!AddSelfToTeam(false)) {
            LeaveOwner(); // its side stays that of the tribe that had no room
        } else if (const Tab_ObjMerBaseAttr* row = TableManager::GetObjMerBaseAttrByID(m_BaseAttrID, 0)) {
            // Stopped first so that the effect starts afresh if an earlier change of tribe left it
            // playing.
            StopEffect(row->EnchantedEffectId, true);
            PlayEffect(row->EnchantedEffectId);
        }
    }
    if (AILogic_Mercenary* ai = GetAIMercenary())
        ai->TriggerReadyAbsorbedAI();
}

void Obj_Mercenary::StayPut() {
    // The effect and the remembered tribe both come from m_OwnerTribeObjID, so they are taken
    // before LeaveOwner sets it to -1.
    const int32_t effectId = ObjHelper::GetTeamEffectId(m_OwnerTribeObjID);
    if (effectId > 0)
        PlayEffect(effectId);
    m_StayPutyOwnerTribeId = m_OwnerTribeObjID;
    RemoveSelfOutOfTeam(true);
    LeaveOwner();
    if (AILogic_Mercenary* ai = GetAIMercenary())
        ai->TriggerStayPutAI();
    // A configured range of zero or less leaves the present range as it is.
    if (GlobalConfig::LeaveMerApperceiveRange() > 0)
        m_nApperceiveRange = GlobalConfig::LeaveMerApperceiveRange();
}

// Refuses, with nothing changed, when returning is switched off or the tribe is missing or dead.
bool Obj_Mercenary::ReturnToTribe(int32_t tribeObjId) {
    const Obj_Tribe* tribe = ObjManager::Instance().Find<Obj_Tribe>(tribeObjId);
    if (!m_bCanReturnToTribe || !tribe || tribe->IsDie())
        return false;
    m_StayPutyOwnerTribeId = -1;
    JoinTribe(*tribe);
    AddSelfToTeam(false);
    if (AILogic_Mercenary* ai = GetAIMercenary())
        ai->TriggerReadyAbsorbedAI();
    // JoinTribe has just set m_OwnerTribeObjID again, so going back to the tribe that left it
    // finds the same effect that StayPut started.
    const int32_t effectId = ObjHelper::GetTeamEffectId(m_OwnerTribeObjID);
    if (effectId > 0)
        StopEffect(effectId, true);
    m_nApperceiveRange = 0;
    return true;
}

// During birth it jumps straight to its new place; in other states only the offset changes and the
// position is left alone.
void Obj_Mercenary::SetPosOffSetToOwner(MyInt3 offset) {
    m_PosOffSetToOwner = offset;
    if (IsOnBirthState())
        SetPosition(GetAbsorbedTargetPos());
}

// An owner at x 5000 and an offset of -800 give 4200. Without an owner the target is where it
// already stands.
MyInt3 Obj_Mercenary::GetAbsorbedTargetPos() const {
    const Obj_Tribe* owner = m_OwnerPlayer;
    return owner ? owner->Position() + m_PosOffSetToOwner : m_Position;
}

void Obj_Mercenary::FollowTeamMovingStatus() {
    const Obj_Tribe* owner = m_OwnerPlayer;
    if (!owner || !IsOnValidTribeCtrledState())
        return;
    m_bIsMoving = owner->IsMoving();
    SetIsOnSummoned(owner->IsOnSummoned());
    const SkillLogic_Tribe* skills = owner->ObjSkillLogic();
    // While the tribe is on its taunt the moving flags are still copied, but the move animation
    // isn't reset.
    if (!skills || !skills->IsOnTauntIndex())
        ResetMoveAnim();
}

void Obj_Mercenary::OnBeHit() {
    // Done before the check for death, so a hit stops the trail of a dead mercenary too.
    if (IsOnMoveTrail())
        StopMoveTrail();
    if (IsDie())
        return;
    Obj_Character::OnBeHit();
    OnCorpse();
}

void Obj_Mercenary::OnCorpse() {
    // Once it counts as dead, a further call neither triggers the fly AI again nor signs it off
    // twice.
    if (IsDie())
        return;
    Obj_Character::OnCorpse();
    RemoveSummonedObj(true, UnsummonType::UT_DEAD, SummonSlotType::DEFAULT, false);
    if (AILogic_Mercenary* ai = GetAIMercenary())
        ai->TriggerFlyAI();
    RemoveSelfOutOfTeam(false);
}

bool Obj_Mercenary::OnDie() {
    if (!Obj_Character::OnDie())
        return false;
    Release();
    return true;
}

void Obj_Mercenary::OnMyCollisionEnter(int32_t nCollisionObjId, int32_t nCollisionTriggerType,
                                       MyCollisionShape* /*shape*/) {
    if (!CheckIsSameTribe(nCollisionObjId))
        SkillCollisionEnter(nCollisionObjId, nCollisionTriggerType);
}

// Its body is part of what its tribe's skills hit with.
void Obj_Mercenary::SkillCollisionEnter(int32_t nCollisionObjId, int32_t nCollisionTriggerType) {
    const Obj_Tribe* owner = m_OwnerPlayer;
    if (SkillLogic_Tribe* skills = owner ? owner->ObjSkillLogic() : nullptr)
        skills->OnSkillCollisionEnter(nCollisionObjId, nCollisionTriggerType);
}

// Only mercenaries can match, so a tribe's leader or an NPC gives false. Two without an owner
// match as well, which changes nothing, as SkillCollisionEnter needs an owner.
bool Obj_Mercenary::CheckIsSameTribe(int32_t nCollisionObjId) const {
    const Obj_Mercenary* other = ObjManager::Instance().Find<Obj_Mercenary>(nCollisionObjId);
    return other && other->OwnerPlayer() == OwnerPlayer();
}

void Obj_Mercenary::CheckImmuneBuff() {
    // Reading the flag also clears it, so several requests before this point cost one update.
    if (std::exchange(m_needCheckImmune, false))
        UpdateMaterial();
}

void Obj_Mercenary::UpdateMaterial() {
    const Obj_Tribe* owner = m_OwnerPlayer;
    if (!owner)
        return;
    // A hidden owner still shows its band if the main player can see it. Immunity wins over grass:
    // hidden, seen and immune gives the invincible material. When not visible, the material stays
    // as it was and only the visibility changes.
    const bool isVisible = !owner->IsCurHide() || owner->MainPlayerCanSeeMe();
    if (isVisible && owner->IsImmune())
        SetInvincibleMaterial();
    else if (isVisible && owner->IsCurHide())
        SetInGrassMaterial();
    else if (isVisible)
        SetNormalMaterial();
    SetVisible(isVisible);
}

void Obj_Mercenary::InitAILogic() {
    // An AI that is already there is used again, but Init runs on it in either case.
    if (!m_objAILogic)
        m_objAILogic = PooledTool::Create<AILogic_Mercenary>();
    m_objAILogic->Init(this);
}

void Obj_Mercenary::TickAILogic(uint32_t uDeltaTimeMS) {
    if (m_objAILogic)
        m_objAILogic->Tick(uDeltaTimeMS);
}

AILogic_Mercenary* Obj_Mercenary::GetAIMercenary() const {
    return static_cast<AILogic_Mercenary*>(m_objAILogic); // it never has another kind
}

bool Obj_Mercenary::IsOnValidTribeCtrledState() const {
    const AILogic_Mercenary* ai = GetAIMercenary();
    return ai && ai->IsOnAdjustAbsorbedState() && !ai->IsOnSkillState();
}

bool Obj_Mercenary::IsOnBirthState() const {
    const AILogic_Mercenary* ai = GetAIMercenary();
    return ai && ai->IsOnBirthState();
}

bool Obj_Mercenary::IsOnReadyAbsorbedState() const {
    const AILogic_Mercenary* ai = GetAIMercenary();
    return ai && ai->IsOnReadyAbsorbedState();
}

bool Obj_Mercenary::IsOnAbsorbedState() const {
    const AILogic_Mercenary* ai = GetAIMercenary();
    return ai && ai->IsOnAbsorbedState();
}

bool Obj_Mercenary::IsOnValidSkillState() const {
    const AILogic_Mercenary* ai = GetAIMercenary();
    return ai && ai->IsOnSkillState();
}

bool Obj_Mercenary::IsOnValidCalTargetState() const {
    const AILogic_Mercenary* ai = GetAIMercenary();
    // Unlike its neighbours this answers true without an AI: only flying or an out-of-team skill
    // rules out being aimed at.
    return !ai || (!ai->IsOnFlyState() && !ai->IsOnOutTeamSkillState());
}

bool Obj_Mercenary::IsOnCampsiteState() const {
    const AILogic_Mercenary* ai = GetAIMercenary();
    return ai && ai->IsOnCampsiteState();
}

void Obj_Mercenary::UpdateSkillById(int32_t skillId) {
    // Made with the first skill and kept for later ones until OnRelease; before that, the skill
    // ticks below do nothing.
    if (!m_objSkillLogic) {
        m_objSkillLogic = PooledTool::Create<SkillLogic_Mercenary>();
        m_objSkillLogic->Init(this);
    }
    m_objSkillLogic->UpdateSkillAction(skillId);
}

void Obj_Mercenary::TickSkillLogic(uint32_t uDeltaTimeMS) {
    if (m_objSkillLogic)
        m_objSkillLogic->Tick(uDeltaTimeMS);
}

void Obj_Mercenary::LateTickSkillLogic(uint32_t uDeltaTimeMS) {
    if (m_objSkillLogic)
        m_objSkillLogic->LateTick(uDeltaTimeMS);
}

} // namespace client
