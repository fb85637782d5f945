#pragma once

#include "core/async_process_info.h"

#include <chrono>
#include <condition_variable>
#include <memory>
#include <mutex>
#include <semaphore>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

namespace client {

// A piece of a packaged file that belongs at the end of an output file.
struct CompressFileInfo {
    std::string Path; // of the packaged file
    int32_t StartPos = 0;
    int32_t DataSize = 0;
    std::string ExtractPath;
};

// One output file of the packed index.
struct PackFileInfo {
    std::string ExtractPath;
    std::vector<CompressFileInfo> CompressFileList;

    int64_t GetDataSize() const;
};

// Reads the index and checks all of it: throws FormatError when it is cut short, when a path leaves its root,
// or when a piece lies outside its packaged file.
std::vector<PackFileInfo> ReadPackedIndex(std::string_view index, const std::string& outputPath);

// Assembles the output files of an index: the main thread reads one packaged file at a time, a worker appends
// its pieces. The output files must not exist before.
class PackedExtraction {
public:
    PackedExtraction(const std::vector<PackFileInfo>& packs, AsyncProcessInfoPtr totalPI);
    // Lets the worker finish the packaged file it is at.
    ~PackedExtraction();

    // The main thread's part, to be called until it is false: all is done then, or something failed. It may
    // wait that long for the worker.
    bool Step(std::chrono::nanoseconds mayWait);

private:
    // The work on one packaged file.
    struct ExtractThreadInfo {
        std::string SrcFileBytes;
        std::vector<CompressFileInfo> CompressFileInfoList;
        int64_t CurExtractSize = 0; // bytes written before this one
        AsyncProcessInfo CurAsyncPI;
    };

    void DoExtractFile();
    void Extract(const ExtractThreadInfo& item);
    bool Finish(bool isSuccess);

    std::vector<std::vector<CompressFileInfo>> m_Groups; // consecutive pieces of the same packaged file
    size_t m_NextGroup = 0;
    int64_t m_DoneSize = 0;
    int64_t m_TotalExtractSize = 0;
    AsyncProcessInfoPtr m_TotalAsyncPI;

    std::mutex m_ExtractLock;
    std::condition_variable m_Wake;
    std::unique_ptr<ExtractThreadInfo> m_Item; // the worker's, from its start until it is done
    std::binary_semaphore m_IsItemDone{0};     // given once for each
    bool m_IsStopping = false;
    std::thread m_Worker; // last, since it uses the others
};

} // namespace client
