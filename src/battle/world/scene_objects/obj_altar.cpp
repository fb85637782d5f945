/*
 * Runs an altar through its cycle of offer, opening and rest. Tick draws the first offer, then
 * works out in each turn whether the opener can have it, and gives the time either to the rest or
 * to the opening. CheckCanAddTime and OpenTextId read the flags that this leaves behind, so they
 * must be set before TickOpenTime runs. When the rest is over, TickCD draws the next offer.
 */
#include "battle/world/scene_objects/obj_altar.h"

#include "battle/flow/combat_manager.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/world/obj_helper.h"
#include "config/rows/text_id.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_altar_drop_data.h"
#include "config/tables/tab_obj_altar_base_attr.h"
#include "config/tables/table_manager.h"
#include "config/text/text_helper.h"
#include "core/define/turn_time.h"
#include "core/log_util.h"
#include "event/event_define.h"

#include <algorithm>

namespace client {

namespace {

constexpr int32_t ALTAR_PHASES = 15; // turns over which the altars' looks around are spread
constexpr uint32_t CHECK_PERIOD = 1000;

} // namespace

bool Obj_Altar::Init(const Obj_Init_Data& initData) {
    Obj_Openable::Init(initData);
    m_Row = TableManager::GetObjAltarBaseAttrByID(m_BaseAttrID, 0);
    if (m_Row) {
        m_nOpenTime = m_Row->OpenTime;
        m_fOpenRadius = MyFactor(m_Row->OpenRadius);
        m_fProgressHeight = m_Row->ProgressHeight;
        FillCandidates();
    }
    // The id sets the phase: altar 30 gets 0 and altar 31 one turn, so neighbouring ids don't
    // search for tribes in the same turn.
    m_CheckTribeTTA.Init(static_cast<uint32_t>(m_ObjID % ALTAR_PHASES * TURN_TIME), CHECK_PERIOD);
    return true;
}

void Obj_Altar::LateInit() {
    Obj_Openable::LateInit();
    CCEventDefine::UI_AddAltarInfo.Enqueue(this);
}

void Obj_Altar::OnRelease() {
    CCEventDefine::UI_RemoveAltarInfo.Enqueue(m_ObjID);
    Pooled::OnRelease();
}

void Obj_Altar::ReadState(StateReader& reader) const {
    Obj_Openable::ReadState(reader);
    reader.Read<AltarState>(*this);
}

void Obj_Altar::Tick(uint32_t uDeltaTimeMS) {
    Obj_Openable::Tick(uDeltaTimeMS);
    // The altar may have been released by now, and then it must not draw or count any more.
    if (!IsValid())
        return;
    // The exchange clears the flag as it reads it, so this draw happens once.
    if (std::exchange(m_bFirstGenerate, false)) {
        GenerateDropData();
        ShowDropDataEffect();
    }
    // CheckCanOpen only sets these flags to true and never clears them, so what the last turn
    // found must go first.
    m_bCurIsHave = m_bCurIsLimit = false;
    m_bCurFrameCanOpen = CheckCanOpen(Opener(), m_bCurIsHave, m_bCurIsLimit);
    if (m_bIsInCD)
        TickCD(uDeltaTimeMS);
    else
        TickOpenTime(uDeltaTimeMS);
}

void Obj_Altar::LateTick(uint32_t uDeltaTimeMS) {
    Obj_Openable::LateTick(uDeltaTimeMS);
    if (m_CheckTribeTTA.CheckCanTickAfterAccu(uDeltaTimeMS))
        FindTribesInCircle();
}

void Obj_Altar::OnStayInPoisonArea(uint32_t uDeltaTimeMS) {
    m_nStayInPoisonTime += static_cast<int32_t>(uDeltaTimeMS);
    // Nothing here sets the time back, so separate stays add up. Without a row the limit is 0 and
    // the first stay ends the altar.
    if (m_nStayInPoisonTime >= (m_Row ? m_Row->PoisonLiveTime : 0))
        Release();
}

void Obj_Altar::ShowOpenRange() {
    if (m_Row)
        InitRangeScale(m_Row->GroundEffectId, m_fOpenRadius.single(),
                       TextHelper::GetColorByString(GlobalConfig::AltarRangeColor()));
}

void Obj_Altar::TickCD(uint32_t uDeltaTimeMS) {
    m_nCurCD += static_cast<int32_t>(uDeltaTimeMS);
    // CurCD is the time left: with a RefreshCD of 30000, a count of 29000 leaves 1000 and the rest
    // goes on. Without a row it is 0, which ends the rest at once.
    if (CurCD() > 0)
        return;
    // The draw must come before ShowDropDataEffect, which takes the effect from the current offer.
    GenerateDropData();
    m_bIsInCD = false;
    ShowDropDataEffect();
}

bool Obj_Altar::CheckCanAddTime() const {
    return !m_bIsInCD && m_bCurFrameCanOpen && IsUndisputed();
}

void Obj_Altar::FillCandidates() {
    if (m_Row)
        CombatManager::Instance().GetAltarDropDataCandidate(m_Row->AltarType, m_DropDataCandidates.rows,
                                                            m_DropDataCandidates.totalRate);
}

void Obj_Altar::GenerateDropData() {
    // The bag is filled again only when it is empty, so the candidates that are left get their
    // turn before a new round.
    if (m_DropDataCandidates.rows.empty())
        FillCandidates();
    m_DropData = m_DropDataCandidates.Draw();
    ReadRequireAddData();
}

void Obj_Altar::ReadRequireAddData() {
    // Cleared before the early return, or an offer without steps would keep those of the one
    // before it.
    m_RequireAddData.clear();
    if (!m_DropData || m_DropData->RequireAddType == static_cast<int32_t>(AltarRequreAddType::ARAT_NONE))
        return;
    OrderedMap<int32_t, int32_t> steps;
    TextHelper::LoadIntDictStr(m_DropData->RequireAddData, ',', ':', steps);
    for (const auto& [threshold, extra] : steps)
        m_RequireAddData.emplace_back(threshold, extra);
    // GetRequireCount takes the front as the lowest threshold and the back as the highest, and
    // stops at the first match, so the order matters.
    std::sort(m_RequireAddData.begin(), m_RequireAddData.end());
}

void Obj_Altar::ShowDropDataEffect() {
    if (!m_DropData)
        return;
    PlayEffect(m_DropData->AltarEffectId);
    SetOutlineMaterial(TextHelper::GetColorByString(GlobalConfig::AltarEffectColor()));
}

void Obj_Altar::CloseDropDataEffect() {
    if (!m_DropData)
        return;
    // Needs the offer whose effect was started, so it has to run before another one is drawn.
    StopEffect(m_DropData->AltarEffectId, true);
    SetNormalMaterial();
}

int32_t Obj_Altar::CurCD() const {
    return m_Row ? std::max(m_Row->RefreshCD - m_nCurCD, 0) : 0;
}

int32_t Obj_Altar::Color() const {
    return m_Row ? m_Row->AltarColor : 0;
}

MyFactor Obj_Altar::TipRange() const {
    return m_Row ? MyFactor(m_Row->TipRange) : MyFactor::zero;
}

int32_t Obj_Altar::TipTextId() const {
    return m_DropData ? m_DropData->TipTextId : -1;
}

std::string_view Obj_Altar::ResultIcon() const {
    return m_DropData ? std::string_view(m_DropData->Icon) : std::string_view();
}

std::string_view Obj_Altar::RequireIcon() const {
    return ObjHelper::GetAltarRequireIcon(m_DropData);
}

std::string_view Obj_Altar::Icon() const {
    return m_Row ? std::string_view(m_Row->Icon) : std::string_view();
}

// Whether somebody who has just come can open it is known from the next turn on.
int32_t Obj_Altar::OpenTextId() const {
    // -1 stands for no opener. The flags belong to the opener that Tick looked at, so a change of
    // opener shows the plain label at first.
    if (m_bIsInCD || m_nOpeningTribeObjId == -1 || m_nOpeningTribeObjId != m_nLastOpeningTribeObjId)
        return m_Row ? m_Row->OpenTextId : -1;
    if (m_bCurFrameCanOpen)
        return IsUndisputed() ? GlobalConfig::AltarOpeningTipId() : TextId::OTHERS_HOLD_IT_UP;
    // At most one of these two flags is set, as CheckCanOpen returns as soon as it finds either.
    if (m_bCurIsHave)
        return GlobalConfig::AltarAlreadyHaveTipId();
    return m_bCurIsLimit ? GlobalConfig::AltarLimitTipId() : GlobalConfig::AltarCanNotOpenTipId();
}

void Obj_Altar::AddCare(const Obj_Tribe& tribe) {
    // Each tribe is listed at most once, so a single CancelCare is enough to take it off.
    if (std::find(m_CareAIObjIdList.begin(), m_CareAIObjIdList.end(), tribe.ObjID()) ==
        m_CareAIObjIdList.end())
        m_CareAIObjIdList.push_back(tribe.ObjID());
    else
        LogUtil::ErrorLog("tribe {0} is already care altar {1}", tribe.ObjID(), m_ObjID);
}

void Obj_Altar::CancelCare(const Obj_Tribe& tribe) {
    if (std::erase(m_CareAIObjIdList, tribe.ObjID()) == 0)
        LogUtil::ErrorLog("tribe {0} is not care altar {1}", tribe.ObjID(), m_ObjID);
}

} // namespace client
