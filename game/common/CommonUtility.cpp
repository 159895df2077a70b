#include "game/common/CommonUtility.h"

#include <algorithm>
#include <chrono>
#include <cmath>

#include "engine/assets/Asset.h"
#include "engine/core/Random.h"
#include "engine/device/Application.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Mesh.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"

namespace Game {

namespace CommonUtility {

Engine::Routine CallInEndOfFrame(std::function<void()> action) {
    co_await Engine::EndOfFrame();
    if (action) action();
}

void SetObjectActive(Ref<SceneObject> object, bool isActive) {
    if (object && object->IsActive() != isActive) object->SetActive(isActive);
}

void DestroyAllChildrens(Ref<SceneObject> object) {
    for (SceneObject* child : std::vector(object->Children())) Engine::Destroy(child);
}

static Vector2 Average(const std::vector<Contact>& contacts, Vector2 Contact::*member) {
    Vector2 sum(0);
    for (const Contact& contact : contacts) sum += contact.*member;
    return contacts.empty() ? sum : sum / static_cast<float>(contacts.size());
}
Vector2 GetAverageContactPoint(const std::vector<Contact>& contacts) { return Average(contacts, &Contact::point); }
Vector2 GetAverageNormal(const std::vector<Contact>& contacts) { return Average(contacts, &Contact::normal); }

Vector2 Rotate(Vector2 anchor, Vector2 point, float degrees) {
    float sine = std::sin(degrees * Engine::Pi / 180), cosine = std::cos(degrees * Engine::Pi / 180);
    return anchor + Vector2(point.x * cosine - point.y * sine, point.x * sine + point.y * cosine);
}
Vector3 Rotate(Vector3 anchor, Vector3 point, float degrees) {
    return {Rotate(Vector2(anchor), Vector2(point), degrees), anchor.z};
}
Vector3 Clamp(Vector3 point, Vector3 minimum, Vector3 maximum) { return glm::clamp(point, minimum, maximum); }

bool SolveQuadraticEquation(float a, float b, float c, float& minRoot, float& maxRoot) {
    minRoot = maxRoot = -1;
    float discriminant = b * b - 4 * a * c;
    if (discriminant < 0 || (a == 0 && b == 0)) return false;
    if (a == 0) {
        minRoot = maxRoot = -c / b;
        return true;
    }
    float root = std::sqrt(discriminant);
    std::tie(minRoot, maxRoot) = std::minmax({(-b - root) / (2 * a), (-b + root) / (2 * a)});
    return true;
}

bool IsEqualRealNumbers(float x, float y) { return std::abs(x - y) <= EPSILON; }
float RoundToValue(float value, float step) { return std::ceil(value / step) * step; }
int RoundToValue(int value, int step) {
    return static_cast<int>(std::ceil(static_cast<float>(value) / static_cast<float>(step))) * step;
}

}

namespace Utils {

using Engine::Vector2;
using Engine::Vector3;

template <class Place> static Ref<Mesh> CopyTriangle(const Mesh& source, Place place) {
    auto mesh = Engine::Make<Mesh>();
    std::vector<Vector3> vertices(source.Vertices().begin(), source.Vertices().begin() + 3);
    std::vector<Vector2> places;
    for (int i = 0; i < 3; i++) places.push_back(place(vertices, i));
    if (source.Colors().size() >= 3) mesh->SetColors({source.Colors().begin(), source.Colors().begin() + 3});
    mesh->SetTriangles({source.Triangles().begin(), source.Triangles().begin() + 3});
    mesh->SetVertices(std::move(vertices));
    mesh->SetTexCoords(0, std::move(places));
    mesh->RecalculateBounds();
    return mesh;
}

Ref<Mesh> CreateMeshWithUV(Ref<Mesh> mesh) {
    if (!mesh) return {};
    return CopyTriangle(*mesh, [](const std::vector<Vector3>& v, int i) {
        Vector2 low = glm::min(glm::min(v[0], v[1]), v[2]), high = glm::max(glm::max(v[0], v[1]), v[2]);
        return (Vector2(v[i]) - low) / (high - low);
    });
}

Ref<Mesh> CreateMeshWithUV2(Ref<Mesh> mesh) {
    if (!mesh) return {};
    return CopyTriangle(*mesh, [](const std::vector<Vector3>& v, int i) { return Vector2(v[i]) * MeshUVSScale; });
}

Ref<Mesh> CreateMeshClone(Ref<Mesh> mesh) {
    return CopyTriangle(*mesh, [&](const std::vector<Vector3>&, int i) {
        return mesh->TexCoords().size() >= 3 ? mesh->TexCoords()[i] : Vector2(0);
    });
}

Ref<Mesh> CreateMeshWithCentroids(Ref<Mesh> mesh) {
    return CopyTriangle(*mesh, [](const std::vector<Vector3>& v, int) { return Vector2(v[0] + v[1] + v[2]) / 3.0f; });
}

void SetOpacity(Ref<Mesh> mesh, float opacity) {
    if (!mesh) return;
    auto colors = mesh->Colors();
    for (auto& color : colors) color.a = opacity;
    mesh->SetColors(std::move(colors));
}

Engine::Rect GetRect(const Engine::Camera& camera) {
    Vector2 screen = Engine::Application::ScreenSize(), center = camera.GetTransform().Position();
    float height = 2 * camera.OrthographicSize(), width = height * screen.x / screen.y;
    return {center.x - width / 2, center.y - height / 2, width, height};
}

bool InCamera(Vector3 point, const Engine::Camera& camera, float bottomOffset, float topOffset) {
    Engine::Rect area = GetRect(camera);
    return point.x > area.x && point.x < area.XMax() && point.y > area.y + bottomOffset &&
        point.y < area.YMax() - topOffset;
}

void ShuffleIndexes(std::vector<int>& order, int seed) {
    for (std::size_t left = order.size(); left > 1; left--) {
        if (seed > 0) Engine::Random::Seed(seed);
        std::swap(order[Engine::Random::Range(0, static_cast<int>(left))], order[left - 1]);
    }
    if (seed > 0) Engine::Random::Seed(std::chrono::steady_clock::now().time_since_epoch().count());
}

}

int ParseExt::GetTailLength(std::string_view number) {
    std::size_t point = number.find_first_of(".,");
    return point == std::string_view::npos ? 0 : static_cast<int>(number.size() - point - 1);
}

}
