/*
 * Shakes the camera by an offset that is worked out anew at each step. Open picks a table row,
 * Step moves the timer on, and Strength gives the share of the full swing at that time. Once that
 * share falls below 0, the shake closes itself.
 */
#include "show/camera/camera_shake.h"

#include "config/tables/tab_camera_shake.h"
#include "config/tables/table_manager.h"
#include "core/clock.h"

#include <cmath>

namespace client {

void CameraShake::Open(int32_t shakeId) {
    Close();
    m_TabCameraShake = TableManager::GetCameraShakeByID(shakeId, 0);
}

float CameraShake::Strength(float milliseconds) const {
    const auto fadeIn = static_cast<float>(m_TabCameraShake->FadeIn);
    const auto fadeOut = static_cast<float>(m_TabCameraShake->FadeOut);
    const float steadyEnd = fadeIn + static_cast<float>(m_TabCameraShake->Duration);
    // A fade under 1 ms is skipped, which also keeps the division away from zero.
    if (fadeIn >= 1 && milliseconds <= fadeIn)
        return milliseconds / fadeIn;
    if (milliseconds <= steadyEnd)
        return 1;
    // With FadeIn 100, Duration 300 and FadeOut 200, 500 ms gives 1 - (500 - 400) / 200 = 0.5, and
    // 601 ms gives -1.
    if (fadeOut >= 1 && milliseconds <= steadyEnd + fadeOut)
        return 1 - (milliseconds - steadyEnd) / fadeOut;
    return -1;
}

void CameraShake::Step(float seconds) {
    if (m_TabCameraShake == nullptr)
        return;
    m_ShakeTimer += seconds;
    const float strength = Strength(m_ShakeTimer * 1000);
    if (strength < 0) {
        Close();
        return;
    }
    const float now = Clock::Time();
    m_Offset = {strength * m_TabCameraShake->IntensionX * std::sin(now * m_TabCameraShake->SpeedX),
                strength * m_TabCameraShake->IntensionY * std::sin(now * m_TabCameraShake->SpeedY), 0};
}

} // namespace client
