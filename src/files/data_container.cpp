/*
 * Writes and reads one layout: a count of headers, their lengths, their texts, then the scrambled
 * content. Pack and Unpack must keep to the same order.
 */
#include "files/data_container.h"

#include "files/byte_reader.h"
#include "files/security_helper.h"

namespace client {

namespace {

constexpr std::string_view FILE_KIND = "BinaryFile";
constexpr std::string_view FORMAT_VERSION = "1"; // readers ignore it
constexpr std::string_view MARKER = "BattleClientDataFile1";

constexpr int32_t LEAST_HEADERS = 3; // kind, version, marker; more may follow, the last one is scrambled

} // namespace

std::string DataContainer::Pack(std::string content) {
    std::string marker(MARKER);
    SecurityHelper::SimpleEncryptBytes(marker);
    std::string bytes;
    bytes.reserve(64 + content.size());
    AppendInt32(bytes, LEAST_HEADERS);
    for (std::string_view header : {FILE_KIND, FORMAT_VERSION, std::string_view(marker)})
        AppendInt32(bytes, static_cast<int64_t>(header.size()));
    bytes.append(FILE_KIND).append(FORMAT_VERSION).append(marker);
    return bytes += SecurityHelper::SimpleEncryptBytes(content);
}

bool DataContainer::Unpack(std::string& bytes) {
    ByteReader lengths(bytes);
    int32_t count = lengths.Int32();
    // Two readers walk the same bytes, one through the lengths and one through the texts. The
    // texts begin after the count and 4 bytes for each length, so at byte 4 + 4 * 3 = 16 for three
    // headers.
    ByteReader headers(bytes);
    headers.Take(4 + int64_t{4} * count);
    std::string kind, marker;
    for (int32_t i = 0; i < count; ++i) {
        std::string_view header = headers.Take(lengths.Int32());
        if (i == 0)
            kind = header;
        if (i == 2)
            marker = header;
    }
    if (count == LEAST_HEADERS)
        SecurityHelper::SimpleDecryptBytes(marker);
    if (count < LEAST_HEADERS || kind != FILE_KIND || marker != MARKER)
        return false;
    // Up to here only copies were changed, so a refusal above leaves the caller's bytes as they
    // were.
    bytes.erase(0, headers.Position());
    SecurityHelper::SimpleDecryptBytes(bytes);
    return true;
}

} // namespace client
