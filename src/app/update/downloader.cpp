/*
 * Fetches queued files on worker threads while the main thread reports how far they are. Each
 * worker takes one entry after another from the shared queue in DoDownload, Download repeats
 * requests that were cut off, and TryDownload sends one and stores its answer. Workers hand their
 * state over through atomics, and m_Lock guards the queue and the error text between them.
 * AddDownload takes no lock, so the queue has to be filled before the threads start.
 */
#include "app/update/downloader.h"

#include "core/clock.h"
#include "files/file_helper.h"
#include "net/http/http_request.h"

#include <algorithm>
#include <numeric>

namespace client {

Downloader::Downloader(int64_t totalSize, DelegateDownloadProgress progressDelegate)
    : m_curDelProgressFun(std::move(progressDelegate)), m_totalNeedDownloadSize(totalSize) {}

void Downloader::AddDownload(const std::string& strUrl, const std::string& strSavePath, int64_t mostBytes) {
    m_DownloadDataQueue.push_back({strUrl, strSavePath, mostBytes});
}

// The pointer is taken by value, so the coroutine keeps the downloader alive across its waits.
Routine Downloader::StartDownload(std::shared_ptr<Downloader> downloader) {
    downloader->Start();
    while (!downloader->IsDownloadFinish())
        co_await FrameEnd();
    // DownloadManager passes over finished downloaders, so the last progress has to be reported
    // here.
    downloader->Update();
}

void Downloader::Start() {
    m_fLastUpdateTime = Clock::Time();
    // Up to 20 files go one after another on a single thread; from 21 on, 20 threads share them.
    // An empty queue still gets one thread, which ends at once as a success.
    const size_t count = m_DownloadDataQueue.size() > m_MaxThreadCount ? m_MaxThreadCount : 1;
    for (size_t i = 0; i < count; ++i) {
        // Each entry has its own allocation, so the reference its thread holds stays valid when
        // the list grows.
        ThreadDownloadInfo& thread =
            *m_DownloadThreadList.emplace_back(std::make_unique<ThreadDownloadInfo>());
        thread.DownloadThread =
            std::jthread([this, &thread](const std::stop_token& stop) { DoDownload(thread, stop); });
    }
}

// All are asked to stop before the first is waited for, so they wind down at the same time. The
// destructor calls this again after a Release, and joinable then skips the threads already joined.
void Downloader::StopDownload() {
    for (const auto& thread : m_DownloadThreadList)
        thread->DownloadThread.request_stop();
    for (const auto& thread : m_DownloadThreadList)
        if (thread->DownloadThread.joinable())
            thread->DownloadThread.join();
}

// One failure ends its thread; the others take what is left.
void Downloader::DoDownload(ThreadDownloadInfo& thread, const std::stop_token& stop) {
    auto connection = std::make_shared<HttpConnection>(m_Line);
    bool isSuccess = true;
    while (isSuccess && !stop.stop_requested()) {
        DownloadData data;
        {
            // Held only while an entry is taken, so that threads don't wait for each other's
            // transfers.
            std::lock_guard guard(m_Lock);
            if (m_DownloadDataQueue.empty())
                break;
            data = std::move(m_DownloadDataQueue.front());
            m_DownloadDataQueue.pop_front();
        }
        isSuccess = Download(thread, data, connection, stop);
    }
    // The result is set before the finish, so whoever sees a finished thread also finds its true
    // result. A stopped thread doesn't count as a success, even if all it took was stored.
    thread.IsDownloadSuccess = isSuccess && !stop.stop_requested();
    thread.IsDownloadFinish = true;
}

// Where much gets lost, the system waits longer and longer before it sends again: one connection can starve
// while others go on. A new one brings its file, unless the whole line was dead all the time.
bool Downloader::Download(ThreadDownloadInfo& thread, const DownloadData& data,
                          std::shared_ptr<HttpConnection>& connection, const std::stop_token& stop) {
    constexpr int32_t MOST_TRIES = 5;
    for (int32_t tries = 1;; ++tries) {
        const int64_t movedBefore = m_Line->Moved();
        const Outcome outcome = TryDownload(thread, data, connection, stop);
        // Only a cut-off request is worth another try; an answer that couldn't be stored ends the
        // thread's work.
        if (outcome != Outcome::CUT_OFF)
            return outcome == Outcome::STORED;
        // The fifth cut-off is the last, and one during which nothing moved on the shared line
        // ends it at once.
        if (tries == MOST_TRIES || m_Line->Moved() == movedBefore || stop.stop_requested()) {
            m_IsLineFailing = true;
            return false;
        }
        connection = std::make_shared<HttpConnection>(m_Line);
    }
}

Downloader::Outcome Downloader::TryDownload(ThreadDownloadInfo& thread, const DownloadData& data,
                                            const std::shared_ptr<HttpConnection>& connection,
                                            const std::stop_token& stop) {
    constexpr int32_t TIMEOUT = 30000;
    bool isSuccess = false;
    // A new try counts its bytes from zero again. With 1000 bytes from earlier files and 400 of
    // this one, the figure is 1400, and it stays there until the new try has passed 400. Only this
    // thread writes it, so loading and then storing loses nothing.
    const auto show = [&](int64_t received) { // which never falls
        thread.CurTotalCachedSize =
            std::max(thread.CurTotalCachedSize.load(), thread.AlreadyDownloadSize + received);
    };
    HttpRequest request(
        data.Url, data.SavePath, TIMEOUT, "GET", 0, [&](int32_t, int64_t received) { show(received); },
        [&](int32_t, const std::string& path, const std::string& bytes) {
            isSuccess = !stop.stop_requested() && Store(path, bytes);
            thread.AlreadyDownloadSize += static_cast<int64_t>(bytes.size());
            // The answer's real size replaces the running figure, and the next file counts on from
            // there.
            thread.CurTotalCachedSize = thread.AlreadyDownloadSize;
        },
        [&](int32_t, const std::string& errorInfo) { Fail(errorInfo); });
    request.SetMostBytes(static_cast<size_t>(data.MostBytes));
    request.SetConnection(connection);
    // Capped, so that one file never shows more than its own limit.
    request.SetOnMoved([&](int64_t moved) { show(std::min(moved, data.MostBytes)); });
    request.SetSecureOnly(true); // scripts come this way
    request.SetStopToken(stop);
    const bool isCutOff = !request.Send();
    // A stored file counts whatever Send returned; without one, only a false from Send leads to
    // another try.
    return isSuccess ? Outcome::STORED : isCutOff ? Outcome::CUT_OFF : Outcome::FAILED;
}

bool Downloader::Store(const std::string& path, const std::string& bytes) {
    if (FileHelper::WriteFileBytes(path, bytes))
        return true;
    Fail("can't store " + path);
    m_IsDiskFailing = true;
    return false;
}

void Downloader::Fail(const std::string& errorInfo) {
    std::lock_guard guard(m_Lock);
    m_StrFailedErrorInfo = errorInfo;
}

std::string Downloader::GetFailedErrorInfo() {
    std::lock_guard guard(m_Lock);
    return m_StrFailedErrorInfo;
}

bool Downloader::IsDownloadFinish() const {
    // True for an empty list as well: before Start a downloader counts as finished, and
    // DownloadManager leaves it alone.
    return std::ranges::all_of(m_DownloadThreadList,
                               [](const auto& thread) -> bool { return thread->IsDownloadFinish; });
}

bool Downloader::IsDownloadSuccess() const {
    return std::ranges::all_of(m_DownloadThreadList,
                               [](const auto& thread) -> bool { return thread->IsDownloadSuccess; });
}

int64_t Downloader::GetCurTotalCachedSize() const {
    // The int64_t start value sets the type of the sum; a plain 0 would cut it to int.
    return std::accumulate(m_DownloadThreadList.begin(), m_DownloadThreadList.end(), int64_t{0},
                           [](int64_t sum, const auto& thread) { return sum + thread->CurTotalCachedSize; });
}

void Downloader::Update() {
    UpdateDownloadSpeed();
    // Without a total there is no share to compute, and a downloader made without a delegate has
    // nothing to call.
    if (m_totalNeedDownloadSize <= 0)
        return;
    const int64_t received = GetCurTotalCachedSize();
    m_curDelProgressFun(static_cast<float>(received) / static_cast<float>(m_totalNeedDownloadSize), received,
                        m_fDownloadSpeed);
}

void Downloader::UpdateDownloadSpeed() {
    const int64_t received = GetCurTotalCachedSize();
    // Measured at most once in a little over a second, so the plain difference serves as bytes per
    // second: 5000000 and then 7000000 received gives 2000000. The exchange makes this count the
    // base of the next one.
    if (received == 0 || Clock::Time() - m_fLastUpdateTime <= 1)
        return;
    m_fLastUpdateTime = Clock::Time();
    m_fDownloadSpeed = static_cast<float>(received - std::exchange(m_lastTotalCachedSize, received));
}

std::shared_ptr<Downloader> DownloadManager::GetDownloader(int64_t totalSize,
                                                           const DelegateDownloadProgress& progressDelegate) {
    auto downloader = std::make_shared<Downloader>(totalSize, progressDelegate);
    m_DownloaderList.push_back(downloader);
    return downloader;
}

void DownloadManager::Update() {
    // The list holds weak pointers, so it keeps no downloader alive; those nobody holds any more
    // drop out here.
    std::erase_if(m_DownloaderList, [](const auto& downloader) { return downloader.expired(); });
    for (const auto& each : m_DownloaderList)
        if (const auto downloader = each.lock(); downloader && !downloader->IsDownloadFinish())
            downloader->Update();
}

void DownloadManager::Release() {
    // Waits for the threads of each downloader still held, so none of them runs on after the
    // manager's release.
    for (const auto& each : m_DownloaderList)
        if (const auto downloader = each.lock())
            downloader->StopDownload();
    m_DownloaderList.clear();
}

} // namespace client
