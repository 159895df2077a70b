#include "game/spare/GalleryBuilders.h"

#include <algorithm>

#include "engine/device/Application.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Scene.h"
#include "framework/general/pool/PoolManager.h"
#include "ui/registry/ContentStorage.h"

namespace Game {

using Engine::Ref;

DESCRIBED(GalleryElement)
DESCRIBED(GalleryPicture)
DESCRIBED(WireframeData)
DESCRIBED(ArtworkUnlockCondition)
DESCRIBED(ArtworkUnlockConditionCompleted)
DESCRIBED(ArtworkUnlockConditionAchievement)
DESCRIBED(GalleryBase)
DESCRIBED(GalleryFillerBase)
DESCRIBED(GalleryFillerEngineUI)
DESCRIBED(TamselGalleryHeader)
DESCRIBED(TamselGalleryFooter)
DESCRIBED(DynamicScrollPoolHelper)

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

void TamselGalleryHeader::OpenStore() { Engine::Application::OpenAddress(storeAddress); }

bool IsCategoryCollectionCollection(const GalleryTagContainer& tags) {
    const auto& entries = GalleryManager::Instance()->GalleryDescriptions();
    return std::any_of(entries.begin(), entries.end(), [&](const GalleryTagDescription& entry) {
        return entry.collectionType == CollectionType::Category && entry.artworkCollection &&
            entry.artworkCollection->Tags().Tags() == tags.Tags();
    });
}

bool ArtworkUnlockConditionCompleted::IsUnlocked() const {
    auto artwork = artworkCollection ? artworkCollection->GetArtwork(artworkName) : nullptr;
    auto state = artwork ? artwork->GetValue<SerializedStateData>() : nullptr;
    return state && state->isCompleted;
}

int HashOf(const DynamicScrollInfo& info) {
    auto hash = [](const GalleryArtwork& picture) { return static_cast<unsigned>(picture.artwork->Hash()); };
    const auto& pictures = info.descriptions;
    return pictures.empty() ? 0 : static_cast<int>(hash(pictures.front()) + hash(pictures.back()));
}

void GalleryElement::SetArtwork(GalleryArtwork artwork, Description description) {
    cachedArtwork = std::move(artwork);
    currentDescription = std::move(description);
    UpdateElement(cachedArtwork);
}

void GalleryElement::Show(const Engine::Action& whenShown) {
    if (whenShown) whenShown();
}

void GalleryPicture::UpdateElement(const GalleryArtwork& artwork) {
    GetComponent<PreviewButtonNew>()->SetArtwork(artwork);
}

void GalleryPicture::OnReturnToPool() {
    StopAllRoutines();
    for (const auto& preview : Owner().GetComponentsBelow<PreviewPuzzle>(true)) preview->Clear();
}

void GalleryPicture::ShowInCamera() {
    if (IsActiveAndEnabled()) StartRoutine(RemoveNew());
}

Engine::Routine GalleryPicture::RemoveNew() {
    co_await Engine::Seconds(timeForRemoveNew);
    if (!ShownArtwork().artwork) co_return;
    Artwork& artwork = *ShownArtwork().artwork;
    if (GalleryManager::IsNew(artwork) && GalleryManager::Instance()->MarkShown(artwork)) OnNewArtworkShown(artwork);
}

void DynamicScrollPoolHelper::Init(const std::vector<GalleryElementInfo>& elementInfos) {
    for (const GalleryElementInfo& info : elementInfos) {
        if (pools.contains(info.elementType)) continue;
        if (auto prefab = ContentStorage::Instance()->PrefabByType(info.prefabType))
            pools[info.elementType] = Modules::General::Obsolete::PoolManager::Instance()->PoolForObject(prefab);
    }
}

Ref<GalleryElement> DynamicScrollPoolHelper::GetElementFromPool(int elementType) {
    auto pool = pools.find(elementType);
    auto object = pool == pools.end() ? Ref<Engine::SceneObject>() : pool->second->Pop();
    return object ? object->GetComponent<GalleryElement>() : Ref<GalleryElement>();
}

void DynamicScrollPoolHelper::ReturnToPool(GalleryElement& element) {
    auto pool = pools.find(element.ElementType());
    if (pool == pools.end())
        Engine::Destroy(&element.Owner());
    else
        pool->second->Push(&element.Owner());
}

}
