#pragma once

#include <cstdint>
#include <string>

namespace client::Ombrevin {

// Scrambles the bodies of the two login messages. All servers know the same key, so it is a setting.
class SecurityHelper {
public:
    // Before the first connection; nothing else may run meanwhile. Throws ArgumentError unless the key has 30
    // printable characters without blanks.
    static void SetKey(std::string key);

    // Either undoes the other. Throw ArgumentError while there is no key.
    static void XorEncryptBytes(char* Buf, uint32_t nSize);
    static void XorDecryptBytes(char* Buf, uint32_t nSize);

private:
    static void _Xor(char* buffer, uint32_t size);

    static std::string s_Key;
};

} // namespace client::Ombrevin
