/*
 * Passes on what a component doesn't do by itself: its name and transform come from the owner, its
 * routines run in the Scene, and a changed switch makes the owner refresh.
 */
#include "engine/scene/Component.h"

#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"

namespace Engine {

DESCRIBED(Component)

Component::~Component() = default;

Transform& Component::GetTransform() const { return owner->GetTransform(); }
const std::string& Component::Name() const { return owner ? owner->Name() : Object::Name(); }
void Component::SetName(std::string value) { owner->SetName(std::move(value)); }

void Component::SetEnabled(bool value) {
    if (isEnabled == value) return;
    isEnabled = value;
    if (owner) owner->Refresh();
}

RoutineHandle Component::StartRoutine(Routine routine) { return Scene::Start(*this, std::move(routine)); }
void Component::StopRoutine(RoutineHandle routine) {
    // An empty handle has the number 0, which StopRoutines takes for all of the component's
    // routines.
    if (routine) Scene::StopRoutines(*this, routine.number);
}
void Component::StopAllRoutines() { Scene::StopRoutines(*this); }

}
