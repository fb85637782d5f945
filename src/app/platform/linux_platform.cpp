/*
 * Answers for a Linux desktop from its network interfaces, the locale variables of its
 * environment, its device data and the client's window. Web addresses go to the user's browser
 * through a separate process, and counted events go to a text file. InternetReachability builds on
 * LocalAddress when the device reports no network. CountEvent takes a lock, because it may be
 * called on any thread.
 */
#include "app/platform/linux_platform.h"

#include "core/build_config.h"
#include "core/log_util.h"
#include "engine/platform/device_info.h"
#include "engine/platform/window.h"
#include "files/file_helper.h"

#include <arpa/inet.h>
#include <cstdlib>
#include <ifaddrs.h>
#include <memory>
#include <net/if.h>
#include <spawn.h>
#include <sys/wait.h>

extern char** environ;

namespace client {

// Gives the first IPv4 address of a running interface that isn't the loopback, in dotted form, or
// an empty text when there is none.
std::string LinuxPlatform::LocalAddress() const {
    ifaddrs* found = nullptr;
    if (getifaddrs(&found) != 0)
        return "";
    // Frees the list on every way out, also on the return from within the loop.
    const std::unique_ptr<ifaddrs, decltype(&freeifaddrs)> interfaces(found, &freeifaddrs);
    for (const ifaddrs* each = found; each; each = each->ifa_next) {
        const bool isOutside = (each->ifa_flags & IFF_RUNNING) && !(each->ifa_flags & IFF_LOOPBACK);
        // An interface without an address has a null ifa_addr, so that is tested before the family
        // is read.
        if (!isOutside || !each->ifa_addr || each->ifa_addr->sa_family != AF_INET)
            continue;
        char text[INET_ADDRSTRLEN];
        const auto* address = reinterpret_cast<const sockaddr_in*>(each->ifa_addr);
        if (inet_ntop(AF_INET, &address->sin_addr, text, sizeof text))
            return text;
    }
    return "";
}

std::string LinuxPlatform::Language() const {
    // The first variable that isn't empty decides, even if it names no language: with LC_ALL=C and
    // LANG=en_GB the answer is empty.
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = std::getenv(name);
        const std::string language = value ? value : "";
        if (!language.empty())
            return language == "POSIX" || language == "C" || language.starts_with("C.") ? "" : language;
    }
    return "";
}

Platform::Reachability LinuxPlatform::InternetReachability() const {
    switch (DeviceInfo::Read(m_Device).network) {
    case NetworkReachability::NOT_REACHABLE: // but maybe a server in the same room, or on this machine
        // NONE needs both: no outside address and no service on this machine. Either one is enough
        // to go on trying.
        return LocalAddress().empty() && !BuildConfig::IsServiceHere() ? Reachability::NONE
                                                                       : Reachability::LOCAL_NETWORK;
    case NetworkReachability::CARRIER_DATA:
        return Reachability::CARRIER;
    default:
        return Reachability::LOCAL_NETWORK;
    }
}

float LinuxPlatform::BatteryLevel() const {
    const float level = DeviceInfo::Read(m_Device).batteryLevel;
    return level < 0 ? 1 : level; // without a battery it never ends
}

void LinuxPlatform::OpenUrl(const std::string& url) {
    // Checked before a process starts, since xdg-open would also take file paths and other
    // schemes.
    if (!url.starts_with("https://") && !url.starts_with("http://"))
        return LogUtil::ErrorLog("\"{0}\" is no address of the web", url);
    char program[] = "setsid", option[] = "-f", browser[] = "xdg-open"; // a process of its own
    std::string address = url;
    // The spawn call wants writable characters, hence the arrays and the copy of the address. No
    // shell reads the arguments, so an "&" in the address stays part of it.
    char* arguments[] = {program, option, browser, address.data(), nullptr};
    pid_t child;
    if (posix_spawnp(&child, program, nullptr, nullptr, arguments, environ) != 0)
        return LogUtil::ErrorLog("nothing here opens {0}", url);
    // With -f, setsid forks and returns without waiting for the browser. Collecting it here leaves
    // no zombie behind.
    waitpid(child, nullptr, 0);
}

void LinuxPlatform::CaptureScreen(const std::function<void(const Image&)>& use) {
    m_Window ? m_Window->Capture(use) : Platform::CaptureScreen(use);
}

void LinuxPlatform::CountEvent(const std::string& name, const SocialResult& attributes) {
    std::lock_guard guard(m_EventLock);
    // Opened at the first event, which empties the file of an earlier run. The lock covers this
    // too, so two threads can't both open it or mix their lines.
    if (!m_Events.is_open())
        m_Events.open(FileHelper::Roots().persistentDataPath + "/Statistics.txt");
    m_Events << name;
    for (const auto& [attribute, value] : attributes)
        m_Events << '\t' << attribute << '=' << value;
    // Flushes each line, so the events counted before a crash are in the file.
    m_Events << std::endl;
}

} // namespace client
