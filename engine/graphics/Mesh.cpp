/*
 * Keeps a mesh's lists and brings them to the graphics device when they have changed. Changes to
 * the lists raise a version, and Device::Bind uploads only if the device holds another one.
 * MakeUnreadable uses the same comparison the other way round: it empties the lists and then
 * declares the versions equal, so the uploaded data goes on being drawn.
 */
#include "engine/graphics/Mesh.h"

#include <algorithm>

#include "engine/graphics/Device.h"
#include "engine/graphics/MeshMemory.h"

namespace Engine {

DESCRIBED(Mesh)

Mesh::Mesh() : onDevice(std::make_unique<MeshOnDevice>()) {}
// Defined here because the unique_ptr needs the whole MeshOnDevice, which the header only
// declares.
Mesh::~Mesh() = default;

// The copy starts with device buffers of its own and is uploaded separately. From an unreadable
// mesh it gets empty lists.
Mesh* Mesh::Copy() const {
    auto* copy = new Mesh;
    copy->vertices = vertices;
    copy->normals = normals;
    copy->tangents = tangents;
    copy->colors = colors;
    for (int i = 0; i < 3; i++) copy->texCoords[i] = texCoords[i];
    copy->triangles = triangles;
    copy->boneWeights = boneWeights;
    copy->bindPoses = bindPoses;
    copy->bounds = bounds;
    return copy;
}

void Mesh::Clear() {
    vertices.clear();
    normals.clear();
    tangents.clear();
    colors.clear();
    for (auto& channel : texCoords) channel.clear();
    triangles.clear();
    boneWeights.clear();
    bindPoses.clear();
    bounds = {};
    version++;
}

// Starts at the first vertex, so a mesh far from the origin doesn't get the origin into its box.
void Mesh::RecalculateBounds() {
    bounds = {};
    if (vertices.empty()) return;
    bounds = {vertices[0], vertices[0]};
    for (Vector3 vertex : vertices) bounds.Include(vertex);
}

// The three names are made together in Bind, so `arrays` being 0 tells that there is nothing to
// delete.
MeshOnDevice::~MeshOnDevice() {
    if (!Device::isRunning || !arrays) return;
    glDeleteVertexArrays(1, &arrays);
    glDeleteBuffers(1, &vertices);
    glDeleteBuffers(1, &indices);
}

// Leaves the mesh's vertex array bound and returns how many indices may be drawn.
int Device::Bind(const Mesh& mesh) {
    MeshOnDevice& device = mesh.OnDevice();
    if (!device.arrays) {
        glGenVertexArrays(1, &device.arrays);
        glGenBuffers(1, &device.vertices);
        glGenBuffers(1, &device.indices);
    }
    glBindVertexArray(device.arrays);
    if (device.version == mesh.Version()) return device.indexCount;
    device.version = mesh.Version();
    meshUploads++;

    struct Channel {
        const float* numbers;
        std::size_t count;
        int parts;
    };
    // Takes each element as floats without gaps, so a Vector3 has three parts. An empty list is
    // fine, since sizeof doesn't evaluate list[0].
    auto channelOf = [](const auto& list) {
        return Channel{reinterpret_cast<const float*>(list.data()), list.size(), int(sizeof(list[0]) / sizeof(float))};
    };
    // The order here is the input number in the shader: 0 for positions, 2 for colours, 6 for
    // tangents.
    const Channel channels[] = {channelOf(mesh.Vertices()), channelOf(mesh.Normals()), channelOf(mesh.Colors()),
        channelOf(mesh.TexCoords(0)), channelOf(mesh.TexCoords(1)), channelOf(mesh.TexCoords(2)),
        channelOf(mesh.Tangents())};
    std::size_t count = mesh.Vertices().size();
    // A list of another length is a mistake that must not read beyond its end.
    auto isThere = [&](const Channel& channel) { return count > 0 && channel.count == count; };
    // With positions and the first texture coordinates a corner is 3 + 2 = 5 floats wide, and the
    // coordinates begin at place 3.
    int width = 0, place = 0;
    for (const Channel& channel : channels) width += isThere(channel) ? channel.parts : 0;
    // Corner by corner: with one list after the other, some drivers compile a shader anew for every number of corners.
    std::vector<float> corners(count * width);
    glBindBuffer(GL_ARRAY_BUFFER, device.vertices);
    for (GLuint input = 0; input < std::size(channels); input++) {
        const Channel& channel = channels[input];
        if (!isThere(channel)) {
            glDisableVertexAttribArray(input);
            // Missing colours become white, other inputs (0, 0, 0, 1). These values belong to the
            // context and not to the vertex array, so they must stay the same for all meshes.
            glVertexAttrib4f(input, input == 2, input == 2, input == 2, 1);
            continue;
        }
        for (std::size_t i = 0; i < count; i++)
            std::copy_n(&channel.numbers[i * channel.parts], channel.parts, &corners[i * width + place]);
        glEnableVertexAttribArray(input);
        glVertexAttribPointer(input, channel.parts, GL_FLOAT, GL_FALSE, width * int(sizeof(float)),
            reinterpret_cast<const void*>(place * sizeof(float)));
        place += channel.parts;
    }
    glBufferData(
        GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(corners.size() * sizeof(float)), corners.data(), GL_DYNAMIC_DRAW);
    const auto& triangles = mesh.Triangles();
    // One index outside the corners, such as 4 or -1 with four corners, and the count becomes 0:
    // the device would read beyond the buffer.
    bool isSound = true;
    for (int index : triangles) isSound &= index >= 0 && static_cast<std::size_t>(index) < count;
    device.indexCount = isSound ? static_cast<int>(triangles.size()) : 0;
    // The vertex array remembers this binding, so it must already be bound here.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, device.indices);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(triangles.size() * sizeof(int)), triangles.data(),
        GL_DYNAMIC_DRAW);
    return device.indexCount;
}

// Uploading has to come before the lists are emptied. The bounds stay as they are; recalculating
// them afterwards would lose them.
void MakeUnreadable(Mesh& mesh) {
    if (!Device::isRunning || !mesh.BoneWeights().empty()) return;
    Device::Bind(mesh);
    mesh.SetVertices({});
    mesh.SetNormals({});
    mesh.SetTangents({});
    mesh.SetColors({});
    for (int channel = 0; channel < 3; channel++) mesh.SetTexCoords(channel, {});
    mesh.SetTriangles({});
    // What the device has still counts.
    mesh.OnDevice().version = mesh.Version();
}

// A mesh that has no triangles on the device either counts as readable, and so does one that was
// changed since its last upload.
bool IsReadable(const Mesh& mesh) {
    return !mesh.Triangles().empty() || mesh.OnDevice().indexCount == 0 || mesh.OnDevice().version != mesh.Version();
}

}
