#include "game/spare/DynamicScrollPoolHelper.h"

#include "engine/scene/Scene.h"
#include "framework/general/pool/PoolManager.h"
#include "ui/registry/ContentStorage.h"

namespace Game {

using Engine::Ref;

DESCRIBED(DynamicScrollPoolHelper)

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
