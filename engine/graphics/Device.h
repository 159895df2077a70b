// What the drawing code shares about the device; for engine/graphics/ alone.
#pragma once

#include <GLES3/gl3.h>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"

namespace Engine {

struct MeshOnDevice {
    GLuint arrays = 0, vertices = 0, indices = 0;
    int version = -1, indexCount = 0;
    ~MeshOnDevice();
};

struct ShaderProgram {
    struct Value {
        ShaderProperty property;
        GLint place;
        GLenum type;
        int unit; // of textures
    };
    GLuint program = 0;
    bool hasHardEdges = true; // which need several samples a pixel
    bool movesWhole = false;  // looks the same wherever it lies, down to the pixel
    GLint toClip = -1, toWorld = -1, time = -1, targetSize = -1;
    std::vector<Value> values;
    ~ShaderProgram();
};

namespace Device {

// True while there is a context to call.
extern bool isRunning;
// Makes the mesh's data the device's current one and answers how many indices there are.
int Bind(const Mesh& mesh);
// The program for the keywords that are on; null when the shader doesn't compile, which is logged once.
ShaderProgram* Prepare(const Material& material);
// Tells every value on which the look of a mesh with this material depends.
void Look(const Material& material, const ShaderValueSet* over, const std::function<void(std::uint64_t)>& tell);
void Use(ShaderProgram& program, const Material& material, const ShaderValueSet* over, const Matrix& worldToClip,
    const Matrix& matrix);
// Draws a mesh into the present target.
void Draw(const Mesh& mesh, const Matrix& toClip, const Matrix& matrix, const Material& material,
    const ShaderValueSet* values = nullptr);
// The same in two steps, for several parts of a mesh: the answer is how many indices it has.
int PrepareDrawing(const Mesh& mesh, const Matrix& toClip, const Matrix& matrix, const Material& material,
    const ShaderValueSet* values = nullptr);
void DrawIndices(int first, int last);
// Two triangles over everything.
Ref<Mesh> WholeTarget();
// The size of the present target in its pixels.
extern int targetWidth, targetHeight;

extern int meshUploads, textureUploads;

}

}
