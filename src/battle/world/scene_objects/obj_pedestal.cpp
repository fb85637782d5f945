/*
 * Runs a cooldown from zero up to the time in the table, summons a guard at its end, and hands out
 * a unit once that guard is dead or gone. LateTick lists the living tribes that touch the shape
 * and tries CreateSummoned when there is exactly one. A successful pick sets the cooldown back to
 * zero, which starts the round again. TickShow compares the cooldown and CanPick with what it saw
 * last and changes effects only on a difference.
 */
#include "battle/world/scene_objects/obj_pedestal.h"

#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/objects/creation/creation.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/random_pick.h"
#include "battle/world/obj_range.h"
#include "config/tables/tab_obj_pedestal_base_attr.h"
#include "config/tables/tab_point_create_sum.h"
#include "config/tables/table_manager.h"
#include "config/text/text_helper.h"
#include "core/collision/my_collision_shape.h"

#include <algorithm>
#include <functional>
#include <numeric>

namespace client {

bool Obj_Pedestal::Init(const Obj_Init_Data& initData) {
    Obj_Trigger::Init(initData);
    m_Row = TableManager::GetObjPedestalBaseAttrByID(m_BaseAttrID, 0);
    InitCollisionLogic();
    return true;
}

void Obj_Pedestal::LateInit() {
    Obj_Trigger::LateInit();
    // The cooldown starts at zero, so a new pedestal has to fill up first, and the display gets
    // the whole time.
    StartPlayPedestalPercent(MaxCDTime());
}

void Obj_Pedestal::OnRelease() {
    // Looked up by id, so a guard that is already gone is passed over.
    if (Obj_Npc* guard = ObjManager::Instance().Find<Obj_Npc>(m_nGuardObjId))
        guard->Release();
    Pooled::OnRelease();
    ReleaseCollisionLogic();
}

void Obj_Pedestal::ReadState(StateReader& reader) const {
    Obj_Trigger::ReadState(reader);
    reader.Read<PedestalState>(*this);
}

int32_t Obj_Pedestal::MaxCDTime() const {
    // Without a row this is 0, so TickCDTime returns at once and never gets to SummonGuard, which
    // reads m_Row unchecked.
    return m_Row ? m_Row->CDTime : 0;
}

void Obj_Pedestal::Tick(uint32_t uDeltaTimeMS) {
    Obj_Trigger::Tick(uDeltaTimeMS);
    // An object that the base tick left invalid must not cool down any further or summon a guard.
    if (!IsValid())
        return;
    TickCDTime(uDeltaTimeMS);
    TickShow();
}

void Obj_Pedestal::TickCDTime(uint32_t uDeltaTimeMS) {
    // A full cooldown stops here, so each round summons its guard only once.
    if (m_nCurCDTime >= MaxCDTime())
        return;
    // The cap makes the comparison below exact: 4980 and a tick of 50 give 5000 of 5000, not 5030,
    // which would miss it.
    m_nCurCDTime = std::min(m_nCurCDTime + static_cast<int32_t>(uDeltaTimeMS), MaxCDTime());
    if (m_nCurCDTime == MaxCDTime())
        SummonGuard();
}

void Obj_Pedestal::SummonGuard() {
    if (m_Row->GuardBaseId == -1)
        return;
    m_nGuardObjId =
        CombatUtil::CreateNpcById(m_Row->GuardBaseId, MyFactor(m_Row->GuardPosX), MyFactor(m_Row->GuardPosZ),
                                  MyFactor(m_Row->GuardDirection), -1, nullptr);
}

void Obj_Pedestal::TickShow() {
    const bool canPick = CanPick(), isDone = m_nCurCDTime >= MaxCDTime();
    // m_nLastCDTime begins at -1, so even with a cooldown of 0 the first tick counts as a change
    // and shows an effect.
    const bool wasDone = m_nLastCDTime >= MaxCDTime();
    const int32_t canPickEffect = m_Row ? m_Row->CanPickEffect : -1;
    const int32_t canNotPickEffect = m_Row ? m_Row->CanNotPickEffect : -1;
    if (wasDone && !isDone) {
        // A pick has restarted the cooldown. Both are stopped, as either may have been the last
        // one played.
        StopEffectIfAny(canPickEffect);
        StopEffectIfAny(canNotPickEffect);
    } else if (isDone && (!wasDone || canPick != m_bLastCanPick)) {
        SetPedestalStatus(canPick);
        // Here the cooldown was full before and only CanPick changed, as when the guard falls.
        // Right after a cooldown neither effect is running, so there is nothing to stop.
        if (wasDone)
            StopEffectIfAny(canPick ? canNotPickEffect : canPickEffect);
        PlayEffectIfAny(canPick ? canPickEffect : canNotPickEffect);
    }
    m_nLastCDTime = m_nCurCDTime;
    m_bLastCanPick = canPick;
}

void Obj_Pedestal::LateTick(uint32_t uDeltaTimeMS) {
    Obj_Trigger::LateTick(uDeltaTimeMS);
    // Cleared before the shape is tested, so that without a shape CanPickByTribe refuses everyone.
    m_tribeList.clear();
    const MyCollisionShape* shape = GetCollisionShape();
    if (!shape)
        return;
    for (const Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
        if (!tribe->IsDie() && shape->Intersects(tribe->GetCollisionShape()))
            m_tribeList.push_back(tribe->ObjID());
    // Tried on each LateTick, so a tribe waiting alone gets the unit soon after the guard falls;
    // until then CreateSummoned refuses.
    if (m_tribeList.size() == 1) // while several stand there, nobody has it
        CreateSummoned(m_tribeList.front());
}

bool Obj_Pedestal::CanPick() const {
    if (IsEmpty())
        return false;
    const Obj_Npc* guard = ObjManager::Instance().Find<Obj_Npc>(m_nGuardObjId);
    // With no guard to be found, whether none was set or it is gone, the unit is free as soon as
    // the cooldown is full.
    return !guard || guard->IsDie();
}

bool Obj_Pedestal::CanPickByTribe(int32_t nObjId) const {
    return CanPick() && std::find(m_tribeList.begin(), m_tribeList.end(), nObjId) != m_tribeList.end();
}

int32_t Obj_Pedestal::CreateSummoned(int32_t nObjId) {
    const Obj_Tribe* tribe = ObjManager::Instance().Find<Obj_Tribe>(nObjId);
    // Checked here because this method is public, and m_tribeList dates from the last LateTick: a
    // tribe in it may have died or gone since.
    if (!CanPickByTribe(nObjId) || !tribe || tribe->IsDie())
        return -1;
    // One unit for each level.
    const int32_t sumId = TextHelper::TryGetIntValueByParseStr(RandomSumId(), ',', tribe->CurLv() - 1);
    const int32_t objId = CombatUtil::CreateSummonedOnPosition(
        sumId, ObjOwner::Of(*tribe), ObjPlace::OnGround(tribe->Position()), SummonSlotType::DEFAULT);
    // A failed summon leaves the cooldown full, so the unit isn't lost and can be tried for again.
    if (objId == -1)
        return -1;
    m_nCurCDTime = 0;
    StartPlayPedestalPercent(MaxCDTime());
    if (Obj_Summoned* unit = ObjManager::Instance().Find<Obj_Summoned>(objId))
        unit->SetIsPickedOnPedestal(true);
    if (m_Row)
        PlayEffectIfAny(m_Row->PickEffectId);
    return objId;
}

// Gives a list of ids parted by commas, from which CreateSummoned takes one by level: of
// "11,12,13" a tribe of level 2 gets 12.
std::string_view Obj_Pedestal::RandomSumId() const {
    const Tab_PointCreateSum* row =
        m_Row ? TableManager::GetPointCreateSumByID(m_Row->CreateSumId, 0) : nullptr;
    if (!row)
        return {};
    const auto& weights = row->m_Weight;
    const int32_t sum = std::accumulate(std::begin(weights), std::end(weights), 0);
    // The draw spans the sum of the weights, so with weights 1 and 3 the second entry comes up
    // about three times as often. The position among the weights is then the index of the id list.
    const int32_t draw = Singleton<SeedRandom>::GetInstance()->Range(0, sum);
    const auto chosen = PickByWeight(weights, draw, std::identity());
    return row->GetSumAttrIDbyIndex(static_cast<int32_t>(chosen - std::begin(weights)));
}

} // namespace client
