/*
 * Keeps a life value for a fallen tribe and moves it between zero and the full life from the
 * table. Tick drains it, or fills it while m_nHealingMemberObjId names a helper; LateTick looks
 * for that helper, so TickLife works with what an earlier LateTick found. At full life Revive
 * sends the events, sets m_bIsOver and leaves the release to a timed event. At zero the tribe's
 * death is dispatched and the grave is released at once.
 */
#include "battle/world/scene_objects/obj_grave.h"

#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/scene_logic_manager.h"
#include "battle/objects/obj_init_data.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/world/obj_helper.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_obj_grave.h"
#include "config/tables/table_manager.h"
#include "config/text/text_helper.h"
#include "core/log_util.h"
#include "core/math/utils_geometry.h"
#include "event/event_define.h"

#include <algorithm>

namespace client {

bool Obj_Grave::Init(const Obj_Init_Data& initData) {
    Obj_Trigger::Init(initData);
    m_Clothes = initData.Clothes;
    m_OwnerTribe = ObjManager::Instance().Find<Obj_Tribe>(m_OwnerObjID);
    m_Row = TableManager::GetObjGraveByID(m_BaseAttrID, 0);
    // Needs m_Row and m_OwnerTribe from the lines above: a full life of 100 and a start share of
    // 0.5 give 50. If either is missing the life starts at zero.
    m_fCurLife = MaxLife() * StartPercent();
    return true;
}

void Obj_Grave::LateInit() {
    Obj_Trigger::LateInit();
    SetAnimSkillCtrl(true);
}

void Obj_Grave::ReadState(StateReader& reader) const {
    Obj_Trigger::ReadState(reader);
    reader.Read<GraveState>(*this);
}

MyFactor Obj_Grave::MaxLife() const {
    return m_Row ? MyFactor(m_Row->FullLife) : MyFactor::zero;
}

// Less for each death.
MyFactor Obj_Grave::StartPercent() const {
    if (!m_Row || !m_OwnerTribe)
        return MyFactor::zero;
    const int32_t deaths =
        CombatManager::Instance().PlayerCombatDataContainer().GetTribeDieTimes(m_OwnerTribe->Guid());
    // The death that made this grave is counted already, hence the step back. The first death
    // reads entry 0; with three entries the fifth death gives 4, which is held at the last index,
    // 2.
    const int32_t former = deaths - 1;
    if (former < 0) {
        LogUtil::ErrorLog("tribe {0} die times error {1}", m_OwnerTribe->ObjID(), deaths);
        return MyFactor::zero;
    }
    return MyFactor(
        m_Row->GetStartLifePercentbyIndex(std::min(former, m_Row->GetStartLifePercentCount() - 1)));
}

float Obj_Grave::CurPercent() const {
    const MyFactor full = MaxLife();
    // The check avoids a division by zero when there is no row.
    return full > 0 ? (m_fCurLife / full).single() : 0;
}

MyFactor Obj_Grave::SaveRadius() const {
    return m_Row ? MyFactor(m_Row->SaveRadius) : MyFactor::zero;
}

float Obj_Grave::UIHeight() const {
    return m_Row ? m_Row->UIHeight : 0;
}

int32_t Obj_Grave::TipTextId() const {
    return m_Row ? m_Row->TipTextId : -1;
}

void Obj_Grave::Tick(uint32_t uDeltaTimeMS) {
    Obj_Trigger::Tick(uDeltaTimeMS);
    if (!std::exchange(m_bFirstFrameShow, true))
        FirstFrameShow();
    // While the grave fades its life is still full, so without this return TickLife would revive
    // the tribe again on the next tick.
    if (m_bIsOver)
        return;
    // In both cases the tribe's fate no longer hangs on this grave, so it goes without dispatching
    // CombatTribeDie.
    if (m_OwnerTribe && (m_OwnerTribe->IsEliminated() || m_OwnerTribe->IsInRefuge()))
        Release();
    else
        TickLife(uDeltaTimeMS);
}

void Obj_Grave::FirstFrameShow() {
    if (!m_Row)
        return;
    PlayAnimationIfAny(m_Row->DeadAnimId);
    if (m_Row->GroundEffectId == -1)
        return;
    // Whatever is neither enemy nor friend gets the colour for oneself.
    const auto& color = m_ForceType == ForceType::ENEMY    ? GlobalConfig::HelpRangeColorEnemy()
                        : m_ForceType == ForceType::FRIEND ? GlobalConfig::HelpRangeColorFriend()
                                                           : GlobalConfig::HelpRangeColorSelf();
    InitRangeScale(m_Row->GroundEffectId, SaveRadius().single(), TextHelper::GetColorByString(color));
}

int32_t Obj_Grave::SecondsLeft() const {
    // Rounded up to whole seconds: a life of 25 that drains by 10 a second gives 2.5, so 3. A
    // speed of zero or less gives 0 instead of a division by zero.
    return m_Row && m_Row->LifeDownSpeed > 0 ? (m_fCurLife / MyFactor(m_Row->LifeDownSpeed)).ceilInt() : 0;
}

void Obj_Grave::TickLife(uint32_t uDeltaTimeMS) {
    // The speeds in the table are per second: a tick of 50 ms is 0.05, so a speed of 10 moves the
    // life by 0.5.
    const MyFactor seconds(uDeltaTimeMS, 1000);
    if (m_Row && IsMemberHelping())
        m_fCurLife += MyFactor(m_Row->LifeUpSpeed) * seconds;
    else if (m_Row)
        m_fCurLife -= MyFactor(m_Row->LifeDownSpeed) * seconds;
    // Must be tested before full life. Without a row both the life and MaxLife are zero, and the
    // other branch would enter Revive, which reads m_Row unchecked.
    if (m_fCurLife <= 0) {
        if (m_OwnerTribe)
            CCEventDefine::CombatTribeDie.Dispatch(m_OwnerTribe->ObjID(), true);
        Release();
    } else if (m_fCurLife >= MaxLife()) {
        Revive();
    }
}

void Obj_Grave::Revive() {
    // Positions are whole thousandths of a world unit, so 12500 is sent as 12.5.
    CCEventDefine::CombatReviveTribeObj.Dispatch(
        {.ObjId = m_OwnerObjID, .X = MyFactor(m_Position.x, 1000), .Z = MyFactor(m_Position.z, 1000)});
    if (m_OwnerTribe && m_Row->ReviveEffectId != -1) // afterwards, since a new life ends all effects
        m_OwnerTribe->PlayEffect(m_Row->ReviveEffectId);
    // Looked up again, since the helper may be gone since the last LateTick. The revival stands
    // without one, but CombatOnRevive is not sent.
    if (const Obj_Tribe* helper = ObjManager::Instance().Find<Obj_Tribe>(m_nHealingMemberObjId);
        helper && m_OwnerTribe)
        CCEventDefine::CombatOnRevive.Dispatch(
            {.HelperGuid = helper->Guid(), .RevivedGuid = m_OwnerTribe->Guid()});
    m_bIsOver = true;
    // A negative delay is raised to 0 before the cast, which would turn -1 into 4294967295.
    SceneLogicManager::Instance().PushEvent(static_cast<uint32_t>(std::max(m_Row->ReviveFadeOutDelay, 0)), 1,
                                            -1, TimeEventAction<int32_t>::Of<&Obj_Grave::OnFadedOut>(this));
}

void Obj_Grave::OnFadedOut(std::span<const int32_t, TIME_EVENT_PARAMS>) {
    Release();
}

void Obj_Grave::LateTick(uint32_t uDeltaTimeMS) {
    Obj_Trigger::LateTick(uDeltaTimeMS);
    CheckIsMemberHelping();
}

void Obj_Grave::CheckIsMemberHelping() {
    const Obj_Tribe* helper = ObjManager::Instance().Find<Obj_Tribe>(m_nHealingMemberObjId);
    // The present helper is kept while it lives and stays in reach, so the role doesn't jump
    // between team members. Only when it is lost does a new search run, whose result must be -1
    // for nobody, as IsMemberHelping expects.
    if (helper && !helper->IsDie() &&
        ObjHelper::CheckInHealArea(Utils::GetHorizontalDistance(m_Position, helper->Position()), SaveRadius(),
                                   helper->Radius()))
        return;
    m_nHealingMemberObjId = ObjHelper::CheckTeamAliveMemberInCircle(m_Position, SaveRadius(), m_TeamType);
}

} // namespace client
