#include "legacy/tweens/TweenCurvesCollection.h"

#include <algorithm>

#include "engine/assets/Resources.h"
#include "engine/core/Errors.h"

namespace HalvexTween {

DESCRIBED(TweenCurvesCollectionItem)
DESCRIBED(TweenCurvesCollection)

Ref<TweenCurvesCollection> TweenCurvesCollection::Instance() {
    static Ref<TweenCurvesCollection> instance;
    if (!instance && Resources::Has(ASSET_PATH)) instance = Resources::Load<TweenCurvesCollection>(ASSET_PATH);
    return instance;
}

const TweenCurvesCollectionItem& TweenCurvesCollection::operator[](int index) const {
    if (index < 0 || index >= Count()) throw ArgumentOutOfRangeError("index");
    return items[index];
}

bool TweenCurvesCollection::Remove(const TweenCurvesCollectionItem& item) {
    auto found = std::find(items.begin(), items.end(), item);
    if (found == items.end()) return false;
    items.erase(found);
    return true;
}

void TweenCurvesCollection::RemoveAt(int index) {
    if (index < 0 || index >= Count()) throw ArgumentOutOfRangeError("index");
    items.erase(items.begin() + index);
}

const TweenCurvesCollectionItem* TweenCurvesCollection::FindItem(const std::string& tag) const {
    auto found = std::find_if(items.begin(), items.end(), [&](const auto& item) { return item.Tag == tag; });
    return found == items.end() ? nullptr : &*found;
}

}
