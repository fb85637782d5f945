#pragma once

#include "core/singleton.h"
#include "engine/scene/routine.h"

#include <string>

namespace client {

// Sends a battle's synchronisation log, or a bug report, to the address that the settings name. The outcome
// is only logged. A new file leaves an earlier one on its way, of which nothing is logged then.
class TestUpLoadFile {
public:
    static TestUpLoadFile& Instance() { return *Singleton<TestUpLoadFile>::GetInstance(); }

    void UpFileToServer(const std::string& url, const std::string& filePath, const std::string& fileName);
    void UpMsgToServer(const std::string& url, const std::string& msg);

private:
    static Routine IUpFileToServer(std::string url, std::string filePath, std::string fileName);
    static Routine IUpMsgToServer(std::string url, std::string msg);
};

} // namespace client
