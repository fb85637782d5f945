/*
 * Keeps count of the items a tribe holds and passes each change on to events and UI. AddSceneItem
 * looks up the item row and sends the change to Lose or Gain, and both end in AddSceneItemNumById,
 * which alone writes the two tallies: pieces by item id and worth by type. Gain first settles how
 * much is accepted, from the sunshine bonus and the meat limit. The meat queries read the worth by
 * type.
 */
#include "battle/objects/tribe/pick_item_logic.h"

#include "battle/objects/tribe/obj_tribe.h"
#include "config/tables/tab_obj_scene_item_base_attr.h"
#include "config/tables/table_manager.h"
#include "event/event_define.h"

#include <algorithm>

namespace client {

// The cast is unchecked, so the owner must really be an Obj_Tribe.
void PickItemLogic::Init(Obj_Character* owner) {
    m_OwnerTribe = static_cast<Obj_Tribe*>(owner); // nobody else picks up
}

void PickItemLogic::ReadState(StateReader& reader) const {
    reader.Read<PickItemState>(*this);
}

void PickItemLogic::AddSceneItem(int32_t nResId, int32_t nChangeNum, ChangeSceneItemSource source) {
    const Tab_ObjSceneItemBaseAttr* row = TableManager::GetObjSceneItemBaseAttrByID(nResId, 0);
    if (!row || !m_OwnerTribe)
        return;
    // A change of 0 goes to Lose as well, so Gain can count on at least 1.
    if (nChangeNum < 1)
        Lose(*row, nChangeNum, source);
    else
        Gain(*row, nChangeNum, source);
}

// nChangeNum is 0 or below here and is negated for the events: -3 is reported as 3.
void PickItemLogic::Lose(const Tab_ObjSceneItemBaseAttr& row, int32_t nChangeNum,
                         ChangeSceneItemSource source) {
    const Obj_Tribe& owner = *m_OwnerTribe;
    if (owner.IsMainPlayer())
        CCEventDefine::UI_MainPlayerSubRes.Enqueue({.ObjId = owner.ObjID(),
                                                    .ItemId = row.Id,
                                                    .Asked = -nChangeNum,
                                                    .Changed = -nChangeNum,
                                                    .Source = source});
    // The tallies change before the event is built, so that CurCoinNum() is read after a coin loss
    // has been set.
    AddSceneItemNumById(row, nChangeNum);
    CCEventDefine::CombatSubSceneItem.Dispatch({.Guid = owner.Guid(),
                                                .ItemId = row.Id,
                                                .Number = -nChangeNum,
                                                .Source = source,
                                                .CoinNum = owner.CurCoinNum()});
}

void PickItemLogic::Gain(const Tab_ObjSceneItemBaseAttr& row, int32_t nChangeNum,
                         ChangeSceneItemSource source) {
    Obj_Tribe& owner = *m_OwnerTribe;
    // The bonus comes before the limit, so it cannot lift the tribe above what it may carry.
    if (source == ChangeSceneItemSource::Sunshine)
        nChangeNum = WithSunshineBonus(nChangeNum);
    int32_t accepted = nChangeNum;
    const int32_t limit = GetMeatLimit();
    // With a limit of 10 and 8 held, a gain of 5 is cut to 2. With 12 held the room would be -2,
    // and the inner max makes it 0. A limit below 1 means that all is accepted.
    if (limit >= 1 && row.ResType == static_cast<int32_t>(SceneItemResType::TYPE_MEAT)) // he may have more
        accepted = std::min(nChangeNum, std::max(limit - GetSceneItemNumById(row.Id), 0));
    // Sent before the early return, so the UI also hears of a gain of which nothing was accepted.
    if (owner.IsMainPlayer())
        CCEventDefine::UI_MainPlayerAddRes.Enqueue({.ObjId = owner.ObjID(),
                                                    .ItemId = row.Id,
                                                    .Asked = nChangeNum,
                                                    .Changed = accepted,
                                                    .Source = source});
    if (accepted < 1)
        return;

    // The impact is given once for each accepted piece; an id of 0 or below means none.
    for (int32_t i = 0; i < accepted && row.GetImpactId > 0; ++i)
        owner.ReceiveOwnImpact(row.GetImpactId);
    // An impact runs other battle code, so this object's validity is checked again before its
    // tallies are touched.
    if (!IsValid())
        return;
    AddSceneItemNumById(row, accepted);
    CCEventDefine::CombatAddSceneItem.Dispatch({.Guid = owner.Guid(),
                                                .ItemId = row.Id,
                                                .Number = accepted,
                                                .Source = source,
                                                .CoinNum = owner.CurCoinNum()});
}

int32_t PickItemLogic::WithSunshineBonus(int32_t nChangeNum) const {
    const MyFactor bonus = m_OwnerTribe->GetAttrValue(AttrType::SUNMEATADDPERCENT).FactorValue();
    // A bonus of 0.5 turns 4 into 6. Zero or a negative bonus leaves the number as it is.
    return bonus > 0 ? nChangeNum * (bonus + 1) : nChangeNum;
}

// Takes gains and losses alike and holds both tallies at 0 or above. Three pieces with a ResValue
// of 5 add 3 to the count and 15 to the amount; losing 5 of 2 pieces leaves 0.
void PickItemLogic::AddSceneItemNumById(const Tab_ObjSceneItemBaseAttr& row, int32_t nChangeNum) {
    int32_t& count = m_SceneItemIdNumDict[row.Id];
    count = std::max(0, count + nChangeNum);
    const auto type = static_cast<SceneItemResType>(row.ResType);
    const int32_t change = nChangeNum * row.ResValue;
    int32_t& amount = m_SceneItemTypeNumDict[type];
    amount = std::max(0, amount + change);
    // The tribe keeps its own coin number, which must follow the tally here. It gets the clamped
    // total, not the change.
    if (type == SceneItemResType::TYPE_COIN && change != 0)
        m_OwnerTribe->SetCurCoinNum(amount);
    if (m_OwnerTribe->IsMainPlayer()) {
        Singleton<AsyncShowCenter>::GetInstance()->EnqueueC2LEventAction(
            CLEventDefine::UI_BattleEvent_ResourceChange);
        CCEventDefine::UI_BattleEvent_ResourceChange.Enqueue();
    }
}

int32_t PickItemLogic::GetSceneItemNumById(int32_t nResId) const {
    const int32_t* count = m_SceneItemIdNumDict.Find(nResId);
    return count ? *count : 0;
}

// Gives the worth of a type, which differs from the number of pieces when ResValue is not 1.
int32_t PickItemLogic::GetResNumByBype(SceneItemResType resType) const {
    const int32_t* amount = m_SceneItemTypeNumDict.Find(resType);
    return amount ? *amount : 0;
}

int32_t PickItemLogic::GetMeatLimit() const {
    return m_OwnerTribe ? m_OwnerTribe->ObjAttrLogic()->MeatLimit() : 0;
}

bool PickItemLogic::IsMeatFull() const {
    const int32_t limit = GetMeatLimit();
    // Without a limit the tribe is not full, however much it holds.
    return limit >= 1 && GetResNumByBype(SceneItemResType::TYPE_MEAT) >= limit;
}

float PickItemLogic::GetHungerPercent() const {
    const int32_t limit = GetMeatLimit();
    // Meat worth 3 with a limit of 4 gives 0.75. The test for a limit below 1 also keeps 0 out of
    // the divisor.
    return limit < 1 ? 1.0f : MyFactor(GetResNumByBype(SceneItemResType::TYPE_MEAT), limit).single();
}

} // namespace client
