/*
 * Builds shader programs and fills in their values before something is drawn. Prepare picks the
 * variant for a material's keywords and links it on first use, while Link notes where each uniform
 * sits. Use then makes the program current and sets those uniforms; Look goes through the same
 * values but only reports them as numbers. Both find a value through the same search, so they
 * agree on what counts.
 */
#include <bit>
#include <glm/gtc/type_ptr.hpp>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/graphics/Device.h"

namespace Engine {

// Handles can be deleted only while the device is there; a program that failed to link has none.
ShaderProgram::~ShaderProgram() {
    if (Device::isRunning && program) glDeleteProgram(program);
}

namespace {

// How much of a pixel a letter covers. Its texture tells distances from the edge, a sixteenth for each texel: how many
// texels a pixel takes is asked of the place, since the distances themselves stand still in the middle of a thin
// stroke.
constexpr const char* LetterCover = R"(
float letterCover(sampler2D letters, vec2 place, float pixelsAround) {
    float pixel = max(fwidth(place.x) * float(textureSize(letters, 0).x) / 16.0, 0.0001);
    return clamp((texture(letters, place).a - 0.5) / pixel + 0.5 + pixelsAround, 0.0, 1.0);
}
float letterCover(sampler2D letters, vec2 place) { return letterCover(letters, place, 0.0); }
)";

// Compiles one stage from a common source that holds both, told apart by VERTEX and FRAGMENT.
// Returns 0 after logging the problem if it fails.
GLuint CompileStage(GLenum stage, const Shader& shader, const std::string& keywords) {
    // The version must come before everything else in the text, so the shader's own source can't
    // bring it.
    std::string start = "#version 300 es\nprecision highp float;\nprecision highp int;\n";
    start += stage == GL_VERTEX_SHADER ? "#define VERTEX\n" : std::string("#define FRAGMENT\n") + LetterCover;
    // Starts the count of lines anew, so that problems are reported with the lines of the shader's
    // own source and not shifted by what is put before it.
    start += keywords + "#line 1\n";
    const char* texts[] = {start.c_str(), shader.Source().c_str()};
    GLuint compiled = glCreateShader(stage);
    glShaderSource(compiled, 2, texts, nullptr);
    glCompileShader(compiled);
    GLint isGood = 0;
    glGetShaderiv(compiled, GL_COMPILE_STATUS, &isGood);
    if (isGood) return compiled;
    char problem[2000] = "";
    glGetShaderInfoLog(compiled, sizeof problem, nullptr, problem);
    Log::Error("Shader '" + shader.Name() + "': " + problem);
    glDeleteShader(compiled);
    return 0;
}

// Gives an object even on failure, with no program in it. Prepare keeps that too, so a broken
// shader is compiled and logged once for each variant and not at every drawing.
std::shared_ptr<ShaderProgram> Link(const Shader& shader, const std::string& keywords) {
    auto result = std::make_shared<ShaderProgram>();
    GLuint vertex = CompileStage(GL_VERTEX_SHADER, shader, keywords),
           fragment = vertex ? CompileStage(GL_FRAGMENT_SHADER, shader, keywords) : 0;
    if (!fragment) return result;
    GLuint program = glCreateProgram();
    glAttachShader(program, vertex);
    glAttachShader(program, fragment);
    const char* inputs[] = {"position", "normal", "color", "uv0", "uv1", "uv2", "tangent"};
    // Places are bound before linking, since they take effect only then. The same numbers in every
    // program let one vertex layout serve them all.
    for (GLuint i = 0; i < 7; i++) glBindAttribLocation(program, i, inputs[i]);
    glLinkProgram(program);
    for (GLuint stage : {vertex, fragment}) {
        // The linked program no longer needs its stages, and a stage that is still attached would
        // not be freed.
        glDetachShader(program, stage);
        glDeleteShader(stage);
    }
    GLint isGood = 0, count = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &isGood);
    if (!isGood) {
        char problem[2000] = "";
        glGetProgramInfoLog(program, sizeof problem, nullptr, problem);
        Log::Error("Shader '" + shader.Name() + "': " + problem);
        glDeleteProgram(program);
        return result;
    }
    result->program = program;
    // Edges count as hard unless the source asks for soft ones, and the keyword HARD makes them
    // hard again for its variant.
    result->hasHardEdges = shader.Source().find("#pragma edges soft") == std::string::npos ||
        keywords.find("#define HARD\n") != std::string::npos;
    result->movesWhole = shader.Source().find("#pragma moves whole") != std::string::npos;
    // Uniforms are set on the program in use, which the texture units below need.
    glUseProgram(program);
    glGetProgramiv(program, GL_ACTIVE_UNIFORMS, &count);
    int units = 0;
    for (GLint i = 0; i < count; i++) {
        char name[100];
        GLint size = 0;
        GLenum type = 0;
        glGetActiveUniform(program, static_cast<GLuint>(i), sizeof name, nullptr, &size, &type, name);
        GLint place = glGetUniformLocation(program, name);
        std::string_view text = name;
        // These four come from the device and the drawing, not from materials, so they are kept
        // apart from the values.
        if (text == "_WorldToClip") {
            result->toClip = place;
        } else if (text == "_ObjectToWorld") {
            result->toWorld = place;
        } else if (text == "_Time") {
            result->time = place;
        } else if (text == "_TargetSize") {
            result->targetSize = place;
        } else {
            // Each sampler gets the next unit for good: two samplers among other uniforms get 0
            // and 1. Later only the textures on the units change. Everything else is marked with
            // -1.
            int unit = type == GL_SAMPLER_2D ? units++ : -1;
            if (unit >= 0) glUniform1i(place, unit);
            result->values.push_back({ShaderProperty(text), place, type, unit});
        }
    }
    return result;
}

void SetValue(const ShaderProgram::Value& target, const ShaderValue& value) {
    if (target.unit >= 0) {
        auto* texture = std::get_if<Ref<Texture>>(&value);
        const Texture* used = texture ? texture->Get() : nullptr;
        // A texture that is new to the device takes the active place while it is brought there.
        glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(target.unit));
        // A sampler without a texture, or with a value of another kind, shows white, which leaves
        // a colour multiplied by it as it is.
        GLuint handle = (used ? used : Texture::White().Get())->NativeHandle();
        glBindTexture(GL_TEXTURE_2D, handle);
        return;
    }
    auto* vector = std::get_if<Vector4>(&value);
    auto* number = std::get_if<float>(&value);
    // A single number fills all four parts, so 0.5 set on a vec3 gives 0.5 three times. A texture
    // meant for a plain uniform counts as 0.
    Vector4 all = vector ? *vector : Vector4(number ? *number : 0);
    switch (target.type) {
    case GL_FLOAT: glUniform1f(target.place, all.x); break;
    case GL_INT:
    case GL_BOOL: glUniform1i(target.place, static_cast<GLint>(all.x)); break;
    case GL_FLOAT_VEC2: glUniform2f(target.place, all.x, all.y); break;
    case GL_FLOAT_VEC3: glUniform3f(target.place, all.x, all.y, all.z); break;
    case GL_FLOAT_VEC4: glUniform4f(target.place, all.x, all.y, all.z, all.w); break;
    default: break;
    }
}

}

// Returns null if the material has no shader or its variant didn't link; then there is nothing to
// draw with.
ShaderProgram* Device::Prepare(const Material& material) {
    Ref<Shader> shader = material.GetShader();
    if (!shader) return nullptr;
    unsigned mask = 0;
    const auto& keywords = shader->Keywords();
    // Bit i stands for keyword i: with the first and third of three set, by the material or
    // globally, the mask is 5. The order of the keywords must therefore stay the same while
    // programs are kept.
    for (std::size_t i = 0; i < keywords.size(); i++)
        if (material.HasKeyword(keywords[i]) || Material::HasGlobalKeyword(keywords[i])) mask |= 1u << i;
    // A reference into the shader's own store, so the program linked below is found there next
    // time.
    auto& program = shader->Programs()[mask];
    if (!program) {
        std::string defines;
        for (std::size_t i = 0; i < keywords.size(); i++)
            if (mask >> i & 1) defines += "#define " + keywords[i] + "\n";
        program = Link(*shader, defines);
    }
    return program->program ? program.get() : nullptr;
}

// The nearest value wins: the one given for this drawing, then the material's, the global one and
// last the shader's default. The material must have a shader.
static const ShaderValue* FindValue(ShaderProperty property, const Material& material, const ShaderValueSet* over) {
    const ShaderValue* value = over ? over->Find(property) : nullptr;
    if (!value) value = material.Values().Find(property);
    if (!value) value = Material::GlobalValues().Find(property);
    return value ? value : material.GetShader()->DefaultOf(property);
}

// Tells everything from the material's side that decides how a drawing looks, so equal sequences
// mean equal values. The matrices and the target's size aren't among them, and a caller who
// depends on those must compare them itself.
void Device::Look(
    const Material& material, const ShaderValueSet* over, const std::function<void(std::uint64_t)>& tell) {
    ShaderProgram* program = Prepare(material);
    if (!program) return;
    tell(program->program);
    // A shader that reads the time looks different at each moment, so the time itself is told. The
    // bits are passed on unrounded, so even the smallest change of a number shows.
    if (program->time >= 0) tell(std::bit_cast<std::uint32_t>(Time::Now()));
    for (const auto& target : program->values) {
        const ShaderValue* value = FindValue(target.property, material, over);
        if (!value) continue;
        if (auto* texture = std::get_if<Ref<Texture>>(value)) {
            tell(texture->InstanceId());
            // The same texture may get new pixels, which its id alone wouldn't tell.
            if (*texture) tell((*texture)->ContentVersion());
        } else if (auto* vector = std::get_if<Vector4>(value)) {
            for (int i = 0; i < 4; i++) tell(std::bit_cast<std::uint32_t>((*vector)[i]));
        } else {
            tell(std::bit_cast<std::uint32_t>(std::get<float>(*value)));
        }
    }
}

void Device::Use(ShaderProgram& program, const Material& material, const ShaderValueSet* over,
    const Matrix& worldToClip, const Matrix& matrix) {
    glUseProgram(program.program);
    if (program.toClip >= 0) glUniformMatrix4fv(program.toClip, 1, GL_FALSE, glm::value_ptr(worldToClip));
    if (program.toWorld >= 0) glUniformMatrix4fv(program.toWorld, 1, GL_FALSE, glm::value_ptr(matrix));
    if (program.time >= 0) glUniform1f(program.time, Time::Now());
    // The size is that of the target bound last, so the target must be bound before this.
    if (program.targetSize >= 0)
        glUniform2f(program.targetSize, static_cast<float>(targetWidth), static_cast<float>(targetHeight));
    for (const auto& target : program.values) {
        if (const ShaderValue* value = FindValue(target.property, material, over)) SetValue(target, *value);
    }
}

}
