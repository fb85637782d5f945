#pragma once

namespace client {

void ExposeApplication(); // what scripts reach of the application's phases; before they load
void ExposeDevice();      // and of the device and its services; the first calls it

} // namespace client
