// How pictures, materials and meshes are read from files.
#include "engine/assets/Resources.h"
#include "engine/assets/Template.h"
#include "engine/core/Errors.h"
#include "engine/core/JsonNode.h"
#include "engine/core/Text.h"
#include "engine/graphics/Font.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/MeshFile.h"

namespace Engine {

namespace {

JsonNode ParseFile(const Bytes& content) {
    return JsonNode::Parse(std::string_view(reinterpret_cast<const char*>(content.data()), content.size()));
}

Object* ReadTexture(const std::string&, const Bytes& content) {
    auto texture = std::make_unique<Texture>(1, 1, TextureFormat::Rgba32, true);
    // The texture starts with a single pixel as a placeholder. If the content is refused, the
    // unique_ptr frees it; otherwise release hands it to the caller.
    if (!texture->DecodeLater(content)) throw FormatError("this is no picture that can be read.");
    return texture.release();
}

// { "shader": "Colored", "values": { "_Color": "#ff0000", "_Width": 2, "_MainTex": "Textures/Dot" }, "keywords": [],
// "queue": 3000 }
Object* ReadMaterial(const std::string&, const Bytes& content) {
    JsonNode node = ParseFile(content);
    const JsonNode* shaderName = node.Find("shader");
    if (!shaderName) throw FormatError("a material needs a \"shader\".");
    auto shader = Shader::Find(shaderName->Text());
    if (!shader) throw FormatError("there is no shader '" + shaderName->Text() + "'.");
    // Held by a unique_ptr until the end, so any error below also disposes of the half-filled
    // material.
    auto material = std::make_unique<Material>(shader);
    if (const JsonNode* values = node.Find("values"))
        for (const auto& [name, value] : values->GetMembers()) {
            // Turns a misspelt name into an error that quotes it, instead of a value without
            // effect.
            if (!material->HasProperty(name)) throw FormatError("at values: the shader has no '" + name + "'.");
            // The form of the value decides how it is set: a number as a float, a list as a
            // vector, a text with # or @ in front as a color, and any other text as the path of a
            // texture.
            if (value.IsNumber()) {
                material->SetFloat(name, static_cast<float>(value.Number()));
            } else if (value.IsList()) {
                // Missing components stay 0 and those after the fourth are ignored: [1, 2] gives
                // (1, 2, 0, 0).
                Vector4 vector(0);
                for (std::size_t i = 0; i < std::min<std::size_t>(value.Items().size(), 4); i++)
                    vector[int(i)] = static_cast<float>(value.Items()[i].Number());
                material->SetVector(name, vector);
            } else if (value.Text().starts_with('#') || value.Text().starts_with('@')) {
                material->SetColor(name, Template::ReadColor(value.Text()));
            } else {
                // Loads the texture while the material is still being read, so a missing one makes
                // the whole material fail.
                auto texture = Resources::Load<Texture>(value.Text());
                if (!texture) throw FormatError("at values." + name + ": there is no texture '" + value.Text() + "'.");
                material->SetTexture(name, texture);
            }
        }
    if (const JsonNode* keywords = node.Find("keywords"))
        for (const JsonNode& keyword : keywords->Items()) material->SetKeyword(keyword.Text(), true);
    if (const JsonNode* queue = node.Find("queue")) material->SetQueue(static_cast<int>(queue->Integer()));
    return material.release();
}

Object* ReadMesh(const std::string&, const Bytes& content) { return MeshFile::Read(content); }

// One of the interface's own fonts: { "weight": "bold" }.
Object* ReadFont(const std::string&, const Bytes& content) {
    JsonNode node = ParseFile(content);
    const JsonNode* weight = node.Find("weight");
    // Other weights are refused here, so whatever isn't bold further down is certainly regular.
    if (!weight || (weight->Text() != "bold" && weight->Text() != "regular"))
        throw FormatError("a font needs a \"weight\": bold or regular.");
    return (weight->Text() == "bold" ? Font::Bold() : Font::Regular()).Get();
}

// Nothing in here calls the readers by name. This table ties them to the file endings and is built
// when the program loads, so a new kind of file needs an entry.
const Resources::ReaderRegistration readers[] = {{{".png", ".jpg", ".jpeg"}, &ReadTexture},
    {{".material"}, &ReadMaterial}, {{".mesh"}, &ReadMesh}, {{".font"}, &ReadFont}};

}

}
