#pragma once

namespace client {

void ExposeApplication(); // what scripts reach of the application's phases; before they load

} // namespace client
