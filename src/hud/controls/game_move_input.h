#pragma once

#include "core/game_component.h"
#include "core/singleton.h"
#include "engine/scene/node.h"

namespace client {

// The one place where the player's wish to move becomes commands: the stick and the keys only write here.
class GameMoveInput final : public IGameFrameComponent {
public:
    static GameMoveInput& Instance() { return *Singleton<GameMoveInput>::GetInstance(); }

    void Init() override { Reset(); } // when a battle is entered
    void Update() override;
    void Release() override { Reset(); }

    // As the player sees it, each from -1 to 1: upwards on the screen, and to the right.
    void SetInputValue(float vertical, float horizon);
    bool Stop(); // the band, whatever is pressed; false if it stands
    // In the world, of length 1: where stick or keys point, or pointed last in this battle.
    Vector3 PointedWay() const;

private:
    void Reset() { *this = GameMoveInput(); }
    void UpdateKeyBoardInput();
    void UpdateSmoothedMovementDirection();
    Vector3 WishedDirection() const; // in the world, of length 1; none without a wish

    float m_VerticalRaw = 0, m_HorizonRaw = 0;
    float m_KeyVertical = 0, m_KeyHorizon = 0;
    Vector3 m_PointedWay;        // while there was a wish
    Vector3 m_LastMoveDirection; // of the last command to go
    float m_LastTickTime = 0;
};

} // namespace client
