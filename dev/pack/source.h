#pragma once

#include <string>

namespace client {

// A file of data/, or what was made from some.
struct Source {
    std::string path; // below the data folder
    std::string bytes;
};

} // namespace client
