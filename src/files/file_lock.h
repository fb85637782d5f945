#pragma once

#include <string>

namespace client {

// A lock among the programs of this device. It ends with the object, and with its program however that ends.
class FileLock {
public:
    explicit FileLock(const std::string& path); // makes the file; one that can't be made locks nobody out
    ~FileLock();
    FileLock(const FileLock&) = delete;
    FileLock& operator=(const FileLock&) = delete;

    void Own(); // waits until nobody else has it
    bool TryOwn();
    bool TryShare(); // with all others that do the same; what was owned is no longer

private:
    bool Try(int kind);

    int m_File;
};

} // namespace client
