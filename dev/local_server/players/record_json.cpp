/*
 * Turns a record into a JSON object and back by walking the field descriptions of its MessageInfo.
 * Lists and nested records call the same functions again for their parts, down to texts and plain
 * values. Records travel as void pointers, so `info` has to be the one that belongs to the record:
 * no type check would notice another.
 */
#include "local_server/players/record_json.h"

#include <cmath>

namespace client {

namespace {

// Both kinds are held as std::string.
bool IsText(const FieldInfo& field) {
    return field.kind == FieldKind::STRING || field.kind == FieldKind::BYTES;
}

// Calls `use` with the value as the C++ type that it has.
template <typename Use>
void UsePlain(FieldKind kind, void* value, Use use) {
    // The default takes whatever is left as a float. Callers therefore have to sort out messages
    // and texts before, or their memory would be read as a number.
    switch (kind) {
    case FieldKind::INT32:
    case FieldKind::ENUM:
        return use(*static_cast<int32_t*>(value));
    case FieldKind::UINT32:
        return use(*static_cast<uint32_t*>(value));
    case FieldKind::INT64:
        return use(*static_cast<int64_t*>(value));
    case FieldKind::UINT64:
        return use(*static_cast<uint64_t*>(value));
    case FieldKind::BOOL:
        return use(*static_cast<bool*>(value));
    default:
        return use(*static_cast<float*>(value));
    }
}

// JSON has no endless numbers, and would have nothing in their place.
nlohmann::json PlainToJson(const FieldInfo& field, const void* value) {
    nlohmann::json json;
    UsePlain(field.kind, const_cast<void*>(value), [&](const auto& plain) { json = plain; }); // only read
    // Only a float field yields a floating number here. Infinity and NaN both become 0.
    if (json.is_number_float() && !std::isfinite(json.get<double>()))
        json = 0;
    return json;
}

void PlainFromJson(const nlohmann::json& json, const FieldInfo& field, void* value) {
    // A null leaves the value as it was. A JSON string where a number belongs throws, which
    // reaches whoever reads the whole record.
    if (!json.is_null()) // as endless numbers were kept once
        UsePlain(field.kind, value, [&](auto& plain) { json.get_to(plain); });
}

nlohmann::json ListToJson(const FieldInfo& field, const void* record) {
    nlohmann::json json = nlohmann::json::array();
    // A list without elements becomes an empty array, so a repeated field has its key in any case.
    const ListView list = ReadList(field, record);
    for (size_t i = 0; i < list.count; ++i) {
        if (field.kind == FieldKind::MESSAGE)
            json.push_back(RecordToJson(*field.Record(), list.At(i)));
        else if (IsText(field))
            json.push_back(*static_cast<const std::string*>(list.At(i)));
        else
            json.push_back(PlainToJson(field, list.At(i)));
    }
    return json;
}

void ListFromJson(const nlohmann::json& json, const FieldInfo& field, void* record) {
    // Holds for null, too, so a null is read as a list without elements.
    if (json.empty())
        return;
    // Room for the whole array is made at once, and `element` then walks through it by the stride.
    // Nothing may extend the list while the loop runs.
    char* element = static_cast<char*>(ExtendList(field, record, json.size()));
    const size_t stride = ReadList(field, record).stride;
    for (const nlohmann::json& each : json) {
        if (field.kind == FieldKind::MESSAGE)
            RecordFromJson(each, *field.Record(), element);
        else if (IsText(field))
            *reinterpret_cast<std::string*>(element) = each.get<std::string>();
        else
            PlainFromJson(each, field, element);
        element += stride;
    }
}

} // namespace

nlohmann::json RecordToJson(const MessageInfo& info, const void* record) {
    nlohmann::json json = nlohmann::json::object();
    for (const FieldInfo& field : info.Fields()) {
        // The label is asked before the kind, because a repeated field has the kind of its
        // elements.
        if (field.label == FieldLabel::REPEATED) {
            json[field.name] = ListToJson(field, record);
        } else if (field.kind == FieldKind::MESSAGE) {
            // Null when the inner record isn't set; then its key is missing. Plain values are
            // written even if they are 0.
            if (const void* inner = ReadRecord(field, record))
                json[field.name] = RecordToJson(*field.Record(), inner);
        } else if (IsText(field)) {
            if (const std::string* text = ReadText(field, record))
                json[field.name] = *text;
        } else {
            json[field.name] = PlainToJson(field, field.In(record));
        }
    }
    return json;
}

void RecordFromJson(const nlohmann::json& json, const MessageInfo& info, void* record) {
    for (const FieldInfo& field : info.Fields()) {
        const auto found = json.find(field.name);
        // A missing key leaves the field as it is, so defaults in the record survive. Keys that no
        // field is named after are ignored, and JSON that is no object sets nothing.
        if (found == json.end())
            continue;
        if (field.label == FieldLabel::REPEATED)
            ListFromJson(*found, field, record);
        else if (field.kind == FieldKind::MESSAGE)
            RecordFromJson(*found, *field.Record(), MakeRecord(field, record));
        else if (IsText(field))
            WriteText(field, record, found->get<std::string>());
        else
            PlainFromJson(*found, field, field.In(record));
    }
}

} // namespace client
