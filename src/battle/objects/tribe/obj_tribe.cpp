// A tribe's life in the registry: its components, its turn, its clocks.
#include "battle/objects/tribe/obj_tribe.h"

#include "battle/ai/ai_logic_tribe.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/scene_logic_manager.h"
#include "battle/objects/obj_init_data.h"
#include "battle/objects/tribe/campsite_logic.h"
#include "battle/objects/tribe/memory_logic.h"
#include "battle/objects/tribe/pick_item_logic.h"
#include "battle/objects/tribe/talent_logic.h"
#include "battle/skills/impact/impact_info.h"
#include "battle/skills/impact/impact_logic.h"
#include "battle/skills/skill/skill_logic_main_player.h"
#include "battle/world/move_trail_logic.h"
#include "battle/world/movement_logic.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_copy_scene.h"
#include "config/tables/tab_obj_tribe_base_attr.h"
#include "config/tables/table_manager.h"
#include "core/define/turn_time.h"
#include "core/pooled_tool.h"

#include <utility>

namespace client {

namespace {

constexpr int32_t TRIBE_PHASES = 15; // turns over which the tribes' periodic work is spread
constexpr uint32_t BIRTH_IDLE_TIME = 2000;

} // namespace

// Runs at the first birth and again at a revival; FirstInit tells them apart. Skills, talents,
// social cards and the attribute clock are set up only the first time, while the memory, campsite,
// impact and pick-up components are set up each time. The ids are copied first because the later
// steps read them: InitSkillLogic, for one, takes the dodge and taunt ids from the fields.
bool Obj_Tribe::Init(const Obj_Init_Data& initData) {
    Obj_Character::Init(initData);
    m_CurCoinNum = initData.CurCoinNum;
    m_Clothes = initData.Clothes;
    m_nCampsiteConfigId = initData.CampsiteConfigId;
    m_nDodgeSkillId = initData.DodgeSkillId;
    m_nTauntId = initData.TauntId;
    m_nAIRuleId = initData.AIRuleId;
    m_InitImpactId = initData.ImapctId;
    m_tribeBaseAttr = TableManager::GetObjTribeBaseAttrByID(m_BaseAttrID, 0);
    // Without a table row the shape, places, profession and radius stay as they were.
    if (m_tribeBaseAttr) {
        m_CurShapeType = TribeShapeType::NORMAL;
        m_CurMersPosList.clear();
        m_profession = m_tribeBaseAttr->Profession;
        m_fMerRadius = MyFactor(m_tribeBaseAttr->MerRadius);
    }

    InitMemoryLogic();
    if (initData.FirstInit)
        InitSkillLogic();
    InitCampsiteLogic();
    if (initData.FirstInit)
        InitTalentLogic();
    InitImpactLogic();
    InitPickItemLogic();
    if (initData.FirstInit) {
        // Must follow InitSkillLogic and InitTalentLogic, so that both components exist when the
        // talents are applied.
        UpdateTalentInfo(initData.TalentInfo);
        UpdateSocialInfo(initData.CommunicationInfo);
        m_bIsFirstFrameTick = true;
        m_objAttrLogic.RestartClock(); // which runs on through deaths and revivals
        showRingMeshTime = CombatManager::Instance().TribeFootRingMeshDelay();
    }

    InitClocks();
    m_LastMoveTimePos = m_Position;
    // The event is bound to this object and ends the birth idle through OnBirthOut.
    SceneLogicManager::Instance().PushEvent(BIRTH_IDLE_TIME, 1, -1,
                                            TimeEventAction<int32_t>::Of<&Obj_Tribe::OnBirthOut>(this));
    return true;
}

void Obj_Tribe::LetAIPlay() {
    // Set even when GlobalConfig keeps the AI closed, so IsAI() doesn't prove that m_objAILogic
    // exists. An AI component that is already there is kept and not initialised again.
    m_isAI = true;
    if (!m_objAILogic && GlobalConfig::IsOpenAI()) {
        m_objAILogic = PooledTool::Create<AILogic_Tribe>();
        m_objAILogic->Init(this);
    }
}

// Gives each tribe a phase from the player count at its Init. With 17 players the phase is 17 % 15
// = 2, so the AI and sensing clocks get 2 * TURN_TIME and the grass clock 2 * 20 = 40. Counts that
// differ by 15 share a phase. The clocks that start with 0 are not spread.
void Obj_Tribe::InitClocks() {
    const uint32_t phase = static_cast<uint32_t>(CombatUtil::GetCurPlayerCount() % TRIBE_PHASES);
    m_AI_TTA.Init(phase * TURN_TIME, 500);
    m_ApperceiveTTA.Init(phase * TURN_TIME, 1000);
    m_SafeAreaTTA.Init(0, TURN_TIME);
    m_GrassTTA.Init(phase * 20, 300);
    m_MoveTTA.Init(0, 1000);
    m_SunshineAreaTTA.Init(0, TURN_TIME);
}

void Obj_Tribe::OnBirthOut(std::span<const int32_t, TIME_EVENT_PARAMS>) {
    m_bIsBirthIdle = false;
}

void Obj_Tribe::LateInit() {
    Obj_Character::LateInit();
    // -1 means that the tribe brings no impact of its own.
    if (m_InitImpactId != -1)
        ReceiveOwnImpact(m_InitImpactId);
    const int32_t sceneId = CombatManager::Instance().CurBattleCopySceneId();
    if (const Tab_CopyScene* scene = TableManager::GetCopySceneByID(sceneId, 0))
        ReceiveOwnImpact(scene->StartImpactId);
}

void Obj_Tribe::ReceiveOwnImpact(int32_t impactId) {
    ImpactInfo info = ImpactInfo::Create(impactId, nullptr, -1, -1, 0, true);
    // The targets have to be in the info before ReceiveImpact gets it.
    GetValidCalTargetMercenaryIdList(info.MercenryIdList());
    ReceiveImpact(info, true);
}

void Obj_Tribe::OnRelease() {
    m_bIsEliminated = true;
    // Sets the flag directly instead of calling OnDie, so a release doesn't go through the steps
    // of a death.
    m_BaseAttr.m_bDie = true;
    ReleasePickItemLogic();
    PooledTool::Drop(m_objTalentLogic);
    PooledTool::Drop(m_objSkillLogic);
    ReleaseAILogic();
    PooledTool::Drop(m_objCampsiteLogic);
    PooledTool::Drop(m_objMemoryLogic);
    ReleaseImpactLogic();
    Pooled::OnRelease();
}

// Reads the base, then the state structs, then the components that exist. TribeView is left out,
// so a field that belongs to the state has to go into one of the structs and its STATE_MEMBERS.
void Obj_Tribe::ReadState(StateReader& reader) const {
    Obj_Character::ReadState(reader);
    reader.Read<TribeProgress>(*this);
    reader.Read<TribeFate>(*this);
    reader.Read<TribeBand>(*this);
    reader.Read<TribeLife>(*this);
    reader.Read<TribeAreas>(*this);
    reader.Read<TribeSight>(*this);
    reader.Read<TribePermits>(*this);
    m_objAttrLogic.ReadState(reader);
    if (m_objSkillLogic)
        m_objSkillLogic->ReadState(reader);
    if (m_objTalentLogic)
        m_objTalentLogic->ReadState(reader);
    if (m_objCampsiteLogic)
        m_objCampsiteLogic->ReadState(reader);
    if (m_objMemoryLogic)
        m_objMemoryLogic->ReadState(reader);
    if (m_objPickItemLogic)
        m_objPickItemLogic->ReadState(reader);
    if (m_objAILogic)
        m_objAILogic->ReadState(reader);
}

// A tribe may die in any of these steps. Then it has fewer components, but the later steps run all the same.
void Obj_Tribe::Tick(uint32_t uDeltaTimeMS) {
    // Kept before any step of the turn can change the immunity.
    m_bLastImmune = m_bIsImmune;
    // Both sums start at zero here, gather through Tick and LateTick, and are handed on at the end
    // of LateTick.
    m_nCurFrameAddPoisonValue = 0;
    m_nCurFrameAddSunshineValue = 0;
    Obj_Character::Tick(uDeltaTimeMS);
    // Cleared only after the base tick, which therefore still sees the flag on the first turn; the
    // steps below don't.
    m_bIsFirstFrameTick = false;
    if (m_objMemoryLogic)
        m_objMemoryLogic->TickProcessCmd(uDeltaTimeMS);
    m_objAttrLogic.Tick(uDeltaTimeMS);
    if (m_objTalentLogic)
        m_objTalentLogic->Tick(uDeltaTimeMS);
    if (m_objCampsiteLogic)
        m_objCampsiteLogic->Tick(uDeltaTimeMS);
    TickApperceiveEnemy(uDeltaTimeMS);
    TickMagnetLogic();
    TickMoveLogic(uDeltaTimeMS);
    TickCollisionLogic(uDeltaTimeMS);
    TickLeaveMerLogic();
    TickGhost(uDeltaTimeMS);
    TickShowFootRingMesh(uDeltaTimeMS);
}

void Obj_Tribe::LateTick(uint32_t uDeltaTimeMS) {
    Obj_Character::LateTick(uDeltaTimeMS);
    TickSunshineArea(uDeltaTimeMS);
    if (m_bIsEnableAI && m_isAI)
        TickAILogic(uDeltaTimeMS);
    TickGrass(uDeltaTimeMS);
    TickHealFriend();
    TickScenePoison(uDeltaTimeMS);
    // Has to stay behind the sunshine and poison steps, or what they add would be lost when the
    // next Tick zeroes the sums.
    OnPoisonSunshineValueChanged(m_nCurFrameAddPoisonValue, m_nCurFrameAddSunshineValue);
}

// While operating is disabled the skills get no time at all: those milliseconds are dropped, not
// made up for later.
void Obj_Tribe::TickSkillLogic(uint32_t uDeltaTimeMS) {
    if (m_objSkillLogic && CombatManager::Instance().IsEnableOperate())
        m_objSkillLogic->Tick(uDeltaTimeMS);
}

void Obj_Tribe::LateTickSkillLogic(uint32_t uDeltaTimeMS) {
    if (m_objSkillLogic && CombatManager::Instance().IsEnableOperate())
        m_objSkillLogic->LateTick(uDeltaTimeMS);
}

void Obj_Tribe::TickMovementLogic(uint32_t uDeltaTimeMS) {
    // A dead tribe stands still unless it wanders as a ghost.
    if (!IsDie() || m_bIsGhost)
        Obj_Character::TickMovementLogic(uDeltaTimeMS);
}

void Obj_Tribe::TickMoveTrailLogic(uint32_t uDeltaTimeMS) {
    if (!IsDie() || m_bIsGhost)
        Obj_Character::TickMoveTrailLogic(uDeltaTimeMS);
}

// Counts down and shows the ring once. From 50 with turns of 20 ms it goes 30, 10, -10 and shows
// on the third turn; after that the first check returns. A delay below 1 from the start never
// shows the ring here.
void Obj_Tribe::TickShowFootRingMesh(uint32_t uDeltaTimeMS) {
    if (showRingMeshTime < 1)
        return;
    showRingMeshTime -= static_cast<int32_t>(uDeltaTimeMS);
    if (showRingMeshTime < 1)
        ShowRingMesh();
}

void Obj_Tribe::InitAttrLogic() {
    m_objAttrLogic.Init();
    // Follows Init, so that Init can't overwrite the limit.
    m_objAttrLogic.SetMeatLimit(CombatManager::Instance().MeatLimit());
}

void Obj_Tribe::InitMemoryLogic() {
    // A component left from the previous life is used again, but its Init runs in either case.
    if (!m_objMemoryLogic)
        m_objMemoryLogic = PooledTool::Create<MemoryLogic>();
    m_objMemoryLogic->Init(this);
}

void Obj_Tribe::InitTalentLogic() {
    if (!m_objTalentLogic)
        m_objTalentLogic = PooledTool::Create<TalentLogic>();
    m_objTalentLogic->Init(this);
}

void Obj_Tribe::InitCampsiteLogic() {
    if (!m_objCampsiteLogic)
        m_objCampsiteLogic = PooledTool::Create<CampsiteLogic>();
    m_objCampsiteLogic->Init(this);
    // Each Init, a revival's too, lifts an earlier DisableCampsite.
    m_bIsEnableCampsite = true;
}

void Obj_Tribe::InitSkillLogic() {
    // The local player gets a skill logic of its own kind, held through the same SkillLogic_Tribe
    // pointer, so other code needn't tell them apart.
    if (!m_objSkillLogic && IsMainPlayer())
        m_objSkillLogic = PooledTool::Create<SkillLogic_MainPlayer>();
    else if (!m_objSkillLogic)
        m_objSkillLogic = PooledTool::Create<SkillLogic_Tribe>();
    m_objSkillLogic->Init(this);
    EnableUseSkill();
    // Dodge and taunt come from the init data and belong to no talent card, hence the -1.
    UpdateSkillDataBySkillId(SkillIndex::SI_DODGE, m_nDodgeSkillId, -1);
    UpdateSkillDataBySkillId(SkillIndex::SI_TAUNT, m_nTauntId, -1);
}

} // namespace client
