#pragma once

#include <stdexcept>

namespace client {

// A message that can't be written, or bytes that are none. Only that message is lost.
struct MessageError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

} // namespace client
