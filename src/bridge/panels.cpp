/*
 * Registers the user interface with scripts: the panel manager, the helper functions, the message
 * box, and the parts that sit on panels. Each Expose function builds constant tables of members
 * and hands them to Expose with the name scripts use, and ExposePanels runs all of them. Small
 * wrappers stand in front of the C++ functions where a script's call has a different shape, mainly
 * for shorter argument lists and for arguments that may or may not be null.
 */
#include "bridge/bridge.h"
#include "engine/scene/template.h"
#include "script/expose.h"
#include "ui/framework/player_icon.h"
#include "ui/framework/ui_manager.h"
#include "ui/framework/ui_tools.h"
#include "ui/panels/common_tip.h"
#include "ui/panels/loading_panel.h"
#include "ui/panels/message_box.h"
#include "ui/toolkit/ui_picture.h"
#include "ui/toolkit/ui_popup_list.h"
#include "ui/toolkit/ui_touch_camera.h"
#include "ui/widgets/scroll_helpers.h"
#include "ui/widgets/spine_change_skin.h"
#include "ui/widgets/tab_controller.h"
#include "ui/widgets/ui_wrap_table.h"

namespace client {

namespace {

using M = UIManager;
using Path = const std::string&;

// With fewer arguments than the manager's own, whose defaults hold then.
bool ShowUI(Path path, int32_t type) {
    // Default arguments are no part of a function's type, so a pointer to the manager's ShowUI
    // would demand all five arguments. Each shorter list therefore needs a function of its own, in
    // which the compiler fills in the rest.
    return M::ShowUI(path, type);
}
bool ShowUIThen(Path path, int32_t type, const M::OnOpenUIDelegate& onOpened) {
    return M::ShowUI(path, type, onOpened);
}
bool ShowUIWith(Path path, int32_t type, const M::OnOpenUIDelegate& onOpened, const Value& param) {
    return M::ShowUI(path, type, onOpened, param);
}
bool LoadItem(Path path, int32_t type, const M::OnLoadUIItemDelegate& onLoaded) {
    return M::LoadItem(path, type, onLoaded);
}
// The same scheme as for ShowUI, with one difference: the shortest form of LoadItem already
// includes the callback.
bool LoadItemWith(Path path, int32_t type, const M::OnLoadUIItemDelegate& onLoaded, const Value& param) {
    return M::LoadItem(path, type, onLoaded, param);
}

Routine PreloadBattleUIRes(const AsyncProcessInfoPtr& progress) {
    // A null progress object is replaced by a fresh one, so the manager's routine has something to
    // report to even when the script doesn't follow the progress.
    return M::PreloadBattleUIRes(progress ? progress : std::make_shared<AsyncProcessInfo>());
}

void ExposeManager() {
    // ShowUI is listed four times, for two, three, four and five arguments, and LoadItem three
    // times, for three, four and five. The full forms name their signature because an overloaded
    // function can't be bound by its name alone. If a parameter is added to either function, its
    // wrappers and the signature written here must be brought into line.
    static constexpr ScriptMember members[] = {
        SCRIPT_METHOD(M, Instance),
        SCRIPT_CALL(M, "ShowUI", &ShowUI),
        SCRIPT_CALL(M, "ShowUI", &ShowUIThen),
        SCRIPT_CALL(M, "ShowUI", &ShowUIWith),
        SCRIPT_OVERLOAD(M, ShowUI, bool(Path, int32_t, const M::OnOpenUIDelegate&, const Value&, bool)),
        SCRIPT_OVERLOAD(M, CloseUI, void(Path, int32_t)),
        SCRIPT_METHOD(M, GetUIObjByPath),
        SCRIPT_METHOD(M, ShowSplashPanel),
        SCRIPT_METHOD(M, ShowLaunchPanel),
        SCRIPT_METHOD(M, ShowLoginSpine),
        SCRIPT_METHOD(M, CloseLoadingPanel),
        SCRIPT_METHOD(M, IsShowLoadingPanel),
        SCRIPT_OVERLOAD(M, IsOpening, bool(std::string_view)),
        SCRIPT_METHOD(M, EnableAllUIVisible),
        SCRIPT_METHOD(M, CloseBattleBaseAndTipUI),
        SCRIPT_CALL(M, "PreloadBattleUIRes", &PreloadBattleUIRes),
        SCRIPT_METHOD(M, OnSceneEnter),
        SCRIPT_METHOD(M, OnSceneExit),
        SCRIPT_CALL(M, "LoadItem", &LoadItem),
        SCRIPT_CALL(M, "LoadItem", &LoadItemWith),
        SCRIPT_OVERLOAD(M, LoadItem, bool(Path, int32_t, const M::OnLoadUIItemDelegate&, const Value&, bool)),
        SCRIPT_OVERLOAD(M, LoadPlayerIcon,
                        void(const M::UpdatePlayerIconDelegate&, UISprite*, bool, Path, int32_t, bool)),
        SCRIPT_METHOD(M, PopuplistDelegate),
        SCRIPT_METHOD(M, PlaySound),
        SCRIPT_METHOD(M, PlayEffectSound),
        SCRIPT_METHOD(M, PlayCommunicationSound),
        SCRIPT_DELEGATE(OnOpenUIDelegate),
        SCRIPT_DELEGATE(OnLoadUIItemDelegate),
        SCRIPT_DELEGATE(UpdatePlayerIconDelegate),
    };
    Expose<M, Component>("Game.UI.UIManager", members);
    static constexpr ScriptMember item[] = {SCRIPT_GETTER(Template, Root),
                                            SCRIPT_METHOD(Template, Instantiate)};
    Expose<Template>("Template", item);
}

// The node must be there.
template <auto Change, typename Action>
void ChangeListening(Node& node, const Action& action) {
    // Change is a template argument, so each instantiation is a plain function with its target
    // built in, which a constant table can hold. The address turns the reference back into the
    // pointer that the UITools functions take.
    Change(&node, action);
}

void ExposeTools() {
    using T = UITools;
// The parentheses around the function keep the comma between the template arguments from splitting
// the argument of SCRIPT_CALL. LISTENING(AddListenPressEvent, PressAction) thus binds
// "AddListenPressEvent" to ChangeListening<&UITools::AddListenPressEvent, UITools::PressAction>.
#define LISTENING(Name, Action) SCRIPT_CALL(T, #Name, (&ChangeListening<&T::Name, T::Action>))
    // RestFingers is listed with the tools for scripts, but the function behind it belongs to
    // UITouchCamera.
    static constexpr ScriptMember tools[] = {
        SCRIPT_METHOD(T, FindSubPathObj),
        SCRIPT_METHOD(T, EnableShow),
        SCRIPT_METHOD(T, EnableUIRenderOverOtherPanelExceptGuide),
        SCRIPT_METHOD(T, SetTransSameWithUIPathPos),
        SCRIPT_METHOD(T, SetUITransformSameWithWorldPos),
        SCRIPT_METHOD(T, MakeUITransformDoTweenMove),
        SCRIPT_METHOD(T, CreateDynamicBoxColliders),
        SCRIPT_METHOD(T, SetSpritesGrey),
        SCRIPT_METHOD(T, EnableAnchorUpdateMode),
        LISTENING(AddListenClickEvent, TouchAction),
        LISTENING(RemoveListenClickEvent, TouchAction),
        LISTENING(AddListenDragEndEvent, TouchAction),
        LISTENING(RemoveListenDragEndEvent, TouchAction),
        LISTENING(AddListenPressEvent, PressAction),
        LISTENING(RemoveListenPressEvent, PressAction),
        SCRIPT_CALL(T, "RestFingers", &UITouchCamera::Rest),
    };
#undef LISTENING
    Expose<T>("Game.UI.UITools", tools);
}

// Questions to the player, by rows of the dictionary or with texts of the script's own.
void ExposeMessageBox() {
    using B = CMessageBoxLogic;
    using Action = const MyAction<>&;
    // Each box takes two numbers or two texts, followed by one action for OK, or two for OK and
    // cancel. Both forms have the same count of arguments, so only the types of the first two tell
    // them apart.
    static constexpr ScriptMember box[] = {
        SCRIPT_OVERLOAD(B, OpenOKBox, void(int32_t, int32_t, Action)),
        SCRIPT_OVERLOAD(B, OpenOKBox, void(Path, Path, Action)),
        SCRIPT_OVERLOAD(B, OpenOKCancelBox, void(int32_t, int32_t, Action, Action)),
        SCRIPT_OVERLOAD(B, OpenOKCancelBox, void(Path, Path, Action, Action)),
        SCRIPT_METHOD(B, OpenWaitBox),
        SCRIPT_METHOD(B, CloseBox),
        SCRIPT_OVERLOAD(B, IsShown, bool()),
        SCRIPT_OVERLOAD(B, IsShown, bool(Path)),
    };
    Expose<B, Component>("Game.UI.CMessageBoxLogic", box);
}

// Registers the components that panels are built from, one table and one Expose call per class.
// The short aliases are local to this function and are there for the macros; scripts see only the
// text passed to Expose.
void ExposeParts() {
    using T = TabButton;
    static constexpr ScriptMember tab[] = {
        SCRIPT_METHOD(T, HighLightTab), SCRIPT_METHOD(T, SetLightTabEnabled), SCRIPT_METHOD(T, OnTabClick),
        SCRIPT_FIELD(T, objHighLight),  SCRIPT_FIELD(T, objNormal),           SCRIPT_FIELD(T, targetObject)};
    Expose<T, Component>("Game.UI.TabButton", tab);
    using C = TabController;
    static constexpr ScriptMember tabs[] = {
        SCRIPT_METHOD(C, InitData),         SCRIPT_METHOD(C, InitGrid),
        SCRIPT_METHOD(C, OnTabClicked),     SCRIPT_METHOD(C, ChangeTab),
        SCRIPT_METHOD(C, EnableClick),      SCRIPT_METHOD(C, GetTabButton),
        SCRIPT_METHOD(C, GetHighlightTab),  SCRIPT_METHOD(C, SortTabGrid),
        SCRIPT_FIELD(C, startSelectTab),    SCRIPT_FIELD(C, delTabChanged),
        SCRIPT_DELEGATE(TabChangedDelegate)};
    Expose<C, Component>("Game.UI.TabController", tabs);
    using W = UIWrapTable;
    static constexpr ScriptMember table[] = {
        SCRIPT_METHOD(W, InitItemDataFlag), SCRIPT_METHOD(W, ClearItemDataFlag),
        SCRIPT_METHOD(W, GetChild),         SCRIPT_METHOD(W, Reposition),
        SCRIPT_METHOD(W, ReposToRight),     SCRIPT_METHOD(W, ReposToLeft),
        SCRIPT_METHOD(W, InitData),         SCRIPT_METHOD(W, WrapTable),
        SCRIPT_METHOD(W, UpdateItem),       SCRIPT_METHOD(W, UpdateShowIndex),
        SCRIPT_METHOD(W, MoveToNextPage),   SCRIPT_METHOD(W, MoveToLastPage),
        SCRIPT_METHOD(W, MoveToTarget),     SCRIPT_FIELD(W, onInitializeItem),
        SCRIPT_DELEGATE(OnInitializeItem)};
    // This class builds on UITable, not directly on Component as the other parts here do. Its
    // script name also has no "Game.UI." in front, and scripts must write it just so.
    Expose<W, UITable>("UIWrapTable", table);
    using I = PlayerIcon;
    // Init is bound in its four-argument form alone, so other overloads can't be reached from
    // scripts through this table.
    static constexpr ScriptMember icon[] = {SCRIPT_OVERLOAD(I, Init, void(bool, Path, int32_t, bool)),
                                            SCRIPT_METHOD(I, UpdateSize), SCRIPT_METHOD(I, UpdateDepth),
                                            SCRIPT_METHOD(I, UpdateIconFrame), SCRIPT_GETTER(I, IconUrl)};
    Expose<I, Component>("Game.UI.PlayerIcon", icon);
    using S = SpineChangeSkin;
    static constexpr ScriptMember skin[] = {SCRIPT_METHOD(S, Reset), SCRIPT_METHOD(S, GetInfo),
                                            SCRIPT_METHOD(S, CreateRegionAttachmentByTexture),
                                            SCRIPT_METHOD(S, DoTweenAlphe)};
    Expose<S, Component>("SpineChangeSkin", skin);
    using H = HeldTip;
    // Scripts get the two ids as plain fields; no method is bound that would react when they
    // change.
    static constexpr ScriptMember held[] = {SCRIPT_FIELD(H, m_ItemId), SCRIPT_FIELD(H, m_CardId)};
    Expose<H, Component>("Game.UI.HeldTip", held);
    using L = LoadingPanel;
    // Only the progress display is bound on the panel itself. Closing it and asking whether it is
    // shown go through UIManager, with CloseLoadingPanel and IsShowLoadingPanel.
    static constexpr ScriptMember loading[] = {SCRIPT_METHOD(L, ShowProgress)};
    Expose<L, Component>("Game.UI.LoadingPanel", loading);
}

} // namespace

// The one function here that other sources can link to, as the four steps sit in the unnamed
// namespace. A new group of panels needs its own step called from here, or scripts won't see it.
void ExposePanels() {
    ExposeManager();
    ExposeTools();
    ExposeMessageBox();
    ExposeParts();
}

} // namespace client
