#include "legacy/toolkit/CircleColoredMesh.h"

namespace Modules::Legacy {

DESCRIBED(CircleColoredMesh)

void CircleColoredMesh::Build() {
    int ring = std::max(vertexCount, 4) - 1;
    Color rim = MeshColor();
    rim.a = 0;
    std::vector<Vector3> vertices(2 * ring + 1, Vector3(0));
    std::vector<Color> colors(2 * ring + 1, MeshColor());
    std::vector<int> triangles;
    for (int i = 0; i < ring; i++) {
        float angle = 2 * Pi * float(i) / float(ring);
        int inner = 1 + i, outer = inner + ring, nextInner = 1 + (i + 1) % ring, nextOuter = nextInner + ring;
        vertices[inner] = Scale() * Vector3(std::sin(angle), std::cos(angle), 0);
        vertices[outer] = vertices[inner] * 1.03f;
        colors[outer] = rim;
        triangles.insert(triangles.end(), {0, nextInner, inner, inner, nextOuter, outer, inner, nextInner, nextOuter});
    }
    const brimSpriteDefinition* sprite = CurrentSprite();
    std::vector<Vector2> places(vertices.size(), sprite ? sprite->Paint() : Vector2(0));
    Show({std::move(vertices), std::move(colors), std::move(places), std::move(triangles)});
}

}
