/*
 * Answers questions about the running battle, so that callers needn't know its mode. Most answers
 * are passed on from CombatManager or its CombatLogic, and nothing is stored here. The logic can
 * be null, so each use tests it first and falls back on a neutral value such as false, 0 or -1.
 * What only coin battles have goes through GetCoinCombatLogic, which is null in the other modes,
 * and the progress functions build on that.
 */
#include "battle/flow/combat_util.h"

#include "battle/battle_host.h"
#include "battle/books/combat_data_container.h"
#include "battle/books/tribe_choose_data_container.h"
#include "battle/flow/modes/combat_logic_coin.h"
#include "battle/flow/scene_points.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/random_pick.h"
#include "battle/world/obj_range.h"
#include "config/tables/tab_campsite_res_consume.h"
#include "config/tables/tab_copy_scene_event.h"
#include "core/math/utils_geometry.h"

#include <algorithm>

namespace client::CombatUtil {

namespace {

// Const on purpose of reading: whatever changes the manager, like SetIsNeedOnLine, has to go
// through Instance() itself.
const CombatManager& Battle() {
    return CombatManager::Instance();
}

} // namespace

BattleType GetCurChooseBattle() {
    return Battle().CurrentChooseBattle();
}

// Reads the same value as GetCurChooseBattle, so the two can't differ.
BattleType GetCurBattleType() {
    return Battle().CurrentChooseBattle();
}

int32_t GetCurBattleCopySceneId() {
    return Battle().CurBattleCopySceneId();
}

bool IsNeedOnLine() {
    return Battle().IsNeedOnLine();
}

// A battle that needs the network but is run locally doesn't count as shared.
bool IsShared() {
    return Battle().IsNeedOnLine() && !Battle().IsLocalBattle();
}

void SetIsNeedOnLine(bool isNeeded) {
    CombatManager::Instance().SetIsNeedOnLine(isNeeded);
}

bool IsCurrentModePK() {
    return Battle().IsMeleeCombat();
}

std::string GetVoiceRoomName() {
    return "voice_room_" + std::to_string(Battle().RoomId());
}

void CountBattleOver(int32_t rank, BattleType battleType, uint32_t battleTime) {
    BattleHost::Instance().CountBattleOver(rank, static_cast<int32_t>(battleType), battleTime);
}

bool IsStatusEnter() {
    return Battle().CombatLogic() && Battle().CombatLogic()->IsStatusEnter();
}

bool IsStatusOpen() {
    return Battle().CombatLogic() && Battle().CombatLogic()->IsStatusOpen();
}

bool IsStatusEnd() {
    return Battle().CombatLogic() && Battle().CombatLogic()->IsStatusEnd();
}

bool IsCanOperate() {
    return Battle().CombatLogic() && Battle().CombatLogic()->IsCanOperate();
}

int32_t GetCombatEndCDTime() {
    return Battle().CombatLogic() ? Battle().CombatLogic()->CombatEndCDTime() : -1;
}

int32_t GetCurPlayerCount() {
    return Battle().PlayerCombatDataContainer().GetTribeCount();
}

int32_t GetCurNpcCount() {
    return Battle().PlayerCombatDataContainer().GetNpcCount();
}

MyInt3 GetMainPlayerBornPos() {
    return Battle().GetTribeChooseDataContainer().MainPlayerBornPos();
}

// Without a logic the id is -1. If the table has no row for the id, the result is MyInt3::zero,
// which a caller can't tell from a real point at the origin.
MyInt3 GetRandomRevivePos() {
    const int32_t pointId = Battle().CombatLogic() ? Battle().CombatLogic()->GetRandomRevivePointId() : -1;
    const Tab_CopyScenePoint* point = TableManager::GetCopyScenePointByID(pointId, 0);
    return point ? ScenePoints::PositionOf(*point) : MyInt3::zero;
}

// -1 fills the empty slots of m_PointSubType, so it is refused first; otherwise it would match
// nearly any point with a free slot.
bool CheckPointSubType(int32_t subType, const Tab_CopyScenePoint* point) {
    return point && subType != -1 &&
           std::find(std::begin(point->m_PointSubType), std::end(point->m_PointSubType), subType) !=
               std::end(point->m_PointSubType);
}

// In a battle without a safe area, any point that isn't null passes.
bool CheckPointInSafeArea(const Tab_CopyScenePoint* point) {
    return point && CheckInCurSafeArea(ScenePoints::PositionOf(*point), MyFactor::zero);
}

int32_t RandomSafeAreaPointId(const Tab_CopySceneEvent* event) {
    if (!event)
        return -1;
    std::vector<int32_t> ids;
    for (const Tab_CopyScenePoint* point : ScenePoints(event->ActivatePointType, event->PointSubType))
        ids.push_back(point->Id);
    // The empty list is caught before DrawIndex, which would otherwise have to draw from a range
    // of 0.
    return ids.empty() ? -1 : ids[DrawIndex(ids.size())];
}

bool HasRefuge() {
    return ObjManager::Instance().GetObjCount(ObjType::OBJ_REFUGE) > 0;
}

// Without a logic nothing is over the limit, although GetSceneItemRemainCount then says 0. Neither
// answer can be derived from the other in that case.
bool IsSceneItemOverLimit(int32_t itemId, int32_t addCount) {
    return Battle().CombatLogic() && Battle().CombatLogic()->IsSceneItemOverLimit(itemId, addCount);
}

int32_t GetSceneItemRemainCount(int32_t itemId) {
    return Battle().CombatLogic() ? Battle().CombatLogic()->GetSceneItemRemainCount(itemId) : 0;
}

void UpdateSceneItemLimits(const OrderedMap<int32_t, int32_t>& limits) {
    if (Battle().CombatLogic())
        Battle().CombatLogic()->UpdateSceneItemLimits(limits);
}

// Finds both rows in one walk, whatever their order. `result` and `max` must come in as null,
// because they are compared with and not reset here. With Upper values of 10, 20 and 30, a value
// of 10 gives 20 as the next step, and a value of 30 leaves `result` null; `max` is 30 both times.
void GetCampsiteConsumeByType(int32_t type, int32_t value, const Tab_CampsiteResConsume*& result,
                              const Tab_CampsiteResConsume*& max) {
    for (const auto& [id, rows] : TableManager::GetCampsiteResConsume()) {
        const Tab_CampsiteResConsume* row = rows[0];
        if (row->Type != type)
            continue;
        if (value < row->Upper && (!result || row->Upper < result->Upper))
            result = row;
        if (!max || row->Upper > max->Upper)
            max = row;
    }
}

// The kind is checked before the static_cast, which wouldn't notice a logic of another type.
CombatLogic_Coin* GetCoinCombatLogic() {
    CombatLogic_Base* logic = Battle().CombatLogic();
    return logic && logic->Kind() == BattleType::COIN ? static_cast<CombatLogic_Coin*>(logic) : nullptr;
}

int32_t GetTotalGold() {
    int32_t sum = 0;
    for (const Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
        if (!tribe->IsDie())
            sum += tribe->CurCoinNum();
    return sum;
}

int32_t GetCurBattleWinCoinCount() {
    const CombatLogic_Coin* logic = GetCoinCombatLogic();
    return logic ? logic->CombatEndCoinNum() : 0;
}

// Outside coin battles this is -1, whereas the win count is 0; compare each with its own neutral
// value.
int32_t GetCurBattleTipCoinCount() {
    const CombatLogic_Coin* logic = GetCoinCombatLogic();
    return logic ? logic->CombatTipCoinNum() : -1;
}

bool CanCurBattleShowCoinProgress() {
    return GetCurBattleWinCoinCount() > 0;
}

// With 200 coins to win, a highest count of 50 gives 0.25, and 300 is cut to 200 and gives 1.
float CurBattleCoinProgressValue() {
    const int32_t winCount = GetCurBattleWinCoinCount();
    // Covers the battles without coins, too, and keeps the division below from a divisor of 0.
    if (winCount <= 0)
        return 0;
    const int32_t highest = Battle().PlayerCombatDataContainer().GetHighestCoinCount();
    return static_cast<float>(std::min(highest, winCount)) / static_cast<float>(winCount);
}

// Takes whoever has the most coins at the moment, without asking whether the win count is reached.
// The object id is turned into the tribe's BaseAttrID, or -1 if there is no such tribe.
int32_t CurBattleWinnerTribeId() {
    const Obj_Tribe* tribe = ObjManager::Instance().Find<Obj_Tribe>(
        Battle().PlayerCombatDataContainer().GetHighestCoinPlayerObjID());
    return tribe ? tribe->BaseAttrID() : -1;
}

} // namespace client::CombatUtil
