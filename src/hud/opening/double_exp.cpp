/*
 * Shows how many double experience uses the player has and sends his choice to the lobby. A click
 * changes nothing here; the counts and buttons follow when UI_UpdateDoubleExp arrives. The left
 * arrow's active state tells whether the panel is out or away, and both the update and the closing
 * go by it.
 */
#include "hud/opening/double_exp.h"

#include "battle/flow/combat_util.h"
#include "engine/scene/utils_nodes.h"
#include "event/event_define.h"
#include "lobby/user_game_data.h"
#include "net/lobby/lobby_msg_sender.h"
#include "ui/framework/ui_define.h"
#include "ui/framework/ui_manager.h"

namespace client {

CLIENT_COMPONENT_FIELDS(DoubleExpLogic, DoubleExpLabel, WeeklyDoubleExpLabel, DoubleExpUseBtn, WeeklyUseBtn,
                        LeftBtn, RightBtn, TweenPos)
CLIENT_COMPONENT_METHODS(DoubleExpLogic, OnClickUseDoubleExp, OnClickUseWeeklyDoubleExp, OnTweenFinished)

namespace {

// A count of 0 shows "x0" and makes the button unclickable.
void ShowCount(UILabel* label, UIButton* button, int32_t count) {
    if (label != nullptr)
        label->SetText("x" + std::to_string(count));
    if (button != nullptr)
        button->SetClickable(count > 0);
}

} // namespace

void DoubleExpLogic::Listen() {
    m_Listening.To<&DoubleExpLogic::UpdateDoubleExp>(CCEventDefine::UI_UpdateDoubleExp, this);
    m_Listening.To<&DoubleExpLogic::CloseUI>(CCEventDefine::UI_CloseDoubleExpUI, this);
}

void DoubleExpLogic::Start() {
    Init();
    if (CombatUtil::IsStatusOpen()) // he comes back to a battle that runs
        DestroyUI();
}

void DoubleExpLogic::Init() {
    UserGameData& player = UserGameData::Instance();
    // No item in the backpack counts as 0.
    const auto item = player.BackpackItemMgr().GetDoubleExpItem();
    ShowCount(DoubleExpLabel, DoubleExpUseBtn, item ? item->ItemCount : 0);
    ShowCount(WeeklyDoubleExpLabel, WeeklyUseBtn, player.WeeklyDoubleExp);
}

void DoubleExpLogic::OnClickUseDoubleExp() {
    LobbyMsgSender::SendUseWeeklyDoubleExp(false);
}

void DoubleExpLogic::OnClickUseWeeklyDoubleExp() {
    LobbyMsgSender::SendUseWeeklyDoubleExp(true);
}

// One use is all that a battle can have.
void DoubleExpLogic::UpdateDoubleExp(bool isUsed) {
    Init();
    // This comes after Init because a use has to disable both buttons, even where Init has just
    // found a count above 0.
    for (UIButton* button : {DoubleExpUseBtn.Get(), WeeklyUseBtn.Get()}) {
        if (button != nullptr)
            button->SetClickable(!isUsed);
    }
    if (isUsed && LeftBtn && LeftBtn->GetNode()->IsActiveSelf()) // else it is away already
        LeftBtn->PlayForward();
}

void DoubleExpLogic::OnTweenFinished() {
    // Each arrow is flipped by itself, so they take turns just when they begin in opposite states.
    for (Node* arrow : {LeftBtn ? LeftBtn->GetNode() : nullptr, RightBtn.Get()})
        Utils::SetShown(arrow, arrow != nullptr && !arrow->IsActiveSelf());
}

void DoubleExpLogic::CloseUI() {
    if (!TweenPos)
        return;
    // A panel that is away has nothing to slide and closes at once. Otherwise DestroyUI waits for
    // the end of the 0.3 second slide.
    if (LeftBtn && !LeftBtn->GetNode()->IsActiveSelf()) { // it is away already
        DestroyUI();
        return;
    }
    const Vector3 place = GetNode()->LocalPosition();
    auto tween = TweenPos->AddComponent<TweenPosition>();
    tween->m_From = TweenPos->LocalPosition();
    tween->m_To = {-320, place.y, place.z};
    tween->m_Duration = 0.3f;
    tween->m_OnFinished.Add(MyAction<>::Of<&DoubleExpLogic::DestroyUI>(this));
    tween->PlayForward();
}

void DoubleExpLogic::DestroyUI() {
    UIManager::CloseUI(UIDefine::DoubleExpRoot);
}

} // namespace client
