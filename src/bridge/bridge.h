#pragma once

// Shows the scripts what they may use of the engine, the messages and the interface. To be called once,
// before they load.
namespace client {

void ExposeNodes();
void ExposePanels();
void ExposeMessages();
void ExposeResources();
void ExposeUtils();
void ExposeGuide();

inline void ExposeBridge() {
    ExposeNodes();
    ExposePanels();
    ExposeMessages();
    ExposeResources();
    ExposeUtils();
    ExposeGuide();
}

} // namespace client
