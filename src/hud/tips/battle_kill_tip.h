#pragma once

#include "engine/animation/tweener.h"
#include "event/event_records.h"
#include "ui/framework/ui_controller_base.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_layout.h"

#include <deque>

namespace client {

// A line of the kill feed.
class BattleKillTipItemManager : public Component {
    CLIENT_COMPONENT(BattleKillTipItemManager, Component)
public:
    std::vector<Ref<Tweener>> m_showTweeners, m_closeTweeners;
    Ref<UILabel> m_summondNameLabel;

    void SetInfo(const Events::BattleKill& kill, const MyAction<>& callback);
    void CloseUI(); // goes away and calls back
    void Clear();

private:
    Routine Close(float seconds);
    MyAction<> onCloseUI;
};

// Who felled whom: a few lines, of which the oldest leaves at a steady pace. What strangers do to each other
// makes room when there is more to tell.
class BattleKillTipManager : public UIControllerBase<BattleKillTipManager> {
    CLIENT_COMPONENT(BattleKillTipManager, UIControllerBase<BattleKillTipManager>)
public:
    Ref<Node> m_messageItem;
    Ref<UIGrid> m_grid;
    Ref<Node> m_idleItemPosition; // above the lines that don't show
    Ref<TweenPosition> m_tween;   // the grid's, after a line has gone
    int32_t m_maxShow = 3;
    float m_lifeTime = 5;     // seconds from one leaving to the next
    float m_hurryTime = 1.2f; // the same while others wait

    void RequestShowMessage(const Events::BattleKill& kill);
    static std::string OwnFall(); // the player's, unless somebody fell after him

    void Awake() override;
    void OnEnable() override;
    void Update() override;

private:
    void ShowMessage();
    void OnItemClosed();
    void EndSlide();
    void Relay();

    float m_timer = 0;
    bool m_tweenLock = false;                               // a line is leaving
    std::deque<Ref<Node>> m_queueIdleItem, m_queueShowItem; // the oldest first
    std::deque<Events::BattleKill> m_queueMessage;
    Events::BattleKill m_Last;
};

} // namespace client
