#pragma once

#include <chrono>
#include <enet/enet.h>

namespace client {

// The clock of the library that carries battles' lines is the time of day. People set that, and it goes on
// while a machine sleeps: each time all lines would seem to have been silent for long. So both ends set it to
// one that does neither, before each use of a host.
inline void SetLineTime() {
    using namespace std::chrono;
    const auto now = duration_cast<milliseconds>(steady_clock::now().time_since_epoch());
    enet_time_set(static_cast<enet_uint32>(now.count()));
}

} // namespace client
