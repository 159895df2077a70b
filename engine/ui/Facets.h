#pragma once

#include "engine/ui/Graphic.h"

namespace Engine {

// A field of triangles over which light wanders. Fields that repeat, with equal sizes and rows, fit side by side.
class Facets : public Graphic {
public:
    void SetGrid(int newColumns, int newRows) {
        columns = newColumns;
        rows = newRows;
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
    int columns = 6, rows = 11, seed = 0;
    bool isStill = false, isRepeated = false;
    float time = 0;
    DESCRIBE(Facets, Graphic, colors, columns, rows, seed, isStill, isRepeated)
};

}
