#pragma once

#include "engine/animation/tweener.h"
#include "ui/framework/ui_controller_base.h"
#include "ui/toolkit/ui_label.h"

#include <deque>

namespace client {

class BattleEliminateTipItemManager : public Component {
    CLIENT_COMPONENT(BattleEliminateTipItemManager, Component)
public:
    Ref<UILabel> m_NormalLabel, m_LightLabel; // one over the other
    std::vector<Ref<Tweener>> m_Tweeners;     // the banner closes when the longest ends

    void SetInfo(const std::string& msgText, const MyAction<>& callback);
    void CloseUI();

private:
    MyAction<> onCloseUI;
};

// Banners that tell of many kills in a row, one after the other.
class BattleEliminateTipManager : public UIControllerBase<BattleEliminateTipManager> {
    CLIENT_COMPONENT(BattleEliminateTipManager, UIControllerBase<BattleEliminateTipManager>)
public:
    Ref<Node> m_MessageItem, m_MsgRoot; // a new copy of the first for each text

    void RequestShowMessage(const std::string& msgText) { m_QueueMessage.push_back(msgText); }

    void Awake() override;
    void Update() override;

private:
    void OnBannerClosed();

    Ref<Node> m_CurShowItem;
    std::deque<std::string> m_QueueMessage;
};

} // namespace client
