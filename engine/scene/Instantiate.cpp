/*
 * Makes deep copies of object trees and assets from their described fields. A tree is copied in
 * two passes: CopyTree builds every object and component and notes which twin belongs to which
 * original, then Redirect walks the copied values and turns references to originals towards the
 * twins. The second pass has to wait for the whole tree, because a field may refer to something
 * that is copied later. A Cloner serves for one copy, since its notes are never emptied.
 */
#include "engine/scene/Instantiate.h"

#include <unordered_map>

#include "engine/assets/Asset.h"
#include "engine/core/Log.h"
#include "engine/scene/Transform.h"

namespace Engine {

// Copies a tree and then turns the references that point into the original to the copy.
class Cloner {
public:
    // The root joins its parent only after its references are right, and Refresh follows that, so
    // whatever wakes finds finished values and its final place. Below a template the copy stays a
    // template itself.
    SceneObject* Copy(const SceneObject& original, const Ref<SceneObject>& asked) {
        SceneObject* parent = SceneObject::ParentFrom(asked);
        SceneObject* root = CopyTree(original, nullptr);
        for (auto [component, type] : copied) Redirect(*type, component);
        bool joinsTemplate = parent && parent->IsTemplate();
        if (!joinsTemplate) Unlock(*root);
        root->Attach(parent);
        root->Refresh();
        if (parent) parent->TellChildrenChanged();
        return root;
    }

    // Nothing is noted in `copies` here, so references keep pointing to the same objects as the
    // original's. Only shared records are doubled.
    Asset* Copy(const Asset& original) {
        const Type* type = Type::Of(original);
        // A type larger than Asset without any described field has members that a copy would
        // silently lose, so it is refused.
        bool isWhole = type && (!type->AllFields().empty() || type->Size() == sizeof(Asset)); // described, or empty
        auto* twin = isWhole ? dynamic_cast<Asset*>(type->MakeObject()) : nullptr;
        // A missing type ends here too, before it is used below.
        if (!twin) throw NotSupportedError("'" + original.Name() + "' can't be copied.");
        Redirect(*type, CopyFields(*type, *twin, original));
        return twin;
    }

    // Null for whatever lies outside the copied tree; Redirect leaves such references as they are.
    Object* CopyOf(const Object& original) const {
        auto found = copies.find(&original);
        return found == copies.end() ? nullptr : found->second;
    }

private:
    // While it is put together the copy is a template, so that nothing in it wakes.
    SceneObject* CopyTree(const SceneObject& original, SceneObject* parent) {
        auto* copy = new SceneObject(original.Name(), true);
        copy->layer = original.layer;
        copy->isActive = original.isActive;
        copies[&original] = copy;
        if (parent) copy->Attach(parent);
        for (const auto& component : original.components) {
            if (!component->IsAlive()) continue;
            const Type* type = Type::Of(*component);
            if (!type || type->IsAbstract()) {
                Log::Error("'" + original.Name() + "' holds a component that can't be copied: it isn't described.");
                continue;
            }
            // A new object already has its transform, so the values go into that one instead of a
            // second.
            Component* twin = typeid(*component) == typeid(Transform) ? copy->transform : copy->AddComponent(*type);
            copies[component.get()] = twin;
            // The fields still refer to the originals at this point. Address and type are kept for
            // Redirect.
            copied.emplace_back(CopyFields(*type, *twin, *component), type);
        }
        for (const SceneObject* child : original.Children())
            if (child->IsAlive()) CopyTree(*child, copy);
        return copy;
    }

    // Answers where the copy's fields are counted from: its most derived class.
    static void* CopyFields(const Type& type, Object& twin, const Object& original) {
        // With several base classes the Object part needn't lie at the start of the whole object;
        // this cast finds the start.
        void* to = dynamic_cast<void*>(&twin);
        const void* from = dynamic_cast<const void*>(&original);
        for (const Field& field : type.AllFields()) field.type().Copy(field.In(to), field.In(from));
        return to;
    }

    // Follows a value down to its references by the kind of its type: a list of records that hold
    // a reference goes through List, Record and Reference in turn.
    void Redirect(const Type& type, void* value) {
        const TypeAccess& access = type.Access();
        switch (type.Kind()) {
        case TypeKind::Record:
            for (const Field& field : type.AllFields()) Redirect(field.type(), field.In(value));
            type.EndRead(value); // what it has made of them belongs to the original
            break;
        case TypeKind::List:
            // One look at the element type spares a long list of plain numbers the walk.
            if (!MayRefer(access.element())) break;
            for (std::size_t i = 0, size = access.size(value); i < size; i++)
                Redirect(access.element(), access.at(value, i));
            break;
        case TypeKind::Map:
            if (!MayRefer(access.element())) break;
            // The map shows its elements as const, but they are changed in place. Keys stay as
            // they are.
            access.forEach(value,
                [&](const void*, const void* element) { Redirect(access.element(), const_cast<void*>(element)); });
            break;
        case TypeKind::Optional:
            if (void* held = access.get(value)) Redirect(access.element(), held);
            break;
        case TypeKind::Shared:
            // Each copy has records of its own, so that one doesn't change the other's.
            if (Described held = access.held(value); held.isWhole && held.type->CanCopy() && !held.type->IsAbstract()) {
                // The twin is finished before it replaces the shared record. Two fields that
                // shared one record get one each, and a record that can't be copied stays shared
                // with the original.
                auto twin = held.type->Make();
                held.type->Copy(twin.get(), held.address);
                Redirect(*held.type, twin.get());
                access.share(value, *held.type, std::move(twin));
            }
            break;
        case TypeKind::Reference:
            if (Object* target = access.object(value))
                if (Object* twin = CopyOf(*target)) access.refer(value, twin);
            break;
        default: break;
        }
    }

    // Relies on the order of TypeKind: whatever can hold a reference must come at Record or after
    // it.
    static bool MayRefer(const Type& type) { return type.Kind() >= TypeKind::Record; }

    // Only takes the mark away; the Refresh in Copy comes afterwards.
    static void Unlock(SceneObject& object) {
        object.isTemplate = false;
        for (SceneObject* child : object.children) Unlock(*child);
    }

    std::unordered_map<const Object*, Object*> copies;
    std::vector<std::pair<void*, const Type*>> copied;
};

Ref<SceneObject> Instantiate(const SceneObject& original, Ref<SceneObject> parent) {
    return Cloner().Copy(original, parent);
}

// Copies the component's whole object and then looks up its twin. The answer is null when the
// component was left out, for instance because it isn't described.
Component* InstantiateWith(const Component& original, Ref<SceneObject> parent) {
    Cloner cloner;
    cloner.Copy(original.Owner(), parent);
    return static_cast<Component*>(cloner.CopyOf(original));
}

Asset* Asset::Copy() const { return Cloner().Copy(*this); }

Ref<SceneObject> CreateTemplate(std::string name, Ref<SceneObject> parent) {
    auto* object = new SceneObject(std::move(name), true);
    if (!parent.IsEmpty()) object->Attach(&*parent);
    return object;
}

}
