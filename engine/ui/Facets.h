#pragma once

#include "engine/ui/Graphic.h"

namespace Engine {

// A field of triangles over which light wanders. Fields that repeat, with equal sizes, fit side by side.
class Facets : public Graphic {
public:
    // How large they are about, so that they fill the field.
    void SetFacetSize(Vector2 value) {
        facetSize = value;
        MarkChanged();
    }
    // Without the light.
    void SetStill(bool value) { isStill = value; }
    bool HasHardEdges() const override { return true; }

protected:
    void Update() override;
    void Fill(GraphicMesh& mesh) override;

private:
    std::vector<Color> colors{
        {0.05f, 0.04f, 0.16f}, {0.35f, 0.2f, 0.62f}, {1, 0.42f, 0.5f}, {1, 0.78f, 0.5f}}; // from the bottom to the top
    Vector2 facetSize{180, 175};
    int seed = 0;
    bool isStill = false, isRepeated = false;
    float time = 0;
    DESCRIBE(Facets, Graphic, colors, facetSize, seed, isStill, isRepeated)
};

}
