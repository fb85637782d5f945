#pragma once

#include "protocol/any_message.h"

#include <nlohmann/json.hpp>

namespace client {

// Messages and their records as JSON, by their fields' names; what isn't set is left out. So the store keeps
// them without another list of their fields.
nlohmann::json RecordToJson(const MessageInfo& info, const void* record);
void RecordFromJson(const nlohmann::json& json, const MessageInfo& info, void* record);

template <AMessage M>
void to_json(nlohmann::json& json, const M& record) {
    json = RecordToJson(M::s_Info, &record);
}
template <AMessage M>
void from_json(const nlohmann::json& json, M& record) {
    RecordFromJson(json, M::s_Info, &record);
}

} // namespace client
