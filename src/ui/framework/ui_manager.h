#pragma once

#include "core/async_process_info.h"
#include "event/show_actions.h"
#include "ui/framework/player_icon.h"
#include "ui/framework/ui_define.h"
#include "ui/toolkit/ui_picture.h"

#include <array>

namespace client {

class Font;
class Template;
class UIPopupList;

// Opens and closes all panels, each on the layer of its kind, by name. It stands on the interface's root,
// which survives scene changes. Closing a pop-up opens the one below it again.
class UIManager : public Component {
    CLIENT_COMPONENT(UIManager, Component)
public:
    static UIManager* Instance() { return s_Instance; } // none before the root is made

    // ---- panels. Without a manager nothing happens; opening one is an error in the log then.
    // Told once the panel shows, or that it could not be loaded, with what the caller gave along.
    using OnOpenUIDelegate = Show::UiShow::OnOpenUIDelegate;
    // False when it was refused, or when the panel is still loading for somebody else: then only `bActive`
    // counts. A panel that is not active is loaded and stays hidden.
    static bool ShowUI(const UIPathData& pathData, const OnOpenUIDelegate& delOpenUI = {},
                       const Value& param = {}, bool bActive = true, bool bAsync = true);
    static bool ShowUI(const std::string& strPath, int32_t nUIType, const OnOpenUIDelegate& delOpenUI = {},
                       const Value& param = {}, bool bAsync = true);
    static void CloseUI(const UIPathData& pathData);
    static void CloseUI(const std::string& strPath, int32_t nUIType);
    static void CloseLoadingPanel();
    static bool IsShowLoadingPanel();
    static bool IsOpening();                      // panels that were asked for are still being loaded
    static bool IsOpening(std::string_view name); // that one; its callback isn't told when it is given up
    static void EnableAllUIVisible(bool isVisible);
    static void CloseBattleBaseAndTipUI(); // leaves pop-ups and messages
    static void CloseBattleBaseUI();       // leaves tips, too

    // By its name; none when it isn't open.
    Node* GetUIObjByPath(std::string_view strUIPath) const;

    void OnSceneEnter(); // has the scripts open the new scene's panels
    void OnSceneExit();
    void OnBattleLoaded(); // ends the loading scene; what the player is asked there stays till he answers

    // ---- what is loaded for others
    static Routine PreloadBattleUIRes(AsyncProcessInfoPtr asyncProcessInfo); // hidden, one in a frame
    // A template to copy from; none when it can't be loaded.
    using OnLoadUIItemDelegate = MyAction<const std::shared_ptr<Template>&, const Value& /*param*/>;
    static bool LoadItem(const UIPathData& pathData, const OnLoadUIItemDelegate& delLoadItem,
                         const Value& param = {}, bool bAsync = true);
    static bool LoadItem(const std::string& strPath, int32_t nUIType, const OnLoadUIItemDelegate& delLoadItem,
                         const Value& param = {}, bool bAsync = true);

    using UpdatePlayerIconDelegate =
        MyAction<PlayerIcon*, UISprite*, bool /*useSprite*/, const std::string& /*url*/, int32_t /*iconBgId*/,
                 bool /*fitTexture*/>;
    // Puts a new icon below the sprite, at once or when it has loaded, and then hands it to the callback with
    // the other values.
    static void LoadPlayerIcon(const UpdatePlayerIconDelegate& updatePlayerIcon, UISprite* sprite,
                               bool useSprite, const std::string& url, int32_t iconBgId, bool fitTexture);

    static void ShowSplashPanel();
    static void ShowLaunchPanel();
    static void ShowLoginSpine();

    static void PlaySound(int32_t id); // music, which changes at once
    static void PlayEffectSound(int32_t id);
    static void PlayCommunicationSound(int32_t id); // ends the one before it
    static void PopuplistDelegate(UIPopupList* poplist, const MyAction<>& callback);

    void Awake() override;
    void OnDestroy() override;

private:
    // In the order of their roots. All up to MESSAGE are switched on and off by what opens and closes.
    enum LayerId {
        LAUNCH,
        LOGIN,
        BASE,
        POP_COVER,
        POP_HIDE,
        TIP,
        MESSAGE,
        SPINE,
        NEVER_DESTROY,
        LOADING,
        COUNT
    };
    using Panels = std::map<std::string, Ref<Node>, std::less<>>;
    struct Layer {
        Ref<Node> root;
        Panels panels;
    };
    struct PlayerIconData {
        UpdatePlayerIconDelegate updatePlayerIconEvent;
        Ref<UISprite> sprite;
        bool useSprite;
        std::string url;
        int32_t iconBgId;
        bool fitTexture;
    };

    static LayerId LayerOf(UITYPE uiType); // COUNT when panels of that kind have none
    void OnUiShow(const Show::UiShow& action);
    void OnUiClose(const Show::UiClose& action);

    bool Open(const UIPathData& pathData, const OnOpenUIDelegate& delOpenUI, const Value& param, bool bActive,
              bool bAsync);
    void Close(const UIPathData& pathData);
    void OnDoAddUI(int32_t request, const std::shared_ptr<Template>& loaded, const UIPathData& pathData,
                   const OnOpenUIDelegate& callback, const Value& param);
    Node* AddPanel(const Template& loaded, const UIPathData& pathData, LayerId layer);
    void SwitchLayersFor(LayerId added);
    void SetLayersShown(std::string_view shown);
    bool TryDestroyUI(LayerId layer, const std::string& name);
    void CloseLoginUI(const std::string& name);
    void CloseAllLoginUI();
    void TryPushToUIStack(const UIPathData& pathData);
    void CleanUp(bool hasMessages);
    void InVToLobby();

    void AddLaunchPanel(const std::string& path);
    static void LoadPlayerIcon(const std::shared_ptr<PlayerIconData>& icon);
    void AddPlayerIcon(const std::shared_ptr<Template>& loaded, const std::shared_ptr<PlayerIconData>& icon);
    static Routine RetryPlayerIcon(std::shared_ptr<PlayerIconData> icon);

    static inline Ref<UIManager> s_Instance;

    std::array<Layer, COUNT> m_Layers;
    Panels m_dicCacheUI; // closed, hidden and kept
    struct Waiting {
        int32_t request; // its number; one that was given up may still load
        bool isActive;   // whether to show it then
        LayerId layer;
        std::vector<Show::UiShow> later{}; // what show actions told it meanwhile
    };
    std::map<std::string, Waiting, std::less<>> m_dicWaitLoad; // being loaded
    int32_t m_RequestCount = 0;
    std::vector<UIPathData> m_uiStack; // open pop-ups
    std::shared_ptr<Template> m_PlayerIconPrefab;
    std::shared_ptr<Font> m_Font; // its letters stay drawn from one scene to the next
};

} // namespace client
