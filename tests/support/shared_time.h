#pragma once

#include <chrono>
#include <filesystem>
#include <fstream>
#include <string>
#include <string_view>
#include <thread>
#include <unistd.h>

namespace client {

// How fast the game's time may pass in a test that plays with a server in another process. Frames alone would
// let seconds pass in a moment, but servers, lines and disks need theirs by the clock: whoever answers late
// there would be given up here.
class SharedTime {
public:
    // The file tells the server's process, or the last one's.
    explicit SharedTime(std::string serverFile) : m_ServerFile(std::move(serverFile)) {}

    // Before each frame of a thirtieth of a second.
    void Pass() {
        constexpr std::chrono::microseconds LEAST{3333}; // so at most ten times as fast as the clock
        constexpr int32_t BETWEEN_RESTS = 10;
        std::this_thread::sleep_until(m_Last + LEAST);
        if (++m_Frame % BETWEEN_RESTS == 0)
            LetOthersFinish();
        m_Last = std::chrono::steady_clock::now();
    }

private:
    // However busy the machine is, others do all that they can do now.
    void LetOthersFinish() const {
        pid_t server = 0;
        std::ifstream(m_ServerFile) >> server;
        while (HasWork(getpid()) || HasWork(server))
            usleep(100);
    }
    // Whether one of its threads but this one could run or reads a disk. The others wait for somebody or for
    // a time, or a test has stopped them.
    static bool HasWork(pid_t process) {
        const std::string own = std::to_string(gettid());
        std::error_code isGone;
        std::filesystem::directory_iterator thread("/proc/" + std::to_string(process) + "/task", isGone);
        for (; !isGone && thread != std::filesystem::directory_iterator(); thread.increment(isGone)) {
            std::string line;
            std::getline(std::ifstream(thread->path() / "stat"), line);
            const size_t state = line.rfind(')') + 2; // after the program's name
            const bool isBusy =
                state < line.size() && std::string_view("RD").find(line[state]) != std::string::npos;
            if (isBusy && thread->path().filename() != own)
                return true;
        }
        return false;
    }

    const std::string m_ServerFile;
    std::chrono::steady_clock::time_point m_Last;
    int32_t m_Frame = 0;
};

} // namespace client
