#pragma once

#include <string>
#include <vector>

#include "engine/animation/Curve.h"
#include "engine/assets/Asset.h"

namespace HalvexTween {

using namespace Engine;

struct TweenCurvesCollectionItem {
    std::string Tag;
    Curve curve = Curve::Line(0, 0, 1, 1);
    bool operator==(const TweenCurvesCollectionItem&) const = default;
    DESCRIBE(TweenCurvesCollectionItem, (), Tag, curve)
};

// The curves that eases name.
class TweenCurvesCollection : public Asset {
public:
    static constexpr const char* ASSET_PATH = "TweenCurvesCollection";
    // Empty when there is no such resource.
    static Ref<TweenCurvesCollection> Instance();

    int Count() const { return static_cast<int>(items.size()); }
    // Throws when there is none at this place, as RemoveAt does.
    const TweenCurvesCollectionItem& operator[](int index) const;
    void Add(TweenCurvesCollectionItem item) { items.push_back(std::move(item)); }
    // False when it wasn't there.
    bool Remove(const TweenCurvesCollectionItem& item);
    void RemoveAt(int index);
    void Clear() { items.clear(); }
    // The first with this tag; null when there is none.
    const TweenCurvesCollectionItem* FindItem(const std::string& tag) const;

private:
    std::vector<TweenCurvesCollectionItem> items;
    DESCRIBE(TweenCurvesCollection, Asset, items)
};

}
