/*
 * Serves what other code asks of the manager: templates to copy from, players' icons, the panels
 * shown before the rest of the interface, panels made ready for battle, and sounds. An icon
 * request travels as one shared PlayerIconData from LoadPlayerIcon to AddPlayerIcon, which makes
 * the copy and calls back. When the template can't be loaded, RetryPlayerIcon sends the same
 * request round again. The icon template is kept in m_PlayerIconPrefab, so that later requests
 * need no load.
 */
#include "core/log_util.h"
#include "engine/assets/resource_manager.h"
#include "engine/scene/template.h"
#include "engine/scene/utils_nodes.h"
#include "sound/sound_manager.h"
#include "ui/framework/ui_manager.h"
#include "ui/panels/launch_panel.h"
#include "ui/toolkit/ui_popup_list.h"

// What the manager loads for others.
namespace client {

namespace {

constexpr const char* SPLASH_PANEL = "Prefab/UI/SplashPanel";
constexpr const char* LAUNCH_PANEL = "Prefab/UI/LaunchPanel";
constexpr float ICON_RETRY_DELAY = 1; // seconds

// Opened hidden while a battle loads, so that they show without a delay in it.
constexpr const UIPathData* PRELOADED[] = {&UIDefine::BattleEventTip, &UIDefine::BattleKillTip,
                                           &UIDefine::BattleNoticeTip, &UIDefine::WeaponQuickActionPanel,
                                           &UIDefine::CombatOpenTip};

} // namespace

// Progress counts the panels already done: with five of them it reads 0, 0.2, 0.4, 0.6 and 0.8,
// and the end is told by FinishProcess alone. The manager is looked up anew for each panel, since
// the routine is suspended in between.
Routine UIManager::PreloadBattleUIRes(AsyncProcessInfoPtr asyncProcessInfo) {
    asyncProcessInfo->StartProcess();
    for (size_t i = 0; i < std::size(PRELOADED); ++i) {
        asyncProcessInfo->SetProgress(float(i) / float(std::size(PRELOADED)));
        // Not active and not async: the lookup by name right below needs the panel to be there
        // already, and an async load could still be under way.
        ShowUI(*PRELOADED[i], {}, {}, false, false);
        if (Node* panel = s_Instance ? s_Instance->GetUIObjByPath(PRELOADED[i]->name) : nullptr)
            panel->WakeHidden(); // which makes its copies now, not when it first shows
        co_await FrameShare();
    }
    asyncProcessInfo->FinishProcess(true);
}

// ---- templates

bool UIManager::LoadItem(const UIPathData& pathData, const OnLoadUIItemDelegate& delLoadItem,
                         const Value& param, bool bAsync) {
    if (!s_Instance) {
        LogUtil::ErrorLog("ui manager is not init");
        return false;
    }
    // The callback and its parameter are captured by value, because an async load may end after
    // this call has returned. True only says that the request was passed on; a failed load shows
    // as an empty template in the callback.
    BundleManager::LoadUI([delLoadItem, param](const AssetPtr& asset, const Value&, const Value&,
                                               const Value&) { delLoadItem(Template::From(asset), param); },
                          pathData, {}, {}, bAsync);
    return true;
}

bool UIManager::LoadItem(const std::string& strPath, int32_t nUIType, const OnLoadUIItemDelegate& delLoadItem,
                         const Value& param, bool bAsync) {
    return LoadItem(UIPathData(strPath, static_cast<UITYPE>(nUIType), true, bAsync), delLoadItem, param,
                    bAsync);
}

// ---- players' icons

void UIManager::LoadPlayerIcon(const UpdatePlayerIconDelegate& updatePlayerIcon, UISprite* sprite,
                               bool useSprite, const std::string& url, int32_t iconBgId, bool fitTexture) {
    if (!s_Instance)
        return LogUtil::ErrorLog("ui manager is not init");
    // The request is shared because the load callback and the retry both hold on to it after this
    // call.
    LoadPlayerIcon(std::make_shared<PlayerIconData>(
        PlayerIconData{updatePlayerIcon, sprite, useSprite, url, iconBgId, fitTexture}));
}

void UIManager::LoadPlayerIcon(const std::shared_ptr<PlayerIconData>& icon) {
    // Once the template is kept, the icon is made and the callback told before this returns.
    if (s_Instance->m_PlayerIconPrefab)
        return s_Instance->AddPlayerIcon(s_Instance->m_PlayerIconPrefab, icon);
    LoadItem(
        UIDefine::PlayerIconItem,
        [icon](const std::shared_ptr<Template>& loaded, const Value&) {
            s_Instance->AddPlayerIcon(loaded, icon);
        },
        {}, false);
}

// Runs for a kept template as well as for one just loaded. The sprite is tested first, so a
// request whose sprite is gone ends here, without a copy and without another try.
void UIManager::AddPlayerIcon(const std::shared_ptr<Template>& loaded,
                              const std::shared_ptr<PlayerIconData>& icon) {
    if (!icon->sprite)
        return;
    // An empty result is stored, too, which leaves nothing kept and makes the next request load
    // again.
    m_PlayerIconPrefab = loaded;
    if (!loaded) {
        LogUtil::ErrorLog("load player icon res is null");
        // Tries go on, one after each delay, until the template loads or the sprite is gone. The
        // callback hears nothing of the failures.
        StartRoutine(RetryPlayerIcon(icon));
        return;
    }
    Node* copy = loaded->Instantiate(icon->sprite->GetNode());
    auto playerIcon = copy->GetComponent<PlayerIcon>();
    if (!playerIcon)
        return copy->Destroy();
    copy->SetLocalPlace({}, {}, ONES);
    icon->updatePlayerIconEvent(playerIcon, icon->sprite, icon->useSprite, icon->url, icon->iconBgId,
                                icon->fitTexture);
}

// Takes the pointer by value: the routine's own copy keeps the request alive over the wait, where
// a reference could outlive what it refers to.
Routine UIManager::RetryPlayerIcon(std::shared_ptr<PlayerIconData> icon) {
    co_await Seconds(ICON_RETRY_DELAY);
    if (icon->sprite)
        LoadPlayerIcon(icon);
}

// ---- before there are panels

void UIManager::AddLaunchPanel(const std::string& path) {
    if (Node* panel = ResourceManager::InstantiateResource(path, true)) {
        Utils::BindObjToParent(panel, m_Layers[LAUNCH].root, {}, {}, ONES);
        panel->SetActive(true);
    }
    // One sign for each layer from LAUNCH to MESSAGE: the first and the last are shown, the five
    // between them are not. This is done even when the panel could not be made.
    SetLayersShown("+-----+");
}

void UIManager::ShowSplashPanel() {
    if (!s_Instance)
        return LogUtil::ErrorLog("ui manager is not init");
    s_Instance->AddLaunchPanel(SPLASH_PANEL);
}

void UIManager::ShowLaunchPanel() {
    if (!s_Instance)
        return LogUtil::ErrorLog("ui manager is not init");
    s_Instance->AddLaunchPanel(LAUNCH_PANEL);
}

// Looks only at the first child of the login layer. Without a manager, a child or a SplashPanel on
// it, nothing happens and nothing is logged.
void UIManager::ShowLoginSpine() {
    const Node* login = s_Instance ? s_Instance->m_Layers[LOGIN].root.Get() : nullptr;
    auto splash = login && login->ChildCount() > 0 ? login->Child(0)->GetComponent<SplashPanel>() : nullptr;
    if (splash)
        splash->DoLaunch();
}

// ---- sounds

void UIManager::PlaySound(int32_t id) {
    SoundManager::Instance().PlayBGMusic(id);
}
void UIManager::PlayEffectSound(int32_t id) {
    SoundManager::Instance().PlaySoundEffect(id);
}
void UIManager::PlayCommunicationSound(int32_t id) {
    SoundManager::Instance().PlayCommunicationSound(id);
}

// The callback is added to those already there, so calling this twice with the same one registers
// it twice.
void UIManager::PopuplistDelegate(UIPopupList* poplist, const MyAction<>& callback) {
    if (poplist)
        poplist->m_OnChange.Add(callback);
}

} // namespace client
