#pragma once

#include <any>
#include <memory>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "engine/graphics/Renderer.h"
#include "engine/scene/Transform.h"

namespace Game {

class PuzzleEntity;

// A point with whole coordinates.
struct Point2 {
    int x = 0, y = 0;
    Point2 operator+(Point2 other) const { return {x + other.x, y + other.y}; }
    Point2 operator-(Point2 other) const { return {x - other.x, y - other.y}; }
    Point2 operator*(int factor) const { return {x * factor, y * factor}; }
    Point2 operator/(int divisor) const { return {x / divisor, y / divisor}; }
    bool operator==(const Point2&) const = default;
    std::string ToText() const { return "(" + std::to_string(x) + ", " + std::to_string(y) + ")"; }
    DESCRIBE(Point2, (), x, y)
};

// A piece with an object of its own. Another kind of piece derives from it.
class TriangleShape : public Engine::Component {
public:
    int Idx = 0;
    std::vector<Engine::Vector3> Vertices;
    virtual Engine::Vector3 Center() const { return (Vertices[0] + Vertices[1] + Vertices[2]) / 3.0f; }
    virtual float Area() const { return 1; } // all count the same
    void Show(Engine::Ref<Engine::Mesh> triangle, Engine::Ref<Engine::Material> material);
    DESCRIBE(TriangleShape, Engine::Component, Idx, Vertices)
};
using Shapes = std::vector<Engine::Ref<TriangleShape>>;

// Cuts the entity's picture into shapes.
class IPuzzleBuilder : public Engine::Interface {
public:
    virtual Shapes Build(PuzzleEntity& entity) = 0;
    DESCRIBE(IPuzzleBuilder, ())
};
// Adds something to the built picture.
class IPuzzleLayer : public Engine::Interface {
public:
    virtual void BuildLayer(PuzzleEntity& entity) = 0;
    DESCRIBE(IPuzzleLayer, ())
};
// Does its part in every frame.
class IPuzzleWorker : public Engine::Interface {
public:
    virtual void Update(PuzzleEntity& entity) = 0;
    DESCRIBE(IPuzzleWorker, ())
};

// One object for each triangle.
class VellorPuzzleBuilder : public IPuzzleBuilder {
public:
    Shapes Build(PuzzleEntity& entity) override;
    DESCRIBE(VellorPuzzleBuilder, IPuzzleBuilder)
};

// Lets the shapes swing to and fro.
class PuzzleTestWorker : public IPuzzleWorker {
public:
    void Update(PuzzleEntity& entity) override;
    DESCRIBE(PuzzleTestWorker, IPuzzleWorker)
};

// A picture whose pieces are objects, for trying things out; the game plays on the board of class Puzzle.
class PuzzleEntity : public Engine::Component {
public:
    Shapes shapes;

    // The mesh of the object's filter until another one is set.
    Engine::Ref<Engine::Mesh> Mesh() const;
    // Takes a copy and builds the shapes.
    void SetMesh(const Engine::Mesh& value);
    // The default one when none is set.
    Engine::Ref<Engine::Material> Material();
    void SetMaterial(Engine::Ref<Engine::Material> value);
    void SetDefaultMaterial();
    // The middle of a piece, counted from 1. A wrong index counts as the nearest right one; without pieces it is (0,
    // 0).
    Engine::Vector2 GetIncenter(int idx) const;
    Engine::Vector2 GetWorldIncenter(int idx) const;
    void SetBuilder(std::shared_ptr<IPuzzleBuilder> value) { builder = std::move(value); }
    void AddWorker(std::shared_ptr<IPuzzleWorker> worker) { workers.push_back(std::move(worker)); }
    void AddLayer(std::shared_ptr<IPuzzleLayer> layer) { layers.push_back(std::move(layer)); }
    // Lets every layer add its part.
    void Build();

    // One value of type T for each piece, made when they are first asked for.
    template <class T> std::vector<T>& GetData() {
        std::any& data = dataContainer[typeid(T)];
        if (!data.has_value()) data = std::vector<T>(shapes.size());
        return std::any_cast<std::vector<T>&>(data);
    }

protected:
    void OnAwake() override { SetDefaultMaterial(); }
    void Update() override;

private:
    std::shared_ptr<IPuzzleBuilder> builder;
    std::vector<std::shared_ptr<IPuzzleLayer>> layers;
    std::vector<std::shared_ptr<IPuzzleWorker>> workers;
    std::unordered_map<std::type_index, std::any> dataContainer;
    Engine::Ref<Engine::Mesh> mesh;
    DESCRIBE(PuzzleEntity, Engine::Component, shapes, builder, layers, workers)
};

}

template <> struct std::hash<Game::Point2> {
    std::size_t operator()(Game::Point2 point) const { return std::hash<int>()(point.x) + std::hash<int>()(point.y); }
};
