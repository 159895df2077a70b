// Three models of persons play a month of evenings, one after another. HOUR=1 tells what each evening brought.
#include <algorithm>
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <map>
#include <set>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/device/Analytics.h"
#include "game/app/Program.h"
#include "game/player/achievements/AchievementsManager.h"
#include "game/player/statistics/GameStatistics.h"
#include "tests/engine/device/TemporaryFolder.h"
#include "tests/game/app/Person.h"

using namespace Game;

namespace {

constexpr int Days = 31, NoLimit = 1000;
const Engine::DateTime Monday(2027, 1, 4, 0, 0, 0, 0, Engine::DateTimeKind::Utc);

struct Evening {
    int pictures = 0, rewards = 0, hintOffers = 0, timeOffers = 0;
    float minutes = 0;   // until the last piece
    unsigned popups = 0; // a bit for each type
    bool hasLearntAll = false;
};

struct Guest {
    std::string name;
    float minutes;                     // that he has on an evening
    int pictures;                      // that he wants to play then; on the first one he looks around
    std::set<int> weekdays;            // on which he comes, from Monday
    std::map<int, Evening> evenings{}; // by day
    std::unique_ptr<TemporaryFolder> folder = std::make_unique<TemporaryFolder>();

    int Sum(int Evening::*value, int from = 0, int to = Days) const {
        int sum = 0;
        for (const auto& [day, evening] : evenings)
            if (day >= from && day < to) sum += evening.*value;
        return sum;
    }
    int LongestWithoutReward() const {
        int longest = 0, now = 0;
        for (const auto& [day, evening] : evenings) longest = std::max(longest, now = evening.rewards ? 0 : now + 1);
        return longest;
    }
    int Full() const {
        return static_cast<int>(std::count_if(
            evenings.begin(), evenings.end(), [](const auto& evening) { return evening.second.minutes >= 15; }));
    }
};

// An exception ends the process, which would go on with the test otherwise.
Evening Play(const Guest& guest, int day) noexcept {
    Engine::Application::SetDataFolder(guest.folder->Path());
    Engine::Preferences::Reload();
    Person person(Person::Hand::Places);
    person.SetDay(Monday.AddDays(day));
    if (!Program::Start({.isOffscreen = true, .screenSize = {1080, 1920}, .scale = 0.1f})) return {};
    Engine::Analytics::SetEnabled(true);
    person.PlayUntil(guest.minutes, day > 0 ? guest.pictures : NoLimit);
    if (std::getenv("HOUR")) {
        std::string line = fmt::format("progress {} {}:", guest.name, day + 1);
        for (const auto& data : AchievementsManager::Instance()->AchievementDatas())
            line += fmt::format(" {}={}", data->CachedAchievement().id, data->CurrentProgress());
        std::cout << line + "\n";
    }
    Evening evening{person.pictures, person.rewards, person.offers["offer_count"], person.offers["offer_time"],
        person.lastPieceMinute, person.popups, !GameStats().IsTutorialActive()};
    person.Leave();
    return evening;
}

// The program starts anew each evening, so each one has a process of its own. Those who come on the same day play at
// the same time.
void Play(std::vector<Guest>& guests, int day) {
    std::map<Guest*, int> playing;
    std::cout.flush();
    std::fflush(nullptr);
    for (Guest& guest : guests) {
        if (!guest.weekdays.contains(day % 7)) continue;
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        if (fork() == 0) {
            Evening evening = Play(guest, day);
            bool isTold = write(ends[1], &evening, sizeof evening) == sizeof evening;
            std::cout.flush();
            std::fflush(nullptr);
            std::_Exit(!isTold);
        }
        close(ends[1]);
        playing[&guest] = ends[0];
    }
    for (auto [guest, end] : playing) {
        Evening& evening = guest->evenings[day];
        EXPECT_EQ(read(end, &evening, sizeof evening), ssize_t(sizeof evening)) << guest->name << ", day " << day;
        close(end);
        if (std::getenv("HOUR"))
            fmt::print("{} {:2}: {:4.1f} min, {} pictures, {} rewards, {} + {} offers\n", guest->name, day + 1,
                evening.minutes, evening.pictures, evening.rewards, evening.hintOffers, evening.timeOffers);
    }
    while (wait(nullptr) > 0) {}
}

// They answer what somebody does or what goes wrong, whatever he plays.
const std::set<std::string> Answers{
    "None", "NoInternet", "NoVideo", "Loading", "GdprRequestError", "RateUs", "PreviewArtwork"};

}

TEST(MonthTest, IsFullOfPicturesAndRewards) {
#ifdef __SANITIZE_ADDRESS__
    GTEST_SKIP() << "It takes minutes there, and the first hour runs the same code.";
#endif
    const std::set<int> daily{0, 1, 2, 3, 4, 5, 6};
    std::vector<Guest> guests;
    guests.push_back({"plays everything", 30, NoLimit, daily});
    guests.push_back({"plays today's picture", 15, 1, daily});
    guests.push_back({"comes twice a week", 30, NoLimit, {0, 3}});
    for (int day = 0; day < Days; day++) Play(guests, day);

    int hintOffers = 0, timeOffers = 0;
    unsigned popups = 0;
    for (const Guest& guest : guests) {
        int longest = guest.LongestWithoutReward(), ofHints = guest.Sum(&Evening::hintOffers),
            ofTime = guest.Sum(&Evening::timeOffers);
        fmt::print("{:22} pictures a week:", guest.name);
        for (int day = 0; day < 28; day += 7) fmt::print(" {:2}", guest.Sum(&Evening::pictures, day, day + 7));
        fmt::print("; evenings without a reward: {:2} in a row; video offers: {:2}; a quarter of an hour to play: {:2} "
                   "of {} evenings\n",
            longest, ofHints + ofTime, guest.Full(), guest.evenings.size());
        for (const auto& [day, evening] : guest.evenings)
            EXPECT_GT(evening.pictures, 0) << guest.name << " finds nothing new on day " << day + 1;
        EXPECT_LE(longest, 4) << guest.name;
        EXPECT_LE(ofHints + ofTime, 31) << guest.name;
        EXPECT_TRUE(guest.evenings.rbegin()->second.hasLearntAll) << guest.name << " still misses a lesson";
        for (const auto& [day, evening] : guest.evenings) popups |= evening.popups;
        hintOffers += ofHints;
        timeOffers += ofTime;
    }
    // Whatever the game has to say and to offer comes to somebody, with the pictures that ship.
    for (const auto& [name, number] : Engine::TypeOf<GuiPopupType>().Values())
        EXPECT_TRUE(Answers.contains(name) || popups >> number & 1) << name << " never comes";
    EXPECT_GT(hintOffers, 0);
    EXPECT_GT(timeOffers, 0);
}
