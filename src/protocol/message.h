#pragma once

#include <concepts>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace client {

struct MessageInfo;
struct EnumInfo;

// What every message and record has besides its fields. The classes are generated from the .proto files; see
// message_info.h for reading and writing one by its fields' names.
class Message {
public:
    Message() = default;
    Message(Message&&) noexcept = default;
    Message(const Message& other) { *this = other; }
    Message& operator=(Message&&) noexcept = default;
    Message& operator=(const Message& other) {
        m_Extension = other.m_Extension ? std::make_unique<std::string>(*other.m_Extension) : nullptr;
        return *this;
    }

    // The fields that came with a number the schema doesn't know, as they were encoded, in the order they
    // came. They are written again after all others. None while there are none, unless it is to be created.
    std::string* GetExtensionObject(bool createIfMissing) {
        if (!m_Extension && createIfMissing)
            m_Extension = std::make_unique<std::string>();
        return m_Extension.get();
    }
    const std::string* GetExtensionObject() const { return m_Extension.get(); }

private:
    std::unique_ptr<std::string> m_Extension;
};

// A required text, or bytes: they are on the wire whenever they are set, also when empty. An unset one reads
// as empty. Optional texts are plain strings, since there an empty one and an unset one are the same on the
// wire.
class NullableText {
public:
    NullableText() = default;
    NullableText(std::nullptr_t) {}
    NullableText(std::string text) : m_Text(std::move(text)), m_IsSet(true) {}
    NullableText(std::string_view text) : m_Text(text), m_IsSet(true) {}
    NullableText(const char* text) : m_Text(text), m_IsSet(true) {}

    bool IsSet() const { return m_IsSet; }
    const std::string& Get() const { return m_Text; }
    operator const std::string&() const { return m_Text; }
    operator std::string_view() const { return m_Text; }

    // Sets it, for the caller to fill.
    std::string& Edit() {
        m_IsSet = true;
        return m_Text;
    }

    bool operator==(const NullableText& other) const = default;
    template <std::convertible_to<std::string_view> T>
    bool operator==(const T& other) const {
        return m_Text == std::string_view(other);
    }

private:
    std::string m_Text;
    bool m_IsSet = false;
};

} // namespace client
