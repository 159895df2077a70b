#pragma once

#include "framework/general/pool/ObjectPool.h"
#include "game/spare/GalleryBuilders.h"

namespace Game {

// Keeps the elements that have left a page for those that come next, each type in a pool of its own.
class DynamicScrollPoolHelper : public Engine::Component {
public:
    // Types that are known already keep their pools.
    void Init(const std::vector<GalleryElementInfo>& elementInfos);
    // Empty for an unknown type.
    Engine::Ref<GalleryElement> GetElementFromPool(int elementType);
    // An element of an unknown type is destroyed.
    void ReturnToPool(GalleryElement& element);

private:
    std::map<int, Engine::Ref<Modules::General::ObjectPool>> pools;
    DESCRIBE(DynamicScrollPoolHelper, Engine::Component)
};

}
