#include "legacy/Places.h"

namespace Modules::Legacy {

static Matrix FullSized(const Transform& place) {
    Matrix matrix = place.LocalToParent();
    for (int axis = 0; axis < 3; axis++)
        if (place.LocalScale()[axis] == 0) matrix[axis] = glm::mat4_cast(place.LocalRotation())[axis];
    return matrix;
}

Matrix Between(const Transform& from, const Transform& to) {
    Matrix up(1), down(1);
    const Transform* around = &from;
    for (; around && around != &to && !to.Owner().IsBelow(around->Owner()); around = around->ParentTransform())
        up = around->LocalToParent() * up;
    for (const Transform* place = &to; place != around; place = place->ParentTransform())
        down = FullSized(*place) * down;
    return glm::inverse(down) * up;
}

}
