#include "bridge/bridge.h"
#include "script/expose.h"
#include "ui/framework/dictionary_text.h"
#include "ui/framework/ui_manager.h"
#include "ui/framework/ui_tools.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_picture.h"
#include "ui/toolkit/ui_progress_bar.h"

namespace client {

namespace {

using M = UIManager;

bool ShowUI(const std::string& path, int32_t type) {
    return M::ShowUI(path, type);
}

// Calls back once the panel is there.
bool ShowUIThen(const std::string& path, int32_t type, const UIManager::OnOpenUIDelegate& onOpened) {
    return M::ShowUI(path, type, onOpened);
}

void SetText(UILabel& label, const std::string& text) {
    label.SetText(text);
}

} // namespace

void ExposePanels() {
    static constexpr ScriptMember members[] = {
        SCRIPT_CALL(M, "ShowUI", &ShowUI),
        SCRIPT_CALL(M, "ShowUI", &ShowUIThen),
        SCRIPT_OVERLOAD(M, CloseUI, void(const std::string&, int32_t)),
        SCRIPT_METHOD(M, ShowSplashPanel),
        SCRIPT_METHOD(M, ShowLaunchPanel),
        SCRIPT_METHOD(M, CloseLoadingPanel),
        SCRIPT_METHOD(M, IsShowLoadingPanel),
        SCRIPT_METHOD(M, EnableAllUIVisible),
        SCRIPT_METHOD(M, CloseBattleBaseAndTipUI),
    };
    Expose<M, Component>("Game.UI.UIManager", members);

    using T = UITools;
    static constexpr ScriptMember tools[] = {
        SCRIPT_METHOD(T, FindSubPathObj),
        SCRIPT_METHOD(T, EnableShow),
        SCRIPT_METHOD(T, EnableUIRenderOverOtherPanelExceptGuide),
        SCRIPT_METHOD(T, SetTransSameWithUIPathPos),
        SCRIPT_METHOD(T, SetUITransformSameWithWorldPos),
        SCRIPT_METHOD(T, MakeUITransformDoTweenMove),
        SCRIPT_METHOD(T, CreateDynamicBoxColliders),
        SCRIPT_METHOD(T, SetSpritesGrey),
        SCRIPT_METHOD(T, AddListenClickEvent),
        SCRIPT_METHOD(T, RemoveListenClickEvent),
        SCRIPT_METHOD(T, AddListenDragEndEvent),
        SCRIPT_METHOD(T, RemoveListenDragEndEvent),
        SCRIPT_METHOD(T, AddListenPressEvent),
        SCRIPT_METHOD(T, RemoveListenPressEvent),
    };
    Expose<T>("Game.UI.UITools", tools);

    static constexpr ScriptMember label[] = {SCRIPT_EXTENSION(UILabel, SetText, &SetText)};
    Expose<UILabel, Component>("Game.UI.UILabel", label);
    static constexpr ScriptMember sprite[] = {SCRIPT_PROPERTY(UISprite, SpriteName, SetSpriteName),
                                              SCRIPT_PROPERTY(UISprite, Height, SetHeight)};
    Expose<UISprite, Component>("Game.UI.UISprite", sprite);
    static constexpr ScriptMember dictionary[] = {SCRIPT_METHOD(DictionaryText, ShowAll)};
    Expose<DictionaryText, Component>("Game.UI.DictionaryText", dictionary);
    static constexpr ScriptMember bar[] = {SCRIPT_PROPERTY(UIProgressBar, Value, SetValue)};
    Expose<UIProgressBar, Component>("Game.UI.UIProgressBar", bar);
}

} // namespace client
