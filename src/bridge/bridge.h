#pragma once

// Shows the scripts what they may use of the engine and of the messages. To be called once, before they load.
namespace client {

void ExposeNodes();
void ExposeMessages();
void ExposeResources();

inline void ExposeBridge() {
    ExposeNodes();
    ExposeMessages();
    ExposeResources();
}

} // namespace client
