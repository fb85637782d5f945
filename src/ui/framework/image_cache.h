#pragma once

#include <cstddef>
#include <optional>
#include <string>

namespace client {

// Strangers' pictures by their addresses, on the device: as many as were used last. Not for the main thread.
class ImageCache {
public:
    static constexpr size_t MOST_KEPT = 300;

    static std::optional<std::string> Read(const std::string& url);
    static void Keep(const std::string& url, const std::string& bytes);
    static void TidyUp(); // what older clients have kept, too

    static std::string Path(const std::string& url);
};

} // namespace client
