#pragma once

#include "core/math/my_factor.h"

namespace client {

// The battle's random source, reached as Singleton<SeedRandom>: every client makes the same draws in the same
// order and gets the same numbers. Give each draw a statement of its own, since C++ leaves the order of
// arguments open. Main thread only.
class SeedRandom {
public:
    SeedRandom(); // seeded from a clock, so unlike on other clients until SetSeed

    void SetSeed(int32_t seed);

    // From min up to but without max. A range of fewer than two values draws nothing. Throws ArgumentError
    // when max lies below min.
    int32_t Range(int32_t min, int32_t max);
    MyFactor Range(MyFactor min, MyFactor max); // in steps of 1/1000

private:
    // A subtractive generator; every step wraps in 32 bits.
    struct Generator {
        explicit Generator(int32_t seed);
        double Sample(); // from 0 up to but without 1

        int32_t table[56] = {}; // entry 0 is not used
        int32_t first = 0, second = 31;
    };

    Generator m_Random;
};

} // namespace client
