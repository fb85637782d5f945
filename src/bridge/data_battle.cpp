/*
 * Gives scripts a flat set of functions over the battle, the local player, the settings and the
 * shown scene. A call looks up its manager or player afresh, so nothing is cached here between
 * calls. CopyScene() and MainPlayer() may give null, which the functions test before they read
 * through the pointer. Actions leave as network calls, queued events, queued shows or direct calls
 * on a manager. ExposeBattleData ties this together with a table that pairs the script names with
 * the functions.
 */
#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/events/combat_event_pool.h"
#include "battle/flow/lockstep/lockstep_manager.h"
#include "battle/flow/lockstep/lockstep_sender.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/attr_logic.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/objects/tribe/talent_logic.h"
#include "battle/skills/skill/own_skill_data.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "battle/world/obj_helper.h"
#include "battle/world/scene_objects/obj_scene_item.h"
#include "bridge/battle_records.h"
#include "bridge/bridge.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_copy_scene.h"
#include "config/tables/tab_copy_scene_camera.h"
#include "config/tables/tab_obj_exp.h"
#include "config/tables/tab_scene_class.h"
#include "config/tables/table_manager.h"
#include "config/text/text_helper.h"
#include "core/log_util.h"
#include "core/math/general_random.h"
#include "event/event_define.h"
#include "event/show_actions.h"
#include "lobby/user_preference_data.h"
#include "net/lobby/lobby_msg_sender.h"
#include "net/net_host.h"
#include "net/net_work_manager.h"
#include "net/room/room_network_system.h"
#include "script/expose.h"
#include "show/scene/scene_show_manager.h"

// What the scripts of battle panels ask of the running battle. Answers without a battle, or without a local
// player in it, are neutral ones.
namespace client {

namespace {

CombatManager& Battle() {
    return CombatManager::Instance();
}
// The table row of the current battle, looked up by its id on each call. The result is null when
// there is no such row, so callers have to test it.
const Tab_CopyScene* CopyScene() {
    return TableManager::GetCopySceneByID(Battle().CurBattleCopySceneId(), 0);
}
Obj_MainPlayer* MainPlayer() {
    return ObjManager::Instance().MainPlayer();
}

// What one of the player's getters answers.
template <auto Getter>
auto OfMainPlayer() {
    const Obj_MainPlayer* player = MainPlayer();
    using Result = std::remove_cvref_t<decltype((player->*Getter)())>;
    // Result is the getter's type without const or reference, so scripts get a copy and both
    // branches have one type. Result() is value-initialized: a bool getter such as IsMoving
    // answers false without a player, a numeric one 0. The player is const here, so Getter has to
    // be a const method.
    return player ? Result((player->*Getter)()) : Result();
}
// Separate from OfMainPlayer because GetAttrValue needs an argument and its answer has to be
// unwrapped with Value().
template <AttrType ATTRIBUTE>
int32_t AttributeOfMainPlayer() {
    const Obj_MainPlayer* player = MainPlayer();
    return player ? player->GetAttrValue(ATTRIBUTE).Value() : 0;
}

// Takes two lookups: the battle's row names a SceneId, and the row of that scene class holds the
// flag. If either row is missing, the map counts as not shown.
bool IsShowLittleMap() {
    const Tab_CopyScene* battle = CopyScene();
    const Tab_SceneClass* scene = battle ? TableManager::GetSceneClassByID(battle->SceneId, 0) : nullptr;
    return scene && scene->IsShowLittleMap;
}

void SetCurChooseBattleId(int32_t battleId) {
    Battle().SetCurBattleCopySceneId(battleId);
}
bool GetCurMeleeCombat() {
    return Battle().IsMeleeCombat();
}
// Reads the global settings, whereas GetCurMeleeCombat above asks the battle manager.
bool IsConfigTeamCombat() {
    return GlobalConfig::IsTeamCombat();
}

// Whole-number division drops the remainder: 2999 gives 2, and 999 already gives 0.
int32_t GetCombatEndCDTime() {
    return CombatUtil::GetCombatEndCDTime() / 1000;
}
// Hands out the address of the manager's own container, not a copy, so scripts see later changes
// in it. The type is marked SCRIPT_PERMANENT in battle_records.h.
TribeChooseDataContainer* GetTribeChooseDataContainer() {
    return &Battle().GetTribeChooseDataContainer();
}
CombatDataContainer* GetPlayerCombatDataContainer() {
    return &Battle().PlayerCombatDataContainer();
}
int32_t GetUneliminatedPlayerCount() {
    return Battle().PlayerCombatDataContainer().GetUneliminatedPlayerCount();
}
bool IsHaveSortPlayerRank() {
    const CombatEventPool* events = Battle().GetCombatEventPool();
    return events && events->IsHaveSortPlayerRank();
}

// The list lies inside the player's skill logic, so the player goes along with it as the owner.
// Without a player, or before it has skill logic, both pointers are null.
ScriptPart<const std::vector<OwnSkillData>> GetMainPlayerOwnSkillInfo() {
    const Obj_MainPlayer* player = MainPlayer();
    if (!player || !player->ObjSkillLogic())
        return {nullptr, nullptr};
    return {player, &player->ObjSkillLogic()->GetSkillDataArr()};
}
BaseAttr GetMainPlayerBaseAttr() {
    const Obj_MainPlayer* player = MainPlayer();
    if (player)
        return player->GetBaseAttr();
    // The id is set by hand, so that a script can count on 0 here whatever a fresh BaseAttr holds.
    BaseAttr none;
    none.m_nBaseAttrID = 0;
    return none;
}
int32_t GetMainPlayerLevelUpNeedExp(int32_t lv) {
    const Obj_MainPlayer* player = MainPlayer();
    return player ? player->GetLevelUpNeedExp(lv) : 0;
}
int32_t GetBattleResourceCount(int32_t key) {
    const Obj_MainPlayer* player = MainPlayer();
    return player ? player->GetSceneItemResNumById(key) : 0;
}
// Read from the combat records, while GetBattleResourceCount asks the player object. The two
// sources are looked up separately, so one may be there without the other. The record is passed as
// the owner because SceneItems is a part of it.
ScriptPart<CountDic> GetBattleResourceList() {
    PlayerCombatData* player = Battle().PlayerCombatDataContainer().GetMainPlayerData();
    return {player, player ? &player->SceneItems : nullptr};
}

// False also covers a missing player or missing attribute logic, so it does not prove that the
// player is hurt.
bool IsMainPlayerFullBlood() {
    const Obj_MainPlayer* player = MainPlayer();
    return player && player->ObjAttrLogic() && player->ObjAttrLogic()->IsFullBlood();
}
// An empty optional keeps "no player" apart from a player who stands at the origin, which a zero
// vector could not do.
std::optional<Vector3> GetMainPlayerPos() {
    const Obj_MainPlayer* player = MainPlayer();
    return player ? std::optional(player->Position().vec3()) : std::nullopt;
}
// Of what lies there to be picked up.
std::optional<Vector3> GetClosestItemPos() {
    // The search starts from the player's position, so without a player it is not made. Finding
    // nothing gives the same empty answer as having no player.
    const Obj_MainPlayer* player = MainPlayer();
    const Obj_SceneItem* item = player ? ObjHelper::GetCloseRes(player->Position()) : nullptr;
    return item ? std::optional(item->Position().vec3()) : std::nullopt;
}

// There are three cases: 1 without a player, -1 for a player without talent logic, and otherwise
// the level that the talent logic knows for the card.
int32_t GetTalentCardLv(int32_t cardId) {
    const Obj_MainPlayer* player = MainPlayer();
    return !player ? 1 : player->ObjTalentLogic() ? player->ObjTalentLogic()->GetTalentCardLv(cardId) : -1;
}
std::vector<int32_t> GetMainPlayerTalentCardList() {
    const Obj_MainPlayer* player = MainPlayer();
    return player && player->ObjTalentLogic() ? player->ObjTalentLogic()->GetUserTalentDataList()
                                              : std::vector<int32_t>();
}
// Old panels ask these of cards that battles no longer have.
bool IsSettingUpTalentCard(int32_t) {
    return false;
}
bool IsMaybeTalentCardActive(int32_t) {
    return true;
}
int32_t GetIndexWithtalentCardId(int32_t) {
    return -1;
}
// Empty, but still listed in the table below, so a script that calls it finds a function and not
// nil.
void RefreshSkillBtnIcon() {}
// Puts an event in the queue and redraws nothing itself, so a script should not expect the panel
// to have changed when the call returns. RefreshTalentCardUIInfo works alike.
void RefreshTechCardInfo() {
    CCEventDefine::UI_RefreshTechCardInfo.Enqueue();
}
void RefreshTalentCardUIInfo() {
    CCEventDefine::UI_RefreshTalentChange.Enqueue();
}

void QuitBattle() {
    NetWorkManager::Instance().QuitBattle();
}
// Sends a revive request with the chosen id through the lockstep sender. The local player object
// is not touched here.
void ChangeMainPlayer(int32_t selectTribeBaseAttrId) {
    LockstepSender::Revive(selectTribeBaseAttrId);
}
// Picks one of three scores by mode and team size. Melee takes scoreSingle whatever the team size;
// other modes take scoreDouble for teams of 2, scoreTeam for teams of 3 and scoreSingle for other
// sizes. With scores 10, 20 and 30 and teams of 3, melee gives 10 and another mode 30.
void SetUserScore(int32_t scoreSingle, int32_t scoreDouble, int32_t scoreTeam) {
    const Tab_CopyScene* battle = CopyScene();
    if (!battle)
        return;
    int32_t score = scoreSingle;
    if (static_cast<BattleMode>(battle->BattleMode) != BattleMode::BM_MELEE) {
        if (battle->PlayerNumPerTeam == 2)
            score = scoreDouble;
        else if (battle->PlayerNumPerTeam == 3)
            score = scoreTeam;
    }
    // Average and highest get the same number. Without a battle row the function has returned by
    // now and both keep their old values.
    Battle().SetAverageScore(score);
    Battle().SetHighestScore(score);
}
void ResultCameraMove() {
    const Tab_CopyScene* battle = CopyScene();
    const Tab_CopySceneCamera* camera =
        battle ? TableManager::GetCopySceneCameraByID(battle->CopySceneCameraId, 0) : nullptr;
    if (!camera)
        return;
    const Vector3 offset{static_cast<float>(camera->CameraExitPosX),
                         static_cast<float>(camera->CameraExitPosY),
                         static_cast<float>(camera->CameraExitPosZ)};
    // The move is queued with the offset from the camera's row. The time is scaled by 0.001, so
    // 1500 in the table becomes 1.5.
    QueueShow(Show::CameraDoZoom{offset, static_cast<float>(camera->CameraExitTime) * 0.001f});
}
// Turns a method of the scene manager that takes no arguments into a plain function, one for each
// Method, so that the table can hold its address. Whatever the method returns is dropped.
template <auto Method>
void OnShownScene() {
    (SceneShowManager::Instance().*Method)();
}

bool GetIsAutoFillingSkill() {
    return UserPreferenceData::IsAutoFilling();
}
std::string GetEliminateRandomTip() {
    // An empty list raises a script error, since there would be no element to pick. With 5 tips
    // the call is Range(0, 5), and index 5 would lie past the end, so the pick relies on Range
    // leaving out its upper bound.
    const auto& tips = GlobalConfig::EliminateTipIds();
    if (tips.empty())
        throw ScriptError("the settings have no tips for eliminated players");
    return TextHelper::GetStrDicByID(
        tips[static_cast<size_t>(GeneralRandom::Range(0, static_cast<int32_t>(tips.size())))]);
}
// Also true while the lockstep is reconnecting. The logged text tells of replaying alone, so it
// may read False although the function answers true.
bool IsOnReplaying() {
    const LockstepManager& lockstep = *Singleton<LockstepManager>::GetInstance();
    LogUtil::ErrorLog("Singleton<LockstepReplay>.GetInstance().IsOnReplaying()：{0}",
                      lockstep.IsOnReplaying() ? "True" : "False");
    return lockstep.IsOnReplaying() || lockstep.Reconnecting();
}
// A local battle answers 0 without asking the room network.
int32_t GetRoomLatency() {
    return Battle().IsLocalBattle()
               ? 0
               : static_cast<int32_t>(RoomNetworkSystem::Instance().AverageRoundtripTime());
}

} // namespace

// The records come first, then the functions that answer with them. C is an empty local type that
// merely gives the macros and Expose a type for functions that belong to no object.
void ExposeBattleData() {
    ExposeBattleRecords();
    struct C {};
    using P = Obj_MainPlayer;
    using S = SceneShowManager;
    // Being static, the table outlives this call. Being constexpr, it takes only entries that are
    // known at compile time, which is why the helpers above are plain functions or template
    // instances.
    static constexpr ScriptMember members[] = {
        SCRIPT_FUNCTION(CombatUtil, GetCurChooseBattle),
        SCRIPT_CALL(C, "SetCurChooseBattleId", &SetCurChooseBattleId),
        SCRIPT_CALL(C, "GetCurMeleeCombat", &GetCurMeleeCombat),
        SCRIPT_CALL(C, "IsConfigTeamCombat", &IsConfigTeamCombat),
        SCRIPT_FUNCTION(CombatUtil, GetCurBattleCopySceneId),
        SCRIPT_FUNCTION(CombatUtil, IsNeedOnLine),
        SCRIPT_FUNCTION(CombatUtil, SetIsNeedOnLine),
        SCRIPT_CALL(C, "IsShowLittleMap", &IsShowLittleMap),

        SCRIPT_FUNCTION(CombatUtil, GetCurBattleWinCoinCount),
        SCRIPT_FUNCTION(CombatUtil, CanCurBattleShowCoinProgress),
        SCRIPT_FUNCTION(CombatUtil, CurBattleCoinProgressValue),
        SCRIPT_FUNCTION(CombatUtil, CurBattleWinnerTribeId),
        SCRIPT_CALL(C, "GetCombatEndCDTime", &GetCombatEndCDTime),
        SCRIPT_CALL(C, "GetTribeChooseDataContainer", &GetTribeChooseDataContainer),
        SCRIPT_CALL(C, "GetPlayerCombatDataContainer", &GetPlayerCombatDataContainer),
        SCRIPT_CALL(C, "GetUneliminatedPlayerCount", &GetUneliminatedPlayerCount),
        SCRIPT_CALL(C, "IsHaveSortPlayerRank", &IsHaveSortPlayerRank),

        SCRIPT_CALL(C, "GetMainPlayer", &MainPlayer),
        SCRIPT_CALL(C, "GetMainPlayerGuid", &OfMainPlayer<&P::Guid>),
        SCRIPT_CALL(C, "GetMainPlayerBaseAttr", &GetMainPlayerBaseAttr),
        SCRIPT_CALL(C, "IsMainPlayerDizziness", &OfMainPlayer<&P::IsDizziness>),
        SCRIPT_CALL(C, "GetMainPlayerOwnSkillInfo", &GetMainPlayerOwnSkillInfo),
        SCRIPT_CALL(C, "GetMainPlayerLevelUpNeedExp", &GetMainPlayerLevelUpNeedExp),
        SCRIPT_CALL(C, "GetMainPlayerMerStrength", &AttributeOfMainPlayer<AttrType::STRENGTHMAX>),
        SCRIPT_CALL(C, "GetMainPlayerCurMerCount", &AttributeOfMainPlayer<AttrType::MERCOUNT>),
        SCRIPT_CALL(C, "GetMainPlayerLv", &OfMainPlayer<&P::CurLv>),
        SCRIPT_CALL(C, "IsMainPlayerEliminated", &OfMainPlayer<&P::IsEliminated>),
        SCRIPT_CALL(C, "IsMainPlayerMoving", &OfMainPlayer<&P::IsMoving>),
        SCRIPT_CALL(C, "IsMainPlayerOnCampsite", &OfMainPlayer<&P::IsOnCampsite>),
        SCRIPT_CALL(C, "IsMainPlayerFullBlood", &IsMainPlayerFullBlood),
        SCRIPT_CALL(C, "GetMainPlayerPos", &GetMainPlayerPos),
        SCRIPT_CALL(C, "GetClosestItemPos", &GetClosestItemPos),
        SCRIPT_CALL(C, "GetBattleResourceCount", &GetBattleResourceCount),
        SCRIPT_CALL(C, "GetBattleResourceList", &GetBattleResourceList),

        SCRIPT_CALL(C, "GetTalentCardLv", &GetTalentCardLv),
        SCRIPT_CALL(C, "GetMainPlayerTalentCardList", &GetMainPlayerTalentCardList),
        SCRIPT_CALL(C, "IsSettingUpTalentCard", &IsSettingUpTalentCard),
        SCRIPT_CALL(C, "IsMaybeTalentCardActive", &IsMaybeTalentCardActive),
        SCRIPT_CALL(C, "GetIndexWithtalentCardId", &GetIndexWithtalentCardId),
        SCRIPT_CALL(C, "RefreshSkillBtnIcon", &RefreshSkillBtnIcon),
        SCRIPT_CALL(C, "RefreshTechCardInfo", &RefreshTechCardInfo),
        SCRIPT_CALL(C, "RefreshTalentCardUIInfo", &RefreshTalentCardUIInfo),

        SCRIPT_CALL(C, "QuitBattle", &QuitBattle),
        SCRIPT_CALL(C, "ChangeMainPlayer", &ChangeMainPlayer),
        SCRIPT_CALL(C, "SetUserScore", &SetUserScore),
        SCRIPT_CALL(C, "ResultCameraMove", &ResultCameraMove),
        SCRIPT_CALL(C, "ResetFocusTeamMemberIndex", &OnShownScene<&S::ResetFocusTeamMemberIndex>),
        SCRIPT_CALL(C, "LookNextTeamMember", &OnShownScene<&S::LookNextTeamMember>),
        SCRIPT_CALL(C, "LookPrevTeamMember", &OnShownScene<&S::LookPrevTeamMember>),

        SCRIPT_CALL(C, "GetIsAutoFillingSkill", &GetIsAutoFillingSkill),
        SCRIPT_CALL(C, "GetEliminateRandomTip", &GetEliminateRandomTip),
        SCRIPT_CALL(C, "IsOnReplaying", &IsOnReplaying),
        SCRIPT_CALL(C, "GetRoomLatency", &GetRoomLatency),
    };
    // The chat, interface and item functions are exposed under this same script name, each with
    // its own C. Check a new name against those tables too.
    Expose<C>("Game.Lua.LuaDataUtil", members);
}

} // namespace client
