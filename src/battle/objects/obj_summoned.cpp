/*
 * Sets up a summoned object from its init record and table row, runs its turns and hands skill
 * calls on to a skill logic that it owns. Init settles slot, side and position before it starts
 * the skills, and an object without a custom position is placed by OnBeSummoned. Tick moves it and
 * looks for collisions, then LateTick ends the setting-out turn and updates how it is seen in
 * grass. Most queries read m_Row, which may be null, and then give a neutral answer. Release gives
 * the skill logic back before the object itself returns to its pool.
 */
#include "battle/objects/obj_summoned.h"

#include "battle/objects/obj_init_data.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/skills/impact/impact_logic.h"
#include "battle/skills/skill/skill_logic_summoned.h"
#include "battle/world/collision_manager.h"
#include "config/tables/tab_obj_sum_base_attr.h"
#include "config/tables/table_manager.h"
#include "core/pooled_tool.h"

namespace client {

namespace {

constexpr uint32_t AI_DELAY = 250;
constexpr uint32_t AI_PERIOD = 1000;

} // namespace

// The base part is already set up when a record of another kind makes this return false. The steps
// below read m_Row, so InitAttr has to have run by then.
bool Obj_Summoned::Init(const Obj_Init_Data& initData) {
    Obj_Character::Init(initData);
    if (initData.DataType != ObjInitType::SUMMONED)
        return false;

    m_SumSlotType = initData.SlotType;
    SetIsOnSummoned(initData.IsSummoned);
    m_nKillerObjId = initData.KillerTribeObjId;
    m_CurUseCount = 0;
    // OnBeSummoned takes over the side as well, but an object with a custom position skips it and
    // has only this line to get its force from.
    if (const Obj_Character* owner = GetOwnerObj())
        m_ForceType = owner->GetForceType();

    // A height of exactly 0 means that no position is given, and then X and Z are ignored too: (5,
    // 0, 3) moves nothing. This must precede OnBeSummoned, which measures a SCENE_THROW object's
    // offset from where it stands.
    if (initData.PosY != 0)
        SetPosition({initData.PosX.single(), initData.PosY.single(), initData.PosZ.single()});
    if (!initData.IsCustomizePos)
        OnBeSummoned();
    else if (m_Row)
        SetPosition(m_Position + MyInt3::up * MyFactor(m_Row->LogicOffsetY));

    InitSkillLogic(m_SumSlotType);
    InitBornEffect();
    if (m_Row && m_Row->AIID >= 1) {
        m_AI_TTA.Init(AI_DELAY, AI_PERIOD);
        InitAILogic();
    }
    return true;
}

void Obj_Summoned::InitAttr(const Obj_Init_Data& initData) {
    Obj_Character::InitAttr(initData);
    // Looked up by m_BaseAttrID, so the base call comes first. The result may be null, hence the
    // tests on m_Row throughout.
    m_Row = TableManager::GetObjSumBaseAttrByID(m_BaseAttrID, 0);
}

void Obj_Summoned::InitBornEffect() {
    if (m_Row && m_Row->TransparentChangeTime != 0)
        PlayTransparentChange(m_Row->TransparentChangeTime, true);
}

void Obj_Summoned::LateInit() {
    Obj_Character::LateInit();
    LateTickGrassView();
}

void Obj_Summoned::OnRelease() {
    // The member is emptied before Release runs, so nothing called from there can reach the old
    // logic through it. InitSkillLogic creates a new one only when it finds null, which matters
    // once the pool reuses this object.
    if (m_objSkillLogic)
        std::exchange(m_objSkillLogic, nullptr)->Release();
    Pooled::OnRelease();
}

void Obj_Summoned::ReadState(StateReader& reader) const {
    Obj_Character::ReadState(reader);
    reader.Read<SummonedState>(*this);
    if (m_objSkillLogic)
        m_objSkillLogic->ReadState(reader);
}

void Obj_Summoned::Tick(uint32_t uDeltaTimeMS) {
    Obj_Character::Tick(uDeltaTimeMS);
    // Asked after the base tick, so an object that became invalid during it does no more collision
    // work. LateTick keeps the same order.
    if (IsValid())
        TickCollisionLogic(uDeltaTimeMS);
}

void Obj_Summoned::LateTick(uint32_t uDeltaTimeMS) {
    // Ends the turn that SetOut began: until here TickMoveTrailLogic holds the object still, and
    // from the next Tick on it flies.
    m_IsSettingOut = false;
    Obj_Character::LateTick(uDeltaTimeMS);
    if (IsValid())
        LateTickGrassView();
}

// The first turn is for what stands right before the hands, people and walls.
void Obj_Summoned::TickMoveTrailLogic(uint32_t uDeltaTimeMS) {
    if (!m_IsSettingOut)
        Obj_Character::TickMoveTrailLogic(uDeltaTimeMS);
}

client::SumType Obj_Summoned::GetSumType() const {
    return m_Row ? static_cast<client::SumType>(m_Row->SumObjType) : client::SumType::OBJ_SUMED;
}

bool Obj_Summoned::IsEnableRotate() const {
    return m_Row && m_Row->IsEnableRotate;
}

bool Obj_Summoned::DropRelease() const {
    return m_Row && m_Row->DropRelease;
}

bool Obj_Summoned::SkillOverRelease() const {
    return m_Row && m_Row->ActivateDelete;
}

int32_t Obj_Summoned::MaxUseCount() const {
    // Without a row the limit is 0 and not the -1 for no limit, so IsMaxUseCount is true from the
    // start (0 >= 0).
    return m_Row ? m_Row->MaxUseCount : 0;
}

std::string_view Obj_Summoned::HeadIcon() const {
    return m_Row ? std::string_view(m_Row->HeadIcon) : std::string_view();
}

std::string_view Obj_Summoned::DisableHeadIcon() const {
    return m_Row ? std::string_view(m_Row->DisableHeadIcon) : std::string_view();
}

std::string_view Obj_Summoned::StatusHeadIcon() const {
    const std::string_view icon = GetOwnerTribeObj() ? HeadIcon() : DisableHeadIcon();
    // The text "null" stands for no icon, the same mark that CanShowInLittleMap checks for.
    return icon.empty() ? "null" : icon;
}

bool Obj_Summoned::CanShowInLittleMap() const {
    return !HeadIcon().empty() && HeadIcon() != "null";
}

void Obj_Summoned::InitSkillLogic(SummonSlotType slotType) {
    if (!m_objSkillLogic)
        m_objSkillLogic = PooledTool::Create<SkillLogic_Summoned>();
    m_objSkillLogic->Init(this, slotType);
}

void Obj_Summoned::TickSkillLogic(uint32_t uDeltaTimeMS) {
    if (m_objSkillLogic)
        m_objSkillLogic->Tick(uDeltaTimeMS);
}

void Obj_Summoned::LateTickSkillLogic(uint32_t uDeltaTimeMS) {
    if (m_objSkillLogic)
        m_objSkillLogic->LateTick(uDeltaTimeMS);
}

void Obj_Summoned::StartSkillPrepare(const OperateSkillData& skillActionData) {
    if (m_objSkillLogic)
        m_objSkillLogic->TryStartSkillPrepare(skillActionData);
}

void Obj_Summoned::UseSkill(const OperateSkillData& skillActionData) {
    if (m_objSkillLogic)
        m_objSkillLogic->UseSkill(skillActionData);
}

void Obj_Summoned::SkillActivate() {
    if (m_objSkillLogic)
        m_objSkillLogic->TryAutoActivateSkill();
}

void Obj_Summoned::BreakSkillPrepare() {
    if (m_objSkillLogic)
        m_objSkillLogic->TryBreakSkillPrepare();
}

SkillAction* Obj_Summoned::GetSkillActionById(int32_t skillId) const {
    return m_objSkillLogic ? m_objSkillLogic->GetSkillActionById(skillId) : nullptr;
}

void Obj_Summoned::OnMyCollisionEnter(int32_t nCollisionObjId, int32_t nCollisionTriggerType,
                                      MyCollisionShape* /*shape*/) {
    SkillCollisionEnter(nCollisionObjId, nCollisionTriggerType);
}

void Obj_Summoned::SkillCollisionEnter(int32_t nCollisionObjId, int32_t nCollisionTriggerType) {
    if (m_objSkillLogic)
        m_objSkillLogic->OnSkillCollisionEnter(nCollisionObjId, nCollisionTriggerType);
}

// What somebody has made burns on until its time is over; the mist takes what only lies there.
void Obj_Summoned::OnExitSafeArea() {
    // Without a row GetSumType answers OBJ_SUMED, so such an object stays.
    if (!m_bHasBeenPicked && !m_IsOnBind && GetSumType() != client::SumType::OBJ_SUMED)
        Release();
}

void Obj_Summoned::BreakPick() {
    // Once summoned, the object outlasts a broken pick; otherwise it leaves the battle.
    if (!m_IsOnSummoned)
        Release();
}

void Obj_Summoned::AddImpactToOwner(int32_t nImpactId) {
    if (Obj_Tribe* tribe = GetOwnerTribeObj())
        tribe->ReceiveImpact(ImpactInfo::Create(nImpactId, nullptr, -1, -1, 0, true), true);
}

void Obj_Summoned::StopImpactOnOwner(int32_t nImpactId) {
    Obj_Tribe* tribe = GetOwnerTribeObj();
    if (tribe && tribe->HasImpact(nImpactId, false))
        tribe->StopImpactById(nImpactId);
}

} // namespace client
