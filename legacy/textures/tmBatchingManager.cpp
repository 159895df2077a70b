#include "legacy/textures/tmBatchingManager.h"

#include <algorithm>
#include <limits>
#include <set>

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/graphics/MeshMemory.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "legacy/Places.h"
#include "legacy/textures/brimSystem.h"
#include "legacy/textures/tmTextureRender.h"

namespace Modules::Legacy {

DESCRIBED(tmBatchedInstance)
DESCRIBED(tmBatchingManager)
DESCRIBED(tmDynamicGridParentAssigner)
DESCRIBED(tmStaticBatchedSceneObject)

static bool IsFarther(const Ref<tmBatchObject>& one, const Ref<tmBatchObject>& other) {
    return one->GetTransform().Position().z > other->GetTransform().Position().z;
}
// Another one for another mesh, and after each of its changes.
static std::pair<std::int32_t, int> StateOf(const tmBatchObject& object) {
    const auto& mesh = object.GetMesh();
    return {mesh.InstanceId(), mesh ? mesh->Version() : 0};
}

Ref<Mesh> tmBatchedInstance::GetMesh() {
    if (!mesh) {
        SetMesh(Make<Mesh>());
        mesh->SetName("batch_" + Owner().Name());
    }
    return mesh;
}

void tmBatchedInstance::SetMesh(Ref<Mesh> value) {
    mesh = value;
    if (auto filter = GetComponent<MeshFilter>()) filter->SetSharedMesh(mesh);
    if (auto skinned = GetComponent<SkinnedMeshRenderer>()) skinned->SetSharedMesh(mesh);
}

bool tmBatchedInstance::CanAdd(const tmBatchObject& object) const {
    return vertexCount + object.CountVertices() < tmBatchingManager::VERTEX_LIMIT;
}
bool tmBatchedInstance::ForcedBatching() const {
    return std::any_of(parts.begin(), parts.end(), [](const auto& part) { return part && part->ForcedBatching; });
}

bool tmBatchedInstance::TryAdd(tmBatchObject& object) {
    if (!CanAdd(object)) return false;
    Add(object);
    return true;
}

void tmBatchedInstance::Add(tmBatchObject& object) {
    if (!object.GetMesh() || object.BatchInstance() == this) return;
    object.SetBatchInstance(this);
    parts.push_back(&object);
    vertexCount += object.CountVertices();
    SetModified();
}

void tmBatchedInstance::Remove(tmBatchObject& object) {
    if (object.BatchInstance() != this) return;
    object.SetBatched(false);
    object.SetBatchInstance({});
    auto found = std::find(parts.begin(), parts.end(), Ref(&object));
    if (found == parts.end()) return;
    vertexCount -= object.CountVertices();
    parts.erase(found);
    SetModified();
}

void tmBatchedInstance::SetModified() {
    if (!std::exchange(modified, true)) tmBatchingManager::RegisterModifiedBatchedInstance(this);
}

tmBatchedInstance::Key tmBatchedInstance::KeyOf(const tmBatchObject& object, Ref<Transform> root) {
    const auto& own = object.OwnRenderer();
    return {root ? root.InstanceId() : 0, own->SharedMaterial().InstanceId(), object.BatchingType(),
        object.Owner().Layer(), own->SortingLayer(), own->SortingOrder()};
}

void tmBatchedInstance::Follow() {
    bool isSame = parts.size() == drawn.size();
    for (std::size_t i = 0; i < parts.size() && isSame; i++) isSame = parts[i] && drawn[i] == StateOf(*parts[i]);
    if (!isSame || !std::is_sorted(parts.begin(), parts.end(), &IsFarther)) SetModified();
}

void tmBatchedInstance::Recombine() {
    modified = false;
    std::erase_if(parts, [](const auto& part) { return !part; });
    std::stable_sort(parts.begin(), parts.end(), &IsFarther);
    batchedParts.clear();
    drawn.clear();
    for (const auto& part : parts) {
        drawn.push_back(StateOf(*part));
        part->SetBatched(part->CountVertices() > 0);
        if (part->Batched()) batchedParts.push_back(part);
    }

    std::vector<Vector3> vertices, normals;
    std::vector<Vector4> tangents;
    std::vector<Color> colors;
    std::vector<Vector2> places[3];
    std::vector<int> triangles;
    GetTransform().SetPosition(Vector3(0));
    for (const auto& part : batchedParts) {
        const Mesh& source = *part->GetMesh();
        // A skinned batch leaves corners where they are in their own object, which becomes their bone.
        Matrix matrix = isSkinned ? Matrix(1) : Between(part->GetTransform(), GetTransform());
        std::size_t first = vertices.size(), end = first + source.Vertices().size();
        for (Vector3 vertex : source.Vertices()) vertices.push_back(Vector3(matrix * Vector4(vertex, 1)));
        // What a member lacks is filled in, so that the lists stay as long as the corners.
        auto append = [&](auto& list, const auto& more, auto missing) {
            list.insert(list.end(), more.begin(), more.end());
            list.resize(end, missing);
        };
        append(normals, source.Normals(), Vector3(0, 0, -1));
        append(tangents, source.Tangents(), Vector4(0, 0, 0, 1));
        append(colors, source.Colors(), Color::White);
        for (int channel = 0; channel < 3; channel++) append(places[channel], source.TexCoords(channel), Vector2(0));
        for (int index : source.Triangles()) triangles.push_back(int(first) + index);
    }
    vertexCount = static_cast<int>(vertices.size());
    GetMesh()->SetVertices(std::move(vertices));
    mesh->SetNormals(std::move(normals));
    mesh->SetTangents(std::move(tangents));
    mesh->SetColors(std::move(colors));
    for (int channel = 0; channel < 3; channel++) mesh->SetTexCoords(channel, std::move(places[channel]));
    mesh->SetTriangles(std::move(triangles));
    mesh->RecalculateBounds();
    if (isSkinned) Skin();
}

// Each member pulls its own corners; one that has bones lends them.
void tmBatchedInstance::Skin() {
    std::vector<Ref<Transform>> bones;
    std::vector<Matrix> poses;
    std::vector<BoneWeight> weights;
    for (const auto& part : batchedParts) {
        int firstBone = static_cast<int>(bones.size());
        auto skinned = part->GetComponent<SkinnedMeshRenderer>();
        Ref<Mesh> source = part->GetMesh();
        if (skinned && !source->BindPoses().empty() && source->BoneWeights().size() == source->Vertices().size()) {
            for (std::size_t i = 0; i < source->BindPoses().size(); i++) {
                bones.push_back(i < skinned->Bones().size() ? skinned->Bones()[i] : Ref<Transform>());
                poses.push_back(source->BindPoses()[i]);
            }
            for (BoneWeight weight : source->BoneWeights()) {
                for (int& bone : weight.bones) bone += firstBone;
                weights.push_back(weight);
            }
        } else {
            bones.push_back(&part->GetTransform());
            poses.push_back(Matrix(1));
            weights.insert(weights.end(), source->Vertices().size(), BoneWeight{{firstBone, 0, 0, 0}, {1, 0, 0, 0}});
        }
    }
    mesh->SetBones(std::move(weights), std::move(poses));
    GetComponent<SkinnedMeshRenderer>()->SetBones(std::move(bones));
}

void tmBatchedInstance::Clear() {
    for (const auto& part : std::exchange(parts, {}))
        if (part) {
            part->SetBatched(false);
            part->SetBatchInstance({});
        }
    batchedParts.clear();
    vertexCount = 0;
    if (mesh) mesh->Clear();
}

void tmBatchedInstance::UpdatePosition(float distance) {
    if (shouldMove) GetTransform().SetPosition(GetTransform().Position() - Vector3(0, 0, distance));
}

void tmBatchedInstance::OnDestroy() {
    // The mesh of a baked one stays with the object.
    if (!isBaked) {
        Clear();
        Destroy(mesh);
    }
    OnDestroyEvent();
}

void tmBatchingManager::FlushAll() {
    // Renders that are built anew change their batches.
    tmManager::Flush();
    for (const auto& object : std::vector(tmBatchObject::Enabled()))
        if (object) object->Follow();
    std::erase_if(instances, [](const auto& instance) { return !instance; });
    for (const auto& instance : instances) instance->Follow();
    Flush(std::numeric_limits<int>::max());
}

Ref<tmBatchedInstance> tmBatchingManager::BatchObject(tmBatchObject& object, Ref<Transform> root) {
    auto material = object.GetMaterial();
    if (object.BatchInstance() || !object.GetMesh() || !material) {
        auto yes = [](bool value) { return value ? "True" : "False"; };
        Log::Error("invalid batch object : " + object.Owner().Name() + "  reason: instance:" +
            yes(bool(object.BatchInstance())) + ", mesh:" + yes(!object.GetMesh()) + ", material:" + yes(!material));
        return {};
    }
    object.SetRoot(root);
    auto key = tmBatchedInstance::KeyOf(object, root);
    for (const auto& instance : instances)
        if (instance && instance->key == key && instance->TryAdd(object)) return instance;

    bool shouldMove = !root, isSkinned = object.BatchingType() == tmBatchingType::Skinning;
    if (!root) {
        auto manager = Instance();
        if (!manager)
            manager = SceneObject::Create("tmBatchingManager", General::AutoSingletonsRoot())
                          ->AddComponent<tmBatchingManager>();
        root = &manager->GetTransform();
    }
    std::string materialName = Text::Replace(material->Name(), brimSystem::InternalResourcePrefix, "");
    auto made = SceneObject::Create(
        "Batch_" + root->Owner().Name() + "_" + materialName + (isSkinned ? "_True" : "_False"), &root->Owner());
    made->SetLayer(object.Owner().Layer());
    Ref<Renderer> renderer;
    if (isSkinned) {
        renderer = made->AddComponent<SkinnedMeshRenderer>();
    } else {
        made->AddComponent<MeshFilter>();
        renderer = made->AddComponent<MeshRenderer>();
    }
    const auto& own = object.OwnRenderer();
    renderer->SetSharedMaterial(material);
    renderer->SetSortingLayer(own->SortingLayer());
    renderer->SetSortingOrder(own->SortingOrder());
    auto instance = made->AddComponent<tmBatchedInstance>();
    instance->key = key;
    instance->isSkinned = isSkinned;
    instance->shouldMove = shouldMove;
    if (auto source = object.GetComponent<tmTextureRenderBase>()) {
        auto render = made->AddComponent<tmBatchRender>();
        render->SetMainTexCollectionGUID(source->MainTexCollectionGUID());
        render->SetMainTextureID(source->MainTextureID());
        render->SetLightmapCollectionGUID(source->LightmapCollectionGUID());
        render->SetLightmapTextureID(source->LightmapTextureID());
        render->SetMaterial(source->SourceMaterial());
    }
    instances.push_back(instance);
    instance->Add(object);
    return instance;
}

void tmBatchingManager::RegisterModifiedBatchedInstance(Ref<tmBatchedInstance> instance) {
    if (std::find(modifiedBatchInstances.begin(), modifiedBatchInstances.end(), instance) ==
        modifiedBatchInstances.end())
        modifiedBatchInstances.push_back(instance);
}

void tmBatchingManager::Flush(int vertexBudget) {
    std::int64_t done = 0;
    for (const auto& instance : std::exchange(modifiedBatchInstances, {})) {
        if (!instance) continue;
        bool isForced = instance->ForcedBatching();
        if (done >= vertexBudget && !isForced) {
            modifiedBatchInstances.push_back(instance);
            continue;
        }
        instance->Recombine();
        if (!isForced) done += instance->VertexCount();
        // Whoever comes later gets a new one.
        if (instance->Parts().empty()) Destroy(&instance->Owner());
    }
}

void tmBatchingManager::StaticBatch(SceneObject& root) {
    tmManager::Flush(root.GetComponentsBelow<tmIRebuildable>());
    std::vector<Ref<tmBatchObject>> objects = root.GetComponentsBelow<tmBatchObject>();
    std::erase_if(objects, [](const auto& object) { return object->BatchingType() != tmBatchingType::Static; });
    std::vector<Ref<tmBatchedInstance>> baked;
    for (const auto& object : objects) {
        // One that lies with others elsewhere leaves them.
        object->Unbatch();
        auto instance = BatchObject(*object, &root.GetTransform());
        if (instance && std::find(baked.begin(), baked.end(), instance) == baked.end()) baked.push_back(instance);
    }
    Flush(std::numeric_limits<int>::max());
    std::set<std::string> names;
    for (const auto& instance : baked) {
        Ref<Mesh> mesh = instance->GetMesh();
        std::string name = Text::Replace(Text::Replace(root.Name() + "_" + mesh->Name(), "_Batch", ""), "_batch", "");
        name = Text::ToUtf8(Text::ToUtf16(name).substr(0, 120));
        if (!names.insert(name).second) name += "_" + std::to_string(mesh->VertexCount());
        mesh->SetName(name);
        instance->isBaked = true;
        Destroy(instance);
    }
    // The innermost first. One that no batch draws, since its mesh can't be read, stays.
    for (auto next = objects.rbegin(); next != objects.rend(); ++next) {
        Ref<tmBatchObject> object = *next;
        if (object->GetMesh() && !IsReadable(*object->GetMesh())) continue;
        const auto& inside = object->Owner().Children();
        bool holdsMore = &object->Owner() == &root ||
            std::any_of(inside.begin(), inside.end(), [](const SceneObject* child) { return child->IsAlive(); });
        holdsMore ? Destroy(object) : Destroy(&object->Owner());
    }
    Resources::UnloadUnused();
}

void tmBatchingManager::Unbatch(SceneObject& root) {
    for (const auto& instance : root.GetComponentsBelow<tmBatchedInstance>())
        for (const auto& part : std::vector(instance->Parts()))
            if (part) part->Unbatch();
}

void tmDynamicGridParentAssigner::RebuildCells() {
    if (!extentsMarker || !gridRoot || xCols < 1 || yCols < 1) return;
    for (SceneObject* child : std::vector(gridRoot->Owner().Children())) DestroyNow(child);
    std::vector<Ref<SceneObject>> cells;
    for (int i = 0; i < xCols * yCols; i++)
        cells.push_back(SceneObject::Create(
            "Batch_cell_" + std::to_string(i % xCols) + ":" + std::to_string(i / xCols), &gridRoot->Owner()));
    Vector3 center = extentsMarker->Position(), size = extentsMarker->LocalScale();
    auto cellOf = [](float place, float middle, float length, int count) {
        float part = length != 0 ? (place - middle) / length + 0.5f : 0;
        return int(std::clamp(part * float(count), 0.0f, float(count - 1)));
    };
    for (const auto& object : Owner().GetComponentsBelow<tmBatchObject>()) {
        Vector3 place = object->GetTransform().Position();
        int column = cellOf(place.x, center.x, size.x, xCols), row = cellOf(place.z, center.z, size.z, yCols);
        object->SetRoot(&cells[column + row * xCols]->GetTransform());
        if (object->BatchingType() == tmBatchingType::Dynamic) object->Rebuild();
        object->SetBatchingType(tmBatchingType::Dynamic);
    }
}

}
