/*
 * Takes the place of the system's getaddrinfo for the whole test program, answers for two test
 * names itself and passes the others on.
 */
#include "names.h"

#include <chrono>
#include <dlfcn.h>
#include <netdb.h>
#include <string_view>
#include <thread>
#include <utility>

extern "C" int getaddrinfo(const char* node, const char* service, const addrinfo* hints, addrinfo** found) {
    using namespace client;
    static const auto s_System = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    const std::string_view name = node ? node : "";
    if (name == SILENT) {
        s_IsLookingUp = true;
        // Blocks the calling thread until a test sets s_IsGivenUp; s_IsLookingUp tells the test
        // that the lookup has got this far.
        while (!s_IsGivenUp)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        s_IsLookingUp = false;
        return EAI_AGAIN;
    }
    if (name != HALF_DEAD)
        return s_System(node, service, hints, found);
    *found = nullptr;
    for (const char* address : {"127.0.0.1", "127.0.0.3", "127.0.0.2"}) { // the last one stands first
        addrinfo* next = nullptr;
        s_System(address, service, hints, &next);
        next->ai_next = std::exchange(*found, next);
    }
    return 0;
}
