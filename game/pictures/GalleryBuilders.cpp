#include "game/pictures/GalleryBuilders.h"

#include "engine/device/Application.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Scene.h"

namespace Game {

DESCRIBED(GalleryBase)
DESCRIBED(GalleryFillerEngineUI)
DESCRIBED(TamselGalleryHeader)
DESCRIBED(TamselGalleryFooter)

void GalleryBase::OnAwake() {
    if (!autoInitialize) return;
    for (const auto& collection : collections)
        for (const auto& artwork : collection->Artworks()) elements.push_back({artwork, collection->Tags()});
}

void GalleryFillerEngineUI::SetMatcher(Engine::Ref<GalleryMatcher> value) {
    matcher = value;
    FillFromGallery();
}

void GalleryFillerEngineUI::FillFromGallery() {
    for (Engine::SceneObject* parent = &Owner(); parent; parent = parent->Parent())
        if (auto gallery = parent->GetComponent<GalleryBase>()) return Fill(gallery->Elements());
}

void GalleryFillerEngineUI::Fill(const std::vector<GalleryArtwork>& artworks) {
    for (const auto& element : std::exchange(spawnedElements, {})) Engine::Destroy(element);
    for (const GalleryArtwork& artwork : artworks) {
        if (matcher && !matcher->Match(artwork.tags)) continue;
        auto element = Engine::Instantiate(*elementPrefab, &Owner());
        if (auto cell = element->GetComponent<IGalleryElement>()) cell->UpdateElement(artwork);
        spawnedElements.push_back(element);
    }
}

void TamselGalleryHeader::OnEnable() { Listen(button->OnClick, &TamselGalleryHeader::OpenStore); }

void TamselGalleryHeader::OpenStore() { Engine::Application::OpenAddress(storeAddress); }

}
