/*
 * Holds the driver behind a pointer that is never null: without a battle, a plain LockstepView
 * answers with its defaults.
 */
#include "event/lockstep_view.h"

namespace client {

namespace {
const LockstepView s_NoBattle;
const LockstepView* s_Driver = &s_NoBattle;
} // namespace

const LockstepView& LockstepView::Get() {
    return *s_Driver;
}

void LockstepView::Set(const LockstepView* driver) {
    s_Driver = driver ? driver : &s_NoBattle;
}

} // namespace client
