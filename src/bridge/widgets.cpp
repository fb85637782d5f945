/*
 * Registers the widgets, their callbacks, the tweens and the animation player for scripts. Each
 * group function builds static constexpr member tables and passes them to Expose with the C++
 * type, its base and its script name. Small free functions at hand act as extensions where a
 * script is to call a member through one fixed signature. Fields named for events are mostly
 * read-only: a script works with the object it finds there and can't put another in its place.
 * ExposeWidgets runs the four groups.
 */
#include "bridge/bridge.h"
#include "engine/animation/animation_player.h"
#include "engine/animation/tweener.h"
#include "script/expose.h"
#include "ui/framework/dictionary_text.h"
#include "ui/toolkit/ui_button.h"
#include "ui/toolkit/ui_event_listener.h"
#include "ui/toolkit/ui_input.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_layout.h"
#include "ui/toolkit/ui_panel.h"
#include "ui/toolkit/ui_picture.h"
#include "ui/toolkit/ui_popup_list.h"
#include "ui/toolkit/ui_progress_bar.h"
#include "ui/toolkit/ui_scroll_view.h"

// What scripts reach of the interface's widgets.
namespace client {

namespace {

// In an extension the first parameter is the object that the script calls it on, and the rest are
// the script's arguments. MyAction<> limits these three to callbacks that take no arguments.
void AddCallback(Callbacks& callbacks, const MyAction<>& called) {
    callbacks.Add(called);
}
void RemoveCallback(Callbacks& callbacks, const MyAction<>& called) {
    callbacks.Remove(called);
}
void SetCallback(Callbacks& callbacks, const MyAction<>& called) {
    callbacks.Set(called);
}

// Gives scripts a single form that takes a string. A further parameter of UILabel::SetText, if it
// has one, keeps its default, and a result would be dropped.
void SetText(UILabel& label, const std::string& text) {
    label.SetText(text);
}

// Assigns, so a second call replaces the earlier function instead of adding to it.
void SetOnInitializeItem(UIWrapContent& content, const std::function<void(Node*, int32_t)>& fill) {
    content.m_OnInitializeItem = fill;
}

void ExposePictures() {
    using W = UIWidget;
    // A property names its getter first and its setter second. The color is offered as a pair of
    // methods instead, so scripts call GetColor and SetColor, while Width or Alpha is read and
    // written like a field.
    static constexpr ScriptMember widget[] = {
        SCRIPT_PROPERTY(W, Width, SetWidth), SCRIPT_PROPERTY(W, Height, SetHeight),
        SCRIPT_PROPERTY(W, Depth, SetDepth), SCRIPT_PROPERTY(W, Alpha, SetAlpha),
        SCRIPT_METHOD(W, GetColor),          SCRIPT_METHOD(W, SetColor),
        SCRIPT_METHOD(W, LowCorner),         SCRIPT_METHOD(W, HighCorner),
    };
    Expose<W, Component>("Game.UI.UIWidget", widget);
    using L = UILabel;
    static constexpr ScriptMember label[] = {
        SCRIPT_EXTENSION(L, SetText, &SetText),
        SCRIPT_METHOD(L, GetText),
        SCRIPT_PROPERTY(L, FontSize, SetFontSize),
        SCRIPT_METHOD(L, LineCount),
        SCRIPT_METHOD(L, PrintedSize),
    };
    // The base is UIWidget, so size, depth, alpha and color are not repeated for labels; the same
    // holds for pictures.
    Expose<L, W>("Game.UI.UILabel", label);
    using P = UIPicture;
    // Getter and setter needn't share a stem: IsGrey goes with SetGrey, as IsClickable does with
    // SetClickable on buttons.
    static constexpr ScriptMember picture[] = {
        SCRIPT_PROPERTY(P, FillAmount, SetFillAmount), SCRIPT_PROPERTY(P, IsGrey, SetGrey),
        SCRIPT_METHOD(P, PictureSize), SCRIPT_METHOD(P, MakePixelPerfect)};
    Expose<P, W>("Game.UI.UIPicture", picture);
    static constexpr ScriptMember sprite[] = {SCRIPT_PROPERTY(UISprite, SpriteName, SetSpriteName),
                                              SCRIPT_PROPERTY(UISprite, Atlas, SetAtlas)};
    // The chain is UISprite, UIPicture, UIWidget, Component. A sprite thus has SpriteName from its
    // own table, FillAmount from the picture's and Width from the widget's, and each base must
    // already be registered when its heir is.
    Expose<UISprite, P>("Game.UI.UISprite", sprite);
    static constexpr ScriptMember texture[] = {SCRIPT_PROPERTY(UITexture, MainTexture, SetMainTexture)};
    Expose<UITexture, P>("Game.UI.UITexture", texture);
    using A = UISpriteAnimation;
    static constexpr ScriptMember animation[] = {SCRIPT_METHOD(A, Play), SCRIPT_METHOD(A, Pause),
                                                 SCRIPT_METHOD(A, ResetToBeginning),
                                                 SCRIPT_GETTER(A, IsPlaying)};
    // This and the two types after it have Component as their base, not UIWidget, so they bring no
    // Width or Alpha of their own.
    Expose<A, Component>("Game.UI.UISpriteAnimation", animation);
    using T = TypewriterEffect;
    static constexpr ScriptMember writer[] = {SCRIPT_METHOD(T, ResetToBeginning), SCRIPT_METHOD(T, Finish),
                                              SCRIPT_READONLY_FIELD(T, m_OnFinished)};
    Expose<T, Component>("Game.UI.TypewriterEffect", writer);
    static constexpr ScriptMember dictionary[] = {SCRIPT_METHOD(DictionaryText, ShowAll)};
    Expose<DictionaryText, Component>("Game.UI.DictionaryText", dictionary);
}

void ExposeControls() {
    // Callbacks is a plain type without a base. Add, Remove and Set go through the adapters above,
    // while Clear takes no callback and is bound directly.
    static constexpr ScriptMember callbacks[] = {
        SCRIPT_EXTENSION(Callbacks, Add, &AddCallback), SCRIPT_EXTENSION(Callbacks, Remove, &RemoveCallback),
        SCRIPT_EXTENSION(Callbacks, Set, &SetCallback), SCRIPT_METHOD(Callbacks, Clear)};
    Expose<Callbacks>("Callbacks", callbacks);
    using B = UIButton;
    // m_SoundId and m_DisabledColor can be written straight, with no setter behind them, whereas
    // IsClickable goes through SetClickable. A field that comes to need work on each change has to
    // become a property here.
    static constexpr ScriptMember button[] = {SCRIPT_PROPERTY(B, IsClickable, SetClickable),
                                              SCRIPT_FIELD(B, m_SoundId), SCRIPT_FIELD(B, m_DisabledColor),
                                              SCRIPT_READONLY_FIELD(B, m_OnClick)};
    Expose<B, Component>("Game.UI.UIButton", button);
    using T = UIToggle;
    static constexpr ScriptMember toggle[] = {SCRIPT_PROPERTY(T, Value, SetValue), SCRIPT_FIELD(T, m_Group),
                                              SCRIPT_READONLY_FIELD(T, m_OnChange)};
    Expose<T, Component>("Game.UI.UIToggle", toggle);
    using P = UIProgressBar;
    static constexpr ScriptMember bar[] = {SCRIPT_PROPERTY(P, Value, SetValue), SCRIPT_FIELD(P, m_StepCount),
                                           SCRIPT_READONLY_FIELD(P, m_OnChange)};
    Expose<P, Component>("Game.UI.UIProgressBar", bar);
    // Only the end of a drag is new. Value, m_StepCount and m_OnChange come from UIProgressBar,
    // registered just before.
    static constexpr ScriptMember slider[] = {SCRIPT_READONLY_FIELD(UISlider, m_OnDragFinished)};
    Expose<UISlider, P>("Game.UI.UISlider", slider);
    using I = UIInput;
    // Value and IsSelected pass through setters, while the default text and the character limit
    // are bare fields. The three events are read-only.
    static constexpr ScriptMember input[] = {
        SCRIPT_PROPERTY(I, Value, SetValue),  SCRIPT_PROPERTY(I, IsSelected, SetSelected),
        SCRIPT_FIELD(I, m_DefaultText),       SCRIPT_FIELD(I, m_CharacterLimit),
        SCRIPT_READONLY_FIELD(I, m_OnSubmit), SCRIPT_READONLY_FIELD(I, m_OnChange),
        SCRIPT_READONLY_FIELD(I, m_OnLeave)};
    Expose<I, Component>("Game.UI.UIInput", input);
    using L = UIPopupList;
    // m_Items is a writable field, so a script can replace the choices; the current one goes
    // through SetValue.
    static constexpr ScriptMember list[] = {SCRIPT_PROPERTY(L, Value, SetValue), SCRIPT_FIELD(L, m_Items),
                                            SCRIPT_METHOD(L, Open), SCRIPT_METHOD(L, Close),
                                            SCRIPT_READONLY_FIELD(L, m_OnChange)};
    Expose<L, Component>("Game.UI.UIPopupList", list);
}

void ExposeLists() {
    using P = UIPanel;
    // ViewSize has no setter in this table, unlike the clip offset.
    static constexpr ScriptMember panel[] = {
        SCRIPT_PROPERTY(P, Depth, SetDepth), SCRIPT_PROPERTY(P, Alpha, SetAlpha),
        SCRIPT_PROPERTY(P, ClipOffset, SetClipOffset), SCRIPT_GETTER(P, ViewSize)};
    Expose<P, Component>("Game.UI.UIPanel", panel);
    using G = UIGrid;
    // m_OnCustomSort is writable and can be replaced by a script, unlike m_OnReposition beside it.
    // The cell sizes are bare fields too, so no setter runs when one is changed; Reposition and
    // RepositionLater are separate calls.
    static constexpr ScriptMember grid[] = {
        SCRIPT_METHOD(G, Reposition),    SCRIPT_METHOD(G, RepositionLater),
        SCRIPT_METHOD(G, GetChildList),  SCRIPT_FIELD(G, m_MaxPerLine),
        SCRIPT_FIELD(G, m_CellWidth),    SCRIPT_FIELD(G, m_CellHeight),
        SCRIPT_FIELD(G, m_OnCustomSort), SCRIPT_READONLY_FIELD(G, m_OnReposition)};
    Expose<G, Component>("Game.UI.UIGrid", grid);
    static constexpr ScriptMember table[] = {SCRIPT_FIELD(UITable, m_Padding)};
    // A table is registered as a kind of grid, so it has the grid's members, m_CellWidth among
    // them, and adds its padding.
    Expose<UITable, G>("Game.UI.UITable", table);
    using S = UIScrollView;
    static constexpr ScriptMember scroll[] = {SCRIPT_METHOD(S, MoveRelative),
                                              SCRIPT_METHOD(S, RestrictWithinBounds),
                                              SCRIPT_METHOD(S, ResetPosition),
                                              SCRIPT_METHOD(S, SpringTo),
                                              SCRIPT_METHOD(S, Stop),
                                              SCRIPT_GETTER(S, IsDragging),
                                              SCRIPT_GETTER(S, Panel),
                                              SCRIPT_READONLY_FIELD(S, m_OnDragStarted),
                                              SCRIPT_READONLY_FIELD(S, m_OnDragFinished),
                                              SCRIPT_READONLY_FIELD(S, m_OnMomentumMove),
                                              SCRIPT_READONLY_FIELD(S, m_OnStoppedMoving)};
    Expose<S, Component>("Game.UI.UIScrollView", scroll);
    using C = UICenterOnChild;
    // The signature selects the CenterOn that takes a Node*; no other form of it is offered to
    // scripts here.
    static constexpr ScriptMember center[] = {
        SCRIPT_METHOD(C, Recenter), SCRIPT_OVERLOAD(C, CenterOn, void(Node*)),
        SCRIPT_GETTER(C, CenteredObject), SCRIPT_READONLY_FIELD(C, m_OnCenter)};
    Expose<C, Component>("Game.UI.UICenterOnChild", center);
    using W = UIWrapContent;
    // The fill function is offered through its setter alone, so this table lets a script set
    // m_OnInitializeItem but not read it back.
    static constexpr ScriptMember wrap[] = {SCRIPT_FIELD(W, m_ItemSize), SCRIPT_FIELD(W, m_MinIndex),
                                            SCRIPT_FIELD(W, m_MaxIndex),
                                            SCRIPT_EXTENSION(W, SetOnInitializeItem, &SetOnInitializeItem),
                                            SCRIPT_METHOD(W, SortBasedOnScrollMovement)};
    Expose<W, Component>("Game.UI.UIWrapContent", wrap);
}

// A script gives just the clip's name. Further parameters of the player's own method, if there are
// any, keep their defaults, and its bool goes back to the script. CrossFade works the same way.
bool Play(AnimationPlayer& player, const std::string& clip) {
    return player.Play(clip);
}
bool CrossFade(AnimationPlayer& player, const std::string& clip) {
    return player.CrossFade(clip);
}

void ExposeMovement() {
    using T = Tweener;
    // Timing, direction and the finish event are listed once for all tweens. The types below add
    // only their two ends, m_From and m_To, each in the type that the tween moves between.
    static constexpr ScriptMember tween[] = {
        SCRIPT_FIELD(T, m_Duration),   SCRIPT_FIELD(T, m_Delay),
        SCRIPT_METHOD(T, PlayForward), SCRIPT_METHOD(T, PlayReverse),
        SCRIPT_METHOD(T, Toggle),      SCRIPT_METHOD(T, ResetToBeginning),
        SCRIPT_GETTER(T, Factor),      SCRIPT_READONLY_FIELD(T, m_OnFinished)};
    Expose<T, Component>("Tweener", tween);
    static constexpr ScriptMember position[] = {SCRIPT_FIELD(TweenPosition, m_From),
                                                SCRIPT_FIELD(TweenPosition, m_To)};
    Expose<TweenPosition, T>("TweenPosition", position);
    static constexpr ScriptMember rotation[] = {SCRIPT_FIELD(TweenRotation, m_From),
                                                SCRIPT_FIELD(TweenRotation, m_To)};
    Expose<TweenRotation, T>("TweenRotation", rotation);
    static constexpr ScriptMember scale[] = {SCRIPT_FIELD(TweenScale, m_From),
                                             SCRIPT_FIELD(TweenScale, m_To)};
    Expose<TweenScale, T>("TweenScale", scale);
    static constexpr ScriptMember color[] = {SCRIPT_FIELD(TweenColor, m_From),
                                             SCRIPT_FIELD(TweenColor, m_To)};
    Expose<TweenColor, T>("TweenColor", color);
    static constexpr ScriptMember alpha[] = {SCRIPT_FIELD(TweenAlpha, m_From),
                                             SCRIPT_FIELD(TweenAlpha, m_To)};
    Expose<TweenAlpha, T>("TweenAlpha", alpha);
    using A = AnimationPlayer;
    static constexpr ScriptMember player[] = {
        SCRIPT_EXTENSION(A, Play, &Play), SCRIPT_EXTENSION(A, CrossFade, &CrossFade), SCRIPT_METHOD(A, Stop)};
    Expose<A, Component>("AnimationPlayer", player);
}

} // namespace

// No group names a base from another, so their order is free. A new type derived from one of these
// belongs after its base, most simply in the same group.
void ExposeWidgets() {
    ExposePictures();
    ExposeControls();
    ExposeLists();
    ExposeMovement();
}

} // namespace client
