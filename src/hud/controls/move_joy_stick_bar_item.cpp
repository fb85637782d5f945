/*
 * Shows and hides the walking stick as the battle goes on, and passes its knob to GameMoveInput as
 * two parts of the full radius. Handlers that end a move go through ReleaseJoyStick, which sends
 * zeros, so the player does not walk on with a hidden stick.
 */
#include "hud/controls/move_joy_stick_bar_item.h"

#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "event/event_define.h"
#include "hud/controls/game_move_input.h"

namespace client {

CLIENT_COMPONENT_FIELDS(MoveJoyStickBarItem, m_Window)

void MoveJoyStickBarItem::Listen() {
    using Item = MoveJoyStickBarItem;
    m_Listening.To<&Item::Open>(CCEventDefine::UI_MainPlayerRevive, this);
    m_Listening.To<&Item::OnDie>(CCEventDefine::UI_MainPlayerDie, this);
    m_Listening.To<&Item::OnPreEnter>(CCEventDefine::UI_CombatPreEnter, this);
    m_Listening.To<&Item::Close>(CCEventDefine::UI_CombatOver, this);
    m_Listening.To<&Item::Release>(CCEventDefine::UI_ResetJoyStick, this);
    m_Listening.To<&Item::Open>(CCEventDefine::UI_BattleEvent_EndCampsite, this);
    m_Listening.To<&Item::Open>(CCEventDefine::UI_MainPlayerBecameGhost, this);
}

void MoveJoyStickBarItem::Start() {
    JoyStickBarBase::Start();
    Open();
}

void MoveJoyStickBarItem::Close() {
    ReleaseJoyStick();
    m_Window->SetActive(false);
}

// A ghost still walks, so its window stays and only the knob is let go; the same happens without a
// player.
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
    // END_MOVE must give zeros here, as the knob's last place is still stored then. Otherwise,
    // with a radius of 80, a knob at (40, 0) gives vertical 0 and horizon 0.5.
    const bool isResting = status == JoyStickMoveStatus::END_MOVE || IsOnCenter();
    const Vector3 knob = isResting ? Vector3() : CurMovePos() / m_MaxSpriteMoveRadius;
    GameMoveInput::Instance().SetInputValue(knob.y, knob.x);
}

} // namespace client
