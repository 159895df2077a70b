#include "game/spare/GalleryBuilders.h"

#include "engine/device/Application.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Scene.h"

namespace Game {

DESCRIBED(GalleryBase)
DESCRIBED(GalleryFillerBase)
DESCRIBED(GalleryFillerEngineUI)
DESCRIBED(TamselGalleryHeader)
DESCRIBED(TamselGalleryFooter)

void GalleryBase::OnAwake() {
    if (!autoInitialize) return;
    for (const auto& collection : collections)
        for (const auto& artwork : collection->Artworks()) elements.push_back({artwork, collection->Tags()});
}

void GalleryFillerBase::SetMatcher(Engine::Ref<GalleryMatcher> value) {
    matcher = value;
    FillFromGallery();
}

void GalleryFillerBase::FillFromGallery() {
    for (Engine::SceneObject* parent = &Owner(); parent; parent = parent->Parent())
        if (auto gallery = parent->GetComponent<GalleryBase>()) return Fill(gallery->Elements());
}

void GalleryFillerBase::Fill(const std::vector<GalleryArtwork>& artworks) {
    ClearPrefabs();
    for (const GalleryArtwork& artwork : artworks)
        if (!matcher || matcher->Match(artwork.tags)) SpawnPrefabForElement(artwork);
}

void GalleryFillerEngineUI::ClearPrefabs() {
    for (const auto& element : std::exchange(spawnedElements, {}))
        if (element) Engine::Destroy(&element->Owner());
}

void GalleryFillerEngineUI::SpawnPrefabForElement(const GalleryArtwork& artwork) {
    auto element = Engine::Instantiate(*elementPrefab, &Owner())->GetComponent<GalleryElement>();
    element->SetArtwork(artwork);
    spawnedElements.push_back(element);
}

void TamselGalleryHeader::OnEnable() { Listen(button->OnClick, &TamselGalleryHeader::OpenStore); }

void TamselGalleryHeader::OpenStore() { Engine::Application::OpenAddress(storeAddress); }

}
