#pragma once

#include "core/ordered_map.h"

#include <cstdint>
#include <string>

namespace client {

// A file that updates deliver.
struct Md5FileInfo {
    std::string md5; // hexadecimal, in whatever case the list has it
    int64_t size = 0;
    std::string path; // below the resources' root, with "/" between folders
};

// By path. The order is that of the list, in which changed files are downloaded.
using Md5FileInfos = OrderedMap<std::string, Md5FileInfo>;

// Reads and writes resource lists, which are XML.
class XmlHelper {
public:
    // Small files and large ones take turns, so that several downloads at once stay busy. False when it can't
    // be written.
    static bool GenerateResFileList(const std::string& path, const Md5FileInfos& dicMd5FileInfo);
    static std::string ToText(const Md5FileInfos& dicMd5FileInfo);

    // Adds the file's entries. False when it can't be read, names a path twice, or one that leads out of the
    // root.
    static bool ReadVersionFileToDic(const std::string& versionPath, Md5FileInfos& curDic);
};

} // namespace client
