// What an altar takes from a tribe and what it gives.
#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/drop_manager.h"
#include "battle/objects/creation/creation.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/objects/tribe/pick_item_logic.h"
#include "battle/objects/tribe/talent_logic.h"
#include "battle/skills/impact/impact_logic.h"
#include "battle/world/obj_helper.h"
#include "battle/world/scene_objects/obj_altar.h"
#include "config/rows/impact_id.h"
#include "config/rows/text_id.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_altar_drop_data.h"
#include "config/tables/tab_impact.h"
#include "config/tables/table_manager.h"
#include "config/text/text_helper.h"
#include "core/log_util.h"
#include "event/event_define.h"

namespace client {

namespace {

// Any type but ART_GOLD_HEART counts as red, so callers deal with ART_RES first.
AttrType HeartsOf(AltarRequireType type) {
    return type == AltarRequireType::ART_GOLD_HEART ? AttrType::MERCOUNTMAX : AttrType::REDMERCOUNT;
}

// Never its last mercenary.
bool CanGiveMers(const Obj_Tribe& tribe, AltarRequireType type, int32_t count) {
    const AttrValue hearts = tribe.GetAttrValue(HeartsOf(type));
    // With 3 mercenaries a price of 2 can be paid and a price of 3 can't, however many hearts
    // there are. An invalid attribute counts as 0 hearts.
    return tribe.GetCurHpMerCount() > count && (hearts.IsValid() ? hearts.Value() : 0) >= count;
}

} // namespace

// The price is the row's base count plus an extra, chosen by comparing one of the tribe's limits
// with the sorted thresholds.
int32_t Obj_Altar::GetRequireCount(const Obj_Tribe* tribe) const {
    if (!m_DropData)
        return 0;
    const int32_t count = m_DropData->RequireCount;
    // A negative first threshold switches the extras off, as does an empty list or a missing
    // tribe.
    if (!tribe || m_RequireAddData.empty() || m_RequireAddData.front().first < 0)
        return count;
    const int32_t reference =
        m_DropData->RequireAddType == static_cast<int32_t>(AltarRequreAddType::ARAT_MEAT_MAX_COUNT)
            ? tribe->ObjAttrLogic()->MeatLimit()
            : tribe->ObjAttrLogic()->TotalMerMaxCount();
    if (reference < m_RequireAddData.front().first)
        return count;
    // The first threshold that isn't below the reference decides. With steps 10:1 and 20:2, a
    // reference of 5 has already returned the bare count, 10 adds 1, and 15 adds 2.
    for (const auto& [threshold, extra] : m_RequireAddData)
        if (threshold >= reference)
            return count + extra;
    // Above the highest threshold its extra still holds: with the same steps, 25 adds 2.
    return count + m_RequireAddData.back().second;
}

bool Obj_Altar::CheckCanOpen(const Obj_Tribe* tribe, bool& isHave, bool& isOverLimit) const {
    if (!tribe || !m_DropData)
        return false;
    // -1 means that no buff rules the offer out. This test comes first, so a tribe that has the
    // buff is told so even if it is also at a limit.
    if (m_DropData->MutexBuffId != -1 && CombatUtil::HasAllOf(*tribe, m_DropData->MutexBuffId)) {
        isHave = true;
        return false;
    }
    const PickItemLogic* items = tribe->ObjPickItemLogic();
    // Each limit counts only if the row asks for it, and a tribe without pick-up logic can't be
    // full of meat.
    if ((m_DropData->CheckRedMerMaxCount && tribe->IsRedMerMaxCount()) ||
        (m_DropData->CheckMeatMaxCount && items && items->IsMeatFull())) {
        isOverLimit = true;
        return false;
    }
    const int32_t count = GetRequireCount(tribe);
    // A kind of payment that isn't listed here can't be opened by anybody.
    switch (const auto type = static_cast<AltarRequireType>(m_DropData->RequireType)) {
    case AltarRequireType::ART_RES:
        return CombatManager::Instance().PlayerCombatDataContainer().GetPlayerSceneItemNum(
                   tribe->Guid(), m_DropData->RequireResType) >= count;
    case AltarRequireType::ART_GOLD_HEART:
    case AltarRequireType::ART_RED_HEART:
        return CanGiveMers(*tribe, type, count);
    default:
        return false;
    }
}

void Obj_Altar::OnOpened(Obj_Tribe& tribe) {
    // Progress and effect end before anything is handed over. The rest begins even if the payment
    // fails and the tribe gets nothing.
    ResetProgress();
    CloseDropDataEffect();
    DropItemToTribe(tribe);
    m_bIsInCD = true;
    // The count starts from 0 so that the whole RefreshCD has to pass again.
    m_nCurCD = 0;
}

void Obj_Altar::DropItemToTribe(Obj_Tribe& tribe) {
    // Payment comes first: if it fails, nothing is given and the opening isn't counted.
    if (!CutTribeRequire(tribe)) {
        LogUtil::ErrorLog("祭坛{0}从玩家{1}上扣取献祭需求失败!", m_ObjID, tribe.ObjID());
        LogUtil::ErrorLog("祭坛进入CD但是给玩家加buff失败 DIR_FAILD_CUT_REQUIRE_FAILD");
        return;
    }
    OrderedMap<int32_t, int32_t> items;
    std::vector<int32_t> buffs;
    const int32_t total = CreateHeapItems(items, buffs);
    tribe.ChangeSceneItemResNum(items, ChangeSceneItemSource::Altar);
    // Buffs aren't part of the total, so both must be missing before the main player is told that
    // nothing was inside.
    if (total == 0 && buffs.empty() && ObjHelper::IsObjMainPlayer(tribe.GetObjType()))
        CCEventDefine::UI_OpenEmptyHeap.Enqueue(TextHelper::GetStrDicByID(TextId::NOTHING_INSIDE));
    for (int32_t impactId : buffs)
        CombatUtil::GiveBuff(tribe, impactId);
    CCEventDefine::CombatAddAltarCount.Dispatch(tribe.Guid());
}

// Checks the means again right before taking them, so it takes the full price or nothing.
bool Obj_Altar::CutTribeRequire(Obj_Tribe& tribe) {
    if (!m_DropData)
        return false;
    // Worked out once, before anything is taken, so the amount that is cut and the amount that is
    // reported agree.
    const int32_t count = GetRequireCount(&tribe);
    const auto type = static_cast<AltarRequireType>(m_DropData->RequireType);
    if (type == AltarRequireType::ART_RES) {
        const int32_t itemId = m_DropData->RequireResType;
        if (tribe.GetSceneItemResNumById(itemId) < count)
            return false;
        tribe.ChangeSceneItemResNum(itemId, -count, ChangeSceneItemSource::Altar);
        CCEventDefine::CombatAddAltarCutResData.Dispatch(
            {.Guid = tribe.Guid(), .Id = itemId, .Number = count});
        return true;
    }
    if (!CanGiveMers(tribe, type, count))
        return false;
    if (type == AltarRequireType::ART_GOLD_HEART) {
        tribe.ChangeCurYellowMer(-count, true);
        CCEventDefine::CombatAddAltarCutYellowMer.Dispatch(tribe.Guid(), count);
    } else {
        tribe.ChangeCurRedMer(-count, true);
        CCEventDefine::CombatAddAltarCutRedMer.Dispatch(tribe.Guid(), count);
    }
    return true;
}

// Needs an offer, which a successful CutTribeRequire guarantees. The total counts resources only,
// and results of other types are skipped.
int32_t Obj_Altar::CreateHeapItems(OrderedMap<int32_t, int32_t>& items, std::vector<int32_t>& buffs) const {
    int32_t total = 0;
    for (const DropResult& result :
         DropManager::Instance().GetDropResultByDropListId(m_DropData->DropListId)) {
        if (result.resultType == static_cast<int32_t>(DropItemType::DIT_RESOURCE)) {
            // Results with the same id are merged: 2 and 3 of one item become a single entry of 5.
            items[result.resultId] += result.resultNum;
            total += result.resultNum;
        } else if (result.resultType == static_cast<int32_t>(DropItemType::SIT_IMPACT)) {
            buffs.push_back(result.resultId);
        }
    }
    return total;
}

} // namespace client
