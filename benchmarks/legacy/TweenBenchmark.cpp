#include "benchmarks/Compare.h"
#include "engine/scene/Scene.h"
#include "legacy/tweens/Actions.h"

using namespace Engine;

namespace {

void MakeAndDestroy(bool isTweened) {
    auto root = SceneObject::Create("root");
    for (int i = 0; i < 10000; i++) {
        auto target = SceneObject::Create("x", root)->AddComponent<HalvexTween::TweenTarget>();
        if (isTweened) target->RunTween(HalvexTween::PositionTo({1, 0, 0}, 1));
    }
    DestroyNow(root);
    Scene::Step(0.01f);
}

const Comparison tweened(
    "10,000 objects that go while they move against 10,000 that rest", 3, [] { Scene::Clear(); },
    [] { MakeAndDestroy(true); }, [] { MakeAndDestroy(false); });

}
