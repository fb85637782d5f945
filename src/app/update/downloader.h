#pragma once

#include "core/game_component.h"
#include "core/my_action.h"
#include "core/singleton.h"
#include "engine/scene/routine.h"
#include "net/http/http_connection.h"

#include <atomic>
#include <deque>
#include <memory>
#include <mutex>
#include <thread>

namespace client {

// How far it is (0 to 1), the bytes received and the bytes of the last second.
using DelegateDownloadProgress = MyAction<float, int64_t, float>;

// Fetches files over secure connections, each from an address to a path, on one thread or on many. Used once.
// What is stored under a path is always a whole answer. Main thread only.
class Downloader {
public:
    Downloader() = default;
    Downloader(int64_t totalSize, DelegateDownloadProgress progressDelegate);
    ~Downloader() { StopDownload(); }
    Downloader(const Downloader&) = delete;
    Downloader& operator=(const Downloader&) = delete;

    // A longer answer is an error.
    void AddDownload(const std::string& strUrl, const std::string& strSavePath, int64_t mostBytes);

    static Routine StartDownload(std::shared_ptr<Downloader> downloader); // ends with its last thread
    void StopDownload();
    void Update(); // once a frame

    bool IsDownloadFinish() const;
    bool IsDownloadSuccess() const;
    int64_t GetCurTotalCachedSize() const;
    std::string GetFailedErrorInfo();                      // of the last failure
    bool IsDiskFailing() const { return m_IsDiskFailing; } // what came couldn't be stored
    bool IsLineFailing() const { return m_IsLineFailing; } // something never came

private:
    static constexpr size_t m_MaxThreadCount = 20;

    struct DownloadData {
        std::string Url, SavePath;
        int64_t MostBytes;
    };
    struct ThreadDownloadInfo {
        std::jthread DownloadThread;
        std::atomic<bool> IsDownloadFinish{false};
        std::atomic<bool> IsDownloadSuccess{false};
        int64_t AlreadyDownloadSize = 0;
        std::atomic<int64_t> CurTotalCachedSize{0};
    };

    void Start();
    void DoDownload(ThreadDownloadInfo& thread, const std::stop_token& stop);
    enum class Outcome { STORED, FAILED, CUT_OFF };
    bool Download(ThreadDownloadInfo& thread, const DownloadData& data,
                  std::shared_ptr<HttpConnection>& connection, const std::stop_token& stop);
    Outcome TryDownload(ThreadDownloadInfo& thread, const DownloadData& data,
                        const std::shared_ptr<HttpConnection>& connection, const std::stop_token& stop);
    bool Store(const std::string& path, const std::string& bytes);
    void Fail(const std::string& errorInfo);
    void UpdateDownloadSpeed();

    DelegateDownloadProgress m_curDelProgressFun;
    int64_t m_totalNeedDownloadSize = 0;
    int64_t m_lastTotalCachedSize = 0;
    float m_fLastUpdateTime = 0; // seconds
    float m_fDownloadSpeed = 0;
    std::mutex m_Lock; // for the queue and the failure
    std::deque<DownloadData> m_DownloadDataQueue;
    std::string m_StrFailedErrorInfo;
    std::atomic<bool> m_IsDiskFailing{false};
    std::atomic<bool> m_IsLineFailing{false};
    std::shared_ptr<HttpLine> m_Line = std::make_shared<HttpLine>();
    std::vector<std::unique_ptr<ThreadDownloadInfo>> m_DownloadThreadList;
};

// Keeps the downloaders' progress moving, as long as somebody holds them.
class DownloadManager final : public IGameFrameComponent {
public:
    static DownloadManager& Instance() { return *Singleton<DownloadManager>::GetInstance(); }

    void Init() override {}
    void Update() override;
    void Release() override;

    std::shared_ptr<Downloader> GetDownloader(int64_t totalSize = 0,
                                              const DelegateDownloadProgress& progressDelegate = {});

private:
    std::vector<std::weak_ptr<Downloader>> m_DownloaderList;
};

} // namespace client
