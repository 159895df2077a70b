#include "game/spare/CommonHelpers.h"

#include <algorithm>
#include <chrono>
#include <cmath>

#include "engine/core/Random.h"
#include "engine/device/Application.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Mesh.h"
#include "engine/scene/Transform.h"

namespace Game {

namespace CommonUtility {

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
int RoundToValue(int value, int step) { return static_cast<int>(std::ceil(static_cast<double>(value) / step)) * step; }

}

namespace Utils {

using Engine::Vector2;
using Engine::Vector3;

Ref<Mesh> CreateMeshClone(Ref<Mesh> mesh) {
    auto copy = CreateMeshWithUV2(mesh);
    std::vector<Vector2> places = mesh->TexCoords();
    places.resize(3);
    copy->SetTexCoords(0, std::move(places));
    return copy;
}

Ref<Mesh> CreateMeshWithCentroids(Ref<Mesh> mesh) {
    auto copy = CreateMeshWithUV2(mesh);
    const auto& corners = copy->Vertices();
    copy->SetTexCoords(0, std::vector<Vector2>(3, Vector2(corners[0] + corners[1] + corners[2]) / 3.0f));
    return copy;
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
