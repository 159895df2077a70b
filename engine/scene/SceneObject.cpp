/*
 * Keeps the tree of scene objects and gives components the calls that follow from changes to it.
 * Attach changes the parent pointer together with the lists of children or roots. Creating, moving
 * and switching objects and adding components then lead to Refresh, which settles who is active
 * and makes the OnAwake, OnEnable and OnDisable calls. Those calls may change the tree again, so
 * the loops around them go by index or over a copy. What is destroyed comes alive for its last
 * calls through TakeLeave.
 */
#include "engine/scene/SceneObject.h"

#include <algorithm>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"

namespace Engine {

namespace {

template <class Call> void Guarded(const Component& component, Call call) { Log::Guard(call, component.Name()); }

// What the scales of an object and its parents come to. Who is squeezed to nothing counts as if it had its full size,
// so that what moves below it is seen when it comes back.
Vector3 FullScale(const SceneObject* object) {
    // A local scale of (2, 0, 1) under a parent of (3, 3, 3) comes to (6, 3, 3). As zeros count as
    // 1, SetParent can divide by the result.
    Vector3 scale(1);
    for (; object; object = object->Parent()) {
        Vector3 own = object->GetTransform().LocalScale();
        for (int i = 0; i < 3; i++) scale[i] *= own[i] != 0 ? own[i] : 1;
    }
    return scale;
}

}

SceneObject::SceneObject(std::string name, bool isTemplate) : name(std::move(name)), isTemplate(isTemplate) {
    // Comes first so that `transform` is set and stands at the front of `components`. The object
    // has no parent yet, so Create refreshes again after Attach.
    AddComponent(std::make_unique<Transform>());
}

SceneObject::~SceneObject() {
    // An object owns its children, and a dying child doesn't leave its parent's list. Whoever
    // deletes an object alone has to take it out of that list first.
    for (SceneObject* child : children) delete child;
}

Ref<SceneObject> SceneObject::Create(std::string name, Ref<SceneObject> asked) {
    SceneObject* parent = ParentFrom(asked);
    auto* object = new SceneObject(std::move(name), parent && parent->isTemplate);
    // Comes before Refresh, which reads the parent's activity to decide whether this object runs.
    object->Attach(parent);
    object->Refresh();
    if (parent) parent->TellChildrenChanged();
    return object;
}

Component* SceneObject::AddComponent(const Type& type) {
    Object* made = type.MakeObject();
    auto* component = dynamic_cast<Component*>(made);
    if (!component) {
        delete made;
        throw ArgumentError("'" + type.FullName() + "' is no component that can be added.", "type");
    }
    return AddComponent(std::unique_ptr<Component>(component));
}

Component* SceneObject::AddComponent(std::unique_ptr<Component> component) {
    Component* added = component.get();
    added->owner = this;
    // Keeps Refresh from waking a component that was added to a destroyed object.
    if (IsDoomed()) added->Doom();
    auto* place = dynamic_cast<Transform*>(added);
    if (place && transform) {
        // A new transform takes the old one's place; whoever held the old one finds it missing.
        Vector3 position = transform->LocalPosition();
        place->localRotation = transform->localRotation;
        place->localScale = transform->localScale;
        // The transform stays at index 0. Afterwards `component` holds the old one, which is
        // buried rather than freed because references to it may still be in use this frame.
        std::swap(components.front(), component);
        Scene::Bury(std::move(component));
        transform = place;
        // A rectangle that was never placed lies where its anchors are.
        if (position != Vector3(0)) place->SetLocalPosition(position);
        // The children's world matrices were worked out from the old transform.
        for (SceneObject* child : children) child->transform->MarkParentChanged();
        if (parent) parent->TellChildrenChanged();
    } else {
        components.push_back(std::move(component));
        if (place) transform = place;
    }
    // On an active object the new component may get OnAwake and OnEnable here, before the caller
    // has the pointer.
    Refresh();
    return added;
}

void SceneObject::Attach(SceneObject* newParent) {
    auto& from = parent ? parent->children : const_cast<std::vector<SceneObject*>&>(Scene::Roots());
    std::erase(from, this);
    parent = newParent;
    // Marks everything below as well, so that the whole moved tree goes with the destroyed parent.
    if (parent && parent->IsDoomed()) MarkTreeDestroyed();
    if (parent)
        parent->children.push_back(this);
    else if (!isTemplate)
        const_cast<std::vector<SceneObject*>&>(Scene::Roots()).push_back(this);
}

void SceneObject::TellChildrenChanged() {
    // The size is read anew each round, as OnChildrenChanged may add components and so move the
    // vector's storage.
    for (std::size_t i = 0; i < components.size(); i++)
        if (Component* component = components[i].get(); component->isAwake)
            Guarded(*component, [&] { component->OnChildrenChanged(); });
}

void SceneObject::SetParent(Ref<SceneObject> value, bool keepWorld) {
    SceneObject *newParent = ParentFrom(value), *oldParent = parent;
    if (newParent == parent || (parent && parent->IsDoomed())) return; // what goes with its parent stays with it
    // A loop in the tree would keep walks up the parents, such as IsBelow, from ending.
    if (newParent && (newParent == this || newParent->IsBelow(*this)))
        throw ArgumentError("An object can't lie below itself.", "parent");
    // Read before Attach, while the old parents still count. The object's own scale is taken as it
    // is, so a zero stays zero.
    Vector3 position = transform->Position(), scale = transform->LocalScale() * FullScale(parent);
    Quaternion rotation = transform->Rotation();
    Attach(newParent);
    transform->MarkParentChanged();
    if (keepWorld) {
        // A scale of 2 under a parent of 3 is seen as 6; under a new parent of 2 it becomes 3.
        transform->SetLocalScale(scale / FullScale(newParent));
        transform->SetRotation(rotation);
        transform->SetPosition(position);
    }
    Refresh();
    // Runs after Refresh, so components find their new activity settled. Inactive objects are
    // visited too, but only components that have woken are told.
    ForEachBelow(true, [](SceneObject& object) {
        for (std::size_t i = 0; i < object.components.size(); i++)
            if (Component* component = object.components[i].get(); component->isAwake)
                Guarded(*component, [&] { component->OnParentChanged(); });
        return true;
    });
    if (oldParent) oldParent->TellChildrenChanged();
    if (newParent) newParent->TellChildrenChanged();
}

int SceneObject::SiblingIndex() const {
    const auto& siblings = parent ? parent->children : Scene::Roots();
    return static_cast<int>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void SceneObject::SetSiblingIndex(int index) {
    auto& siblings = parent ? parent->children : const_cast<std::vector<SceneObject*>&>(Scene::Roots());
    if (!std::erase(siblings, this)) return; // a template lies beside nobody
    // The index counts without the object itself: moving A to 2 in A B C D leaves B C D and gives
    // B C A D. Negative values mean first, too large ones last.
    siblings.insert(siblings.begin() + std::clamp<int>(index, 0, static_cast<int>(siblings.size())), this);
    if (parent) {
        // Nothing has moved, but the raised version lets whoever compares versions notice the new
        // order.
        parent->transform->MarkMoved();
        parent->TellChildrenChanged();
    }
}

bool SceneObject::IsBelow(const SceneObject& other) const {
    for (const SceneObject* object = parent; object; object = object->parent)
        if (object == &other) return true;
    return false;
}

Ref<SceneObject> SceneObject::Find(std::string_view path) const {
    auto slash = path.find('/');
    std::string_view first = path.substr(0, slash);
    for (SceneObject* child : children) {
        if (!child->IsAlive() || child->Name() != first) continue;
        if (slash == std::string_view::npos) return child;
        // Names may repeat: when the first "Chain" has no "Hook", the search goes on with the next
        // "Chain".
        if (auto found = child->Find(path.substr(slash + 1))) return found;
    }
    return {};
}

// Begins with the topmost object's own name, whereas Find begins with the names of the children.
std::string SceneObject::Path() const { return parent ? parent->Path() + "/" + Name() : Name(); }

void SceneObject::SetActive(bool value) {
    if (isActive == value) return;
    isActive = value;
    Refresh();
    if (parent) parent->TellChildrenChanged();
}

// Brings every component here and below into the state that its switches ask for.
void SceneObject::Refresh() {
    if (isTemplate) return;
    // TakeLeave makes the tree alive and calls Refresh again, which then passes this line.
    if (IsDoomed() && !IsAlive()) return TakeLeave([this] { Refresh(); });
    bool wasActive = isActiveInHierarchy;
    isActiveInHierarchy = isActive && !IsDoomed() && (!parent || parent->isActiveInHierarchy);
    // Components may be added, and objects moved, by the calls made here.
    for (std::size_t i = 0; i < components.size(); i++) {
        Component& component = *components[i];
        // Waking, it has changed its own object; it is enabled when it has done so.
        if (component.isWaking) continue;
        if (isActiveInHierarchy && !component.IsDoomed() && !component.isAwake && Scene::MayWake()) {
            // Set before the call, so that a Refresh from inside OnAwake neither wakes the
            // component twice nor enables it too early.
            component.isAwake = component.isWaking = true;
            component.wakeNumber = Scene::NextWakeNumber();
            Guarded(component, [&] { component.OnAwake(); });
            component.isWaking = false;
        }
        // Worked out after OnAwake, which may have switched off the component or the object.
        bool shouldRun = isActiveInHierarchy && component.isEnabled && !component.IsDoomed();
        if (shouldRun == component.isRunning || !component.isAwake) continue;
        // Set before the calls below, so that a nested Refresh doesn't repeat them.
        component.isRunning = shouldRun;
        if (shouldRun) {
            Scene::List(component);
            Guarded(component, [&] { component.OnEnable(); });
        } else {
            component.listening.End();
            // The component was destroyed while its object lives on, so TakeLeave hasn't made it
            // alive for OnDisable.
            bool isLeavingAlone = component.IsDoomed() && !component.IsAlive();
            if (isLeavingAlone) component.SetAlive(true);
            Guarded(component, [&] { component.OnDisable(); });
            if (isLeavingAlone) component.SetAlive(false);
        }
    }
    // Also those of components that were switched off themselves.
    if (wasActive && !isActiveInHierarchy)
        for (const auto& component : components) Scene::StopRoutines(*component);
    // A copy, as the calls may add, move or remove children.
    auto below = children;
    for (SceneObject* child : below)
        if (child->isActiveInHierarchy != (child->isActive && isActiveInHierarchy)) child->Refresh();
}

void SceneObject::MarkTreeDestroyed() {
    MarkDestroyed();
    for (const auto& component : components) component->Doom();
    for (SceneObject* child : children) child->MarkTreeDestroyed();
}

void SceneObject::TakeLeave(const std::function<void()>& lastCalls) {
    // In a nested call the tree is alive already; the outer call alone may end that.
    if (!IsDoomed() || IsAlive()) return lastCalls();
    // Climbs to the topmost destroyed parent, so that last calls can also reach parents and
    // siblings that go with this object.
    SceneObject* whole = this;
    while (whole->parent && whole->parent->IsDoomed()) whole = whole->parent;
    whole->SetTreeAlive(true);
    lastCalls();
    whole->SetTreeAlive(false);
}

void SceneObject::SetTreeAlive(bool value) {
    SetAlive(value);
    for (const auto& component : components) component->SetAlive(value);
    for (SceneObject* child : children) child->SetTreeAlive(value);
}

void SceneObject::ForEachBelow(bool alsoInactive, const std::function<bool(SceneObject&)>& visit) const {
    std::vector<const SceneObject*> open{this};
    while (!open.empty()) {
        const SceneObject* object = open.back();
        open.pop_back();
        // Leaves out the whole branch. It asks for the object's own switch, so a search that
        // starts below an inactive parent still finds something.
        if (!object->IsAlive() || (!alsoInactive && !object->isActive)) continue;
        if (!visit(const_cast<SceneObject&>(*object))) return;
        // Pushed in reverse so that the first child is popped next: with A (holding A1) and B
        // below, the order is this object, A, A1, B.
        open.insert(open.end(), object->children.rbegin(), object->children.rend());
    }
}

}
