#pragma once

#include "protocol/message_info.h"

namespace client {

// The ids of one channel's messages, both ways. The same number means another message on each channel.
class IdTypeMap {
public:
    constexpr explicit IdTypeMap(std::span<const MessageInfo* const> byId) : m_Id2Type(byId) {}

    // None for an id without a message.
    const MessageInfo* Query(int32_t id) const {
        return id > 0 && static_cast<size_t>(id) < m_Id2Type.size() ? m_Id2Type[id] : nullptr;
    }
    // 0 for a message of another channel.
    int32_t Query(const TypeInfo* type) const {
        int32_t id = type && !type->isEnum ? static_cast<const MessageInfo*>(type)->id : 0;
        return Query(id) == type ? id : 0;
    }
    bool TryGetValue(int32_t id, const MessageInfo*& type) const { return (type = Query(id)) != nullptr; }

    int32_t MaxNum() const { return static_cast<int32_t>(m_Id2Type.size()); }

private:
    std::span<const MessageInfo* const> m_Id2Type;
};

} // namespace client
