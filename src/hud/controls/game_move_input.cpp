#include "hud/controls/game_move_input.h"

#include "battle/flow/combat_util.h"
#include "battle/flow/lockstep/lockstep_sender.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "battle/world/movement_logic.h"
#include "config/running_scene.h"
#include "core/clock.h"
#include "core/define/turn_time.h"
#include "core/math/utils_geometry.h"
#include "engine/input/input.h"
#include "engine/render/utils_render.h"
#include "event/event_define.h"
#include "show/objects/trans_component.h"

#include <cmath>
#include <utility>

namespace client {

namespace {

constexpr float TICK_INTERVAL = TURN_TIME / 1000.0f; // more often than once a turn is of no use
constexpr float LEAST_INPUT = 0.01f;
constexpr float LEAST_TURN = 0.05f; // of the direction, on any axis

// A blow turns the band while it lasts, whichever way it runs.
bool IsFacing(const Obj_MainPlayer& player, Vector3 direction) {
    return Utils::IsSameVector3(direction, player.Forward().vec3(), LEAST_TURN) ||
           (player.ObjSkillLogic() && player.ObjSkillLogic()->GetActivateSkillAction());
}

// A command can be lost on its way: the band itself tells.
bool IsGoing(const Obj_MainPlayer& player, Vector3 direction) {
    return player.IsMoving() && player.ObjMovementLogic() &&
           Utils::IsSameVector3(direction, player.ObjMovementLogic()->MoveDirection().vec3(), LEAST_TURN) &&
           IsFacing(player, direction);
}

bool MaySteer(const Obj_MainPlayer& player) {
    if (player.IsAI())
        return false;
    return player.IsGhost() || (!player.IsDie() && player.GetValidCalTargetMercenaryCount() > 0);
}

} // namespace

void GameMoveInput::SetInputValue(float vertical, float horizon) {
    m_VerticalRaw = vertical;
    m_HorizonRaw = horizon;
}

void GameMoveInput::Update() {
    if (!RunningScene::Current().IsOnBattleScene())
        return;
    UpdateKeyBoardInput();
    m_PointedWay = PointedWay();
    UpdateSmoothedMovementDirection();
}

// Letters and arrows alike. What is typed into a field steers nobody.
void GameMoveInput::UpdateKeyBoardInput() {
    const auto isHeld = [](char letter, KeyCode arrow) {
        return !Input::IsTyping() && (Input::GetKey(Key(letter)) || Input::GetKey(arrow));
    };
    m_KeyVertical =
        static_cast<float>(isHeld('w', KeyCode::UP)) - static_cast<float>(isHeld('s', KeyCode::DOWN));
    m_KeyHorizon =
        static_cast<float>(isHeld('d', KeyCode::RIGHT)) - static_cast<float>(isHeld('a', KeyCode::LEFT));
}

Vector3 GameMoveInput::WishedDirection() const {
    const float horizon = m_HorizonRaw + m_KeyHorizon, vertical = m_VerticalRaw + m_KeyVertical;
    if (CombatUtil::IsStatusEnd() || (std::abs(horizon) <= LEAST_INPUT && std::abs(vertical) <= LEAST_INPUT))
        return {};
    return Normalized(Utils::GetSceneOffsetPosByUI(horizon, vertical));
}

Vector3 GameMoveInput::PointedWay() const {
    const Vector3 wished = WishedDirection();
    return wished != Vector3() ? wished : m_PointedWay;
}

void GameMoveInput::UpdateSmoothedMovementDirection() {
    if (Clock::Time() < m_LastTickTime + TICK_INTERVAL)
        return;
    m_LastTickTime = Clock::Time();
    Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    if (player == nullptr || !MaySteer(*player))
        return;
    const Vector3 direction = WishedDirection();
    if (direction == Vector3()) {
        if (!Stop())
            m_LastTickTime = 0; // who sets out needn't wait
        return;
    }
    CCEventDefine::UI_MainPlayerMoveStickChange.Enqueue(direction);
    if (Utils::IsSameVector3(direction, m_LastMoveDirection, LEAST_TURN) && IsGoing(*player, direction))
        return;
    m_LastMoveDirection = direction;
    LockstepSender::Move(direction);
    if (CombatUtil::IsNeedOnLine()) // else its turn comes at once
        player->StartMovePreShow(direction);
}

bool GameMoveInput::Stop() {
    SetInputValue(0, 0);
    Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    if (player == nullptr || !MaySteer(*player))
        return false;
    // The band may not have set out yet, as during a throw.
    const bool hasAsked = std::exchange(m_LastMoveDirection, {}) != Vector3();
    if (!hasAsked && !TransComponent::IsShownMoving(*player))
        return false;
    LockstepSender::StopMove();
    player->StopPreShowMove();
    return true;
}

} // namespace client
