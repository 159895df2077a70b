#pragma once

#include "legacy/toolkit/brimBaseSprite.h"

namespace Modules::Legacy {

// A disc with a soft rim, in one colour of the sprite. Changes show after ForceBuild.
class CircleColoredMesh : public brimBaseSprite {
public:
    // How many corners the inner ring has, with the centre.
    int VertexCount() const { return vertexCount; }
    void SetVertexCount(int value) { vertexCount = value; }

protected:
    void Build() override;
    void UpdateVertices() override {}
    void UpdateColors() override {}

private:
    int vertexCount = 10;
    DESCRIBE(CircleColoredMesh, brimBaseSprite, vertexCount)
};

}
