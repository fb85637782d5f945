#pragma once

namespace client {

// Shows the skills to the scripts.
void ExposeSkills();

} // namespace client
