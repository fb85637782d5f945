#pragma once

namespace client {

// Shows the battle's classes to the scripts, once, before these load.
void ExposeBattle();

} // namespace client
