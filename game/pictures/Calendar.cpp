#include "game/pictures/Calendar.h"

#include <algorithm>

#include "engine/core/Log.h"

namespace Game {

using Engine::DateTime;

DESCRIBED(CalendarSettings)
DESCRIBED(CalendarSettings::Turns)
DESCRIBED(CalendarSettings::Feast)

// A year, so that no month's name comes twice.
static constexpr int MonthsToLookBack = 11;

// The first day of a month some months later.
static DateTime MonthsLater(DateTime date, int months) {
    int month = date.Year() * 12 + date.Month() - 1 + months;
    return {month / 12, month % 12 + 1, 1};
}

// The first Sunday after the full moon that follows the beginning of spring.
static DateTime EasterOf(int year) {
    int century = year / 100, moon = year % 19;
    int phase = (century - century / 4 - (8 * century + 13) / 25 + 19 * moon + 15) % 30;
    int fullMoon = phase - phase / 28 * (1 - phase / 28 * (29 / (phase + 1)) * ((21 - moon) / 11));
    int weekday = (year + year / 4 + fullMoon + 2 - century + century / 4) % 7;
    return DateTime(year, 3, 28).AddDays(fullMoon - weekday);
}

// The calendar begins with a Monday.
static bool IsSunday(DateTime day) { return day.Ticks() / Engine::TimeSpan::TicksPerDay % 7 == 6; }

bool CalendarSettings::Feast::IsOn(DateTime day) const {
    if (day < since) return false;
    return date == "Easter" ? day == EasterOf(day.Year()) : day.ToText().substr(5, 5) == date;
}

bool CalendarSettings::Feast::HasDate() const {
    return date == "Easter" || (date.size() == 5 && DateTime::FromText("2024-" + date));
}

Calendar::Calendar(
    Engine::Ref<CalendarSettings> settings, Pictures pictures, Engine::Ref<GalleryTag> dailyTag, DateTime cameOn)
    : settings(settings), pictures(std::move(pictures)), dailyTag(dailyTag), cameOn(cameOn) {
    auto check = [this](const std::string& picture) {
        if (!this->pictures.contains(picture))
            Engine::Log::Warning("The calendar knows no picture '" + picture + "'; another one takes its days.");
    };
    for (const auto& group : settings->AllTurns())
        for (const auto& picture : group.pictures) {
            check(picture);
            row.push_back({&group, picture});
        }
    for (const auto& feast : settings->Feasts()) {
        check(feast.picture);
        if (!feast.HasDate())
            Engine::Log::Warning("The calendar knows no day '" + feast.date + "' for " + feast.picture + ".");
    }
}

std::vector<GalleryTagDescription> Calendar::NewMonths() {
    std::vector<GalleryTagDescription> months;
    if (row.empty()) return months;
    DateTime today = DateTime::Today(), first = MonthsLater(today, -MonthsToLookBack);
    if (cameOn >= settings->FreshStart()) first = std::max(first, MonthsLater(settings->FreshStart(), 0));
    // Last month is there in any case, so that a new player has something to look back to.
    if (day == DateTime::Maximum()) day = std::min(MonthsLater(row.front().group->since, 0), MonthsLater(today, -1));
    while (day < first) Next();
    while (day <= MonthsLater(today, 1)) months.push_back(MakeMonth());
    return months;
}

const Artwork& Calendar::Next() {
    DateTime date = std::exchange(day, day.AddDays(1));
    std::string name;
    for (const auto& feast : settings->Feasts())
        if (feast.IsOn(date)) name = feast.picture;
    if (name.empty()) {
        auto find = [&](bool isForSundays) {
            return std::find_if(row.begin(), row.end(), [&](const Waiting& each) {
                return each.group->IsOn(date) && each.group->isForSundays == isForSundays;
            });
        };
        auto next = IsSunday(date) ? find(true) : row.end();
        if (next == row.end()) next = find(false);
        if (next == row.end()) next = row.begin(); // a day before the first group's
        name = next->picture;
        std::rotate(next, next + 1, row.end());
    }
    auto found = pictures.find(name);
    return *(found == pictures.end() ? pictures.begin() : found)->second; // a damaged one doesn't move the others
}

GalleryTagDescription Calendar::MakeMonth() {
    int number = day.Month();
    const std::string& month = MonthNames[number];
    std::string name = month + std::to_string(day.Year());
    auto tag = Engine::Make<GalleryTag>();
    tag->SetName("Tag_" + name);
    auto matcher = Engine::Make<GalleryMatcher>();
    matcher->anyOf = {tag};
    auto collection = Engine::Make<ArtworkCollection>();
    collection->SetName(name);
    collection->AddTag(tag);
    collection->AddTag(dailyTag);
    std::vector<std::shared_ptr<Artwork>> artworks;
    while (day.Month() == number) {
        CalendarData date(day);
        artworks.push_back(std::make_shared<Artwork>(Next()));
        artworks.back()->AddValue(std::make_shared<CalendarData>(date));
    }
    collection->SetArtworks(std::move(artworks));
    return {month, collection, matcher, CollectionType::Daily, {}};
}

}
