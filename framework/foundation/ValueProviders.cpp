#include "framework/foundation/ValueProviders.h"

#include "engine/audio/AudioSource.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/SpriteRenderer.h"
#include "framework/foundation/Utilities.h"
#include "framework/general/helpers/EngineClassesExtension.h"

namespace Halvex {

using Engine::Color;
using Engine::Ref;
using Engine::Transform;
using Engine::Vector2;
using Engine::Vector3;

namespace {

// A provider for something that may be missing or go; it reads as a default value then.
template <class Target, class Get, class Set> ValueProvider OnAny(Ref<Target> target, Get get, Set set) {
    using T = std::decay_t<std::invoke_result_t<Get, Target&>>;
    return std::make_shared<ProxyValueProvider<T>>([=] { return target ? get(*target) : MissingValue<T>(); },
        [=](T value) {
            if (target) set(*target, value);
        });
}

// The same, but empty when there is nothing to begin with.
template <class Target, class Get, class Set> ValueProvider On(Ref<Target> target, Get get, Set set) {
    return target ? OnAny(target, get, set) : ValueProvider();
}

Ref<Transform> TransformOf(Ref<Engine::Object> object) {
    if (auto owner = object.As<Engine::SceneObject>()) return &owner->GetTransform();
    if (auto component = object.As<Engine::Component>()) return &component->GetTransform();
    return {};
}

Ref<Engine::Material> MaterialOf(Ref<Engine::Object> object) {
    if (auto material = object.As<Engine::Material>()) return material;
    auto renderer = ComponentHelper::GetComponent<Engine::Renderer>(object);
    return renderer ? renderer->OwnMaterial() : Ref<Engine::Material>();
}

template <class Target, class Get, class Set> ValueProvider AlphaOn(Ref<Target> target, Get get, Set set) {
    return On(
        target, [=](Target& on) { return get(on).a; },
        [=](Target& on, float alpha) {
            Color color = get(on);
            color.a = alpha;
            set(on, color);
        });
}

// The colours of the mesh that is shown now, which may be another one than at first.
const std::vector<Color>& ColorsOf(const Engine::MeshFilter& filter) {
    static const std::vector<Color> none;
    auto mesh = filter.SharedMesh();
    return mesh ? mesh->Colors() : none;
}

Color ColorAt(const Engine::MeshFilter& filter, int colorIndex) {
    const auto& colors = ColorsOf(filter);
    return CollectionsHelper::IsValidIndex(colors, colorIndex) ? colors[colorIndex] : Color();
}

Ref<Engine::MeshFilter> ColoredMesh(Ref<Engine::Object> object, int colorIndex) {
    auto filter = ComponentHelper::GetComponent<Engine::MeshFilter>(object);
    return filter && CollectionsHelper::IsValidIndex(ColorsOf(*filter), colorIndex) ? filter
                                                                                    : Ref<Engine::MeshFilter>();
}

template <class Change> void ChangeColors(Engine::MeshFilter& filter, Change change) {
    std::vector<Color> colors = ColorsOf(filter);
    if (colors.empty()) return;
    for (Color& color : colors) change(color);
    filter.OwnMesh()->SetColors(std::move(colors));
}

}

namespace ValueProviders {

ValueProvider TransformGlobalPosition(Object object) {
    return On(
        TransformOf(object), [](Transform& on) { return on.Position(); },
        [](Transform& on, Vector3 value) { on.SetPosition(value); });
}
ValueProvider TransformLocalPosition(Object object) {
    return On(
        TransformOf(object), [](Transform& on) { return on.LocalPosition(); },
        [](Transform& on, Vector3 value) { on.SetLocalPosition(value); });
}
ValueProvider TransformGlobalScale(Object object) {
    return On(
        TransformOf(object), [](Transform& on) { return on.Scale(); },
        &Modules::General::EngineClassesExtension::SetGlobalScale);
}
ValueProvider TransformLocalScale(Object object) {
    return On(
        TransformOf(object), [](Transform& on) { return on.LocalScale(); },
        [](Transform& on, Vector3 value) { on.SetLocalScale(value); });
}
ValueProvider TransformGlobalRotation(Object object) {
    return On(
        TransformOf(object), [](Transform& on) { return on.Rotation(); },
        [](Transform& on, Engine::Quaternion value) { on.SetRotation(value); });
}
ValueProvider TransformLocalRotation(Object object) {
    return On(
        TransformOf(object), [](Transform& on) { return on.LocalRotation(); },
        [](Transform& on, Engine::Quaternion value) { on.SetLocalRotation(value); });
}

ValueProvider MaterialColor(Object object, const std::string& name) {
    return On(
        MaterialOf(object), [name](Engine::Material& on) { return on.GetColor(name); },
        [name](Engine::Material& on, Color value) { on.SetColor(name, value); });
}
ValueProvider MaterialAlpha(Object object, const std::string& name) {
    return AlphaOn(
        MaterialOf(object), [name](Engine::Material& on) { return on.GetColor(name); },
        [name](Engine::Material& on, Color value) { on.SetColor(name, value); });
}
ValueProvider MaterialFloat(Object object, const std::string& name) {
    return On(
        MaterialOf(object), [name](Engine::Material& on) { return on.GetFloat(name); },
        [name](Engine::Material& on, float value) { on.SetFloat(name, value); });
}

ValueProvider MeshFilterColor(Object object, int colorIndex) {
    return On(
        ColoredMesh(object, colorIndex), [colorIndex](Engine::MeshFilter& on) { return ColorAt(on, colorIndex); },
        [](Engine::MeshFilter& on, Color value) { ChangeColors(on, [=](Color& color) { color = value; }); });
}
ValueProvider MeshFilterAlpha(Object object, int colorIndex) {
    return On(
        ColoredMesh(object, colorIndex), [colorIndex](Engine::MeshFilter& on) { return ColorAt(on, colorIndex).a; },
        [](Engine::MeshFilter& on, float alpha) { ChangeColors(on, [=](Color& color) { color.a = alpha; }); });
}

using Sprite = Engine::SpriteRenderer;
ValueProvider SpriteRendererColor(Object object) {
    return On(
        ComponentHelper::GetComponent<Sprite>(object), [](Sprite& on) { return on.GetColor(); },
        [](Sprite& on, Color value) { on.SetColor(value); });
}
ValueProvider SpriteRendererAlpha(Object object) {
    return AlphaOn(
        ComponentHelper::GetComponent<Sprite>(object), [](Sprite& on) { return on.GetColor(); },
        [](Sprite& on, Color value) { on.SetColor(value); });
}

ValueProvider AudioSourceVolume(Object object) {
    return OnAny(
        ComponentHelper::GetComponent<Engine::AudioSource>(object), [](Engine::AudioSource& on) { return on.Volume(); },
        [](Engine::AudioSource& on, float value) { on.SetVolume(value); });
}

ValueProvider CameraOrthographicSize(Object object) {
    return OnAny(
        ComponentHelper::GetComponent<Engine::Camera>(object),
        [](Engine::Camera& on) { return on.IsOrthographic() ? on.OrthographicSize() : 0; },
        [](Engine::Camera& on, float value) {
            if (on.IsOrthographic()) on.SetOrthographicSize(value);
        });
}
ValueProvider CameraRectPosition(Object object) {
    return OnAny(
        ComponentHelper::GetComponent<Engine::Camera>(object),
        [](Engine::Camera& on) { return Vector2(on.Viewport().x, on.Viewport().y); },
        [](Engine::Camera& on, Vector2 value) {
            on.SetViewport({value.x, value.y, on.Viewport().width, on.Viewport().height});
        });
}
ValueProvider CameraRectSize(Object object) {
    return On(
        ComponentHelper::GetComponent<Engine::Camera>(object), [](Engine::Camera& on) { return on.Viewport().Size(); },
        [](Engine::Camera& on, Vector2 value) {
            on.SetViewport({on.Viewport().x, on.Viewport().y, value.x, value.y});
        });
}

}

ValueProviderFactory& ValueProviderFactory::Instance() {
    static ValueProviderFactory factory;
    return factory;
}

ValueProviderFactory::ValueProviderFactory() {
    using namespace ValueProviders;
    definitions = {
        {ValueKind::Vector3_TransformGlobalPosition, {TransformGlobalPosition}},
        {ValueKind::Vector3_TransformLocalPosition, {TransformLocalPosition}},
        {ValueKind::Vector3_TransformGlobalScale, {TransformGlobalScale}},
        {ValueKind::Vector3_TransformLocalScale, {TransformLocalScale}},
        {ValueKind::Quaternion_TransformLocalAngle, {TransformLocalRotation}},
        {ValueKind::Quaternion_TransformGlobalAngle, {TransformGlobalRotation}},
        {ValueKind::Color_Main,
            {[](Object on) { return MeshFilterColor(on); }, [](Object on) { return MaterialColor(on); },
                SpriteRendererColor}},
        {ValueKind::Float_MainColorAlpha,
            {[](Object on) { return MeshFilterAlpha(on); }, [](Object on) { return MaterialAlpha(on); },
                SpriteRendererAlpha}},
    };
}

bool ValueProviderFactory::RegisterValueProviderMediator(
    const std::string& valueKind, ValueProviderMediator mediator, bool force) {
    if (definitions.contains(valueKind) && !force) {
        Engine::Log::Error(Engine::Text::Format(
            "Error! ValueProviderFactory.RegisterValueKindMediator() - mediator dublicate for valueKind = '{0}'",
            {valueKind}));
        return false;
    }
    definitions[valueKind] = std::move(mediator);
    return true;
}

bool ValueProviderFactory::RegisterValueProviderMediators(
    const std::map<std::string, ValueProviderMediator>& mediators, bool force) {
    bool areAllNew = true;
    for (const auto& [valueKind, mediator] : mediators)
        areAllNew &= RegisterValueProviderMediator(valueKind, mediator, force);
    return areAllNew;
}

ValueProvider ValueProviderFactory::GetProvider(const std::string& valueKind, Ref<Engine::Object> object) const {
    if (auto* own = dynamic_cast<IValueObjProvider*>(object.Get())) return own->While(object);
    return GetProviderFromMediator(valueKind, object);
}

ValueProvider ValueProviderFactory::GetProviderFromMediator(
    const std::string& valueKind, Ref<Engine::Object> object) const {
    auto found = definitions.find(valueKind);
    if (found == definitions.end()) return {};
    for (const auto& make : found->second)
        if (ValueProvider provider = make(object)) return provider;
    return {};
}

std::vector<ValueProvider> ValueProviderFactory::GetProviders(
    const std::string& valueKind, const std::vector<Ref<Engine::Object>>& objects) const {
    std::vector<ValueProvider> providers;
    for (const auto& object : objects) providers.push_back(GetProvider(valueKind, object));
    return providers;
}

}
