#pragma once

#include "battle/state.h"
#include "core/define/obj_type.h"

#include <string>
#include <unordered_map>

namespace client {

// One number for each field of each kind of object, over all objects of that kind: what must be alike on
// every client after each turn. Two battles that differ are told apart by kind and field.
class BattleHash final : private StateReader {
public:
    struct FieldHash {
        std::string_view kind; // of objects; "Combat" for the battle itself
        std::string_view field;
        uint64_t hash;
    };

    // Of the battle as it stands; until the next call.
    const std::vector<FieldHash>& Read();
    // Only the tribes, at a fifth of the cost: what differs elsewhere soon differs there.
    const std::vector<FieldHash>& ReadTribes();
    // Whatever the fields' order, and alike whether a field is 0 or there is none.
    static uint64_t Total(const std::vector<FieldHash>& fields);

private:
    void BeginKind(std::string_view name);
    void ReadKind(ObjType type);
    void ReadRandomSource();
    void OnMember(std::string_view name, uint64_t value) override;
    size_t Find(std::string_view name); // adds it where the kind hasn't got it yet

    std::string_view m_Kind;
    size_t m_First = 0; // of the kind's fields
    size_t m_Next = 0;  // where the object's next field is likely to be
    std::vector<FieldHash> m_Fields;
    std::unordered_map<const char*, size_t> m_Places; // of the kind's fields, by where their names lie
};

} // namespace client
