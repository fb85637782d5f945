/*
 * Opens and closes panels, which lie in layers under one root node. Show actions and the static
 * calls end in Open, which notes a request in m_dicWaitLoad and then takes a panel that is there
 * or loads its template. Both ways meet in OnDoAddUI, which drops the request, switches the
 * layers, puts a pop-up on the stack and calls back. Close cancels a request, hides or removes the
 * panel and brings back the pop-up beneath. Changing scenes empties most layers, together with the
 * cache, the stack and the requests that belong to those layers.
 */
#include "ui/framework/ui_manager.h"

#include "config/running_scene.h"
#include "core/game_setting.h"
#include "core/log_util.h"
#include "engine/assets/resource_manager.h"
#include "engine/render/font.h"
#include "engine/scene/collider.h"
#include "engine/scene/template.h"
#include "engine/scene/utils_nodes.h"
#include "event/event_define.h"
#include "event/show_handlers.h"
#include "lobby/user_account_data.h"
#include "lobby/user_game_data.h"
#include "ui/framework/ui_host.h"
#include "ui/framework/ui_load_resource.h"
#include "ui/framework/ui_tools.h"
#include "ui/toolkit/ui_panel.h"
#include "ui/toolkit/ui_touch_camera.h"

namespace client {

CLIENT_COMPONENT_FIELDS(UIManager)

namespace {

constexpr const char* SCENE_SCRIPT = "UIRootControl";
constexpr float LOBBY_DELAY = 0.7f; // seconds, for the waiting panel to come

// A layer's panels lie above those of the layers before it: this is added to the depths in their templates.
// Loading hides all but messages, since a lost connection must not wait unseen.
struct LayerRow {
    const char* root;
    UITYPE uiType;
    int32_t depth;
};
// The rows must stand in the order of LayerId, since LayerOf turns an index into one and the
// strings below address layers by position. A part with depth 5 in its template lands at 325 among
// the tips.
constexpr LayerRow LAYERS[] = {
    {"LaunchUIRoot", UITYPE::INVALID, 0},
    {"LoginUIRoot", UITYPE::TYPE_LOGIN, 20},
    {"BaseUIRoot", UITYPE::TYPE_BASE, 40},
    {"PopCoverUIRoot", UITYPE::TYPE_POP_COVER, 160},
    {"PopHideUIRoot", UITYPE::TYPE_POP_HIDE, 160},
    {"TipUIRoot", UITYPE::TYPE_TIP, 320},
    {"MessageUIRoot", UITYPE::TYPE_MESSAGE, 360},
    {"SpineUIRoot", UITYPE::TYPE_SPINE, 400},
    {"NeverDesUIRoot", UITYPE::TYPE_NEVERDESTROY, 420},
    {"LoadingUIRoot", UITYPE::TYPE_LOADING, 350},
};

// What an event does to the layers from the first on: "+" shows one, "-" hides it, "." leaves it.
constexpr std::string_view SHOWN_AT_START = "+++++++", SHOWN_AFTER_LOGIN = ".-++.+++",
                           SHOWN_AFTER_POP_HIDE = "--+++++", SHOWN_AFTER_POP_UPS = "..+....",
                           SHOWN_WITHOUT_BATTLE = "---++-+";
// The places stand for launch, login, base, pop-cover, pop-hide, tip and message, in this order.
// "----+++" thus hides the first four and shows the others. Layers without a place stay as they
// are, and so does everything for a type that isn't named here.
constexpr std::string_view ShownFor(UITYPE added) {
    switch (added) {
    case UITYPE::TYPE_LOGIN:
        return "-++---+";
    case UITYPE::TYPE_BASE:
    case UITYPE::TYPE_POP_COVER:
        return "--+++++";
    case UITYPE::TYPE_POP_HIDE:
        return "----+++";
    case UITYPE::TYPE_TIP:
        return ".....+.";
    case UITYPE::TYPE_MESSAGE:
        return "......+";
    default:
        return "";
    }
}

bool IsPopUp(const UIPathData& pathData) {
    return pathData.uiType == UITYPE::TYPE_POP_COVER || pathData.uiType == UITYPE::TYPE_POP_HIDE;
}

// Nobody can have aimed at what a panel has just covered or uncovered, or at the panel itself. Only at the
// fire: the thumbs of a battle never rest.
constexpr float DOUBLE_TAP = 0.3f, REST_AFTER_OPENING = 0.2f, REST_AFTER_SCREEN = 0.5f; // seconds

bool IsRestedFrom(const Node& panel) {
    return RunningScene::Current().IsOnLobbyScene() && !panel.GetComponentsBelow<BoxCollider>().empty();
}

// Who closes a panel himself knows what lies below, and may have tapped twice.
void RestAfterClosing(const Node& panel, float seconds) {
    if (!IsRestedFrom(panel))
        return;
    if (UITouchCamera::HasJustTapped())
        UITouchCamera::RestFromDoubleTap(seconds);
    else
        UITouchCamera::Rest(seconds);
}

bool IsHere(const UIManager* manager) {
    if (!manager)
        LogUtil::ErrorLog("ui manager is not init");
    return manager != nullptr;
}

} // namespace

// ---- the root

void UIManager::Awake() {
    // A new layer needs a row in the table, too.
    static_assert(std::size(LAYERS) == COUNT);
    s_Instance = this;
    GetNode()->SurviveSceneLoads();
    if (Node* background = GetNode()->Find("Camera-BG"); background && !GameSetting::IsEnableCameraBg)
        background->SetActive(false);
    for (size_t i = 0; i < COUNT; ++i) {
        // A root that the node brings along is used; a missing one is made, so the layers can rely
        // on having theirs.
        Node* root = GetNode()->Find(LAYERS[i].root);
        m_Layers[i].root = root ? root : Utils::CreateObjToParent(GetNode(), LAYERS[i].root);
    }
    SetLayersShown(SHOWN_AT_START);

    HandleShow<Show::UiShow, &UIManager::OnUiShow>(this);
    HandleShow<Show::UiClose, &UIManager::OnUiClose>(this);
    HandleShow<Show::UiSubPathShow>([](const Show::UiSubPathShow& action) {
        UITools::EnableShow(action.Panel, action.SubObjPath, action.IsShow);
    });
}

void UIManager::OnDestroy() {
    // Another manager may have taken the place since, and must keep it.
    if (s_Instance == this)
        s_Instance = nullptr;
}

// Starts after the launch layer, so INVALID finds nothing. COUNT means that there is no such layer
// and must be checked before it serves as an index.
UIManager::LayerId UIManager::LayerOf(UITYPE uiType) {
    for (size_t i = LOGIN; i < COUNT; ++i) {
        if (LAYERS[i].uiType == uiType)
            return static_cast<LayerId>(i);
    }
    return COUNT;
}

// Each character belongs to the layer at its position. A string shorter than the list leaves the
// remaining layers alone, and an empty one changes nothing.
void UIManager::SetLayersShown(std::string_view shown) {
    for (size_t i = 0; i < shown.size(); ++i) {
        if (shown[i] != '.' && m_Layers[i].root)
            m_Layers[i].root->SetActive(shown[i] == '+');
    }
}

// The layers for spines, for what is never destroyed and for loading have no place in these
// strings and keep their state.
void UIManager::EnableAllUIVisible(bool isVisible) {
    if (s_Instance)
        s_Instance->SetLayersShown(isVisible ? "+++++++" : "-------");
}

void UIManager::CloseBattleBaseAndTipUI() {
    if (s_Instance)
        s_Instance->SetLayersShown(SHOWN_WITHOUT_BATTLE);
}

void UIManager::CloseBattleBaseUI() {
    if (s_Instance)
        s_Instance->SetLayersShown("..-....");
}

// ---- opening

// Two results of a battle may come in one turn, or two pieces of news, and each is to be told.
void UIManager::OnUiShow(const Show::UiShow& action) {
    if (auto waiting = m_dicWaitLoad.find(action.Panel); waiting != m_dicWaitLoad.end()) {
        waiting->second.isActive = true;
        // Its callback runs with its own parameter once the panel is there, after that of the
        // first request.
        waiting->second.later.push_back(action);
        return;
    }
    if (const UIPathData* pathData = UIDefine::Find(action.Panel))
        ShowUI(*pathData, action.OnOpen, action.Param, true, pathData->isAsync);
    else
        LogUtil::ErrorLog("there is no panel {0}", action.Panel);
}

bool UIManager::ShowUI(const UIPathData& pathData, const OnOpenUIDelegate& delOpenUI, const Value& param,
                       bool bActive, bool bAsync) {
    return IsHere(s_Instance) && s_Instance->Open(pathData, delOpenUI, param, bActive, bAsync);
}

// For panels outside the table. They are destroyed on closing, and a type that no layer has makes
// Open return false.
bool UIManager::ShowUI(const std::string& strPath, int32_t nUIType, const OnOpenUIDelegate& delOpenUI,
                       const Value& param, bool bAsync) {
    return ShowUI(UIPathData(strPath, static_cast<UITYPE>(nUIType), true, bAsync), delOpenUI, param, true,
                  bAsync);
}

bool UIManager::Open(const UIPathData& pathData, const OnOpenUIDelegate& delOpenUI, const Value& param,
                     bool bActive, bool bAsync) {
    const LayerId layer = LayerOf(pathData.uiType);
    if (layer == COUNT)
        return false;
    // While a panel loads, another direct call only decides whether it will show. Its callback
    // isn't kept, and the result is false.
    if (auto waiting = m_dicWaitLoad.find(pathData.name); waiting != m_dicWaitLoad.end()) {
        waiting->second.isActive = bActive;
        return false;
    }
    if (RunningScene::Current().IsOnLobbyScene() && UITouchCamera::s_CurrentTouch)
        UITouchCamera::Rest(DOUBLE_TAP); // of two fingers, too, the first one counts
    // The number tells a cancelled load from a newer one of the same name. Opened as 1, closed and
    // opened as 2, a panel ignores the template that comes for 1.
    const int32_t request = ++m_RequestCount;
    m_dicWaitLoad[pathData.name] = {request, bActive, layer};
    Panels& panels = m_Layers[layer].panels;
    // A kept panel moves back among the open ones and needs no loading. One whose node is gone is
    // dropped here and loaded anew.
    if (auto cached = m_dicCacheUI.extract(pathData.name); cached && cached.mapped())
        panels.insert(std::move(cached));
    if (auto found = panels.find(pathData.name); found != panels.end()) {
        if (found->second) {
            // Nothing has to be loaded, so the callback runs before this returns.
            OnDoAddUI(request, nullptr, pathData, delOpenUI, param);
            return true;
        }
        panels.erase(found); // somebody destroyed it
    }
    BundleManager::LoadUI(
        [self = Ref(this), request, pathData, delOpenUI, param](const AssetPtr& asset, const Value&,
                                                                const Value&, const Value&) {
            if (self)
                self->OnDoAddUI(request, Template::From(asset), pathData, delOpenUI, param);
        },
        pathData, {}, {}, bAsync);
    return true;
}

// The end of an opening, with the loaded template or, for a panel that is there, without.
void UIManager::OnDoAddUI(int32_t request, const std::shared_ptr<Template>& loaded,
                          const UIPathData& pathData, const OnOpenUIDelegate& callback, const Value& param) {
    const auto waiting = m_dicWaitLoad.find(pathData.name);
    if (waiting == m_dicWaitLoad.end() || waiting->second.request != request) // closed meanwhile
        return;
    // Read only now, because calls made during the load may have changed it.
    const bool isActive = waiting->second.isActive;
    const std::vector<Show::UiShow> later = std::move(waiting->second.later);
    // The request goes before any callback runs; otherwise one that opens this panel again would
    // be taken for a call during the load.
    m_dicWaitLoad.erase(waiting);
    const LayerId layer = LayerOf(pathData.uiType);
    // Looking it up makes an empty entry, which has to go again below if there is no panel.
    Ref<Node> panel = m_Layers[layer].panels[pathData.name];
    if (!panel && loaded)
        panel = AddPanel(*loaded, pathData, layer);
    if (!panel) {
        m_Layers[layer].panels.erase(pathData.name);
        return callback(false, param);
    }
    panel->SetActive(true);
    SwitchLayersFor(layer);
    panel->SetActive(isActive);
    if (isActive && IsRestedFrom(*panel))
        UITouchCamera::Rest(REST_AFTER_OPENING);
    // On the stack before the callback, so that a callback which closes the panel finds it there.
    TryPushToUIStack(pathData);
    callback(true, param);
    for (const Show::UiShow& action : later)
        action.OnOpen(true, action.Param);
}

Node* UIManager::AddPanel(const Template& loaded, const UIPathData& pathData, LayerId layer) {
    // A pop-up lies above those that are open, and so does a message; all else lies as the templates say.
    int32_t depth = LAYERS[layer].depth;
    // The layer's own depth is the least. With a part at 165 open among the pop-ups, the added
    // depth rises from 160 to 166, and parts with 0 and 3 in the template land at 166 and 169.
    const auto riseAbove = [&](LayerId others) {
        for (const UIPanel* panel : m_Layers[others].root->GetComponentsBelow<UIPanel>())
            depth = std::max(depth, panel->Depth() + 1);
    };
    if (IsPopUp(pathData)) {
        riseAbove(POP_COVER);
        riseAbove(POP_HIDE);
    } else if (layer == MESSAGE) {
        riseAbove(MESSAGE);
    }
    // Made only after the depths were measured, or it would have to rise above itself.
    Node* panel = loaded.Instantiate(m_Layers[layer].root);
    panel->SetName(pathData.name);
    panel->SetLocalPosition({});
    panel->SetLocalScale(ONES);
    for (UIPanel* part : panel->GetComponentsBelow<UIPanel>(true))
        part->SetDepth(part->Depth() + depth);
    m_Layers[layer].panels[pathData.name] = panel;
    return panel;
}

void UIManager::SwitchLayersFor(LayerId added) {
    if (added == LOGIN)
        Utils::CleanChildObj(m_Layers[LAUNCH].root);
    // Before the layers are set at the end, since closing a login panel switches them as well.
    if (added == BASE)
        CloseAllLoginUI();
    const Node* base = m_Layers[BASE].root;
    if (added == TIP && base && !base->IsActiveSelf())
        return; // a battle goes on behind its result; its news would lie over that
    SetLayersShown(ShownFor(LAYERS[added].uiType));
}

// ---- closing

void UIManager::OnUiClose(const Show::UiClose& action) {
    if (const UIPathData* pathData = UIDefine::Find(action.Panel))
        CloseUI(*pathData);
}

void UIManager::CloseUI(const UIPathData& pathData) {
    if (s_Instance)
        s_Instance->Close(pathData);
}

void UIManager::CloseUI(const std::string& strPath, int32_t nUIType) {
    CloseUI(UIPathData(strPath, static_cast<UITYPE>(nUIType)));
}

// Panels of the base layer are only hidden and stay in their map, so the next opening finds them
// without loading. Those of other layers are taken out.
void UIManager::Close(const UIPathData& pathData) {
    m_dicWaitLoad.erase(pathData.name); // what is still loading is ignored when it comes
    const LayerId layer = LayerOf(pathData.uiType);
    if (layer == COUNT)
        return;
    if (layer == BASE) {
        auto found = m_Layers[BASE].panels.find(pathData.name);
        if (found != m_Layers[BASE].panels.end() && found->second)
            found->second->SetActive(false);
    } else if (layer == LOGIN) {
        CloseLoginUI(pathData.name);
    } else if (TryDestroyUI(layer, pathData.name) && layer == POP_HIDE) {
        SetLayersShown(SHOWN_AFTER_POP_HIDE);
    }
    if (layer == LOADING)
        BundleManager::ReleaseUIAtlasBundle(AtlasType::AT_Loading);

    // Asked before the name is taken off the stack, because only the closing of the topmost pop-up
    // brings back another.
    const bool wasOnTop = !m_uiStack.empty() && m_uiStack.back().name == pathData.name;
    // Nor does it come back when those above it close: nobody would fill it.
    std::erase_if(m_uiStack, [&](const UIPathData& each) { return each.name == pathData.name; });
    if (!wasOnTop)
        return;
    if (m_uiStack.empty())
        return SetLayersShown(SHOWN_AFTER_POP_UPS);
    // A copy, since the entry is popped before Open pushes it again. With A below B, closing B
    // leaves A, which is taken off, opened and pushed once more. It comes without a callback or
    // parameter, and the layers are switched for A's type.
    const UIPathData next = m_uiStack.back(); // comes back on the stack when it is open
    m_uiStack.pop_back();
    Open(next, {}, {}, true, true);
}

void UIManager::CloseLoginUI(const std::string& name) {
    if (TryDestroyUI(LOGIN, name))
        SetLayersShown(SHOWN_AFTER_LOGIN);
}

void UIManager::CloseAllLoginUI() {
    // Goes over a copy, because each closing takes its panel out of the map.
    for (const auto& [name, panel] : Panels(m_Layers[LOGIN].panels))
        CloseLoginUI(name);
}

// True only if a living panel was there. The entry leaves the map in either case, so a node
// destroyed elsewhere leaves no trace.
bool UIManager::TryDestroyUI(LayerId layer, const std::string& name) {
    auto found = m_Layers[layer].panels.extract(name);
    if (!found || !found.mapped())
        return false;
    Node* panel = found.mapped();
    RestAfterClosing(*panel, layer == MESSAGE ? DOUBLE_TAP : REST_AFTER_SCREEN);
    panel->SetActive(false); // at once, since it is destroyed only with the frame
    auto record = UIPathData::DicUIName().find(name);
    // A panel without a record isn't kept. One that should be is destroyed all the same if the
    // cache already has its name.
    const bool isKept = record != UIPathData::DicUIName().end() && !record->second.isDestroyOnUnload;
    if (!isKept || !m_dicCacheUI.insert(std::move(found)).inserted)
        ResourceManager::DestroyResourceWithoutRecycle(panel, false);
    return true;
}

void UIManager::CloseLoadingPanel() {
    if (IsHere(s_Instance))
        CloseUI(UIDefine::LoadingPanelRoot);
}

// ---- the stack of pop-ups

void UIManager::TryPushToUIStack(const UIPathData& pathData) {
    // Opening the topmost again adds nothing. Opening A below B once more gives A, B, A; closing A
    // then removes both entries and B comes back.
    if (IsPopUp(pathData) && (m_uiStack.empty() || m_uiStack.back().name != pathData.name))
        m_uiStack.push_back(pathData);
}

// ---- what is open

Node* UIManager::GetUIObjByPath(std::string_view strUIPath) const {
    // The keys are the panels' names. A hidden panel of the base layer is found as well, but one
    // that waits in the cache is not.
    for (const Layer& layer : m_Layers) {
        auto found = layer.panels.find(strUIPath);
        if (found != layer.panels.end() && found->second)
            return found->second;
    }
    return nullptr;
}

bool UIManager::IsShowLoadingPanel() {
    // Asks for the entry, not for the node's state; while the panel is still loading there is
    // none.
    return s_Instance && s_Instance->m_Layers[LOADING].panels.contains(UIDefine::LoadingPanelRoot.name);
}

bool UIManager::IsOpening() {
    return s_Instance && !s_Instance->m_dicWaitLoad.empty();
}

bool UIManager::IsOpening(std::string_view name) {
    return s_Instance && s_Instance->m_dicWaitLoad.contains(name);
}

// ---- scenes

void UIManager::OnSceneEnter() {
    const RunningScene& scene = RunningScene::Current();
    CloseUI(UIDefine::RegisterPanel); // a newcomer who has lost the server signs in anew
    if (UserAccountData::IsLogin())
        CloseUI(UIDefine::LoginPanel);
    if (scene.IsOnLobbyScene() && !UserAccountData::IsLogin()) {
        UIHost::Instance().ShowLoginPanel();
    } else if (scene.IsOnLobbyScene()) {
        UITouchCamera::Rest(REST_AFTER_SCREEN); // a result's button lay where the camp has others
        GameEventDispatch::DispatchEventToL(CLEventDefine::UI_WaitingPanel_WaitingAni, Args());
        CallLater<&UIManager::InVToLobby>(LOBBY_DELAY);
    } else {
        GameEventDispatch::DispatchEventToLWithLuaTabName(SCENE_SCRIPT,
                                                          scene.IsOnLoadingScene()
                                                              ? CLEventDefine::UI_Scene_ShowLoadingUI
                                                              : CLEventDefine::UI_Scene_ShowBattleReadyUI,
                                                          Ref(this));
    }
}

void UIManager::InVToLobby() {
    bool& isFirst = UserGameData::Instance().IsFirstEnterLobbyScene;
    GameEventDispatch::DispatchEventToLWithLuaTabName(SCENE_SCRIPT, CLEventDefine::UI_Scene_ShowLobbyUI,
                                                      std::exchange(isFirst, false));
}

void UIManager::OnSceneExit() {
    m_Font = Font::Default();
    CleanUp(true);
}

// Like leaving a scene, except that open messages and those still loading stay.
void UIManager::OnBattleLoaded() {
    m_Font = Font::Default();
    CleanUp(false);
}

void UIManager::CleanUp(bool hasMessages) {
    m_PlayerIconPrefab = nullptr;
    UILoadResource::ClearData();
    // Kept panels still hang beneath the roots that are emptied below, so the cache must not offer
    // them again.
    m_dicCacheUI.clear();
    m_uiStack.clear();
    // Login, never-destroyed and loading panels aren't in this list: they outlast the change, and
    // so do requests for them.
    for (LayerId layer : {LAUNCH, BASE, POP_COVER, POP_HIDE, TIP, MESSAGE, SPINE}) {
        if (layer == MESSAGE && !hasMessages)
            continue;
        m_Layers[layer].panels.clear();
        Utils::CleanChildObj(m_Layers[layer].root);
        // What the last scene asked for must not come up in the next one.
        std::erase_if(m_dicWaitLoad, [layer](const auto& each) { return each.second.layer == layer; });
    }
}

} // namespace client
