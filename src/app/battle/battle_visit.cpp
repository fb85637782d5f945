/*
 * Takes the client from the end of the launch into a chosen battle and then, if nobody steers,
 * moves the camera from tribe to tribe. Begin puts the component on a node of its own, and its
 * Start runs Visit as a routine that waits frame by frame for each stage. Once the battle has
 * begun, Visit calls Follow about once a second, which keeps its count of looks and the wanted
 * rank in the component between calls.
 */
#include "app/battle/battle_visit.h"

#include "app/procedure/game_procedure.h"
#include "app/procedure/procedure_state_launch.h"
#include "app/procedure/scene_manager.h"
#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "config/tables/tab_copy_scene.h"
#include "config/tables/table_manager.h"
#include "engine/scene/node.h"
#include "event/event_define.h"
#include "show/camera/camera_controller.h"
#include "show/scene/scene_show_manager.h"
#include "ui/framework/ui_define.h"
#include "ui/framework/ui_manager.h"

namespace client {

CLIENT_COMPONENT_FIELDS(BattleVisit)

namespace {

Ref<BattleVisit> s_Visit;

// That one a guide prepares.
bool IsLesson(const LocalBattleInfo& battle) {
    const Tab_CopyScene* scene = TableManager::GetCopySceneByID(battle.CopySceneId, 0);
    return scene->BattleType == static_cast<int32_t>(BattleType::GUIDE) && battle.HasPlayer &&
           !battle.IsPlayedByBot;
}

} // namespace

void BattleVisit::Begin(const LocalBattleInfo& battle, int32_t rank) {
    Node* node = Node::Create("BattleVisit");
    // Visit changes the scene while it runs on this node, so the node has to outlast the old
    // scene.
    node->SurviveSceneLoads();
    s_Visit = node->AddComponent<BattleVisit>();
    s_Visit->m_Battle = battle;
    s_Visit->m_Rank = rank;
}

bool BattleVisit::IsOnItsWay() {
    return s_Visit && !s_Visit->m_HasBegun;
}

Routine BattleVisit::Visit() {
    while (!ProcedureState_Launch::IsSuccess())
        co_await NextFrame();
    const bool isLesson = IsLesson(m_Battle);
    if (isLesson) {
        GameEventDispatch::DispatchEventToCGuide(CCEventDefine::GSE_GuideCombatGuide, Value());
    } else {
        LocalBattle::Choose(m_Battle);
        GameProcedure::ChangeScene(TableManager::GetCopySceneByID(m_Battle.CopySceneId, 0)->SceneId);
    }
    // Both must be over, the entering and the loading panel, before the battle counts as begun and
    // IsOnItsWay turns false.
    while (!CombatUtil::IsStatusEnter() || UIManager::IsShowLoadingPanel())
        co_await NextFrame();
    m_HasBegun = true;
    if (isLesson)
        co_return;
    if (!m_Battle.HasPlayer) { // there is nobody to steer
        UIManager::CloseUI(UIDefine::MoveJoyStickRoot);
        UIManager::CloseUI(UIDefine::SkillBarRoot);
    }
    // For a player who steers himself this loop never runs; for the others it ends when the battle
    // scene is left.
    while ((!m_Battle.HasPlayer || m_Battle.IsPlayedByBot) && SceneManager::Instance().IsOnBattleScene()) {
        Follow();
        co_await Seconds(1);
    }
}

void BattleVisit::Follow() {
    constexpr int32_t PATIENCE = 10; // looks, one each second: many who fall come back sooner
    CameraController* camera = SceneShowManager::Instance().GetCameraController();
    Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    // Counts looks in a row at a fallen player, and starts again at 0 when he lives. Looks 1 to 9
    // wait, and the tenth lets the camera go on to another tribe.
    m_Missed = player && player->IsDie() ? m_Missed + 1 : 0;
    // Brings the camera back to a player who is up again, even if it follows another living tribe
    // by then.
    if (camera && player && m_Missed == 0 && camera->FocusPlayer() != player)
        camera->SetFocusPlayer(player);
    const bool isWaiting = m_Missed > 0 && m_Missed < PATIENCE;
    if (!camera || isWaiting || (camera->FocusPlayer() && !camera->FocusPlayer()->IsDie()))
        return;
    const CombatDataContainer& books = CombatManager::Instance().PlayerCombatDataContainer();
    Obj_Tribe* best = nullptr;
    int32_t bestRank = INT32_MAX;
    // The wanted rank is spent on the first choice made here; looks that returned above leave it
    // untouched.
    const int32_t wanted = std::exchange(m_Rank, 0);
    for (const PlayerCombatData* player : books.PlayerCombatDataList()) {
        Obj_Tribe* tribe = ObjManager::Instance().Find<Obj_Tribe>(player->ObjId);
        const int32_t rank = books.GetPlayerRank(player->Guid);
        // The wanted rank is stored as 0, so that no rank from 1 on can displace it. With 3 wanted
        // and ranks 1, 3, 2 in the list, the first is taken, the second replaces it and the third
        // is passed over. If the wanted tribe is dead, the best living one remains.
        if (tribe && !tribe->IsDie() && (rank == wanted || rank < bestRank)) {
            best = tribe;
            bestRank = rank == wanted ? 0 : rank;
        }
    }
    if (best)
        camera->SetFocusPlayer(best);
}

} // namespace client
