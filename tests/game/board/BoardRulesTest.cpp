#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "game/board/GeometryHelper.h"
#include "game/board/Puzzle.h"
#include "game/board/WireframeMeshBuilder.h"
#include "tests/game/board/SamplePicture.h"

using namespace Game;
using namespace Engine;

namespace {

Ref<Mesh> WithNumbers(std::vector<std::pair<int, int>> numbersAndLayers) {
    auto mesh = MakeSamplePicture(static_cast<int>(numbersAndLayers.size()));
    std::vector<Vector3> normals;
    for (auto [number, layer] : numbersAndLayers) normals.insert(normals.end(), 3, Vector3(number, layer, 0));
    mesh->SetNormals(normals);
    return mesh;
}

// The walk as it is told: from the middle, then again and again the piece closest to the first one among those at the
// right distance from the last.
std::map<int, int> WalkSlowly(const Mesh& mesh, const PolygonsShuffleSettings& settings) {
    struct Piece {
        Vector3 center;
        int vertex;
    };
    const auto& v = mesh.Vertices();
    std::map<int, std::vector<Piece>> layers;
    float size = 0;
    for (std::size_t i = 0; i < v.size(); i += 3) {
        layers[int(mesh.Normals()[i].y)].push_back({(v[i] + v[i + 1] + v[i + 2]) / 3.0f, int(i)});
        Bounds box{v[i], v[i]};
        box.Include(v[i + 1]);
        box.Include(v[i + 2]);
        size += glm::length(Vector2(box.Size())) / 2;
    }
    size /= float(v.size() / 3);
    auto nearest = [](const std::vector<Piece>& pieces, Vector3 to) {
        const Piece* best = &pieces[0];
        for (const Piece& piece : pieces)
            if (glm::dot(piece.center - to, piece.center - to) < glm::dot(best->center - to, best->center - to))
                best = &piece;
        return *best;
    };
    std::map<int, int> numbers;
    for (auto& [layer, left] : layers) {
        Piece first = nearest(left, Vector3(Vector2(mesh.GetBounds().Center()), 0)), previous = first;
        for (int number = 1;; number++) {
            numbers[previous.vertex] = number;
            std::erase_if(left, [&](const Piece& piece) { return piece.vertex == previous.vertex; });
            if (left.empty()) break;
            std::vector<Piece> band, near;
            for (const Piece& piece : left) {
                float distance = glm::length(piece.center - previous.center);
                if (distance < settings.minPolygonsDistanceMultiplier * size)
                    near.push_back(piece);
                else if (distance <= settings.maxPolygonsDistanceMultiplier * size)
                    band.push_back(piece);
            }
            previous = nearest(!band.empty() ? band : !near.empty() ? near : left, first.center);
        }
    }
    return numbers;
}

}

TEST(PuzzleNumbersTest, OnlyNumbersWithGapsOrDoublesAreReplaced) {
    struct Case {
        std::vector<std::pair<int, int>> before, after;
    } cases[] = {
        {{{5, 0}, {7, 0}, {6, 0}, {1, 1}, {2, 1}, {3, 1}, {4, 1}, {5, 1}},
            {{5, 0}, {7, 0}, {6, 0}, {1, 1}, {2, 1}, {3, 1}, {4, 1}, {5, 1}}},
        {{{2, 0}, {1, 0}, {2, 0}, {9, 1}, {8, 1}, {1, 2}, {2, 2}, {3, 2}},
            {{1, 0}, {2, 0}, {3, 0}, {1, 1}, {2, 1}, {1, 2}, {2, 2}, {3, 2}}},
        {{{1, 0}, {3, 0}, {4, 0}, {9, 1}, {8, 1}, {1, 2}, {2, 2}, {3, 2}},
            {{1, 0}, {2, 0}, {3, 0}, {1, 1}, {2, 1}, {1, 2}, {2, 2}, {3, 2}}},
    };
    for (const auto& test : cases) {
        auto mesh = WithNumbers(test.before);
        Puzzle::CorrectTriangleIndices(*mesh);
        EXPECT_EQ(mesh->Normals(), WithNumbers(test.after)->Normals());
    }
}

TEST(PuzzleNumbersTest, TheQuickWalkIsTheSlowOne) {
    auto settings = Make<PolygonsShuffleSettings>();
    for (int pieces : {2, 18, 300}) {
        auto mesh = MakeSamplePicture(pieces, pieces > 20 ? 3 : 1);
        EXPECT_EQ(PuzzleShuffler::CalculateRelocationTable(mesh->Vertices(), mesh->Normals(), *settings),
            WalkSlowly(*mesh, *settings))
            << pieces;
    }
    settings->minPolygonsDistanceMultiplier = 0.3f;
    settings->maxPolygonsDistanceMultiplier = 0.9f;
    auto mesh = MakeSamplePicture(200, 2);
    EXPECT_EQ(PuzzleShuffler::CalculateRelocationTable(mesh->Vertices(), mesh->Normals(), *settings),
        WalkSlowly(*mesh, *settings));
}

TEST(GeometryHelperTest, Triangles) {
    EXPECT_EQ(GeometryHelper::ComputeTriangleIncenter({{0, 0, 5}, {4, 0, 5}, {0, 3, 5}}), Vector2(1, 1));
    EXPECT_EQ(GeometryHelper::ComputeTriangleIncenter({{0, 0, 0}, {4, 0, 0}, {0, 3, 0}, {1, 1, 0}}), Vector2(0, 0));

    auto data = PolygonData::Create(PieceNumber(1), 0, 0, {{-3, 0, 0}, {3, 0, 0}, {0, 8, 0}}, {0, 0}, Color::White, 1);
    EXPECT_FLOAT_EQ(data->Square(), 24);
    // Whatever the piece's shape, it fits the circle it asks for.
    auto fit = data->GetCustomCenter(100);
    for (Vector2 corner : data->Vertices) EXPECT_LE(glm::length(corner - fit.center) * fit.scale, 50.01f);
}

TEST(WireframeMeshBuilderTest, OutlinesAreBandsAroundTheEdges) {
    WireframeMeshBuilder builder(3);
    builder.AddPolygon({{0, 0, 0}, {0, 10, 0}, {10, 0, 0}}, {}, 2);
    auto mesh = builder.BuildMesh();
    EXPECT_EQ(mesh->VertexCount(), 12);
    EXPECT_EQ(mesh->Triangles().size(), 12u * 3);
    EXPECT_NEAR(glm::length(mesh->Normals()[0]), 0.70711f, 1e-4); // the right angle's inner point
    EXPECT_EQ(mesh->TexCoords(2)[0], Vector2(2));
    // With a width of 1 the corners of the band lie half a unit from the edge along x = 0.
    for (int corner : {0, 3, 4, 5})
        EXPECT_NEAR(std::abs(mesh->Vertices()[corner].x + mesh->Normals()[corner].x), 0.5f, 1e-4) << corner;
}
