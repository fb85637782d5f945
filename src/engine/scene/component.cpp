/*
 * Hands a component's own calls to the two systems that carry them out: NodeTree for switching on
 * and destruction, RoutineRunner for routines and timed calls. Nothing is queued here; the
 * component passes itself along as the owner.
 */
#include "engine/scene/component.h"

#include "engine/scene/node.h"
#include "engine/scene/node_tree.h"
#include "engine/scene/routine_runner.h"

namespace client {

// Built by hand, without a base: the null base ends the walks up the class chain in ComponentType.
const ComponentType& Component::Type() {
    static const ComponentType s_Type{"Component"};
    return s_Type;
}

void Component::SetEnabled(bool isEnabled) {
    m_IsEnabled = isEnabled;
    NodeTree::SetRunning(this, isEnabled);
}

void Component::Destroy(float delay) {
    NodeTree::DestroyLater(this, delay);
}
void Component::DestroyNow() {
    NodeTree::Destroy(this);
}

Routine Component::StartRoutine(Routine routine, std::string name) {
    return RoutineRunner::Start(this, std::move(routine), std::move(name));
}
void Component::StopRoutine(const Routine& routine) {
    RoutineRunner::Stop(routine);
}
void Component::StopRoutines(std::string_view name) {
    RoutineRunner::Stop(this, name);
}
void Component::StopAllRoutines() {
    RoutineRunner::StopAll(this);
}

void Component::CallLater(const MyAction<>& operation, float delay) {
    RoutineRunner::Call(this, operation, delay, -1);
}
void Component::CallRepeating(const MyAction<>& operation, float delay, float interval) {
    // A negative interval marks a single call, as CallLater passes, so an interval of -5 is raised
    // to 0 and still repeats.
    RoutineRunner::Call(this, operation, delay, std::max(interval, 0.0f));
}
void Component::CancelCalls(const MyAction<>& operation) {
    RoutineRunner::CancelCalls(this, operation);
}
void Component::CancelAllCalls() {
    RoutineRunner::CancelAllCalls(this);
}

} // namespace client
