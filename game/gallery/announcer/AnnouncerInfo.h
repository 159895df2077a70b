#pragma once

#include "engine/assets/Asset.h"
#include "game/gallery/news/AvailabilityChecker.h"

namespace Game {

enum class AnnouncerItemType { None = 0, EditorChoice = 1, Daily = 2, ArtOfTheWeek = 3, CrossPromoIngame = 5 };
DESCRIBE_ENUM(AnnouncerItemType, None, EditorChoice, Daily, ArtOfTheWeek, CrossPromoIngame)

// One card of the announcers. The word "LINE" in its texts ends a line.
struct AnnouncerInfo {
    AnnouncerItemType type{};
    bool hasTwoHeaders = false;
    std::string firstHeaderText, secondHeaderText, descriptionText;
    std::string finishedText; // in place of the description once the picture is finished, unless it's empty
    std::shared_ptr<AvailabilityCheckerBase> availabilityChecker; // without one it is always there
    DESCRIBE(AnnouncerInfo, (), type, hasTwoHeaders, firstHeaderText, secondHeaderText, descriptionText, finishedText,
        availabilityChecker)
};

class AnnouncersScriptable : public Engine::Asset {
public:
    const std::vector<AnnouncerInfo>& Announcers() const { return announcers; }
    std::vector<AnnouncerInfo> AvailableAnnouncers() const {
        std::vector<AnnouncerInfo> available;
        for (const AnnouncerInfo& info : announcers)
            if (!info.availabilityChecker || info.availabilityChecker->IsAvailable()) available.push_back(info);
        return available;
    }

private:
    std::vector<AnnouncerInfo> announcers; // in the order of the cards
    DESCRIBE(AnnouncersScriptable, Engine::Asset, announcers)
};

}
