#pragma once

#include "ui/framework/ui_host.h"

namespace client {

// What panels ask of the application.
class ClientUIHost : public UIHost {
public:
    void ShowLoginPanel() override;
    void ContinueLaunch() override;
    void ForceUpdate() override;
    void Quit() override;
};

} // namespace client
