// How many mercenaries a tribe has, and how they come and go.
#include "battle/ai/ai_logic_mercenary.h"
#include "battle/battle_host.h"
#include "battle/flow/combat_manager.h"
#include "battle/objects/creation/creation.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/scratch.h"
#include "battle/skills/mercenary_walk.h"
#include "config/rows/text_id.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_camera_tribe_attr.h"
#include "config/tables/tab_obj_tribe_base_attr.h"
#include "config/tables/table_manager.h"
#include "config/text/text_helper.h"
#include "core/math/seed_random.h"
#include "core/math/utils_geometry.h"
#include "core/singleton.h"
#include "event/event_define.h"
#include "event/show_actions.h"

#include <algorithm>

namespace client {

namespace {

// Keeps a tribe's list of mercenaries in step with its hit points, its capacity and the places in
// its formation. Gains create mercenaries that join through AddMercenary; losses pick victims in
// RemovePassiveMer, and RemoveMercenary takes an id off the list and closes the gap. Both of these
// can end in FallOrRestore, which brings down a tribe with nobody left. Mercenaries that were left
// behind wait in a second list until TickLeaveMerLogic takes them back.
constexpr int32_t ZOOM_BY_MER_COUNT = 2;
constexpr MyFactor RETURN_DISTANCE{2, 1}; // from the formation's edge, in world units

} // namespace

Obj_Mercenary* Obj_Tribe::FindMer(int32_t objId) {
    return ObjManager::Instance().Find<Obj_Mercenary>(objId);
}

// Rounds down, so a partly hurt mercenary does not count: 250 hit points at 100 each make 2.
// Without hit points per mercenary the answer is 0, which avoids a division by zero.
int32_t Obj_Tribe::GetCurHpMerCount() const {
    const int32_t merHp = m_objAttrLogic.MerHp();
    return merHp == 0 ? 0 : MyFactor(m_objAttrLogic.CurHp(), merHp).floorInt();
}

bool Obj_Tribe::IsRedMerMaxCount() const {
    const AttrValue count = GetAttrValue(AttrType::REDMERCOUNT);
    return count.Max() != -1 && count.Value() >= count.Max();
}

// Compares the count attribute, not the length of the id list. A maximum of -1, which stands for
// no limit, equals no real count, so such a band is not full.
bool Obj_Tribe::IsMercenaryFull() const {
    return m_objAttrLogic.MerCount() == m_objAttrLogic.TotalMerMaxCount();
}

int32_t Obj_Tribe::GetValidCalTargetMercenaryCount() const {
    int32_t count = 0;
    for (Obj_Mercenary* mercenary : TargetMercenaries(*this))
        count += mercenary != nullptr;
    return count;
}

void Obj_Tribe::GetValidCalTargetMercenaryIdList(std::vector<int32_t>& mercenaryIdList) const {
    mercenaryIdList.clear();
    for (Obj_Mercenary* mercenary : TargetMercenaries(*this))
        mercenaryIdList.push_back(mercenary->ObjID());
}

// Null for an empty band, and also when the first id no longer leads to an object.
Obj_Mercenary* Obj_Tribe::GetFirstMer() const {
    return m_MercenaryIDList.empty() ? nullptr : FindMer(m_MercenaryIDList.front());
}

// Only drops ids whose object is gone. Unlike RemoveMercenary, it neither lays out the places
// again nor checks whether the tribe falls.
void Obj_Tribe::RefreshMercenaryList() {
    std::erase_if(m_MercenaryIDList, [](int32_t objId) { return !FindMer(objId); });
}

// With a maximum of 10, adding 3 to 8 becomes 0, not 2, while adding 1 to 12 becomes -2.
void Obj_Tribe::ChangeCurRedMer(int32_t num, bool mainTip) {
    const AttrValue red = GetAttrValue(AttrType::REDMERCOUNT);
    // A gain past the maximum is refused as a whole; a count above it is brought down to it.
    if (red.Max() != -1 && red.Value() + num > red.Max())
        num = std::min(0, red.Max() - red.Value());
    // A change of 0 skips the attribute, the tip and the effect, but the interface event and the
    // camera update can still follow.
    ChangeMerCapacity(AttrType::REDMERCOUNT, num, num != 0, mainTip, GlobalConfig::TipRedMerIcon());
}

void Obj_Tribe::ChangeCurYellowMer(int32_t num, bool mainTip) {
    ChangeMerCapacity(AttrType::MERCOUNTMAX, num, true, mainTip, GlobalConfig::TipYellowMerIcon());
}

void Obj_Tribe::ChangeMerCapacity(AttrType type, int32_t num, bool isUpdated, bool mainTip,
                                  const std::string& tipIcon) {
    const AttrValue last = GetAttrValue(type);
    // A change that would take the value below zero is refused whole, not cut to fit. The camera
    // update at the end runs even then.
    if (last.IsValid() && last.Value() + num >= 0) {
        if (isUpdated) {
            AddAttrValue(type, num, AttrDataType::BASE, true);
            m_objAttrLogic.UpdateSpecialAttr(num, -1);
            // Read back after the change, so the tip names what the attribute really gained and
            // not what was asked for.
            const int32_t gain = GetAttrValue(type).Value() - last.Value();
            if (gain > 0 && mainTip && IsMainPlayer())
                CCEventDefine::ShowBattleEventTip.Dispatch(
                    {.Text = TextHelper::GetStrDicByID(TextId::ROOM_FOR_WARRIORS, gain), .Icon = tipIcon});
            if (num > 0)
                PlayEffect(GlobalConfig::TribeAddMerEffectId());
        }
        if (IsOwnOrFriend())
            CCEventDefine::UI_TribeMerMaxCountChange.Enqueue(m_ObjID);
    }
    if (IsMainPlayer())
        ChangeCameraZoomByMerCount();
}

void Obj_Tribe::ChangeCameraZoomByMerCount() {
    if (m_bIsFirstFrameTick && CombatManager::Instance().EnterCombatImpactId() != -1)
        return;
    // The row must match the tribe and this exact capacity. Without one the camera stays as it is,
    // and only the first match is used.
    const int32_t capacity = GetMaxMercenryCount();
    for (const auto& [key, rows] : TableManager::GetCameraTribeAttr()) {
        const Tab_CameraTribeAttr* row = rows[0];
        if (row->TribeId != m_BaseAttrID || row->MerCount != capacity)
            continue;
        QueueShow(Show::CameraDoZoom{{row->OffsetX, row->OffsetY, row->OffsetZ},
                                     static_cast<float>(GlobalConfig::CameraZoomSpeed()) * 0.001f,
                                     ZOOM_BY_MER_COUNT,
                                     false,
                                     row->LookAtZ});
        return;
    }
}

// Collects the kinds that have a row in the table, then creates the mercenaries one by one. With 3
// usable kinds, a count of 3 gives one of each, while a count of 4 draws all four at random.
void Obj_Tribe::AddPassiveMer(int32_t nCount, bool isAddTeam) {
    if (nCount <= 0 || !m_tribeBaseAttr)
        return;
    const Scratch<std::vector<int32_t>> rowIds;
    for (int32_t i = 0; i < m_tribeBaseAttr->GetMerDataIDCount(); ++i)
        if (const int32_t id = m_tribeBaseAttr->GetMerDataIDbyIndex(i);
            TableManager::GetObjMerBaseAttrByID(id, 0))
            rowIds->push_back(id);
    if (rowIds->empty())
        return;

    const int32_t rowCount = static_cast<int32_t>(rowIds->size());
    for (int32_t i = 0; i < nCount; ++i) {
        int32_t index = i; // as many as there are kinds: one of each
        if (nCount != rowCount)
            index = Singleton<SeedRandom>::GetInstance()->Range(0, rowCount);
        const MyFactor angle = Utils::CalculateHorizontalDegAngle(m_Forward, MyInt3::forward);
        CCEventDefine::CombatAddSupplementNum.Dispatch(m_Guid, 1);
        CombatUtil::CreateMercenary((*rowIds)[static_cast<size_t>(index)], m_Guid, m_ObjID, m_ForceType,
                                    angle, static_cast<int32_t>(m_MercenaryIDList.size()), isAddTeam);
    }
}

// Whoever loses the last mercenary falls, unless a buff restores some. Nothing saves an eliminated tribe.
void Obj_Tribe::FallOrRestore() {
    // RemovePassiveMer and RemoveMercenary can both get here for the same loss, so the test for
    // death keeps the tribe from dying twice.
    if (!m_MercenaryIDList.empty() || IsDie())
        return;
    // For an eliminated tribe the buff is not even asked.
    if (!m_bIsEliminated && m_objAttrLogic.IsBuffRestore())
        return;
    OnCorpse();
    OnDie();
}

// Takes a negative count, so -3 removes three. It works from a copy of the band because the list
// itself can change as mercenaries are taken out.
void Obj_Tribe::RemovePassiveMer(int32_t nCount, const HpChange& change) {
    // Those that a buff restores meanwhile are safe.
    const Scratch<std::vector<int32_t>> band(m_MercenaryIDList);
    // With nobody to take out, no removal would lead to this check, so it is made here.
    if (band->empty())
        FallOrRestore();
    int32_t remaining = -nCount;
    const auto takeOut = [&](int32_t objId) {
        // Tested against the current list: the caller's list may name strangers, and the copy may
        // still hold those taken out a moment ago. Skipped ids do not use up the count.
        Obj_Mercenary* mercenary = IsInBand(objId) ? FindMer(objId) : nullptr;
        if (!mercenary || mercenary->IsDie())
            return;
        TakeOutMer(*mercenary, change);
        --remaining;
    };
    // The mercenaries named by the caller go first, then the band from its end, so the latest to
    // join leave earliest. If 3 must go and only 1 named one is valid, 2 come from the band.
    for (size_t i = change.MerList.size(); i-- > 0 && remaining > 0;)
        takeOut(change.MerList[i]);
    for (size_t i = band->size(); i-- > 0 && remaining > 0;)
        takeOut((*band)[i]);
}

void Obj_Tribe::TakeOutMer(Obj_Mercenary& mercenary, const HpChange& change) {
    // Enchantment comes before leaving when both are set: the mercenary then changes sides instead
    // of staying put.
    if (change.IsByEnchanted)
        mercenary.ChangeOwnerTeam(change.KillerTribeObjId);
    else if (change.IsLeave)
        mercenary.StayPut();
    else
        mercenary.OnBeHit();
    const Obj_Tribe* killer = ObjManager::Instance().Find<Obj_Tribe>(change.KillerTribeObjId);
    // The other tribe gets credit for a mercenary won over or struck down, but not for one that
    // merely left.
    if (killer && (change.IsByEnchanted || !change.IsLeave))
        CCEventDefine::CombatAddEliminateMerNum.Dispatch(killer->Guid(), 1);
}

bool Obj_Tribe::IsInBand(int32_t objId) const {
    return std::find(m_MercenaryIDList.begin(), m_MercenaryIDList.end(), objId) != m_MercenaryIDList.end();
}

// Refuses a mercenary already in the band and one beyond the maximum; -1 means no limit.
bool Obj_Tribe::AddMercenary(int32_t objId) {
    const int32_t max = m_objAttrLogic.TotalMerMaxCount();
    if (IsInBand(objId) || (max != -1 && std::ssize(m_MercenaryIDList) >= max))
        return false;
    m_MercenaryIDList.push_back(objId);
    // Places can be laid out ahead of an arrival. With 6 places and a sixth mercenary they only
    // need handing out again; with 5 places the formation is worked out anew for 6.
    if (m_CurMersPosList.size() < m_MercenaryIDList.size())
        RefillPlaces(m_fMerRadius, static_cast<int32_t>(m_MercenaryIDList.size()));
    else
        DistributePosToReadyAbsorbedMers(); // its place was ready
    // Otherwise TickLeaveMerLogic would go on trying to bring back one that has already joined.
    std::erase(m_LeaveMercenaryIDList, objId);
    return true;
}

void Obj_Tribe::RemoveMercenary(int32_t objId, bool bIsNeedDistributePos, bool isLeave) {
    if (std::erase(m_MercenaryIDList, objId) == 0)
        return;
    if (isLeave)
        m_LeaveMercenaryIDList.push_back(objId);
    // Counts down from the places, not from the band, so a place prepared for someone still on the
    // way survives: 7 places for a band of 6 become 6 when one leaves.
    if (bIsNeedDistributePos)
        RefillPlaces(m_fMerRadius, static_cast<int32_t>(m_CurMersPosList.size()) - 1);
    FallOrRestore();
}

// Checks the places as well as the band, since places may already be laid out for newcomers. With
// a maximum of 10, a band of 8 with 10 places has no room.
bool Obj_Tribe::CanCreateMer() const {
    const int32_t max = m_objAttrLogic.TotalMerMaxCount();
    return max == -1 || (std::ssize(m_CurMersPosList) < max && std::ssize(m_MercenaryIDList) < max);
}

// Those left behind come back when their leader is near and has a place for them. Each brings its hit points.
void Obj_Tribe::TickLeaveMerLogic() {
    if (m_LeaveMercenaryIDList.empty())
        return;
    // Loops over a copy, because AddMercenary erases from this list when someone rejoins.
    for (int32_t objId : Scratch<std::vector<int32_t>>(m_LeaveMercenaryIDList)) {
        Obj_Mercenary* mercenary = FindMer(objId);
        if (!mercenary || mercenary->IsDie())
            continue;
        const MyFactor distance = Utils::GetHorizontalDistance(m_Position, mercenary->Position());
        // ReturnToTribe comes last, so it is only tried when the mercenary is near and there is
        // room. Hit points for one mercenary are added only if it succeeds. With a radius of 3,
        // near means within 5.
        if (distance <= m_fRadius + RETURN_DISTANCE && !IsMercenaryFull() &&
            mercenary->ReturnToTribe(m_ObjID))
            m_objAttrLogic.UpdateHp(m_objAttrLogic.CurHp() + m_objAttrLogic.MerHp(),
                                    {.IsByEnchanted = true, .IsLeave = true});
    }
}

// Expects the mercenaries in the walk to have their AI already.
void Obj_Tribe::TriggerMersCampsiteAI() {
    for (Obj_Mercenary* mercenary : MercenaryWalk(*this))
        mercenary->GetAIMercenary()->TriggerCampsiteAI();
}

void Obj_Tribe::TriggerMersAdjustAbsorbedAI() {
    for (Obj_Mercenary* mercenary : MercenaryWalk(*this))
        mercenary->GetAIMercenary()->TriggerAbsorbedAI();
}

} // namespace client
