/*
 * Counts down to the battle's opening and changes its rules as the events activate. The handlers
 * work through the combat manager and its logic, through interface events, or on the tribes and
 * mercenaries that the helpers below walk over. A birth has two parts: mercenaries get their birth
 * AI at once, and a timed callback later adjusts it and ends their owners' idling. Limits and drop
 * tags come as text in the event's row and are parsed before they are handed on.
 */
#include "battle/flow/events/rule_events.h"

#include "battle/ai/ai_logic_mercenary.h"
#include "battle/battle_host.h"
#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/modes/combat_logic_base.h"
#include "battle/flow/scene_logic_manager.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/random_pick.h"
#include "battle/skills/impact/impact_info.h"
#include "battle/world/obj_helper.h"
#include "battle/world/obj_range.h"
#include "config/tables/tab_copy_scene_event.h"
#include "config/text/text_helper.h"
#include "core/log_util.h"
#include "core/text.h"
#include "event/event_define.h"

namespace client {

namespace {

constexpr uint32_t ADJUST_DELAY = 1000;

// Those that are to join the battle in the next turn come first.
template <typename Function>
void ForEachTribe(const Function& function) {
    // Tribes made this turn are still in the pool of additions, and without this loop they would
    // miss the birth AI or the impact. The type is tested first because the static_cast checks
    // nothing itself.
    for (const auto& [id, obj] : ObjManager::Instance().AddObjPoolsDic())
        if (ObjHelper::IsObjTribeType(obj->GetObjType()) && obj->IsValid())
            function(*static_cast<Obj_Tribe*>(obj));
    for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
        function(*tribe);
}

template <typename Function>
void ForEachMercenary(const Function& function) {
    // Ids in a tribe's list that no longer lead to a mercenary are passed over.
    ForEachTribe([&](const Obj_Tribe& tribe) {
        for (int32_t id : tribe.MercenaryIDList())
            if (Obj_Mercenary* mercenary = ObjManager::Instance().Find<Obj_Mercenary>(id))
                function(*mercenary);
    });
}

void OnTriggerAdjustAbsorbedAI(std::span<const int32_t, TIME_EVENT_PARAMS>) {
    ForEachMercenary([](Obj_Mercenary& mercenary) {
        if (AILogic_Mercenary* ai = mercenary.GetAIMercenary())
            ai->TriggerAdjustAbsorbedAI();
        // Done even for a mercenary without AI. An owner of 5 mercenaries is set 5 times to the
        // same value, and a tribe without any is not reached.
        if (Obj_Tribe* owner = mercenary.GetOwnerTribeObj())
            owner->SetIsBirthIdle(false);
    });
}

} // namespace

void CombatStartEvent::ReadState(StateReader& reader) const {
    CombatEvent::ReadState(reader);
    reader.Read<CombatStartState>(*this);
}

void CombatStartEvent::OnEventTick(uint32_t uDeltaTimeMS) {
    CombatEvent::OnEventTick(uDeltaTimeMS);
    if (IsWaitingForCombat())
        return;
    const int32_t countDown = GetActivateCountDown();
    const int32_t second = countDown / 1000;
    // Compares whole seconds, so a tip goes out once per second however often the tick runs: from
    // 3000 to 2500 it shows 2, and from 2500 to 2100 nothing new.
    if (second != m_nCountDownTimeCache / 1000) {
        const std::string text = countDown >= 1000
                                     ? std::to_string(second)
                                     : std::string(Text::Trim(m_TabCopySceneEvent->StrParam, "\""));
        // Only the closing text, shown when less than a second is left, gets a closing time from
        // the row. The numbers before it pass 0.
        const float closeTime = second == 0 ? m_TabCopySceneEvent->GetParambyIndex(1) : 0;
        // With an IntParam(0) of 3, the tips for 3, 2 and 1 and the closing text are special.
        CCEventDefine::ShowCombatOpenTip.Dispatch(
            {.Text = text, .CloseTime = closeTime, .IsSpecial = second <= IntParam(0)});
    }
    m_nCountDownTimeCache = countDown;
}

void CombatStartEvent::OnEventActivate() {
    CombatEvent::OnEventActivate();
    if (CombatLogic_Base* logic = CombatManager::Instance().CombatLogic()) {
        // Handed over before OnCombatOpen, so that the start time is in place when the opening
        // runs.
        logic->SetCombatStartCDTime(m_nStartTime);
        logic->OnCombatOpen();
    }
}

void EnableOperateEvent::OnEventActivate() {
    CombatEvent::OnEventActivate();
    if (CombatLogic_Base* logic = CombatManager::Instance().CombatLogic()) {
        logic->OnCombatOperate();
        // Without a combat logic the manager's flag stays as it was.
        CombatManager::Instance().SetIsEnableOperate(true);
    }
}

void CombatBirthEvent::OnEventActivate() {
    CombatEvent::OnEventActivate();
    // Without a combat logic there is neither a birth AI nor the later adjustment.
    if (!CombatManager::Instance().CombatLogic())
        return;
    ForEachMercenary([](Obj_Mercenary& mercenary) {
        if (AILogic_Mercenary* ai = mercenary.GetAIMercenary())
            ai->TriggerTribeBirthAI();
    });
    // The second part is queued rather than run here, which leaves the birth AI time to work
    // before it is adjusted.
    SceneLogicManager::Instance().PushEvent(ADJUST_DELAY, 1, -1,
                                            TimeEventAction<int32_t>::Of<&OnTriggerAdjustAbsorbedAI>());
}

void AIAddImpcatEvent::OnEventActivate() {
    CombatEvent::OnEventActivate();
    // The fraction is cut off, so 12.7 would give impact 12. A value of -1 means that the row has
    // no impact.
    const int32_t impactId = PortableMath::TruncateToInt(m_TabCopySceneEvent->GetParambyIndex(0));
    if (impactId == -1)
        return;
    const ImpactInfo info = ImpactInfo::Create(impactId, nullptr, -1, -1, 0, true);
    ForEachTribe([&](Obj_Tribe& tribe) {
        if (tribe.IsAI())
            tribe.ReceiveImpact(info, true);
    });
}

void UpdateSceneItemLimitEvent::OnEventActivate() {
    CombatEvent::OnEventActivate();
    OrderedMap<int32_t, int32_t> limits;
    // Commas part the pairs and colons part key and value: 7:30,8:40 gives 30 for item 7 and 40
    // for item 8.
    TextHelper::LoadIntDictStr(m_TabCopySceneEvent->StrParam, ',', ':', limits);
    CombatUtil::UpdateSceneItemLimits(limits);
}

void UpdateDropTagEvent::OnEventActivate() {
    CombatEvent::OnEventActivate();
    OrderedMap<int32_t, int32_t> dropListIds;
    // The same text form as for the item limits, here with drop lists as the values.
    TextHelper::LoadIntDictStr(m_TabCopySceneEvent->StrParam, ',', ':', dropListIds);
    CombatManager::Instance().UpdateDropTag(dropListIds);
}

void SortPlayerRankEvent::OnEventActivate() {
    CombatEvent::OnEventActivate();
    std::vector<TeamType> strongest;
    int32_t highestLevel = 0;
    for (const TeamCombatData* team :
         CombatManager::Instance().PlayerCombatDataContainer().TeamCombatDataList()) {
        // The first team gets in whatever its level, and a higher level throws out those before
        // it. Levels 5, 8, 8 and 3 leave the second and third team.
        if (strongest.empty() || team->TotalLevel > highestLevel) {
            strongest.clear();
            highestLevel = team->TotalLevel;
        }
        if (team->TotalLevel == highestLevel)
            strongest.push_back(team->TeamType);
    }
    // An empty list must not reach DrawIndex, which needs something to choose from. Among equals
    // the draw decides.
    if (strongest.empty())
        LogUtil::ErrorLog("init player list error list is null or empty");
    else
        CCEventDefine::UI_ShowPlayerRankList.Enqueue(strongest[DrawIndex(strongest.size())]);
}

} // namespace client
