#pragma once

#include "core/game_setting.h"

#include <utility>

namespace client {

// While it lives each frame does all that waits for it, and a busy machine puts nothing off to the next one.
class WholeFrames {
public:
    WholeFrames() : m_Former(std::exchange(GameSetting::ElapsedLimitTime, GameSetting::NO_LIMIT)) {}
    ~WholeFrames() { GameSetting::ElapsedLimitTime = m_Former; }
    WholeFrames(const WholeFrames&) = delete;
    WholeFrames& operator=(const WholeFrames&) = delete;

private:
    float m_Former; // seconds
};

} // namespace client
