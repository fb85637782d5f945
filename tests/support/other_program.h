#pragma once

#include <string>
#include <unistd.h>
#include <vector>

namespace client {

// This process becomes another program, by the words of a command line.
[[noreturn]] inline void Become(std::vector<std::string> words) {
    std::vector<char*> arguments;
    for (std::string& word : words)
        arguments.push_back(word.data());
    arguments.push_back(nullptr);
    execvp(arguments[0], arguments.data());
    _exit(99);
}

// The same for a program of this build: tests for another processor run in an emulator, and so must that one.
[[noreturn]] inline void BecomeOurs(std::vector<std::string> words) {
#ifdef CLIENT_EMULATOR
    words.insert(words.begin(), {CLIENT_EMULATOR});
#endif
    Become(std::move(words));
}

} // namespace client
