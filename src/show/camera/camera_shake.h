#pragma once

#include "core/math/float_types.h"

#include <cstdint>

namespace client {

struct Tab_CameraShake;

// Trembles along the camera's own axes, as a row of the table tells: rising, steady, falling.
class CameraShake {
public:
    void Open(int32_t shakeId); // a running one ends; an unknown id shakes nothing
    void Close() { *this = CameraShake(); }
    void Step(float seconds);

    Vector3 Offset() const { return m_Offset; }

private:
    float Strength(float milliseconds) const; // from 0 to 1, below 0 once it is over

    const Tab_CameraShake* m_TabCameraShake = nullptr; // none: it stands still
    float m_ShakeTimer = 0;                            // seconds
    Vector3 m_Offset;
};

} // namespace client
