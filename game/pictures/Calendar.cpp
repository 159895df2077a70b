#include "game/pictures/Calendar.h"

#include <algorithm>

namespace Game {

using Engine::DateTime;

// A year, so that no month's name comes twice.
static constexpr int MonthsToLookBack = 11;
// The day on which the first picture had its turn.
static const DateTime Beginning(2026, 12, 4);

// The first day of a month some months later.
static DateTime MonthsLater(DateTime date, int months) {
    int month = date.Year() * 12 + date.Month() - 1 + months;
    return {month / 12, month % 12 + 1, 1};
}

std::vector<GalleryTagDescription> Calendar::NewMonths() {
    std::vector<GalleryTagDescription> months;
    if (turns.empty()) return months;
    DateTime today = DateTime::Today();
    // Last month is there in any case, so every picture has had a day.
    DateTime oldest = std::min(MonthsLater(Beginning, -1), MonthsLater(today, -1));
    for (next = std::max({next, oldest, MonthsLater(today, -MonthsToLookBack)}); next <= MonthsLater(today, 1);
         next = MonthsLater(next, 1))
        months.push_back(MakeMonth(next));
    return months;
}

GalleryTagDescription Calendar::MakeMonth(DateTime first) const {
    const std::string& month = MonthNames[first.Month()];
    std::string name = month + std::to_string(first.Year());
    auto tag = Engine::Make<GalleryTag>();
    tag->SetName("Tag_" + name);
    auto matcher = Engine::Make<GalleryMatcher>();
    matcher->SetAnyOf({{tag}});
    auto collection = Engine::Make<ArtworkCollection>();
    collection->SetName(name);
    collection->AddTag(tag);
    collection->AddTag(dailyTag);
    std::vector<std::shared_ptr<Artwork>> artworks;
    int count = static_cast<int>(turns.size());
    for (DateTime day = first; day.Month() == first.Month(); day = day.AddDays(1)) {
        int turn = (day - Beginning).Days() % count;
        auto artwork = std::make_shared<Artwork>(*turns[(turn + count) % count]);
        artwork->AddValue(std::make_shared<CalendarData>(day));
        artworks.push_back(std::move(artwork));
    }
    collection->SetArtworks(std::move(artworks));
    return {month, collection, matcher, CollectionType::Daily, {}};
}

}
