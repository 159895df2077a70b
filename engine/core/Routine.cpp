/*
 * Advances a routine by one wait and builds the waits. These only describe a condition; whoever
 * calls MoveNext checks it first.
 */
#include "engine/core/Routine.h"

namespace Engine {

bool Routine::MoveNext() {
    if (IsDone()) return false;
    // A nested routine shares this Progress, so its own handle is resumed while the outer ones
    // stay suspended.
    Progress& progress = *handle.promise().progress;
    (progress.innermost ? progress.innermost : handle).resume();
    if (!handle.done()) return true;
    if (handle.promise().error) std::rethrow_exception(handle.promise().error);
    return false;
}

RoutineWaiter NextFrame() { return {}; }
RoutineWaiter EndOfFrame() { return {{RoutineWait::Kind::EndOfFrame, 0, {}}}; }
RoutineWaiter Seconds(float seconds) { return {{RoutineWait::Kind::Seconds, seconds, {}}}; }
RoutineWaiter RealSeconds(float seconds) { return {{RoutineWait::Kind::RealSeconds, seconds, {}}}; }
RoutineWaiter Until(std::function<bool()> isDone) { return {{RoutineWait::Kind::Until, 0, std::move(isDone)}}; }

}
