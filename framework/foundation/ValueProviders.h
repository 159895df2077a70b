#pragma once

#include <any>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Errors.h"
#include "engine/core/Math.h"
#include "engine/core/Object.h"

namespace Halvex {

// One value of an object that an animation can read and write, whatever it is. Implement IValueProvider<T>.
class IValueObjProvider : public Engine::Interface {
public:
    virtual std::any ValueObj() const = 0;
    // Throws for a value of another type.
    virtual void SetValueObj(const std::any& value) = 0;
    // The same value, which reads as a default one when the object that provides it has gone.
    virtual std::shared_ptr<IValueObjProvider> While(Engine::Ref<Engine::Object> object) = 0;
};
using ValueProvider = std::shared_ptr<IValueObjProvider>;

// What a value reads as when there is nothing that has one.
template <class T> T MissingValue() {
    if constexpr (std::is_same_v<T, Engine::Quaternion>)
        return Engine::FromEuler(Engine::Vector3(0));
    else
        return T{};
}

template <class T> class IValueProvider : public IValueObjProvider {
public:
    virtual T Value() const = 0;
    virtual void SetValue(T value) = 0;
    std::any ValueObj() const override { return Value(); }
    void SetValueObj(const std::any& value) override {
        const T* typed = std::any_cast<T>(&value);
        if (!typed) throw Engine::InvalidCastError("The value is of another type than the provider's.");
        SetValue(*typed);
    }
    ValueProvider While(Engine::Ref<Engine::Object> object) override;
};

template <class T> class ProxyValueProvider : public IValueProvider<T> {
public:
    ProxyValueProvider(std::function<T()> get, std::function<void(T)> set) : get(std::move(get)), set(std::move(set)) {}
    T Value() const override { return get(); }
    void SetValue(T value) override { set(std::move(value)); }

private:
    std::function<T()> get;
    std::function<void(T)> set;
};

template <class T> ValueProvider IValueProvider<T>::While(Engine::Ref<Engine::Object> object) {
    return std::make_shared<ProxyValueProvider<T>>([=, this] { return object ? Value() : MissingValue<T>(); },
        [=, this](T value) {
            if (object) SetValue(std::move(value));
        });
}

// The names of the usual kinds of values.
namespace ValueKind {
inline constexpr const char *Vector3_TransformLocalPosition = "Vector3_TransformLocalPosition",
                            *Vector3_TransformGlobalPosition = "Vector3_TransformGlobalPosition",
                            *Vector3_TransformLocalScale = "Vector3_TransformLocalScale",
                            *Vector3_TransformGlobalScale = "Vector3_TransformGlobalScale",
                            *Vector2_LocalSize = "Vector2_LocalSize", *Vector2_RectPosition = "Vector2_RectPosition",
                            *Quaternion_TransformLocalAngle = "Quaternion_TransformLocalAngle",
                            *Quaternion_TransformGlobalAngle = "Quaternion_TransformGlobalAngle",
                            *Color_Main = "Color_Main", *Float_MainColorAlpha = "Float_MainColorAlpha",
                            *Float_RectPosition = "Float_RectPosition", *Float_AudioVolume = "Float_AudioVolume",
                            *Float_CameraOrthoSize = "Float_CameraOrthoSize", *Float_FillAmount = "Float_FillAmount";
}

// Finds the provider for an object: the first of these that answers one.
using ValueProviderMediator = std::vector<std::function<ValueProvider(Engine::Ref<Engine::Object>)>>;

// Providers by the kind of value. An object may also be one beside the component that has the value. Everything answers
// empty when there is nothing to animate.
class ValueProviderFactory {
public:
    static ValueProviderFactory& Instance();
    // A known kind is replaced only when forced.
    bool RegisterValueProviderMediator(
        const std::string& valueKind, ValueProviderMediator mediator, bool force = false);
    // Registers all of them; true when none was refused.
    bool RegisterValueProviderMediators(
        const std::map<std::string, ValueProviderMediator>& mediators, bool force = false);
    // An object that is a provider itself answers its own value.
    ValueProvider GetProvider(const std::string& valueKind, Engine::Ref<Engine::Object> object) const;
    template <class T> std::shared_ptr<IValueProvider<T>> GetProvider(
        const std::string& valueKind, Engine::Ref<Engine::Object> object) const {
        if (auto* own = dynamic_cast<IValueProvider<T>*>(object.Get()))
            return std::dynamic_pointer_cast<IValueProvider<T>>(own->While(object));
        return std::dynamic_pointer_cast<IValueProvider<T>>(GetProviderFromMediator(valueKind, object));
    }
    ValueProvider GetProviderFromMediator(const std::string& valueKind, Engine::Ref<Engine::Object> object) const;
    // One provider for each object, in their order; empty where there is none.
    std::vector<ValueProvider> GetProviders(
        const std::string& valueKind, const std::vector<Engine::Ref<Engine::Object>>& objects) const;
    template <class T> std::vector<std::shared_ptr<IValueProvider<T>>> GetProviders(
        const std::string& valueKind, const std::vector<Engine::Ref<Engine::Object>>& objects) const {
        std::vector<std::shared_ptr<IValueProvider<T>>> providers;
        for (const auto& object : objects) providers.push_back(GetProvider<T>(valueKind, object));
        return providers;
    }

private:
    ValueProviderFactory();
    std::map<std::string, ValueProviderMediator> definitions;
};

// Providers for single properties; those of materials take the property's name.
namespace ValueProviders {

using Object = Engine::Ref<Engine::Object>;

ValueProvider TransformGlobalPosition(Object object);
ValueProvider TransformLocalPosition(Object object);
ValueProvider TransformGlobalScale(Object object);
ValueProvider TransformLocalScale(Object object);
ValueProvider TransformGlobalRotation(Object object);
ValueProvider TransformLocalRotation(Object object);
ValueProvider MaterialColor(Object object, const std::string& name = "_Color");
ValueProvider MaterialAlpha(Object object, const std::string& name = "_Color");
ValueProvider MaterialFloat(Object object, const std::string& name);
// Mesh colours are read from one corner and written to all of them.
ValueProvider MeshFilterColor(Object object, int colorIndex = 0);
ValueProvider MeshFilterAlpha(Object object, int colorIndex = 0);
ValueProvider SpriteRendererColor(Object object);
ValueProvider SpriteRendererAlpha(Object object);
ValueProvider CameraRectSize(Object object);
// These are never empty: without a source or a camera they read as 0.
ValueProvider AudioSourceVolume(Object object);
ValueProvider CameraOrthographicSize(Object object);
ValueProvider CameraRectPosition(Object object);

}

}
