/*
 * Scrambles bytes in place by XOR with a key that repeats every 30 bytes. Each call starts again
 * at the key's first character, so a body is to be handled in one piece.
 */
#include "protocol/security_helper.h"

#include "core/errors.h"

#include <algorithm>

namespace client::Ombrevin {

std::string SecurityHelper::s_Key;

void SecurityHelper::SetKey(std::string key) {
    // Bytes from 0x80 on fail too: as negative where char is signed, as above '~' where it isn't.
    if (key.size() != 30 || std::ranges::any_of(key, [](char c) { return c <= ' ' || c > '~'; }))
        throw ArgumentError("the key of the login messages needs 30 printable characters without blanks");
    s_Key = std::move(key);
}

void SecurityHelper::XorEncryptBytes(char* Buf, uint32_t nSize) {
    _Xor(Buf, nSize);
}
void SecurityHelper::XorDecryptBytes(char* Buf, uint32_t nSize) {
    _Xor(Buf, nSize);
}

void SecurityHelper::_Xor(char* buffer, uint32_t size) {
    // Without this check the remainder below would divide by zero.
    if (s_Key.empty())
        throw ArgumentError("the key of the login messages is not set");
    for (uint32_t i = 0; i < size; ++i)
        buffer[i] = static_cast<char>(buffer[i] ^ s_Key[i % s_Key.size()]);
}

} // namespace client::Ombrevin
