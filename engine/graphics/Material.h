#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/graphics/Texture.h"

namespace Engine {

// A name of a value that shaders read, quick to compare.
class ShaderProperty {
public:
    ShaderProperty(const char* name) : ShaderProperty(std::string_view(name)) {}
    ShaderProperty(const std::string& name) : ShaderProperty(std::string_view(name)) {}
    ShaderProperty(std::string_view name);
    const std::string& Name() const;
    int Id() const { return id; }
    auto operator<=>(const ShaderProperty&) const = default;

private:
    int id;
};

using ShaderValue = std::variant<float, Vector4, Ref<Texture>>;
using ShaderValues = std::vector<std::pair<ShaderProperty, ShaderValue>>;

enum class BlendMode { Alpha, Additive, Premultiplied, None };

// How triangles become pixels: a text for the graphics device with both stages, chosen by VERTEX and FRAGMENT. It may
// say `#pragma blend additive`, `#pragma queue 3100`, `#pragma keywords A B`, and a value's default behind its
// declaration: `uniform float _Width; // = 2`.
class Shader : public Asset {
public:
    Shader() = default;
    explicit Shader(std::string source);
    // From assets/Shaders by name ("Geometry/Polygon"); empty, with a line in the log, when there is none.
    static Ref<Shader> Find(std::string_view name);

    const ShaderValue* DefaultOf(ShaderProperty property) const;
    const std::vector<std::string>& Keywords() const { return keywords; }
    BlendMode Blend() const { return blend; }
    int Queue() const { return queue; }
    const std::string& Source() const { return source; }

    // For drawing only: programs by the keywords that are on.
    std::map<unsigned, std::shared_ptr<struct ShaderProgram>>& Programs() { return programs; }

private:
    void ReadPragmas();
    std::string source;
    ShaderValues defaults;
    std::vector<std::string> keywords;
    BlendMode blend = BlendMode::Alpha;
    int queue = 3000;
    std::map<unsigned, std::shared_ptr<ShaderProgram>> programs;
    DESCRIBE(Shader, Asset)
};

// Values by name; a set of them belongs to a material, another may lie over it for one renderer.
class ShaderValueSet {
public:
    void Set(ShaderProperty property, ShaderValue value);
    const ShaderValue* Find(ShaderProperty property) const;
    void Clear() { values.clear(); }
    const ShaderValues& Values() const { return values; }

private:
    ShaderValues values;
};

// A shader with its values. Whoever shares the material sees every change.
class Material : public Asset {
public:
    Material() = default;
    explicit Material(Ref<Shader> shader) : shader(shader) {}
    explicit Material(std::string_view shaderName) : shader(Shader::Find(shaderName)) {}
    Material* Copy() const override;

    Ref<Shader> GetShader() const { return shader; }
    void SetShader(Ref<Shader> value) { shader = value; }

    bool HasProperty(ShaderProperty property) const;
    float GetFloat(ShaderProperty property) const;
    int GetInt(ShaderProperty property) const { return static_cast<int>(GetFloat(property)); }
    Vector4 GetVector(ShaderProperty property) const;
    Color GetColor(ShaderProperty property) const;
    Ref<Texture> GetTexture(ShaderProperty property) const;
    void SetFloat(ShaderProperty property, float value) { values.Set(property, value); }
    void SetInt(ShaderProperty property, int value) { values.Set(property, static_cast<float>(value)); }
    void SetVector(ShaderProperty property, Vector4 value) { values.Set(property, value); }
    void SetColor(ShaderProperty property, Color value) {
        values.Set(property, Vector4(value.r, value.g, value.b, value.a));
    }
    void SetTexture(ShaderProperty property, Ref<Texture> value) { values.Set(property, value); }

    Ref<Texture> MainTexture() const { return GetTexture("_MainTex"); }
    void SetMainTexture(Ref<Texture> value) { SetTexture("_MainTex", value); }
    // Offset in x and y, scale in z and w.
    void SetMainTexturePlace(Vector2 offset, Vector2 scale) { SetVector("_MainTexPlace", {offset, scale}); }
    Color MainColor() const { return GetColor("_Color"); }
    void SetMainColor(Color value) { SetColor("_Color", value); }

    int Queue() const { return queue >= 0 ? queue : shader ? shader->Queue() : 3000; }
    void SetQueue(int value) { queue = value; }
    void SetKeyword(const std::string& keyword, bool isOn) {
        isOn ? void(keywords.insert(keyword)) : void(keywords.erase(keyword));
    }
    bool HasKeyword(const std::string& keyword) const { return keywords.contains(keyword); }
    static void SetGlobalKeyword(const std::string& keyword, bool isOn);
    static bool HasGlobalKeyword(const std::string& keyword);

    const ShaderValueSet& Values() const { return values; }
    // For every material that has no such value of its own: the light of the whole scene, say.
    static ShaderValueSet& GlobalValues();

private:
    const ShaderValue* FindValue(ShaderProperty property) const;
    Ref<Shader> shader;
    ShaderValueSet values;
    std::set<std::string> keywords;
    int queue = -1;
    DESCRIBE(Material, Asset)
};

}
