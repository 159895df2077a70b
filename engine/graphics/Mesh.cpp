#include "engine/graphics/Mesh.h"

#include "engine/graphics/Device.h"
#include "engine/graphics/MeshMemory.h"

namespace Engine {

DESCRIBED(Mesh)

Mesh::Mesh() : onDevice(std::make_unique<MeshOnDevice>()) {}
Mesh::~Mesh() = default;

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

void Mesh::RecalculateBounds() {
    bounds = {};
    if (vertices.empty()) return;
    bounds = {vertices[0], vertices[0]};
    for (Vector3 vertex : vertices) bounds.Include(vertex);
}

MeshOnDevice::~MeshOnDevice() {
    if (!Device::isRunning || !arrays) return;
    glDeleteVertexArrays(1, &arrays);
    glDeleteBuffers(1, &vertices);
    glDeleteBuffers(1, &indices);
}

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
        const void* data;
        std::size_t count;
        int parts;
    };
    const Channel channels[] = {{mesh.Vertices().data(), mesh.Vertices().size(), 3},
        {mesh.Normals().data(), mesh.Normals().size(), 3}, {mesh.Colors().data(), mesh.Colors().size(), 4},
        {mesh.TexCoords(0).data(), mesh.TexCoords(0).size(), 2},
        {mesh.TexCoords(1).data(), mesh.TexCoords(1).size(), 2},
        {mesh.TexCoords(2).data(), mesh.TexCoords(2).size(), 2}, {mesh.Tangents().data(), mesh.Tangents().size(), 4}};
    std::size_t count = mesh.Vertices().size(), size = 0;
    for (const Channel& channel : channels) size += channel.count * channel.parts * sizeof(float);
    glBindBuffer(GL_ARRAY_BUFFER, device.vertices);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(size), nullptr, GL_DYNAMIC_DRAW);
    std::size_t offset = 0;
    for (GLuint place = 0; place < 7; place++) {
        const Channel& channel = channels[place];
        // A list of another length is a mistake that must not read beyond the buffer.
        if (channel.count != count || count == 0) {
            glDisableVertexAttribArray(place);
            glVertexAttrib4f(place, place == 2, place == 2, place == 2, 1);
            continue;
        }
        std::size_t length = channel.count * channel.parts * sizeof(float);
        glBufferSubData(GL_ARRAY_BUFFER, static_cast<GLintptr>(offset), static_cast<GLsizeiptr>(length), channel.data);
        glEnableVertexAttribArray(place);
        glVertexAttribPointer(place, channel.parts, GL_FLOAT, GL_FALSE, 0, reinterpret_cast<const void*>(offset));
        offset += length;
    }
    const auto& triangles = mesh.Triangles();
    bool isSound = true;
    for (int index : triangles) isSound &= index >= 0 && static_cast<std::size_t>(index) < count;
    device.indexCount = isSound ? static_cast<int>(triangles.size()) : 0;
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, device.indices);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(triangles.size() * sizeof(int)), triangles.data(),
        GL_DYNAMIC_DRAW);
    return device.indexCount;
}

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

bool IsReadable(const Mesh& mesh) {
    return !mesh.Triangles().empty() || mesh.OnDevice().indexCount == 0 || mesh.OnDevice().version != mesh.Version();
}

}
