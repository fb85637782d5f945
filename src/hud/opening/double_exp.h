#pragma once

#include "engine/animation/tweener.h"
#include "event/listening.h"
#include "ui/toolkit/ui_button.h"
#include "ui/toolkit/ui_label.h"

namespace client {

// Before a battle opens the player may use double experience for it: an item, or one of the week's uses.
// Widgets may be missing.
class DoubleExpLogic : public Component {
    CLIENT_COMPONENT(DoubleExpLogic, Component)
public:
    Ref<UILabel> DoubleExpLabel, WeeklyDoubleExpLabel;
    Ref<UIButton> DoubleExpUseBtn, WeeklyUseBtn;
    Ref<PlayTween> LeftBtn; // slides the panel in
    Ref<Node> RightBtn;     // and out
    Ref<Node> TweenPos;     // the part that slides

    void Awake() override { Listen(); }
    void Start() override;
    void OnClickUseDoubleExp();
    void OnClickUseWeeklyDoubleExp();
    void OnTweenFinished(); // shows the other arrow

private:
    void Listen();
    void Init();
    void UpdateDoubleExp(bool isUsed);
    void CloseUI();
    void DestroyUI();
    Listening m_Listening;
};

} // namespace client
