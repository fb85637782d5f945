#pragma once

namespace client {

// How long the device has slept since it was started, in seconds. Clock stands still meanwhile, and with it
// all that connections and battles wait for; what players wait for goes on.
float SleepingTime();

} // namespace client
