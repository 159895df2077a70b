#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Component.h"

namespace Engine {

// A node of the scene: a name, a place in the tree and the components that make it something.
class SceneObject : public Object {
public:
    // An active object without components but its transform, at the scene's top or under a parent. What is put under a
    // destroyed parent, here or by other calls, goes with it; one whose memory has gone takes nothing and throws.
    static Ref<SceneObject> Create(std::string name = "Object", Ref<SceneObject> parent = {});
    ~SceneObject() override;

    const std::string& Name() const override { return name; }
    void SetName(std::string value) override { name = std::move(value); }
    Transform& GetTransform() const { return *transform; }

    SceneObject* Parent() const { return parent; }
    // With `keepWorld` the object stays where it is seen, else it keeps its place relative to the parent.
    void SetParent(Ref<SceneObject> value, bool keepWorld = true);
    const std::vector<SceneObject*>& Children() const { return children; }
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    bool IsBelow(const SceneObject& other) const;
    // A child by name or path ("Chain/Hook"); empty when there is none.
    Ref<SceneObject> Find(std::string_view path) const;
    std::string Path() const;

    bool IsActive() const { return isActive; }
    bool IsActiveInHierarchy() const { return isActiveInHierarchy; }
    void SetActive(bool value);

    int Layer() const { return layer; }
    void SetLayer(int value) { layer = value; }
    // Belongs to no scene. Loading another one takes nothing away by itself: whoever clears the old one leaves this.
    bool SurvivesLoads() const { return survivesLoads; }
    void SetSurvivesLoads(bool value) { survivesLoads = value; }
    // An original from which copies are made; its components never run.
    bool IsTemplate() const { return isTemplate; }

    template <class T> Ref<T> AddComponent() { return static_cast<T*>(AddComponent(std::make_unique<T>())); }
    Component* AddComponent(std::unique_ptr<Component> component);
    Component* AddComponent(const Type& type);

    const std::vector<std::unique_ptr<Component>>& Components() const { return components; }
    // T is a component class or an interface. The object itself comes first, then what lies below or above it.
    template <class T> Ref<T> GetComponent() const;
    // Adds one when there is none.
    template <class T> Ref<T> NeedComponent() {
        Ref<T> found = GetComponent<T>();
        return found ? found : AddComponent<T>();
    }
    template <class T> std::vector<Ref<T>> GetComponents() const;
    template <class T> Ref<T> GetComponentBelow(bool alsoInactive = false) const;
    template <class T> std::vector<Ref<T>> GetComponentsBelow(bool alsoInactive = false) const;
    template <class T> Ref<T> GetComponentAbove() const;
    template <class T> std::vector<Ref<T>> GetComponentsAbove() const;

private:
    friend class Scene;
    friend class Component;
    friend class Transform;
    friend class Cloner;
    friend Ref<SceneObject> CreateTemplate(std::string name, Ref<SceneObject> parent);
    explicit SceneObject(std::string name, bool isTemplate);

    void Refresh();
    void TellChildrenChanged();
    // Null where no parent is asked for.
    static SceneObject* ParentFrom(const Ref<SceneObject>& asked) { return asked.IsEmpty() ? nullptr : &*asked; }
    void Attach(SceneObject* newParent);
    void MarkTreeDestroyed();
    // What has been destroyed is there for its last calls, and so is all that goes with it.
    void TakeLeave(const std::function<void()>& lastCalls);
    void SetTreeAlive(bool value);
    void ForEachBelow(bool alsoInactive, const std::function<bool(SceneObject&)>& visit) const;

    std::string name;
    SceneObject* parent = nullptr;
    std::vector<SceneObject*> children;
    std::vector<std::unique_ptr<Component>> components;
    Transform* transform = nullptr;
    int layer = 0;
    bool isActive = true, isActiveInHierarchy = false, survivesLoads = false, isTemplate = false;
};

template <class T> Ref<T> SceneObject::GetComponent() const {
    for (const auto& component : components)
        if (component->IsAlive())
            if (T* found = component->As<T>()) return found;
    return {};
}

template <class T> std::vector<Ref<T>> SceneObject::GetComponents() const {
    std::vector<Ref<T>> result;
    for (const auto& component : components)
        if (component->IsAlive())
            if (T* found = component->As<T>()) result.push_back(found);
    return result;
}

template <class T> Ref<T> SceneObject::GetComponentBelow(bool alsoInactive) const {
    Ref<T> result;
    ForEachBelow(alsoInactive, [&](SceneObject& object) { return !(result = object.GetComponent<T>()); });
    return result;
}

template <class T> std::vector<Ref<T>> SceneObject::GetComponentsBelow(bool alsoInactive) const {
    std::vector<Ref<T>> result;
    ForEachBelow(alsoInactive, [&](SceneObject& object) {
        for (const auto& component : object.components)
            if (component->IsAlive())
                if (T* found = component->As<T>()) result.push_back(found);
        return true;
    });
    return result;
}

template <class T> Ref<T> SceneObject::GetComponentAbove() const {
    for (const SceneObject* object = this; object; object = object->parent)
        if (Ref<T> found = object->GetComponent<T>()) return found;
    return {};
}

template <class T> std::vector<Ref<T>> SceneObject::GetComponentsAbove() const {
    std::vector<Ref<T>> result;
    for (const SceneObject* object = this; object; object = object->parent)
        for (const auto& found : object->GetComponents<T>()) result.push_back(found);
    return result;
}

template <class T> Ref<T> Component::GetComponent() const { return owner->GetComponent<T>(); }

}
