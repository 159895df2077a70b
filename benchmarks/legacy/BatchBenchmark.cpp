#include "benchmarks/Compare.h"
#include "engine/scene/Scene.h"
#include "legacy/textures/tmBatchObject.h"
#include "legacy/textures/tmSettings.h"
#include "legacy/toolkit/brimSprite.h"

using namespace Engine;

namespace {

using namespace Modules::Legacy;

Ref<SceneObject> Sprites(int count, bool isBatched) {
    tmSettings::Instance()->batching = isBatched;
    auto sprites = brimSpriteCollectionData::FromTexture(Make<Texture>(8, 8), {{"dot", {0, 0, 8, 8}}});
    auto root = SceneObject::Create("root");
    for (int i = 0; i < count; i++) {
        auto object = SceneObject::Create("x", root);
        object->AddComponent<tmBatchObject>();
        object->AddComponent<brimSprite>()->SetSprite(sprites, 0);
    }
    return root;
}

void ShowAndHide(bool isBatched) {
    auto root = Sprites(8000, isBatched);
    Scene::Step(0.01f);
    root->SetActive(false);
    Scene::Step(0.01f);
    DestroyNow(root);
}

// Nothing changes: a batch only has to see that.
void Rest(bool isBatched) {
    auto root = Sprites(300, isBatched);
    for (int frame = 0; frame < 2000; frame++) Scene::Step(0.01f);
    DestroyNow(root);
}

const Comparison resting(
    "300 resting sprites in a batch against 300 that draw themselves", 1.9, [] { Scene::Clear(); }, [] { Rest(true); },
    [] { Rest(false); });

const Comparison batched(
    "8,000 sprites in a batch against 8,000 that draw themselves", 3, [] { Scene::Clear(); }, [] { ShowAndHide(true); },
    [] { ShowAndHide(false); });

}
