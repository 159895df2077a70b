#include "engine/assets/Template.h"

#include "engine/assets/Resources.h"
#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"

namespace Engine::Template {

Color ReadColor(const std::string& text) {
    std::size_t space = text.find(' ');
    std::string name = text.substr(0, space);
    if (text.starts_with('@')) {
        auto palette = Resources::Load<TextAsset>("Palette");
        if (!palette) throw FormatError("there is no palette.");
        JsonNode colors = JsonNode::Parse(palette->GetText());
        const JsonNode* found = colors.Find(name.substr(1));
        if (!found) throw FormatError("the palette has no '" + name.substr(1) + "'.");
        name = found->Text();
    }
    auto color = Text::ToColor(name);
    auto alpha = space == std::string::npos ? 1.0f : Text::ToFloat(text.substr(space));
    if (!color || !alpha) throw FormatError("'" + text + "' is no colour.");
    color->a *= *alpha;
    return *color;
}

namespace {

struct Pending {
    Component* component;
    const JsonNode* values;
    std::string place;
};

[[noreturn]] void Fail(const std::string& place, const std::string& what) {
    throw FormatError("at " + (place.empty() ? "the top" : place) + ": " + what);
}

// In files that people write, colours are also texts and vectors lists ([0, 1]).
bool ReadShortForm(const Type& type, void* value, const JsonNode& node) {
    if (type == TypeOf<Color>() && node.IsText()) {
        *static_cast<Color*>(value) = ReadColor(node.Text());
        return true;
    }
    std::size_t length = type == TypeOf<Vector2>()            ? 2
        : type == TypeOf<Vector3>()                           ? 3
        : type == TypeOf<Vector4>() || type == TypeOf<Rect>() ? 4
                                                              : 0;
    if (!length || !node.IsList()) return false;
    if (node.Items().size() != length) throw FormatError("there must be " + std::to_string(length) + " numbers.");
    for (std::size_t i = 0; i < length; i++)
        static_cast<float*>(value)[i] = static_cast<float>(node.Items()[i].Number());
    return true;
}

JsonOptions FileOptions() {
    JsonOptions options;
    options.isStrict = true;
    options.converters.push_back({nullptr, &ReadShortForm});
    return options;
}

Component* FindOrAdd(SceneObject& object, const Type& type, std::vector<const Component*>& used) {
    for (const auto& component : object.Components()) {
        bool isUsed = std::find(used.begin(), used.end(), component.get()) != used.end();
        if (!isUsed && Type::Of(*component) == &type) return component.get();
    }
    return object.AddComponent(type);
}

Ref<SceneObject> FindChild(SceneObject& object, const std::string& name, const std::vector<SceneObject*>& used) {
    for (SceneObject* child : object.Children())
        if (child->Name() == name && std::find(used.begin(), used.end(), child) == used.end()) return child;
    return {};
}

void ReadTree(SceneObject& object, const JsonNode& node, const std::string& place, std::vector<Pending>& pending) {
    std::vector<const Component*> used;
    for (const auto& [name, value] : node.GetMembers()) {
        std::string inner = place.empty() ? name : place + "." + name;
        if (name == "active")
            object.SetActive(value.Bool());
        else if (name == "layer")
            object.SetLayer(static_cast<int>(value.Integer()));
        else if (name == "components") {
            int index = 0;
            for (const JsonNode& item : value.Items()) {
                std::string itemPlace = inner + "[" + std::to_string(index++) + "]";
                const JsonNode* typeName = item.Find("type");
                if (!typeName) Fail(itemPlace, "a component needs a \"type\".");
                const Type* type = Type::Find(typeName->Text());
                if (!type || !type->IsAssignableTo(TypeOf<Component>()) || type->IsAbstract())
                    Fail(itemPlace, "there is no component '" + typeName->Text() + "'.");
                Component* component = FindOrAdd(object, *type, used);
                used.push_back(component);
                pending.push_back({component, &item, itemPlace});
            }
        } else if (name == "children") {
            int index = 0;
            std::vector<SceneObject*> read;
            for (const JsonNode& item : value.Items()) {
                std::string itemPlace = inner + "[" + std::to_string(index++) + "]";
                const JsonNode* childName = item.Find("name");
                std::string text = childName ? childName->Text() : "Object";
                const JsonNode* base = item.Find("base");
                Ref<SceneObject> child = childName ? FindChild(object, text, read) : Ref<SceneObject>();
                if (child && base) Fail(itemPlace, "'" + text + "' is there already, and can't get another base.");
                if (!child) {
                    if (base) {
                        auto original = Resources::Load<SceneObject>(base->Text());
                        if (!original) Fail(itemPlace, "there is no template '" + base->Text() + "'.");
                        child = Instantiate(*original, &object);
                        child->SetName(text);
                    } else {
                        child = CreateTemplate(text, &object);
                    }
                }
                read.push_back(child.Get());
                ReadTree(*child, item, itemPlace, pending);
            }
        } else if (name != "name" && name != "base") {
            Fail(inner, "an object has no member '" + name + "'.");
        }
    }
}

// What a text in a member that refers to something means.
Object* FindObject(SceneObject& root, const Type& wanted, const JsonNode& node) {
    std::string path = node.Text();
    if (path.empty()) return nullptr;
    bool isComponent = wanted.IsAssignableTo(TypeOf<Component>());
    if (isComponent || wanted == TypeOf<SceneObject>() || !wanted.IsAssignableTo(TypeOf<Asset>())) {
        Ref<SceneObject> object = path == "." ? Ref<SceneObject>(&root) : root.Find(path);
        if (object) {
            if (wanted == TypeOf<SceneObject>() || wanted == TypeOf<Object>()) return object.Get();
            for (const auto& component : object->Components())
                if (const Type* type = Type::Of(*component); type && type->IsAssignableTo(wanted))
                    return component.get();
            throw FormatError("'" + path + "' has no " + wanted.Name() + ".");
        }
        if (!Resources::Has(path)) throw FormatError("there is no object '" + path + "'.");
        Object* original = Resources::Load(path, wanted == TypeOf<Object>() ? wanted : TypeOf<SceneObject>());
        if (!isComponent || !original) return original;
        for (const auto& component : static_cast<SceneObject*>(original)->Components())
            if (const Type* type = Type::Of(*component); type && type->IsAssignableTo(wanted)) return component.get();
        throw FormatError("'" + path + "' has no " + wanted.Name() + ".");
    }
    Object* asset = Resources::Load(path, wanted);
    if (!asset) throw FormatError("there is no " + wanted.Name() + " '" + path + "'.");
    return asset;
}

Object* ReadAsset(const std::string& path, const Bytes& content) {
    JsonNode node = JsonNode::Parse(std::string_view(reinterpret_cast<const char*>(content.data()), content.size()));
    const JsonNode* typeName = node.Find("$type");
    if (!typeName) {
        if (!node.Find("components") && !node.Find("children") && !node.Find("base")) return new TextAsset(content);
        return Read(node, path.substr(path.rfind('/') + 1)).Get();
    }
    const Type* type = Type::Find(typeName->Text());
    if (!type || !type->IsAssignableTo(TypeOf<Asset>()) || type->IsAbstract())
        throw FormatError("there is no kind of asset '" + typeName->Text() + "'.");
    std::unique_ptr<Object> asset(type->MakeObject());
    JsonOptions options = FileOptions();
    options.findObject = [](const Type& wanted, const JsonNode& reference) -> Object* {
        if (reference.Text().empty()) return nullptr;
        // What can't be read is missing from the asset that names it, but takes nothing else with it; the log has told.
        Object* found = Resources::Load(
            reference.Text(), wanted.IsAssignableTo(TypeOf<Component>()) ? TypeOf<SceneObject>() : wanted);
        if (auto* object = dynamic_cast<SceneObject*>(found); object && wanted != TypeOf<SceneObject>())
            for (const auto& component : object->Components())
                if (const Type* real = Type::Of(*component); real && real->IsAssignableTo(wanted))
                    return component.get();
        return found;
    };
    Json::Fill(Described(asset.get()), node, options);
    return asset.release();
}

const Resources::ReaderRegistration reader({".json"}, &ReadAsset);

// A template for a while: what can't be read whole leaves nothing behind.
struct Made {
    Ref<SceneObject> object;
    Made() = default;
    explicit Made(Ref<SceneObject> object) : object(object) {}
    Made(Made&& other) noexcept : object(std::exchange(other.object, {})) {}
    ~Made() { Destroy(object); }
};

}

Ref<SceneObject> Read(const JsonNode& node, const std::string& name) {
    Made made;
    Ref<SceneObject>& root = made.object;
    if (const JsonNode* base = node.Find("base")) {
        auto original = Resources::Load<SceneObject>(base->Text());
        if (!original) Fail("base", "there is no template '" + base->Text() + "'.");
        Made holder{CreateTemplate("holder")};
        root = Instantiate(*original, holder.object);
        root->SetParent({}, false);
    } else {
        root = CreateTemplate(name);
    }
    const JsonNode* ownName = node.Find("name");
    root->SetName(ownName ? ownName->Text() : name);
    std::vector<Pending> pending;
    ReadTree(*root, node, "", pending);
    for (const Pending& entry : pending) {
        JsonOptions options = FileOptions();
        options.findObject = [&](const Type& wanted, const JsonNode& reference) {
            return FindObject(*root, wanted, reference);
        };
        JsonNode::Members values;
        for (const auto& member : entry.values->GetMembers())
            if (member.first != "type") values.push_back(member);
        try {
            Json::Fill(Described(entry.component), JsonNode(std::move(values)), options);
        } catch (const FormatError& error) {
            std::string text = error.what();
            throw FormatError("at " + entry.place + (text.starts_with("at ") ? "." + text.substr(3) : ": " + text));
        }
    }
    return std::exchange(root, {});
}

bool LoadScene(const std::string& path) {
    auto file = Files::Inside(Application::AssetsFolder(), path + ".json");
    try {
        JsonNode scene = JsonNode::Parse(Files::ReadText(file));
        const JsonNode* objects = scene.Find("objects");
        if (!objects) throw FormatError("a scene needs \"objects\".");
        std::vector<Made> originals;
        for (const JsonNode& node : objects->Items()) originals.emplace_back(Read(node, "Object"));
        for (const Made& original : originals) Instantiate(*original.object);
        return true;
    } catch (...) {
        Log::Exception(std::current_exception(), path);
        return false;
    }
}

}
