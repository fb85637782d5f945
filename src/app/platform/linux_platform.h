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
    // The window may be none. Tests tell of another device by a folder that holds its proc/ and sys/.
    explicit LinuxPlatform(Window* window, std::string device = "/")
        : m_Window(window), m_Device(std::move(device)) {}

    Reachability InternetReachability() const override;
    std::string LocalAddress() const override;
    std::string Language() const override;
    float BatteryLevel() const override;
    void OpenUrl(const std::string& url) override; // in the user's browser; only addresses of the web
    void CaptureScreen(const std::function<void(const Image&)>& use) override;
    void CountEvent(const std::string& name, const SocialResult& attributes) override;

private:
    Window* m_Window;
    std::string m_Device;
    std::mutex m_EventLock;
    std::ofstream m_Events; // of this run
};

} // namespace client
