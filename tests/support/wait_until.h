#pragma once

#include <chrono>

namespace client {

// Longer than a busy machine can explain.
constexpr std::chrono::seconds PATIENCE{200};

// Goes on until it is so; false when it takes too long.
template <typename F, typename G>
bool WaitUntil(F isSo, G goOn) {
    const auto end = std::chrono::steady_clock::now() + PATIENCE;
    while (!isSo()) {
        if (std::chrono::steady_clock::now() > end)
            return false;
        goOn();
    }
    return true;
}

} // namespace client
