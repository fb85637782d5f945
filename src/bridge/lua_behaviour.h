#pragma once

#include "engine/animation/animation_player.h"
#include "engine/animation/tweener.h"
#include "engine/render/shader.h"
#include "script/script_function.h"
#include "ui/toolkit/ui_button.h"
#include "ui/toolkit/ui_input.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_layout.h"
#include "ui/toolkit/ui_picture.h"
#include "ui/toolkit/ui_popup_list.h"
#include "ui/toolkit/ui_progress_bar.h"
#include "ui/toolkit/ui_scroll_view.h"

#include <map>

namespace client {

// Tells the script of that name what happens to its node: Awake, Start, OnEnable, OnDisable, OnDestroy and
// OnClick.
class LuaBehaviour : public Component {
    CLIENT_COMPONENT(LuaBehaviour, Component)
public:
    std::string m_luaFileName;

    void OnClickEvent(Node* obj);

    void Awake() override;
    void OnEnable() override;
    void Start() override;
    void OnDisable() override;
    void OnDestroy() override;
};

// A panel that a script drives: it lists the widgets that the script uses, and binds clicks to functions.
class UILuaBehaviour : public LuaBehaviour {
    CLIENT_COMPONENT(UILuaBehaviour, LuaBehaviour)
public:
    std::vector<Ref<UISprite>> List_Sprite;
    std::vector<Ref<UILabel>> List_Label;
    std::vector<Ref<UIButton>> List_Button;
    std::vector<Ref<UISlider>> List_Slider;
    std::vector<Ref<UIGrid>> List_Grid;
    std::vector<Ref<UIToggle>> List_Toggle;
    std::vector<Ref<Node>> List_Object;
    std::vector<std::shared_ptr<Shader>> List_Shader;
    std::vector<Ref<UITexture>> List_Texture;
    std::vector<Ref<UITable>> List_Table;
    std::vector<Ref<UIProgressBar>> List_ProgressBar;
    std::vector<Ref<UISpriteAnimation>> List_Animation;
    std::vector<Ref<UIPopupList>> List_PopupList;
    std::vector<Ref<UIInput>> List_Input;
    std::vector<Ref<Tweener>> List_Tweener;
    std::vector<Ref<UIScrollView>> List_ScrollView;
    std::vector<Ref<UIWrapContent>> List_WrapContent;
    std::vector<Ref<AnimationPlayer>> List_Animations;
    std::vector<Ref<TypewriterEffect>> List_WriterEffects;

    // Replaces whatever else heard the node's clicks. Throws ArgumentError when a node of that name is bound.
    void AddClick(Node* go, const ScriptFunction& luafunc);
    void RemoveClick(Node* go);
    void ClearClick() { m_btnFuncDic.clear(); }

    void OnDestroy() override;

private:
    struct Bound {
        Ref<Node> node;
        ScriptFunction function;
    };
    void OnBoundClick(const std::string& name, Node* go) const;

    std::map<std::string, Bound> m_btnFuncDic; // by the node's name
};

} // namespace client
