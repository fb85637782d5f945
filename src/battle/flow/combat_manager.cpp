/*
 * Takes a battle from its choice to its clean-up. Choosing copies the battle's row into the
 * settings, PreStartCombat builds the rules and events from them, and Tick drives both until
 * StopCombat takes them down. The rules and the event pool exist only in between, so the calls
 * passed on to them check first and otherwise do nothing or give a neutral answer.
 */
#include "battle/flow/combat_manager.h"

#include "battle/ai/ai_tables.h"
#include "battle/books/combat_data_container.h"
#include "battle/books/tribe_choose_data_container.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/drop_manager.h"
#include "battle/flow/events/combat_event_pool.h"
#include "battle/flow/modes/combat_logic_challenge.h"
#include "battle/flow/modes/combat_logic_coin.h"
#include "battle/flow/modes/combat_logic_guide.h"
#include "battle/flow/modes/combat_logic_poison.h"
#include "battle/flow/modes/combat_logic_sunshine.h"
#include "config/tables/tab_copy_scene.h"
#include "config/tables/table_manager.h"
#include "core/id_generator.h"
#include "core/log_util.h"
#include "event/event_define.h"
#include "protocol/battle_messages.h"

namespace client {

namespace {

// The time each slow tick reports. It has to agree with how often m_TTA lets one through, or rules
// and events would count time at the wrong pace.
constexpr uint32_t SLOW_TICK = 1000;

std::unique_ptr<CombatLogic_Base> MakeLogic(BattleType type) {
    switch (type) {
    case BattleType::GUIDE:
        return std::make_unique<CombatLogic_Guide>();
    case BattleType::CASUAL:
        return std::make_unique<CombatLogic_Casual>();
    case BattleType::POISON:
        return std::make_unique<CombatLogic_Poison>();
    case BattleType::SUNSHINE:
        return std::make_unique<CombatLogic_SunShine>();
    case BattleType::CHALLENGE:
        return std::make_unique<CombatLogic_Challenge>();
    case BattleType::COIN:
        return std::make_unique<CombatLogic_Coin>();
    // NONE and unlisted types give a battle without rules, which is why m_CombatLogic is tested
    // before use.
    default:
        return nullptr;
    }
}

} // namespace

CombatManager::CombatManager()
    : m_TribeChooseDataContainer(std::make_unique<client::TribeChooseDataContainer>()),
      m_PlayerCombatDataContainer(std::make_unique<CombatDataContainer>()) {}

CombatManager::~CombatManager() = default;

void CombatManager::Init() {
    CleanUp(true);
}

void CombatManager::PreStartCombat() {
    DropManager::Instance().Init();
    // An online battle was cleaned when its message came. Doing it again would reset the id
    // generator after players had drawn their guids from it.
    if (!m_bIsNeedOnLine)
        CleanUp(false);
    Listen();
    m_PlayerCombatDataContainer->RegisterEvents();
    CreateBattlePointCache();
    // Online, the last fill ran inside CleanUp with an average of 0, before the message's score
    // was set, so the bags are filled again with the real one.
    InitAltarDropData(m_nAverageScore);
    InitCombatLogic();
    if (m_CombatLogic) {
        m_CombatLogic->OnCombatPreEnter();
        CCEventDefine::UI_CombatPreEnter.Enqueue();
    }
    // Made only after OnCombatPreEnter; while there is no pool, calls such as AddCombatEvent do
    // nothing.
    m_CombatEventPool = std::make_unique<client::CombatEventPool>();
    m_CombatEventPool->InitCombatSceneEvent();
}

void CombatManager::InitCombatLogic() {
    m_CombatLogic = MakeLogic(m_CurrentChooseBattle);
    // Without a row the flag keeps its value, which is true after a clean-up.
    if (const Tab_CopyScene* row = TableManager::GetCopySceneByID(m_CurBattleCopySceneId, 0))
        m_bIsLocalBattle = row->IsLocalBattle;
    m_PlayerCombatDataContainer->CleanUp();
    InitPointList();
}

void CombatManager::StartCombat() {
    if (m_CombatLogic)
        m_CombatLogic->OnCombatStart();
}

void CombatManager::Tick(uint32_t uDeltaTimeMS) {
    // Heap points count the real frame time, unlike the slow tick below, which passes a fixed
    // step.
    TickUsedHeapPoints(uDeltaTimeMS);
    if (m_TTA.CheckCanTickAfterAccu(uDeltaTimeMS)) {
        // Scene events stop once the battle has ended, while the rules go on ticking.
        if (m_CombatEventPool && !CombatUtil::IsStatusEnd())
            m_CombatEventPool->TickCombatSceneEvent(SLOW_TICK);
        if (m_CombatLogic)
            m_CombatLogic->OnCombatTick(SLOW_TICK);
    }
    // Asked after the slow tick, so a change of status made there already counts in this frame.
    // The safe area and the sunshine move with the real frame time.
    if (m_CombatLogic && m_CombatLogic->IsStatusOpen()) {
        m_CombatLogic->OnSafeAreaTick(uDeltaTimeMS);
        m_CombatLogic->OnSunshineTick(uDeltaTimeMS);
    }
}

void CombatManager::StopCombat() {
    // The handlers are unhooked first, so that nothing reported during the clean-up reaches rules
    // or events that are being destroyed.
    m_Listening.End();
    m_PlayerCombatDataContainer->RemoveEvents();
    AITables::CleanUp();
    CleanUp(true);
}

void CombatManager::Release() {
    StopCombat();
}

// With false, the chosen scene, room, scores and players stay and the settings are read again from
// the row. With true, the choice is forgotten as well and the scene id goes back to -1.
void CombatManager::CleanUp(bool isResetChooseData) {
    IDGenerator::CleanUp();
    m_PlayerCombatDataContainer->CleanUp();
    m_CombatLogic.reset();
    m_CombatEventPool.reset();
    CleanUpPoints();
    CleanUpDrops();
    static_cast<CombatSettings&>(*this) = {};
    if (isResetChooseData) {
        static_cast<CombatChoice&>(*this) = {};
        m_bIsNeedOnLine = false;
        *m_TribeChooseDataContainer = {};
    }
    // Has to follow the reset of the settings, which would otherwise wipe what the row fills in.
    // The same holds for the starting items, which CleanUpDrops empties.
    InitChooseData(m_CurBattleCopySceneId);
    InitAltarDropData(m_nAverageScore);
}

void CombatManager::ReadState(StateReader& reader) const {
    reader.Read<CombatChoice>(*this);
    reader.Read<CombatSettings>(*this);
    reader.Read<CombatPointsState>(*this);
    reader.Read<CombatDropsState>(*this);
    m_PlayerCombatDataContainer->ReadState(reader);
    // Rules and events add their state only while they exist, so what is read depends on the stage
    // of the battle.
    if (m_CombatLogic)
        m_CombatLogic->ReadState(reader);
    if (m_CombatEventPool)
        m_CombatEventPool->ReadState(reader);
}

void CombatManager::SetCurBattleCopySceneId(int32_t copySceneId) {
    m_CurBattleCopySceneId = copySceneId;
    InitChooseData(copySceneId);
}

void CombatManager::InitChooseData(int32_t copySceneId) {
    const Tab_CopyScene* row = TableManager::GetCopySceneByID(copySceneId, 0);
    // An unknown id leaves the settings and starting items as they were.
    if (!row)
        return;
    m_CurrentChooseBattle = static_cast<BattleType>(row->BattleType);
    m_BattleMode = static_cast<client::BattleMode>(row->BattleMode);
    m_nMeatItemId = row->MeatItemId;
    m_nMeatLimit = row->MeatLimit;
    m_nEnterCombatImpactId = row->EnterCombatImpactId;
    m_nTribeFootRingMeshDelay = row->TribeFootRingMeshDelay;
    LoadDefaultSceneItems(row->InitSceneItems);
}

void CombatManager::InitChooseDataByMsg(
    const ClientBattleCSharpMessage::Msg_Battle2Client_RequestBattleInfoResult& resultMsg) {
    CleanUp(true); // first, since players without a guid draw one
    // Players have a score for each size of team.
    const Tab_CopyScene* row = TableManager::GetCopySceneByID(resultMsg.BattleId, 0);
    const bool isTeamBattle = row && row->BattleMode != static_cast<int32_t>(client::BattleMode::BM_MELEE);
    // Teams of 3 use index 2. A melee, or a battle without a row, uses index 0, and a team size of
    // 0 gives -1, which the range check below catches.
    const int32_t scoreIndex = isTeamBattle ? row->PlayerNumPerTeam - 1 : 0;
    std::vector<UserReadyChooseData> users;
    int32_t sum = 0, highest = 0, count = 0;
    for (const CommonMessage::Msg_User& user : resultMsg.Users) {
        // Added before the score is checked, so a player with too few scores still takes part and
        // is only left out of the average.
        users.emplace_back().CopyFrom(user, user.UserId == resultMsg.PlayerId);
        if (scoreIndex < 0 || static_cast<size_t>(scoreIndex) >= user.RankScore.size()) {
            LogUtil::ErrorLog("can not calc player {0} score by index {1} out of range {2}", user.Guid,
                              scoreIndex, user.RankScore.size());
            continue;
        }
        // Only real players count towards the average and the highest score.
        if (user.IsAI)
            continue;
        const int32_t score = user.RankScore[static_cast<size_t>(scoreIndex)];
        sum += score;
        highest = std::max(highest, score);
        ++count;
    }

    // Set only now, since the clean-up above clears the flag along with the scores and the room.
    m_bIsNeedOnLine = true;
    SetCurBattleCopySceneId(resultMsg.BattleId);
    m_nRoomId = resultMsg.RoomId;
    // Whole division: 1000 and 1501 give 1250. With no player counted it is 0 and nothing is
    // divided.
    m_nAverageScore = count > 0 ? sum / count : 0;
    m_nHighestScore = highest;
    m_TribeChooseDataContainer->AddAllPlayersForOnline(users);
    m_TribeChooseDataContainer->GenerateTribeChooseDatasInfo();
}

bool CombatManager::IsPlayerHasMeat(uint64_t uGuid) const {
    // Without rules the answer is no, whatever the books hold.
    return m_CombatLogic && m_PlayerCombatDataContainer->GetPlayerSceneItemNum(uGuid, m_nMeatItemId) > 0;
}

uint32_t CombatManager::GetOpenAccmulatorTickTime() const {
    return m_CombatLogic ? m_CombatLogic->OpenAccmulatorTickTime() : 0;
}

void CombatManager::AddCombatEvent(int32_t copySceneEventId) {
    if (m_CombatEventPool)
        m_CombatEventPool->AddCombatEventById(copySceneEventId);
}

void CombatManager::CleanCurSafeAreaCollapseEvent() {
    if (m_CombatEventPool)
        m_CombatEventPool->SafeAreaCollapse().Clean();
}

void CombatManager::UpdateCurSafeAreaCollapseEvent() {
    if (m_CombatEventPool)
        m_CombatEventPool->SafeAreaCollapse().Update(*m_CombatEventPool);
}

void CombatManager::UpdateRemoveSceneBlockEvent() {
    if (m_CombatEventPool)
        m_CombatEventPool->RemoveSceneBlock().Update(*m_CombatEventPool);
}

int32_t CombatManager::GetSafeAreaCollapseEventRemainSecond() const {
    return m_CombatEventPool ? m_CombatEventPool->SafeAreaCollapse().RemainSecond() : -1;
}

int32_t CombatManager::GetRemoveSceneBlockEventRemainSecond() const {
    return m_CombatEventPool ? m_CombatEventPool->RemoveSceneBlock().RemainSecond() : -1;
}

float CombatManager::GetSafeAreaCollapseEventTimePercent() const {
    return m_CombatEventPool ? m_CombatEventPool->SafeAreaCollapse().TimePercent() : 1;
}

float CombatManager::GetRemoveSceneBlockEventTimePercent() const {
    return m_CombatEventPool ? m_CombatEventPool->RemoveSceneBlock().TimePercent() : 1;
}

} // namespace client
