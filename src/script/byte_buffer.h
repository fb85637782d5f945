#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace client {

// Bytes that scripts read or write piece by piece: messages arrive in one. Numbers lie with their lowest byte
// first, a text as its length in two bytes and its UTF-8 bytes.
class ByteBuffer {
public:
    ByteBuffer() = default; // to be written
    explicit ByteBuffer(std::string bytes) : m_Bytes(std::move(bytes)) {}

    void WriteByte(uint8_t value) { Write(value); }
    void WriteShort(uint16_t value) { Write(value); }
    void WriteInt(int32_t value) { Write(value); }
    void WriteLong(int64_t value) { Write(value); }
    void WriteFloat(float value) { Write(value); }
    void WriteDouble(double value) { Write(value); }
    void WriteString(std::string_view value); // throws ArgumentError beyond 65535 bytes
    void WriteBytes(std::string_view bytes) { m_Bytes += bytes; }
    void WriteBuffer(std::string_view bytes) { m_Bytes += bytes; }

    // They throw OverflowError when fewer bytes are left.
    uint8_t ReadByte() { return Read<uint8_t>(); }
    uint16_t ReadShort() { return Read<uint16_t>(); }
    int32_t ReadInt() { return Read<int32_t>(); }
    int64_t ReadLong() { return Read<int64_t>(); }
    float ReadFloat() { return Read<float>(); }
    double ReadDouble() { return Read<double>(); }
    std::string ReadString() { return Take(ReadShort()); }
    // All bytes not yet read.
    std::string ReadBytes() { return Take(m_Bytes.size() - m_Position); }
    std::string ReadBuffer() { return ReadBytes(); }

    const std::string& ToBytes() const { return m_Bytes; }
    void Flush() {}
    void Close();

private:
    template <typename T>
    void Write(T value);
    template <typename T>
    T Read();
    std::string Take(size_t count);

    std::string m_Bytes;
    size_t m_Position = 0;
};

} // namespace client
