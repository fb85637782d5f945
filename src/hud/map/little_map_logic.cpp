/*
 * Drives the two map views from one panel. Start reads the scene's row and hands the same picture
 * to both; from then on Update runs a pass for each frame and a slower one about once a second.
 * Neither runs before the scene is found and the combat has been entered, which is learned by
 * event or, if that came too early, at the end of Start. ShowBigMap swaps the views and runs both
 * passes on the spot, so that the one just opened is not out of date.
 */
#include "hud/map/little_map_logic.h"

#include "battle/flow/combat_util.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "config/running_scene.h"
#include "config/tables/tab_scene_class.h"
#include "config/tables/table_manager.h"
#include "core/clock.h"
#include "core/log_util.h"
#include "core/profiler_helper.h"
#include "engine/assets/resource_manager.h"
#include "event/event_define.h"
#include "hud/map/map_areas.h"
#include "hud/map/map_objects.h"
#include "hud/map/map_tribes.h"
#include "show/camera/camera_controller.h"
#include "show/objects/obj_behaviour_manager.h"
#include "show/scene/scene_show_manager.h"
#include "ui/framework/ui_manager.h"

namespace client {

CLIENT_COMPONENT_FIELDS(LittleMapLogic, m_LittleMap, m_BigMap, m_BigMapClocks, m_EnlargeButton, m_HideButton)
CLIENT_COMPONENT_METHODS(LittleMapLogic, EnlargeButtonClick, HideButtonClick)

void LittleMapLogic::Listen() {
    using Map = LittleMapLogic;
    m_Listening.To<&Map::OnCombatEnter>(CCEventDefine::UI_CombatEnter, this);
    m_Listening.To<&Map::SetLittleMapScale>(CCEventDefine::UI_SetLittleMapScale, this);
    m_Listening.To<&Map::OnShowSafeAreaTip>(CCEventDefine::UI_ShowSafeAreaTip, this);
    m_Listening.To<&Map::OnCloseEmotionBtn>(CCEventDefine::UI_CloseEmotionBtn, this);
    m_Listening.To<&Map::OnPlayerRevive>(CCEventDefine::UI_MainPlayerRevive, this);
    m_Listening.To<&Map::OnMainPlayerBecameGhost>(CCEventDefine::UI_MainPlayerBecameGhost, this);
}

void LittleMapLogic::Awake() {
    Listen();
    m_Tribes = GetNode()->GetComponentBelow<MapTribes>(true);
    m_Objects = GetNode()->GetComponentBelow<MapObjects>(true);
    m_LittleAreas = m_LittleMap->GetComponent<MapAreas>();
    m_BigAreas = m_BigMap->GetComponent<MapAreas>();
    m_SunTips = GetNode()->GetComponentBelow<SunTips>(true);
    m_AliveCounter = GetNode()->GetComponentBelow<AliveCounter>(true);
}

void LittleMapLogic::Start() {
    const int32_t sceneId = RunningScene::Current().SceneId;
    const Tab_SceneClass* scene = TableManager::GetSceneClassByID(sceneId, 0);
    // Without a row m_HasScene stays false, which keeps both passes off: the areas have no view to
    // draw on until their Init.
    if (scene == nullptr) {
        LogUtil::ErrorLog("load scene map table fail :" + std::to_string(sceneId));
        return;
    }
    m_HasScene = true;
    const auto picture = std::dynamic_pointer_cast<Texture>(
        ResourceManager::LoadResource(scene->MapTexture, AssetClass::ANY, AssetType::TEXTURE));
    // A missing picture is logged but doesn't stop the setup: both views get the null and the rest
    // is still placed.
    if (!picture)
        LogUtil::ErrorLog("load scene map fail :" + scene->MapTexture);
    m_LittleMap->m_MapTexture->SetWidth(scene->MapTextureWidth);
    m_LittleMap->m_MapTexture->SetHeight(scene->MapTextureHeight);
    m_LittleMap->Init(*scene, picture);
    m_BigMap->Init(*scene, picture);
    m_BigMap->GetNode()->SetLocalPosition({scene->BigMapLocalPosX, scene->BigMapLocalPosY, 0});
    m_BigMap->GetNode()->SetLocalScale({scene->BigMapScale, scene->BigMapScale, 1});
    m_LittleAreas->Init(*m_LittleMap);
    m_BigAreas->Init(*m_BigMap);
    m_SunTips->Init();
    m_AliveCounter->Init();
    // Follows the Inits because it can run both passes itself, if the combat was entered before
    // Start.
    ShowBigMap(false);
    m_LastUpdateTime = Clock::Time();
    if (CombatUtil::IsStatusEnter()) // the panel may have loaded longer than the battle
        OnCombatEnter();
}

// ---- when it looks at the battle

void LittleMapLogic::Update() {
    if (!m_HasScene || !m_IsCombatEntered || ProfilerHelper::IsElapsedTimeOverLimit())
        return;
    UpdateFrameMapLogic();
    // Running out of time leaves m_LastUpdateTime alone, so the slow pass is put off, not lost.
    // Last run at 10.0 and blocked at 11.0, it runs at the next chance, say 11.1, and is then due
    // at 12.1.
    if (ProfilerHelper::IsElapsedTimeOverLimit() || Clock::Time() - m_LastUpdateTime < 1)
        return;
    m_LastUpdateTime = Clock::Time();
    UpdateSecondMapLogic();
}

void LittleMapLogic::UpdateFrameMapLogic() {
    // The zoom goes on from frame to frame: from 1 to 2 in 0.5 seconds, it stands at 1.2 after
    // 0.1. The min ends it exactly on m_RateTo, and a duration of 0 doesn't get as far as the
    // division.
    if (m_RateTime < m_RateDuration) {
        m_RateTime = std::min(m_RateTime + Clock::DeltaTime(), m_RateDuration);
        m_LittleMap->SetRate(std::lerp(m_RateFrom, m_RateTo, m_RateTime / m_RateDuration));
    }
    // Without a camera or a player in its focus the small map stays where it was last scrolled.
    const CameraController* camera = SceneShowManager::Instance().GetCameraController();
    if (const Obj_Tribe* player = camera ? camera->FocusPlayer() : nullptr)
        FollowPlayer(player->ShowPos());
    m_Tribes->UpdatePlayer(*m_LittleMap, *m_BigMap);
    m_LittleAreas->Update();
    m_BigAreas->Update();
    m_SunTips->UpdateFrame(*m_BigMap);
}

void LittleMapLogic::UpdateSecondMapLogic() {
    m_AliveCounter->UpdateAliveNum();
    m_Objects->UpdateObjects(*m_LittleMap, *m_BigMap);
    m_SunTips->UpdateSecond();
}

// On the big map the clocks stand in a corner where he is not.
void LittleMapLogic::FollowPlayer(const Vector3& place) {
    m_LittleMap->ScrollTo(place);
    if (!m_BigMap->IsShown())
        return;
    constexpr float HIGH = 296, LOW = -176; // in the interface's units
    const Vector2 onMap = m_BigMap->GetMapPos(place), window = m_BigMap->m_ClipPanel->ViewSize();
    // In a window 600 high the bound is 180: a player at (-50, 200) sends the clocks down to LOW,
    // at (50, 200) they stand at HIGH.
    const bool isCovered = onMap.x < 0 && onMap.y > window.y * 0.3f;
    m_BigMapClocks->SetLocalPosition({m_BigMapClocks->LocalPosition().x, isCovered ? LOW : HIGH, 0});
}

void LittleMapLogic::OnCombatEnter() {
    m_IsCombatEntered = true;
    m_LastUpdateTime = 0; // the next look at it comes at once
    m_SunTips->OnCombatEnter();
}

void LittleMapLogic::SetLittleMapScale(float zoom, float seconds) {
    // Starting from the present rate lets a new zoom take over from one still under way without a
    // jump.
    m_RateFrom = m_LittleMap->Rate();
    m_RateTo = zoom;
    m_RateDuration = seconds;
    m_RateTime = 0;
    if (m_RateDuration <= 0)
        m_LittleMap->SetRate(m_RateTo);
}

// ---- what it passes on

void LittleMapLogic::OnShowSafeAreaTip() {
    m_LittleAreas->OnShowSafeAreaTip();
    m_BigAreas->OnShowSafeAreaTip();
}

void LittleMapLogic::OnMainPlayerBecameGhost() {
    m_SunTips->OpenGhostPanel();
}

void LittleMapLogic::OnPlayerRevive() {
    m_SunTips->OnPlayerRevive();
}

// ---- the two views

bool LittleMapLogic::IsBigMapOpen() {
    // Anything missing on the way, be it manager, panel or component, counts as not open, so
    // callers need not wait for the panel.
    const UIManager* manager = UIManager::Instance();
    const Node* panel = manager ? manager->GetUIObjByPath(UIDefine::LittleMapRoot.name) : nullptr;
    const auto* maps = panel ? panel->GetComponent<LittleMapLogic>() : nullptr;
    return maps && maps->m_BigMap->GetNode()->IsActive();
}

void LittleMapLogic::ShowBigMap(bool isShown) {
    m_LittleMap->GetNode()->SetActive(!isShown);
    m_BigMap->GetNode()->SetActive(isShown);
    m_EnlargeButton->SetActive(!isShown);
    m_HideButton->SetActive(isShown);
    m_SunTips->StandOn(isShown);
    // m_ClosedEmotionBtn is not reset, so once closed the buttons stay away even when the big map
    // is hidden again.
    ShowEmotionButtons(!isShown && !m_ClosedEmotionBtn);
    if (!m_IsCombatEntered || !m_HasScene)
        return;
    UpdateFrameMapLogic();
    UpdateSecondMapLogic();
}

// What one says and how one mocks. Who looks at the big map can do neither, nor who is out.
void LittleMapLogic::ShowEmotionButtons(bool isShown) {
    const UIManager* manager = UIManager::Instance();
    const Node* bar = manager ? manager->GetUIObjByPath(UIDefine::SkillBarRoot.name) : nullptr;
    if (Node* buttons = bar ? bar->Find("Social") : nullptr)
        buttons->SetActive(isShown);
}

void LittleMapLogic::OnCloseEmotionBtn() {
    m_ClosedEmotionBtn = true;
    ShowEmotionButtons(false);
}

} // namespace client
