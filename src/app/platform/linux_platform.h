#pragma once

#include "app/platform/platform.h"

#include <fstream>
#include <mutex>

namespace client {

class Window;

// A desktop: without adverts or a social service. What analytics would count is written beside the log, and
// sent nowhere.
class LinuxPlatform : public Platform {
public:
    explicit LinuxPlatform(Window* window) : m_Window(window) {} // or none

    Reachability InternetReachability() const override;
    std::string LocalAddress() const override;
    float BatteryLevel() const override;
    void OpenUrl(const std::string& url) override; // in the user's browser; only addresses of the web
    void CaptureScreen(const std::function<void(const Image&)>& use) override;
    void CountEvent(const std::string& name, const SocialResult& attributes) override;

private:
    Window* m_Window;
    std::mutex m_EventLock;
    std::ofstream m_Events; // of this run
};

} // namespace client
