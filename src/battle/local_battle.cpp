#include "battle/local_battle.h"

#include "battle/combat/tribe_choose_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/lockstep/lockstep_manager.h"
#include "config/tables/tab_copy_scene.h"
#include "config/tables/table_manager.h"
#include "core/errors.h"
#include "core/math/seed_random.h"
#include "event/async_show_center.h"
#include "script/lua_manager.h"

namespace client {

namespace {

// Teams are filled one player at a time, so that they are as equal as can be.
void FillRoster(const Tab_CopyScene& scene, int32_t playerCount) {
    constexpr int32_t MOST_TEAMS = 6;
    TribeChooseDataContainer& roster = CombatManager::Instance().GetTribeChooseDataContainer();
    roster.CleanUpTribeChooseDataList();
    const int32_t teamSize = std::max(scene.PlayerNumPerTeam, 1);
    const int32_t teamCount = std::clamp((playerCount + teamSize - 1) / teamSize, 2, MOST_TEAMS);
    for (int32_t i = 0; i < playerCount; ++i) {
        const TeamType team =
            CombatManager::Instance().IsMeleeCombat() ? TeamType::TWO : static_cast<TeamType>(i % teamCount);
        roster.AddAIForStandAloneByTeam(team, "");
    }
    roster.GenerateTribeChooseDatasInfo();
}

} // namespace

LocalBattle::LocalBattle(const LocalBattleInfo& info) {
    const Tab_CopyScene* scene = TableManager::GetCopySceneByID(info.CopySceneId, 0);
    if (!scene)
        throw ArgumentError("there is no battle " + std::to_string(info.CopySceneId));
    LockstepManager::Instance().Init();
    Singleton<SeedRandom>::GetInstance()->SetSeed(info.Seed);
    Singleton<LuaManager>::GetInstance()->StartBattle();
    CombatManager::Instance().SetCurBattleCopySceneId(info.CopySceneId);
    FillRoster(*scene, info.PlayerCount);
    LockstepManager::Instance().PreStartLockstep();
    LockstepManager::Instance().StartLockstep();
}

LocalBattle::~LocalBattle() {
    LockstepManager::Instance().StopLockstep();
    LockstepManager::Instance().Release();
}

void LocalBattle::RunTurn() {
    LockstepManager::Instance().RunTurn();
    Singleton<AsyncShowCenter>::GetInstance()->CleanUp(); // nobody looks
    ++m_TurnCount;
}

bool LocalBattle::IsOver() const {
    return CombatUtil::IsStatusEnd();
}

} // namespace client
