/*
 * Turns resource lists into XML text and back. Writing sorts the entries by size, mixes large ones
 * among the small and puts each below FileList; reading adds them in the order of the text, so the
 * written order is what a reader gets. A failure while reading is caught and becomes false, not an
 * exception.
 */
#include "engine/assets/xml_helper.h"

#include "core/errors.h"
#include "core/log_util.h"
#include "core/text.h"
#include "files/file_helper.h"

#include <algorithm>
#include <pugixml.hpp>
#include <sstream>
#include <tuple>
#include <vector>

namespace client {

namespace {

// The four smallest, the largest, the next four, the second largest, until both ends meet.
std::vector<const Md5FileInfo*> Interleave(const Md5FileInfos& files) {
    // Sizes 1 to 10 come out as 1, 2, 3, 4, 10, 5, 6, 7, 8, 9. The pointers lead into files, which
    // must outlive the result unchanged.
    std::vector<const Md5FileInfo*> sorted, mixed;
    for (const auto& [path, file] : files)
        sorted.push_back(&file);
    // The path decides between equal sizes, so the same set of files gives the same list.
    std::ranges::sort(sorted, {}, [](const Md5FileInfo* file) { return std::tie(file->size, file->path); });
    for (size_t first = 0, last = sorted.size(); first < last;) {
        for (int32_t i = 0; i < 4 && first < last; ++i)
            mixed.push_back(sorted[first++]);
        if (first < last)
            mixed.push_back(sorted[--last]);
    }
    return mixed;
}

// Parts may come in whatever order, and unknown ones are ignored. A missing part keeps its
// default, so a size that is absent stays 0.
Md5FileInfo ReadEntry(const pugi::xml_node& node) {
    Md5FileInfo file;
    for (const pugi::xml_node& part : node.children()) {
        const std::string_view name = part.name();
        if (name == "md5")
            file.md5 = part.text().get();
        else if (name == "path")
            file.path = part.text().get();
        else if (name == "size")
            file.size = part.text().as_llong();
    }
    return file;
}

} // namespace

std::string XmlHelper::ToText(const Md5FileInfos& dicMd5FileInfo) {
    pugi::xml_document document;
    document.append_child(pugi::node_comment).set_value("update file");
    pugi::xml_node list = document.append_child("FileList");
    for (const Md5FileInfo* file : Interleave(dicMd5FileInfo)) {
        pugi::xml_node entry = list.append_child("Md5FileInfo");
        entry.append_child("path").text().set(file->path.c_str());
        entry.append_child("md5").text().set(file->md5.c_str());
        entry.append_child("size").text().set(static_cast<long long>(file->size));
    }
    std::ostringstream text;
    document.save(text, "  ", pugi::format_default | pugi::format_no_declaration, pugi::encoding_utf8);
    return text.str();
}

bool XmlHelper::GenerateResFileList(const std::string& path, const Md5FileInfos& dicMd5FileInfo) {
    return FileHelper::WriteFileBytes(path, ToText(dicMd5FileInfo));
}

bool XmlHelper::ReadVersionFileToDic(const std::string& versionPath, Md5FileInfos& curDic) {
    try {
        pugi::xml_document document;
        if (const pugi::xml_parse_result result = document.load_file(versionPath.c_str()); !result)
            throw FormatError(result.description());
        const pugi::xml_node list = document.child("FileList");
        // Well-formed XML without a FileList gives false with no line in the log.
        if (!list)
            return false;
        for (const pugi::xml_node& node : list.children()) {
            Md5FileInfo file = ReadEntry(node);
            if (file.path.empty())
                continue;
            // Called for its check alone, before the entry is added.
            FileHelper::PathInside(versionPath, file.path); // throws
            // A path that curDic held before this call counts as a repetition too. Entries added
            // before a failure stay in curDic, so after false it may be partly filled.
            if (!curDic.Add(file.path, file))
                throw FormatError("it names " + file.path + " twice");
        }
        return true;
    } catch (...) {
        LogUtil::ErrorLog("read version file error : {0} e: {1}", versionPath, CurrentErrorText());
        return false;
    }
}

} // namespace client
