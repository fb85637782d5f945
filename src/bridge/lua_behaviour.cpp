/*
 * Connects nodes with the scripts that drive them. LuaBehaviour forwards the events of its node's
 * life to the script named by m_luaFileName. UILuaBehaviour adds clicks: it keeps the bound
 * functions by node name, and the listener on a node looks its function up there at each click.
 */
#include "bridge/lua_behaviour.h"

#include "bridge/bridge.h"
#include "core/errors.h"
#include "core/singleton.h"
#include "event/game_event_dispatch.h"
#include "script/expose.h"
#include "script/lua_manager.h"
#include "ui/toolkit/ui_event_listener.h"

namespace client {

CLIENT_COMPONENT_FIELDS(LuaBehaviour, m_luaFileName)
CLIENT_COMPONENT_FIELDS(UILuaBehaviour, List_Sprite, List_Label, List_Button, List_Slider, List_Grid,
                        List_Toggle, List_Object, List_Shader, List_Texture, List_Table, List_ProgressBar,
                        List_Animation, List_PopupList, List_Input, List_Tweener, List_ScrollView,
                        List_WrapContent, List_Animations, List_WriterEffects)

void LuaBehaviour::Awake() {
    // Of the events of the node's life, this is the one that brings the node along, so a script
    // that needs it later has to keep it from here.
    GameEventDispatch::DispatchEventToLWithLuaTabName(m_luaFileName, "Awake", GetNode());
}
void LuaBehaviour::OnEnable() {
    GameEventDispatch::DispatchEventToLWithLuaTabName(m_luaFileName, "OnEnable");
}
void LuaBehaviour::Start() {
    GameEventDispatch::DispatchEventToLWithLuaTabName(m_luaFileName, "Start");
}
void LuaBehaviour::OnDisable() {
    GameEventDispatch::DispatchEventToLWithLuaTabName(m_luaFileName, "OnDisable");
}
void LuaBehaviour::OnDestroy() {
    GameEventDispatch::DispatchEventToLWithLuaTabName(m_luaFileName, "OnDestroy");
    // After the script's own OnDestroy, so that what it lets go of there can be collected too.
    Singleton<LuaManager>::GetInstance()->LuaGC();
}
void LuaBehaviour::OnClickEvent(Node* obj) {
    GameEventDispatch::DispatchEventToLWithLuaTabName(m_luaFileName, "OnClick", obj);
}

void UILuaBehaviour::AddClick(Node* go, const ScriptFunction& luafunc) {
    if (!go || !luafunc)
        return;
    const std::string name(go->Name());
    // Two nodes that are both called Close cannot be bound at the same time. A second attempt
    // throws before the listener is touched and leaves the first binding as it was.
    if (!m_btnFuncDic.emplace(name, Bound{go, luafunc}).second)
        throw ArgumentError("clicks on " + name + " are bound already");
    // The listener holds the name and a reference to the panel, not the function. Unbinding
    // therefore only has to drop the entry, and a click after the panel is gone does nothing.
    UIEventListener::Get(go)->m_OnClick.Set([self = Ref<UILuaBehaviour>(this), name](Node* clicked) {
        if (self)
            self->OnBoundClick(name, clicked);
    });
}

// Goes by the name alone. The listener stays on the node but finds no entry any more.
void UILuaBehaviour::RemoveClick(Node* go) {
    if (go)
        m_btnFuncDic.erase(std::string(go->Name()));
}

void UILuaBehaviour::OnBoundClick(const std::string& name, Node* go) const {
    const auto bound = m_btnFuncDic.find(name);
    if (bound != m_btnFuncDic.end() && bound->second.node == go)      // another may have taken the name since
        CallScript<void>(ScriptFunction(bound->second.function), go); // which may unbind itself
}

// The script hears of the end first, while its clicks are still bound.
void UILuaBehaviour::OnDestroy() {
    LuaBehaviour::OnDestroy();
    ClearClick();
}

void ExposeBehaviours() {
    using L = LuaBehaviour;
    static constexpr ScriptMember behaviour[] = {SCRIPT_METHOD(L, OnClickEvent)};
    // Before UILuaBehaviour, which names this type as its base.
    Expose<L, Component>("Game.Lua.LuaBehaviour", behaviour);
    ExposeFields<L>(L::Type().fields, true);
    using U = UILuaBehaviour;
    static constexpr ScriptMember panel[] = {SCRIPT_METHOD(U, AddClick), SCRIPT_METHOD(U, RemoveClick),
                                             SCRIPT_METHOD(U, ClearClick)};
    Expose<U, L>("Game.Lua.UILuaBehaviour", panel);
    ExposeFields<U>(U::Type().fields, true);
}

} // namespace client
