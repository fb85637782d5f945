#pragma once

#include "protocol/message_info.h"

#include <concepts>

namespace client {

template <typename M>
concept AMessage = std::derived_from<M, Message>;

// One message of any class, as it travels from the connection to its handler. Copies share it. For the
// serializer's sake it can also hold a lone value of an enumeration.
class AnyMessage {
public:
    AnyMessage() = default; // none
    explicit AnyMessage(const TypeInfo& type);
    AnyMessage(const EnumInfo& type, int32_t value);
    template <AMessage M>
    AnyMessage(M message) : m_Type(&M::s_Info), m_Data(std::make_shared<M>(std::move(message))) {}

    explicit operator bool() const { return m_Type != nullptr; }
    const TypeInfo* Type() const { return m_Type; }
    // None for an enumeration's value.
    const MessageInfo* Info() const {
        return m_Type && !m_Type->isEnum ? static_cast<const MessageInfo*>(m_Type) : nullptr;
    }
    void* Data() const { return m_Data.get(); }

    // None when it is a message of another class.
    template <AMessage M>
    M* As() const {
        return m_Type == &M::s_Info ? static_cast<M*>(m_Data.get()) : nullptr;
    }

private:
    const TypeInfo* m_Type = nullptr;
    std::shared_ptr<void> m_Data;
};

// A message, or a value of an enumeration, that somebody else keeps for the time of a call.
struct MessageRef {
    template <AMessage M>
    MessageRef(const M& message) : type(&M::s_Info), data(&message) {}
    MessageRef(const AnyMessage& message) : type(message.Type()), data(message.Data()) {}

    const TypeInfo* type; // none when there is no message
    const void* data;
};

} // namespace client
