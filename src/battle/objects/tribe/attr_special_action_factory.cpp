/*
 * Holds, by name, the work to be done on a tribe when certain attributes change. Init registers
 * the speed action; AttrData fetches it with Create and runs it when an attribute in its mapping
 * is set.
 */
#include "battle/objects/tribe/attr_special_action_factory.h"

#include "battle/objects/tribe/obj_tribe.h"
#include "core/errors.h"

#include <algorithm>

namespace client {

namespace {

// Has static storage because the trigger keeps a span of it, not a copy.
constexpr AttrType SPEED_ATTRS[] = {AttrType::SPEEDBASE, AttrType::SPEEDCORRECT};

void UpdateSpeed(Obj_Tribe& owner) {
    owner.ReSetMoveBase();
    owner.UpdateMoveSpeed();
}

} // namespace

bool SpecialActionTrigger::IsInMaping(AttrType id) const {
    return std::find(m_mapping.begin(), m_mapping.end(), id) != m_mapping.end();
}

void AttrSpecialActionFactory::Init() {
    m_cache.Clear();
    Register(SpecialAction_SPEED, {SPEED_ATTRS, &UpdateSpeed});
}

void AttrSpecialActionFactory::Register(std::string_view name, SpecialActionTrigger trigger) {
    if (!m_cache.Add(name, trigger))
        throw ArgumentError("there is a special action \"" + std::string(name) + "\" already");
}

SpecialActionTrigger AttrSpecialActionFactory::Create(std::string_view name) const {
    const SpecialActionTrigger* trigger = m_cache.Find(name);
    if (!trigger)
        throw KeyNotFoundError("no special action \"" + std::string(name) + "\"");
    // Handed out as a copy, so a trigger already fetched still works after Release.
    return *trigger;
}

} // namespace client
