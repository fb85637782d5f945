#pragma once

#include "battle/battle_types.h"
#include "core/define/attr_type.h"
#include "core/ordered_map.h"
#include "core/singleton.h"

#include <span>
#include <string_view>

namespace client {

// Work of a tribe that follows each change of certain attributes.
struct SpecialActionTrigger {
    std::span<const AttrType> m_mapping; // lasts for good
    void (*m_action)(Obj_Tribe& owner) = nullptr;

    bool IsInMaping(AttrType id) const;
};

// All such work, by name. Attributes take theirs from here when they are made.
class AttrSpecialActionFactory {
public:
    static constexpr std::string_view SpecialAction_SPEED = "speed";

    static AttrSpecialActionFactory& Instance() {
        return *Singleton<AttrSpecialActionFactory>::GetInstance();
    }

    AttrSpecialActionFactory() { Init(); }
    void Init(); // with the game's own actions only
    void Register(std::string_view name,
                  SpecialActionTrigger trigger);              // throws ArgumentError for a known name
    SpecialActionTrigger Create(std::string_view name) const; // throws KeyNotFoundError
    void Release() { m_cache.Clear(); }

private:
    OrderedMap<std::string_view, SpecialActionTrigger> m_cache;
};

} // namespace client
