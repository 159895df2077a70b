/*
 * Turns shader texts into settings and default values, and finds the values a material is drawn
 * with. Property names become numbers in one table for the whole program, so that later lookups
 * compare numbers, not texts. A shader reads its text once, when it is made; a material's getters
 * ask its own values first and that shader's defaults second. Global values and keywords lie
 * beside this path: the getters here don't consult them.
 */
#include "engine/graphics/Material.h"

#include <algorithm>
#include <deque>
#include <mutex>
#include <sstream>
#include <unordered_map>

#include "engine/core/Log.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"

namespace Engine {

DESCRIBED(Shader)
DESCRIBED(Material)

namespace {

// The keys of `ids` are views into `texts`, so a text must not be changed or removed once it is
// in.
struct Names {
    std::mutex lock;
    std::unordered_map<std::string_view, int> ids;
    std::deque<std::string> texts; // a deque, so that the views above stay good
};
// Not destroyed at exit, so static objects can still make and read properties while the program
// shuts down.
Names& AllNames() {
    static Names& names = *new Names;
    return names;
}

// Unlike the names, this set has no lock: use it from one thread at a time.
std::set<std::string>& GlobalKeywords() {
    static std::set<std::string> keywords;
    return keywords;
}

}

// Search and insertion happen under one lock, or two threads could give the same name two numbers.
ShaderProperty::ShaderProperty(std::string_view name) {
    Names& names = AllNames();
    std::lock_guard guard(names.lock);
    if (auto found = names.ids.find(name); found != names.ids.end()) {
        id = found->second;
        return;
    }
    // The number is the place the text is about to take: with five names known, the next gets 5
    // and is texts[5].
    id = static_cast<int>(names.texts.size());
    // The key views the stored copy, since the caller's text may be gone after this call.
    names.ids.emplace(names.texts.emplace_back(name), id);
}

// The reference outlives the lock because adding to the end of a deque doesn't move its elements.
const std::string& ShaderProperty::Name() const {
    Names& names = AllNames();
    std::lock_guard guard(names.lock);
    return names.texts[id];
}

Shader::Shader(std::string text) : source(std::move(text)) { ReadPragmas(); }

// Loads a shader once per name. A failure isn't remembered, so the next call tries the file again
// and logs again.
Ref<Shader> Shader::Find(std::string_view name) {
    static std::map<std::string, Ref<Shader>, std::less<>> loaded;
    if (auto found = loaded.find(name); found != loaded.end() && found->second) return found->second;
    try {
        auto shader = Make<Shader>(
            Files::ReadText(Files::Inside(Application::AssetsFolder() / "Shaders", std::string(name) + ".shader")));
        shader->SetName(std::string(name));
        loaded.insert_or_assign(std::string(name), shader);
        return shader;
    } catch (...) {
        Log::Exception(std::current_exception(), "Shader");
        return {};
    }
}

void Shader::ReadPragmas() {
    std::istringstream lines(source);
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        std::string first, second, third;
        words >> first >> second;
        if (first == "#pragma" && second == "queue") words >> queue;
        if (first == "#pragma" && second == "keywords")
            while (words >> third) keywords.push_back(third);
        if (first == "#pragma" && second == "blend" && words >> third)
            blend = third == "additive"    ? BlendMode::Additive
                : third == "premultiplied" ? BlendMode::Premultiplied
                : third == "none"          ? BlendMode::None
                                           : BlendMode::Alpha;
        if (first != "uniform" || !(words >> third)) continue;
        // A precision word shifts the rest by one: in `uniform lowp vec4 _Color;` the type is then
        // `vec4` and the name `_Color;`.
        if (second == "lowp" || second == "mediump" || second == "highp") {
            second = third;
            words >> third;
        }
        std::string name = third.substr(0, third.find(';'));
        // For `uniform float _Width; // = 2` the numbers are read from " 2", behind the four
        // characters of the mark.
        auto mark = line.find("// =");
        std::istringstream numbers(mark == std::string::npos ? "" : line.substr(mark + 4));
        if (second == "sampler2D") {
            std::string color;
            numbers >> color;
            defaults.emplace_back(ShaderProperty(name), color == "black" ? Texture::Black() : Texture::White());
        } else {
            // Numbers that aren't given stay 0: `// = 1 0.5` makes (1, 0.5, 0, 0).
            Vector4 value(0);
            for (int i = 0; i < 4; i++) numbers >> value[i];
            if (second == "float" || second == "int")
                defaults.emplace_back(ShaderProperty(name), value.x);
            else
                defaults.emplace_back(ShaderProperty(name), value);
        }
    }
}

// When both stages declare a name, the first declaration in the text counts.
const ShaderValue* Shader::DefaultOf(ShaderProperty property) const {
    for (const auto& [known, value] : defaults)
        if (known == property) return &value;
    return nullptr;
}

// Replaces in place, so a property is in the list once. A new one may move the list, which ends
// pointers that Find gave out.
void ShaderValueSet::Set(ShaderProperty property, ShaderValue value) {
    for (auto& [known, old] : values)
        if (known == property) return void(old = std::move(value));
    values.emplace_back(property, std::move(value));
}

const ShaderValue* ShaderValueSet::Find(ShaderProperty property) const {
    for (const auto& [known, value] : values)
        if (known == property) return &value;
    return nullptr;
}

// The copy shares the shader but has its own values, so later changes to one don't show in the
// other. A queue of -1 is copied as such and still follows the shader.
Material* Material::Copy() const {
    auto* copy = new Material(shader);
    copy->values = values;
    copy->keywords = keywords;
    copy->queue = queue;
    return copy;
}

// Asks what the shader declares; a value set on the material alone doesn't count.
bool Material::HasProperty(ShaderProperty property) const { return shader && shader->DefaultOf(property); }

const ShaderValue* Material::FindValue(ShaderProperty property) const {
    if (const ShaderValue* value = values.Find(property)) return value;
    return shader ? shader->DefaultOf(property) : nullptr;
}

// A vector gives its x; a texture or a missing value gives 0.
float Material::GetFloat(ShaderProperty property) const {
    const ShaderValue* value = FindValue(property);
    if (!value) return 0;
    if (auto* vector = std::get_if<Vector4>(value)) return vector->x;
    auto* number = std::get_if<float>(value);
    return number ? *number : 0;
}

// Doesn't convert as GetFloat does: a single float gives the zero vector.
Vector4 Material::GetVector(ShaderProperty property) const {
    const ShaderValue* value = FindValue(property);
    auto* vector = value ? std::get_if<Vector4>(value) : nullptr;
    return vector ? *vector : Vector4(0);
}

Color Material::GetColor(ShaderProperty property) const {
    Vector4 value = GetVector(property);
    return {value.x, value.y, value.z, value.w};
}

Ref<Texture> Material::GetTexture(ShaderProperty property) const {
    const ShaderValue* value = FindValue(property);
    auto* texture = value ? std::get_if<Ref<Texture>>(value) : nullptr;
    return texture ? *texture : Ref<Texture>();
}

void Material::SetGlobalKeyword(const std::string& keyword, bool isOn) {
    if (isOn)
        GlobalKeywords().insert(keyword);
    else
        GlobalKeywords().erase(keyword);
}
ShaderValueSet& Material::GlobalValues() {
    static auto& values = *new ShaderValueSet;
    return values;
}
bool Material::HasGlobalKeyword(const std::string& keyword) { return GlobalKeywords().contains(keyword); }

}
