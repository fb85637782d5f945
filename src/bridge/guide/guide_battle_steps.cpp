// The tutorial's own battle, and what a guide does there to the player, the camera, models and sounds.
#include "battle/books/tribe_choose_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/scene_logic_manager.h"
#include "battle/objects/creation/creation.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/world/path_finding_helper.h"
#include "bridge/guide/guide_step.h"
#include "bridge/guide/guide_targets.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_copy_scene.h"
#include "config/tables/tab_model.h"
#include "config/tables/table_manager.h"
#include "core/errors.h"
#include "core/math/seed_random.h"
#include "engine/assets/resource_manager.h"
#include "event/event_define.h"
#include "event/show_actions.h"
#include "lobby/statistics_host.h"
#include "lobby/user_account_data.h"
#include "lobby/user_game_data.h"
#include "lobby/user_preference_data.h"
#include "net/lobby/lobby_msg_sender.h"
#include "net/net_host.h"
#include "show/camera/camera_types.h"
#include "sound/sound_manager.h"

namespace client {

namespace {

constexpr int32_t GUIDE_BATTLE = 1002; // as the analytics know it

// The battle goes on without a server.
void OpenGuideCombat(GuideAction&) {
    // Gives each talent the value 1. This runs before the combat is touched, so a repeated id
    // throws while the old state is still whole.
    OrderedMap<int32_t, int32_t> talents;
    for (int32_t id : GlobalConfig::GuideMainPlayerTalentIds())
        if (!talents.Add(id, 1))
            throw ArgumentError("GuideMainPlayerTalentIds names a talent twice: " + std::to_string(id));
    // The first entry is for boys, the second for everyone else. A list that is too short throws
    // here, also before anything has changed.
    const int32_t tribe = GlobalConfig::GuideMainPlayerBaseAttrIDs().at(UserAccountData::UserIsBoy() ? 0 : 1);

    CombatManager& combat = CombatManager::Instance();
    // Clears what an earlier battle left, and so must come before the scene, the roster and the
    // player are set below.
    combat.CleanUp(true);
    CombatUtil::SetIsNeedOnLine(false);
    // A fixed seed makes the random numbers start from the same point each time the tutorial is
    // played.
    Singleton<SeedRandom>::GetInstance()->SetSeed(0);
    const int32_t copySceneId = GlobalConfig::GuideCopySceneId();
    combat.SetCurBattleCopySceneId(copySceneId);
    TribeChooseDataContainer& roster = combat.GetTribeChooseDataContainer();
    // The player goes in before GenerateTribeChooseDatasInfo, which works on the roster as it then
    // stands. A tribe without clothes in the config gets an empty list.
    roster.AddMainPlayerForStandAlone(
        tribe, TeamType::ONE, GlobalConfig::GuideMainPlayerMaxMerCount(),
        GlobalConfig::GuideMainPlayerCurMerCount(), talents,
        GlobalConfig::GetGuideMainPlayerClothesIds(tribe).value_or(std::vector<int32_t>()),
        GlobalConfig::GuideMainPlayerCommunicateCardDict());
    roster.GenerateTribeChooseDatasInfo();
    // The config names a copy scene, which is not yet the scene to load; its row leads from one id
    // to the other.
    if (const Tab_CopyScene* row = TableManager::GetCopySceneByID(copySceneId, 0))
        NetHost::Instance().ChangeScene(row->SceneId);
    StatisticsHost::Instance().StartBattle(GUIDE_BATTLE);
}

// The end is noted in three places, the lobby, this session's data and the stored preferences,
// before the change to the lobby scene, so the lobby finds the tutorial done when it opens.
void FinishGuideCombat(GuideAction&) {
    LobbyMsgSender::SendFinishedCombatGuide();
    CombatManager::Instance().StopCombat();
    UserGameData::Instance().IsFinishedCombatGuide = true;
    UserPreferenceData::SetNewPlayerGuideFinishFlag(std::string(CCEventDefine::GSE_GuideCombatGuide), true);
    NetHost::Instance().ChangeToLobbyScene();
    // The same id as in OpenGuideCombat, so that the start and the end belong to one battle in the
    // statistics.
    StatisticsHost::Instance().FinishedBattle(GUIDE_BATTLE);
}

void PauseCombatLogic(GuideAction&, bool isEnabled) {
    // The script's flag says whether to pause and EnableTick whether to run, hence the negation:
    // true stops the battle and false lets it go on.
    SceneLogicManager::Instance().EnableTick(!isEnabled);
}

void AddCombatEvent(GuideAction&, int32_t nCopySceneEventId) {
    CombatManager::Instance().AddCombatEvent(nCopySceneEventId);
}

// The players join at once, and their event comes after the delay.
void AddCreateTribeEvent(GuideAction& guide, uint32_t nDelayTime, int32_t nNum, int32_t nCopySceneEventId,
                         int32_t nAIScore) {
    CombatManager::Instance().GetTribeChooseDataContainer().AddAIAndInit(nNum, nCopySceneEventId, nAIScore);
    // Just this part waits for nDelayTime, which is why the function is bound as a plain extension
    // below and schedules AddCombatEvent itself.
    GuideStep<&AddCombatEvent>::Schedule(guide, nDelayTime, nCopySceneEventId);
}

// A step for the player's tribe, when there is one.
template <auto BODY, typename Signature = decltype(BODY)>
struct OfPlayer;
// Takes the arguments after the tribe from the body's own signature. A body (Obj_Tribe&, int32_t)
// thus gets a Step(GuideAction&, int32_t), the form that guide steps have.
template <auto BODY, typename... A>
struct OfPlayer<BODY, void (*)(Obj_Tribe&, A...)> {
    static void Step(GuideAction&, A... arguments) {
        // Looked up when the step runs, so a delayed step meets the player of that moment. Without
        // one the step does nothing.
        if (Obj_Tribe* player = ObjManager::Instance().MainPlayer())
            BODY(*player, arguments...);
    }
};

// Placed where the player stands, but as an enemy on team TWO; OpenGuideCombat puts the player on
// team ONE.
void CreateSummoned(Obj_Tribe& player, int32_t nSummonBaseAttrId) {
    CombatUtil::CreateSummonedOnPosition(
        nSummonBaseAttrId, {.ObjId = 0, .ForceType = ForceType::ENEMY, .TeamType = TeamType::TWO},
        ObjPlace::At(player.Position()), SummonSlotType::DEFAULT);
}
void BeginCampsite(Obj_Tribe& player) {
    player.BeginCampsite(true);
}

// Of the camera, before this frame is drawn.
template <typename Action>
void ShowNow(Action action) {
    // Members() gives the action's fields as a tuple. They are unpacked into a list of values in
    // that same order, so the order in Members() decides what the receiver gets at each place.
    std::apply(
        [](const auto&... member) {
            Singleton<AsyncShowCenter>::GetInstance()->EnqueueImmediateAction(Action::KIND,
                                                                              {Value(member)...});
        },
        action.Members());
}

// The camera actions carry their mode as a plain int32_t, so the enum values are converted once
// here.
constexpr auto FOLLOW_PLAYER = static_cast<int32_t>(CameraModeType::TYPE_FOLLOW_PLAYER);
constexpr auto FOLLOW_ANIM = static_cast<int32_t>(CameraModeType::TYPE_FOLLOW_ANIM);
constexpr auto FOLLOW_DRAG = static_cast<int32_t>(CameraModeType::TYPE_FOLLOW_DRAG);

void SceneCameraDoZoom(GuideAction&, float fCameraPosX, float fCameraPosY, float fCameraPosZ,
                       float fCameraZoomTime, bool bIsCtrledOnlyByCurType) {
    ShowNow(Show::CameraDoZoom{{fCameraPosX, fCameraPosY, fCameraPosZ},
                               fCameraZoomTime,
                               static_cast<int32_t>(CameraZoomCtrlType::TYPE_SCENE),
                               bIsCtrledOnlyByCurType});
}

void SceneCameraAnimMode(GuideAction& guide, bool isEnabled, float fFadeoutTime, float fFadeinDelayTime,
                         float fFadeinTime, int32_t animId, int32_t modelId) {
    // Starts as the way back to the player. Switching the animation on replaces the mode, the
    // animation and perhaps the object, while the three fade times count in both directions.
    Show::CameraChangeMode mode{FOLLOW_PLAYER, 0, fFadeoutTime, fFadeinDelayTime, fFadeinTime, -1, {}};
    if (isEnabled) {
        mode.Mode = FOLLOW_ANIM;
        mode.AnimId = animId;
        // The model must have been placed by EnableShowFakeModel under the same id. If it wasn't,
        // the mode still changes, but without an object to follow.
        if (const auto model = guide.FakeModels().find(modelId); model != guide.FakeModels().end())
            mode.FollowedGameObj = model->second.Any();
    }
    ShowNow(mode);
}

void SceneCameraFocusPosMode(GuideAction&, bool isEnabled, float fModeChangeMoveTime, float fCameraPosX,
                             float fCameraPosZ) {
    // The point is sent before the mode, so that the drag camera has its place when it takes over.
    // The way back to the player needs no point.
    if (isEnabled)
        ShowNow(Show::CameraSetFocusPos{{fCameraPosX, 0, fCameraPosZ}});
    ShowNow(Show::CameraChangeMode{
        isEnabled ? FOLLOW_DRAG : FOLLOW_PLAYER, fModeChangeMoveTime, 0, 0, 0, -1, {}});
}

void EnableShowLogicModel(GuideAction&, bool isEnableShow, float /*fFadeTime*/) {
    // Takes the ordinary queue, unlike the camera actions, which go through ShowNow.
    QueueShow(Show::SceneEnableShowTribeModel{isEnableShow});
}

// The model stays hidden: it is there for the camera to follow.
void EnableShowFakeModel(GuideAction& guide, int32_t modelId, bool isShow, float posX, float posZ,
                         float faceDir) {
    auto& models = guide.FakeModels();
    // Hiding destroys the model and forgets its entry, so a later show loads it anew. An id that
    // was never placed is passed over.
    if (!isShow) {
        if (const auto model = models.find(modelId); model != models.end()) {
            ResourceManager::DestroyResourceWithoutRecycle(model->second, false);
            models.erase(model);
        }
        return;
    }
    // Scripts give x and z alone; the height is that of the ground at this point.
    const Vector3 place = PathFindingHelper::GetGroundPosition(MyInt3(posX, 0.0f, posZ)).vec3();
    // Creates an empty entry for a new id. A second call with the same id finds the model and only
    // moves it, and a call that got no model is simply tried again the next time.
    Ref<Node>& model = models[modelId];
    if (!model)
        if (const Tab_Model* row = TableManager::GetModelByID(modelId, 0))
            model = ResourceManager::NewObject(row->ResPath, AssetType::MODEL, false, true);
    if (!model)
        return;
    model->SetActive(false);
    model->SetPosition(place);
    // The guide's direction is a turn about the vertical axis.
    model->SetEuler({0, faceDir, 0});
}

void PlaySound(GuideAction&, int32_t soundId) {
    SoundManager::Instance().PlaySoundEffect(soundId, 1, -1);
}
void StopSound(GuideAction&, int32_t soundId) {
    SoundManager::Instance().StopSoundEffect(soundId);
}

} // namespace

// PLAYER_STEP(MainPlayerAddImpact, ReceiveGuideImpact) makes the step "ScriptMainPlayerAddImpact",
// which calls ReceiveGuideImpact with the player.
#define PLAYER_STEP(Name, Body) GUIDE_STEP_AS("Script" #Name, &OfPlayer<&Body>::Step)

std::span<const ScriptMember> GuideBattleSteps() {
    using G = GuideAction;
    // Entries made with SCRIPT_EXTENSION run as soon as the script calls them. A step that should
    // be able to wait belongs in GUIDE_STEP or PLAYER_STEP.
    static constexpr ScriptMember steps[] = {
        SCRIPT_EXTENSION(G, ScriptOpenGuideCombat, &OpenGuideCombat), // at once, as is the next
        SCRIPT_EXTENSION(G, ScriptFinishGuideCombat, &FinishGuideCombat),
        GUIDE_STEP(PauseCombatLogic),
        GUIDE_STEP(AddCombatEvent),
        SCRIPT_EXTENSION(G, ScriptAddCreateTribeEvent, &AddCreateTribeEvent),
        PLAYER_STEP(CreateSumObjAtMainPlayerPos, CreateSummoned),
        PLAYER_STEP(MainPlayerAddImpact, ReceiveGuideImpact),
        PLAYER_STEP(MainPlayerBeginCampsite, BeginCampsite),
        PLAYER_STEP(MainPlayerUseSocialSkill, UseGuideSocialSkill),
        GUIDE_STEP(SceneCameraDoZoom),
        GUIDE_STEP(SceneCameraAnimMode),
        GUIDE_STEP(SceneCameraFocusPosMode),
        GUIDE_STEP(EnableShowLogicModel),
        GUIDE_STEP(EnableShowFakeModel),
        GUIDE_STEP(PlaySound),
        GUIDE_STEP(StopSound),
    };
    // The span points into the table, which is static and so stays valid after the return.
    return steps;
}

} // namespace client
