/*
 * Keeps numbers and texts as raw bytes in one string. Writes append at its end, while reads copy
 * from a separate position that moves forward, so bytes already read stay in the string.
 */
#include "script/byte_buffer.h"

#include "core/errors.h"

#include <algorithm>
#include <bit>
#include <cstring>

namespace client {

// Every machine that the client runs on has its lowest byte first.
static_assert(std::endian::native == std::endian::little);

template <typename T>
void ByteBuffer::Write(T value) {
    m_Bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
}

template <typename T>
T ByteBuffer::Read() {
    T value;
    std::memcpy(&value, Take(sizeof value).data(), sizeof value);
    return value;
}

std::string ByteBuffer::Take(size_t count) {
    // Take never moves the position past the size, so the subtraction can't wrap. With 10 bytes
    // and the position at 8, a count of 3 throws and the position stays at 8.
    if (count > m_Bytes.size() - m_Position)
        throw OverflowError("the buffer holds no more bytes");
    m_Position += count;
    return m_Bytes.substr(m_Position - count, count);
}

void ByteBuffer::WriteString(std::string_view value) {
    if (value.size() > UINT16_MAX)
        throw ArgumentError("the text is too long for a buffer");
    // "abc" takes five bytes: 3, 0, then the text.
    WriteShort(static_cast<uint16_t>(value.size()));
    m_Bytes += value;
}

void ByteBuffer::Close() {
    *this = ByteBuffer();
}

// The header's inline methods link only against types instantiated here.
template void ByteBuffer::Write(uint8_t);
template void ByteBuffer::Write(uint16_t);
template void ByteBuffer::Write(int32_t);
template void ByteBuffer::Write(int64_t);
template void ByteBuffer::Write(float);
template void ByteBuffer::Write(double);
template uint8_t ByteBuffer::Read();
template uint16_t ByteBuffer::Read();
template int32_t ByteBuffer::Read();
template int64_t ByteBuffer::Read();
template float ByteBuffer::Read();
template double ByteBuffer::Read();

} // namespace client
