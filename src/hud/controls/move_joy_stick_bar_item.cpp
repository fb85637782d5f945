#include "hud/controls/move_joy_stick_bar_item.h"

#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "event/event_define.h"
#include "hud/controls/game_move_input.h"

namespace client {

CLIENT_COMPONENT_FIELDS(MoveJoyStickBarItem, m_Window)

void MoveJoyStickBarItem::HandleEvents(bool isHandled) {
    using Item = MoveJoyStickBarItem;
    CCEventDefine::UI_MainPlayerRevive.SetHandled<&Item::Open>(this, isHandled);
    CCEventDefine::UI_MainPlayerDie.SetHandled<&Item::OnDie>(this, isHandled);
    CCEventDefine::UI_CombatPreEnter.SetHandled<&Item::OnPreEnter>(this, isHandled);
    CCEventDefine::UI_CombatOver.SetHandled<&Item::Close>(this, isHandled);
    CCEventDefine::UI_ResetJoyStick.SetHandled<&Item::Release>(this, isHandled);
    CCEventDefine::UI_BattleEvent_EndCampsite.SetHandled<&Item::Open>(this, isHandled);
    CCEventDefine::UI_MainPlayerBecameGhost.SetHandled<&Item::Open>(this, isHandled);
}

void MoveJoyStickBarItem::Start() {
    JoyStickBarBase::Start();
    Open();
}

void MoveJoyStickBarItem::Close() {
    ReleaseJoyStick();
    m_Window->SetActive(false);
}

void MoveJoyStickBarItem::OnDie() {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    if (player != nullptr && !player->IsGhost())
        Close();
    else
        ReleaseJoyStick();
}

void MoveJoyStickBarItem::OnPreEnter() {
    ReleaseJoyStick();
    Open();
}

void MoveJoyStickBarItem::SendJoyStickDirection(JoyStickMoveStatus status) {
    const bool isResting = status == JoyStickMoveStatus::END_MOVE || IsOnCenter();
    const Vector3 knob = isResting ? Vector3() : CurMovePos() / m_MaxSpriteMoveRadius;
    GameMoveInput::Instance().SetInputValue(knob.y, knob.x);
}

} // namespace client
