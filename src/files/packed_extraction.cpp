/*
 * Reads a packed index and assembles the files it lists from pieces of packaged ones. The
 * constructor groups the pieces by source and starts the worker. Step loads one group's source
 * into m_Item and wakes the worker, DoExtractFile writes the pieces and releases m_IsItemDone, and
 * a later Step collects the result and loads the next group. m_ExtractLock guards the handing over
 * of m_Item and the stop flag.
 */
#include "files/packed_extraction.h"

#include "core/log_util.h"
#include "files/byte_reader.h"
#include "files/file_helper.h"

#include <filesystem>
#include <fstream>
#include <map>

namespace client {

namespace {

constexpr size_t WRITE_SIZE = 1024;

void CheckPieces(const std::vector<PackFileInfo>& packs) {
    std::map<std::string, int64_t> sizes;
    for (const PackFileInfo& pack : packs) {
        for (const CompressFileInfo& piece : pack.CompressFileList) {
            // A source's size is asked for once, however many pieces lie in it.
            auto [size, isNew] = sizes.try_emplace(piece.Path, 0);
            if (isNew)
                size->second = static_cast<int64_t>(std::filesystem::file_size(piece.Path));
            if (piece.StartPos < 0 || piece.DataSize < 0 ||
                int64_t{piece.StartPos} + piece.DataSize > size->second)
                throw FormatError(Text::Format("{0} bytes from {1} on lie outside {2}", piece.DataSize,
                                               piece.StartPos, piece.Path));
        }
    }
}

} // namespace

int64_t PackFileInfo::GetDataSize() const {
    int64_t size = 0;
    for (const CompressFileInfo& piece : CompressFileList)
        size += piece.DataSize;
    return size;
}

std::vector<PackFileInfo> ReadPackedIndex(std::string_view index, const std::string& outputPath) {
    ByteReader reader(index);
    std::vector<PackFileInfo> packs;
    // A count of zero or less gives no entries; one that is too large ends in the reader's
    // FormatError when the bytes run out.
    for (int32_t left = reader.Int32(); left > 0; --left) {
        reader.Int32(); // unused
        PackFileInfo& pack = packs.emplace_back();
        pack.ExtractPath = FileHelper::PathInside(outputPath, reader.Text());
        for (int32_t pieces = reader.Int32(); pieces > 0; --pieces) {
            CompressFileInfo& piece = pack.CompressFileList.emplace_back();
            piece.Path = FileHelper::PathInside(FileHelper::StreamingAssetsPath(), reader.Text());
            piece.StartPos = reader.Int32();
            piece.DataSize = reader.Int32();
            piece.ExtractPath = pack.ExtractPath;
        }
    }
    // Checked as a whole before anything is written, so a bad piece at the end of the index leaves
    // no half-made files.
    CheckPieces(packs);
    return packs;
}

PackedExtraction::PackedExtraction(const std::vector<PackFileInfo>& packs, AsyncProcessInfoPtr totalPI)
    : m_TotalAsyncPI(std::move(totalPI)) {
    for (const PackFileInfo& pack : packs) {
        m_TotalExtractSize += pack.GetDataSize();
        for (const CompressFileInfo& piece : pack.CompressFileList) {
            // Only neighbours are joined: sources A, A, B, A make three groups, and A is read
            // twice. The index order must hold, because Extract appends a file's pieces one after
            // another.
            if (m_Groups.empty() || m_Groups.back().front().Path != piece.Path)
                m_Groups.emplace_back();
            m_Groups.back().push_back(piece);
        }
    }
    // Started last, since the worker reads m_TotalExtractSize without a lock.
    m_Worker = std::thread(&PackedExtraction::DoExtractFile, this);
}

PackedExtraction::~PackedExtraction() {
    {
        // Without the lock, the flag could change between the worker's test and its sleep. The
        // notice would be lost and join would wait forever.
        std::lock_guard guard(m_ExtractLock);
        m_IsStopping = true;
    }
    m_Wake.notify_one();
    m_Worker.join();
}

bool PackedExtraction::Step(std::chrono::nanoseconds mayWait) {
    if (m_Item) {
        // Still being written: true asks the runner to call again.
        if (!m_IsItemDone.try_acquire_for(mayWait))
            return true;
        if (!m_Item->CurAsyncPI.IsSuccess())
            return Finish(false);
        for (const CompressFileInfo& piece : m_Item->CompressFileInfoList)
            m_DoneSize += piece.DataSize;
    }
    if (m_NextGroup == m_Groups.size())
        return Finish(true);

    std::vector<CompressFileInfo>& group = m_Groups[m_NextGroup++];
    {
        // The worker's wait condition looks at m_Item, so it changes only under the lock. The slow
        // read below happens outside it.
        std::lock_guard guard(m_ExtractLock);
        m_Item.reset(); // before the next file is read: only one is in memory
    }
    std::optional<std::string> bytes = FileHelper::ReadFileBytes(group.front().Path, false);
    if (!bytes)
        return Finish(false);
    auto item = std::make_unique<ExtractThreadInfo>();
    item->SrcFileBytes = std::move(*bytes);
    item->CompressFileInfoList = std::move(group);
    item->CurExtractSize = m_DoneSize;
    {
        std::lock_guard guard(m_ExtractLock);
        m_Item = std::move(item);
    }
    m_Wake.notify_one();
    return true;
}

bool PackedExtraction::Finish(bool isSuccess) {
    // The outcome goes to the caller's progress object; the false below only ends the calls.
    m_TotalAsyncPI->FinishProcess(isSuccess);
    return false;
}

void PackedExtraction::DoExtractFile() {
    std::unique_lock guard(m_ExtractLock);
    for (;;) {
        // A finished item stays in m_Item until the next Step. The IsDone test keeps the worker
        // from appending its pieces a second time.
        m_Wake.wait(guard, [this] { return m_IsStopping || (m_Item && !m_Item->CurAsyncPI.IsDone()); });
        if (m_IsStopping)
            return;
        bool isSuccess = true;
        try {
            Extract(*m_Item);
        } catch (const std::exception& error) {
            LogUtil::ErrorLog("Extract file error for reason {0}", error.what());
            isSuccess = false;
        }
        // The result must stand before the release, as Step reads it right after acquiring.
        m_Item->CurAsyncPI.FinishProcess(isSuccess);
        m_IsItemDone.release();
    }
}

void PackedExtraction::Extract(const ExtractThreadInfo& item) {
    // Starts at what earlier groups wrote, so progress runs over the whole extraction.
    int64_t written = item.CurExtractSize;
    for (const CompressFileInfo& piece : item.CompressFileInfoList) {
        FileHelper::CheckTargetPath(piece.ExtractPath);
        std::ofstream file(piece.ExtractPath, std::ios::binary | std::ios::app);
        // The source was read after CheckPieces had measured it, so its size is tested again.
        if (item.SrcFileBytes.size() < static_cast<size_t>(piece.StartPos) + piece.DataSize)
            throw FormatError(piece.Path + " has become shorter");
        std::string_view bytes(item.SrcFileBytes.data() + piece.StartPos, piece.DataSize);
        while (!bytes.empty()) {
            std::string_view part = bytes.substr(0, WRITE_SIZE);
            file.write(part.data(), static_cast<std::streamsize>(part.size()));
            bytes.remove_prefix(part.size());
            // With 409600 bytes in all, the fourth part of 1024 lifts this from 0 to 1 and brings
            // a rest. The total can't be zero here, as this piece's bytes count in it.
            int64_t before = written * 100 / m_TotalExtractSize;
            written += static_cast<int64_t>(part.size());
            m_TotalAsyncPI->SetProgress(static_cast<float>(written) / static_cast<float>(m_TotalExtractSize));
            // A short rest at each percent leaves the display time to move.
            if (written * 100 / m_TotalExtractSize > before)
                std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        // The stream keeps its failed state, so this one test also catches a file that couldn't be
        // opened and any earlier write that failed.
        if (!file.flush())
            throw std::runtime_error("can't write " + piece.ExtractPath);
    }
}

} // namespace client
