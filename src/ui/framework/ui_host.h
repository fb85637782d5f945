#pragma once

#include "core/host.h"

namespace client {

// What panels ask of the application.
class UIHost : public Host<UIHost> {
public:
    virtual ~UIHost() = default;

    virtual void ShowLoginPanel() {} // the platform's, to who isn't signed in
    virtual void ContinueLaunch() {} // the player wants the update
    virtual void ForceUpdate() {}    // the page of the version that he needs
    virtual void Quit() {}
};

} // namespace client
