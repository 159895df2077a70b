#pragma once

#include "game/gallery/tags/VelloraGalleryWithTags.h"

namespace Game {

// The page of collections. Pictures of days to come are left out, and the tag for all pictures begins with today's.
class VelloraGalleryCategories : public VelloraGalleryWithTags {
public:
    void PrepareToShow(const VelloraGalleryBase& left) override { TakeOffsetOf(left); }
    void Show() override;

protected:
    std::vector<const Entry*> GetGalleryTagDescription() const override;
    DynamicScrollInfo CreateScrollFillInfo(const Entry& description) override;
    const Entry& GetDefaultDescription() const override;
    DESCRIBE(VelloraGalleryCategories, VelloraGalleryWithTags)
};

// The page of daily pictures, with a tag for each month that has begun, the newest first.
class VelloraGalleryDaily : public VelloraGalleryWithTags {
public:
    void PrepareToShow(const VelloraGalleryBase& left) override { TakeOffsetOf(left); }

protected:
    std::vector<const Entry*> GetGalleryTagDescription() const override;
    DynamicScrollInfo CreateScrollFillInfo(const Entry& description) override;
    const Entry& GetDefaultDescription() const override;
    DESCRIBE(VelloraGalleryDaily, VelloraGalleryWithTags)
};

}
