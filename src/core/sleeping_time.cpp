/*
 * Takes the time slept as the boot-time clock's lead over the monotonic one.
 */
#include "core/sleeping_time.h"

#include <ctime>

namespace client {

float SleepingTime() {
    timespec all{}, awake{};
    // Read first, so that the difference can't fall below zero.
    clock_gettime(CLOCK_MONOTONIC, &awake);
    clock_gettime(CLOCK_BOOTTIME, &all);
    return static_cast<float>(static_cast<double>(all.tv_sec - awake.tv_sec) +
                              static_cast<double>(all.tv_nsec - awake.tv_nsec) * 1e-9);
}

} // namespace client
