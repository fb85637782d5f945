// What an impact tells its script, and the events that the script asks for.
#include "battle/objects/obj_character.h"
#include "battle/skills/impact/impact_action.h"
#include "event/event_define.h"

namespace client {

void ImpactAction::OnImpactKillMercenary() {
    Tell(CLEventDefine::Impact_OnImpactKillMercenary);
}

void ImpactAction::OnImpactInGrass() {
    Tell(CLEventDefine::Impact_OnImpactInGrass);
}

void ImpactAction::OnImpactOutGrass() {
    Tell(CLEventDefine::Impact_OnImpactOutGrass);
}

void ImpactAction::OnImpactInPoison() {
    Tell(CLEventDefine::Impact_OnImpactInPoison);
}

void ImpactAction::OnImpactOutPoison() {
    Tell(CLEventDefine::Impact_OnImpactOutPoison);
}

void ImpactAction::OnImpactInResArea(int32_t nResAreaType) {
    Tell(CLEventDefine::Impact_OnImpactInResArea, nResAreaType);
}

void ImpactAction::OnImpactOutResArea(int32_t nResAreaType) {
    Tell(CLEventDefine::Impact_OnImpactOutResArea, nResAreaType);
}

void ImpactAction::OnImpactMoveStart() {
    Tell(CLEventDefine::Impact_OnImpactMoveStart);
}

void ImpactAction::OnImpactMoveStop() {
    Tell(CLEventDefine::Impact_OnImpactMoveStop);
}

void ImpactAction::OnImpactKillTribe() {
    Tell(CLEventDefine::Impact_OnImpactKillTribe);
}

void ImpactAction::OnImpactDamage(int32_t merNum) {
    Tell(CLEventDefine::Impact_OnImpactDamage, merNum);
}

void ImpactAction::OnImpactAttrChange(AttrType attrId, int32_t changeValue) {
    Tell(CLEventDefine::Impact_OnImpactAttrChange, static_cast<int32_t>(attrId), changeValue);
}

// The sum grows until ClearHitEnemyCount: hits of 2 and then 3 are told as 2 and 5. It is updated
// before the call, so a script that clears it while handling the event starts from 0 again.
void ImpactAction::OnImpactHitEnemy(int32_t hitCount) {
    m_nHitEnemyCount += hitCount;
    Tell(CLEventDefine::Impact_OnImpactHitEnemy, m_nHitEnemyCount);
}

void ImpactAction::OnImpactHitedByEnemy(int32_t hitedCount) {
    m_nHitedByEnemyCount += hitedCount;
    Tell(CLEventDefine::Impact_OnImpactHitedByEnemy, m_nHitedByEnemyCount);
}

void ImpactAction::OnImpactHitEachEnemy(int32_t tribeId) {
    Tell(CLEventDefine::Impact_OnImpactHitEachEnemy, tribeId);
}

void ImpactAction::OnCurImpactGetDamageByEnemy(int32_t merNum) {
    Tell(CLEventDefine::Impact_OnCurImpactGetDamageByEnemy, merNum);
}

// A name that was removed stays known, so it can't be registered again.
void ImpactAction::RegisterEvent(const std::string& eventName) {
    if (m_EventDict.Contains(eventName))
        return;
    // The handler keeps the address of this entry, so the entry must stay in place until the
    // handler is removed.
    ImpactEventData& data = m_EventDict[eventName];
    data.m_Impact = this;
    data.m_Name = eventName;
    Singleton<GameEventManager>::GetInstance()->RegisterEventHandler(
        eventName, EventHandler::Of<&ImpactEventData::OnEventCallBack>(&data));
    // Told last, so that the script can set the target type and the valid flag of the new entry in
    // this call. Until a type is set the target is -1.
    Tell(CLEventDefine::Impact_OnInitEvent, eventName);
}

void ImpactAction::RemoveEvent(const std::string& eventName) {
    // Built from the same function and the same entry as at registration, so that it names the
    // same handler.
    if (ImpactEventData* data = m_EventDict.Find(eventName))
        Singleton<GameEventManager>::GetInstance()->RemoveEventHandler(
            eventName, EventHandler::Of<&ImpactEventData::OnEventCallBack>(data));
}

void ImpactAction::ClearAllEvent() {
    // RemoveEvent leaves the entries in the dictionary, which keeps this walk valid. Clearing must
    // wait until all handlers are gone, since they point to the entries.
    for (const auto& [eventName, data] : m_EventDict)
        RemoveEvent(eventName);
    m_EventDict.Clear();
}

void ImpactAction::SetEventTargetType(const std::string& eventName, ImpactEventTargetType type) {
    if (ImpactEventData* data = m_EventDict.Find(eventName))
        data->m_Type = type;
}

void ImpactAction::SetEventValid(const std::string& eventName, bool bValid) {
    if (ImpactEventData* data = m_EventDict.Find(eventName))
        data->m_Valid = bValid;
}

int32_t ImpactAction::GetEventTargetObjId(const std::string& eventName) const {
    const ImpactEventData* data = m_EventDict.Find(eventName);
    // An unknown name counts as INVALID. The ids are read at the time of the event, so after
    // UpdateImpactInfo the events of the new exerter count.
    switch (data ? data->m_Type : ImpactEventTargetType::INVALID) {
    case ImpactEventTargetType::OWNER_OBJ:
        return Owner() ? Owner()->ObjID() : -1;
    case ImpactEventTargetType::EXERT_OBJ:
        return m_ImpactInfo.ExertObjId;
    case ImpactEventTargetType::EXERT_OWNER_OBJ:
        return m_ImpactInfo.ExertObjOwnerId;
    default:
        return -1;
    }
}

// The event's first argument says whom it is about.
void ImpactEventData::OnEventCallBack(Args paramArr) {
    // With OWNER_OBJ and an owner whose id is 7, an event that starts with 7 goes on and one that
    // starts with 8 is dropped.
    if (paramArr.empty() || m_Impact->GetEventTargetObjId(m_Name) != paramArr.Get<int32_t>(0))
        return;
    // Lowered before the script hears of the event, so that a SetEventValid from within that call
    // stands.
    m_Valid = false;
    m_Impact->SendEventTolua(CLEventDefine::Impact_OnEventAction, m_Name, paramArr);
}

// The script gets the second and the third argument, where there are any.
void ImpactAction::SendEventTolua(std::string_view name, const std::string& eventName, Args paramArr) {
    // The name passed in may belong to an entry that ClearAllEvent destroys while the script runs,
    // hence the copy.
    const std::string kept = eventName; // the script may end this impact
    // The first argument has served to find the target and is left out, as is anything after the
    // third: of five arguments the script gets those at 1 and 2. An empty list tells it nothing.
    if (paramArr.size() >= 3)
        Tell(name, kept, paramArr[1], paramArr[2]);
    else if (paramArr.size() == 2)
        Tell(name, kept, paramArr[1]);
    else if (paramArr.size() == 1)
        Tell(name, kept);
}

} // namespace client
