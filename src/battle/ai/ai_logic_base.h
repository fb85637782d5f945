#pragma once

#include "battle/battle_types.h"
#include "battle/state.h"
#include "core/enum_members.h"
#include "core/pooled_obj.h"

namespace client {

// What happens to a unit and concerns its AI. AIEET_FRIEND_DIE tells a bot that its own tribe has fallen.
CLIENT_ENUM(AIExternalEventType, AIEET_SKILL_BREAK = 0, AIEET_TWEEN_MOVE_OVER = 1, AIEET_BE_ATTACK = 2,
            AIEET_FRIEND_DIE = 3, MAX = 4);

// Base of what thinks for a unit. Its character owns and ticks it.
class AILogic_Base : public PooledObj {
public:
    virtual void Init(Obj_Character* owner) = 0;
    virtual void Tick(uint32_t uDeltaTimeMS) = 0;
    // `attackerObjId` comes with AIEET_BE_ATTACK.
    virtual void OnExternalEvent(AIExternalEventType /*type*/, int32_t /*attackerObjId*/ = -1) {}
    virtual void ReadState(StateReader&) const {}
};

} // namespace client
