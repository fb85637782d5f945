#pragma once

#include "core/math/float_types.h"

#include <cstdint>
#include <vector>

namespace client {

// Bands that fight run through each other. Their people are shown a little apart, or one couldn't tell whose
// they are.
class Crowd {
public:
    static Crowd& Instance();

    // How far aside somebody of that tribe should be shown who stands there. Each tells so once a frame, and
    // the answer follows from the last frame's places.
    Vector3 StepAside(int32_t tribeId, Vector3 place);

private:
    struct Place {
        int32_t tribeId;
        float x, z;
    };
    std::vector<Place> m_Last, m_Now;
    int32_t m_Frame = 0;
};

} // namespace client
