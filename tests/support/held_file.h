#pragma once

#include <csignal>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <string>
#include <unistd.h>

namespace client {

// Whoever opens the file meanwhile waits until this goes, so that a test can do something before it is read.
class HeldFile {
public:
    explicit HeldFile(const std::string& path) : m_File(open(path.c_str(), O_RDWR | O_CLOEXEC)) {
        std::signal(SIGIO, SIG_IGN); // it would tell that somebody waits
        EXPECT_EQ(fcntl(m_File, F_SETLEASE, F_WRLCK), 0) << path;
    }
    ~HeldFile() { close(m_File); }
    HeldFile(const HeldFile&) = delete;
    HeldFile& operator=(const HeldFile&) = delete;

private:
    int m_File;
};

} // namespace client
