// What the catalogue makes of the pictures' files, the days and the player's records.
#include "game/gallery/screen/PreviewArtwork.h"
#include "tests/game/GameTest.h"

using namespace Game;
using namespace Engine;

namespace {

struct CatalogueTest : GameTest {
    CatalogueTest() {
        DateTime::SetClock([this] { return now; });
        Begin();
    }
    ~CatalogueTest() override { DateTime::SetClock({}); }

    static void Begin() {
        AchievementsManager::Instance()->Initialize();
        GalleryManager::Instance()->Initialize();
    }
    static int Progress(const std::string& achievement) {
        for (const auto& data : AchievementsManager::Instance()->AchievementDatas())
            if (data->CachedAchievement().id == achievement) return data->CurrentProgress();
        return -1;
    }
    static std::shared_ptr<GameplayData> DataOf(const GalleryArtwork& picture) {
        return std::make_shared<GameplayData>(GameplayData{picture, picture.GetValue<SerializedStateData>()});
    }
    // Opens a picture and leaves it by its result, which comes at once when all pieces lie.
    static void Open(const GalleryArtwork& picture, bool isFinishedNow) {
        GuiScreenManager::Instance()->DestroyLoaderScreen();
        GameController::Instance()->Initialize(
            DataOf(picture), [] { GuiScreenManager::Instance()->Show(GuiScreenType::VellorGameplay); });
        Step(20);
        if (isFinishedNow) GameController::Instance()->ShowDebugResult();
        auto isOver = [] {
            return GuiScreenManager::Instance()->ActiveScreen()->ScreenType() == GuiScreenType::VellorResult;
        };
        for (int i = 0; i < 300 && !isOver(); i++) Step();
        EXPECT_TRUE(isOver());
        GuiScreenManager::Instance()->Hide();
        Step(20);
    }

    DateTime now{2026, 12, 24, 10, 0, 0, 0, DateTimeKind::Utc};
};

}

TEST_F(CatalogueTest, APictureIsFinishedOnceHoweverItWasOpened) {
    now = DateTime(2026, 12, 23, 10, 0, 0, 0, DateTimeKind::Utc); // one of the gallery's own
    GalleryArtwork today = *GalleryManager::Instance()->CurrentDayArtwork();
    std::string category;
    for (const auto& picture : *GalleryManager::Instance()->GetArtworksByType(CollectionType::Category))
        if (picture == today) category = "CompleteArtworksOfCategory" + picture.tags.CollectionId();
    ASSERT_NE(today.tags.CollectionId(), category);
    auto expectOne = [&] {
        EXPECT_EQ(Progress(category), 1);
        EXPECT_EQ(Progress("Pictures"), 1);
        EXPECT_EQ(Progress("PictureOfDay"), 1);
        EXPECT_EQ(GameStats().CompletedArtworks(), 1);
    };
    Open(today, true);
    expectOne();
    Open(today, false); // looked at only
    now = now.AddDays(1);
    Open(today, false);
    expectOne();

    // Played again, it begins with nothing, and stays finished once.
    auto record = today.GetValue<SerializedStateData>();
    record->History = {1, 2, 3};
    record->BeginAgain();
    EXPECT_TRUE(record->History.empty());
    EXPECT_FALSE(record->isCompleted);
    Open(today, true);
    EXPECT_EQ(Progress(category), 1);
    EXPECT_EQ(GameStats().CompletedArtworks(), 2);

    // The achievements follow the records, whatever was lost of them.
    for (const auto& data : AchievementsManager::Instance()->AchievementDatas()) data->SetCurrentProgress(0);
    Begin();
    EXPECT_EQ(Progress(category), 1);
}

TEST_F(CatalogueTest, EveryDayHasItsPictureForEver) {
    auto gallery = GalleryManager::Instance();
    for (DateTime day : {DateTime(2024, 2, 29), DateTime(2026, 12, 4), DateTime(2028, 2, 1), DateTime(2061, 7, 31)}) {
        now = DateTime(day.Year(), day.Month(), day.Day(), 10, 0, 0, 0, DateTimeKind::Utc);
        Begin();
        auto today = gallery->CurrentDayArtwork();
        ASSERT_TRUE(today);
        EXPECT_EQ(today->GetValue<CalendarData>()->CompareDates(now), 0) << day.ToText();
        EXPECT_EQ(gallery->CurrentDayArtwork()->artwork, today->artwork);
        // Looking back takes no more than a year.
        EXPECT_LE(gallery->GetArtworksByType(CollectionType::Daily)->size(), 366u);
    }
}

// More pictures are added in Settings/Calendar.json, as the README says.
TEST_F(CatalogueTest, WhoeverPlaysTodaysPictureMeetsNoneThatHeHasFinished) {
    auto gallery = GalleryManager::Instance();
    const DateTime monday(2027, 1, 4), firstAgain(2027, 6, 1);
    constexpr int daysBetween = 60, largest = 261; // pieces that somebody new can place on a working day
    std::vector<std::string> days;
    std::map<std::string, DateTime> last;
    for (now = DateTime(2026, 12, 1, 10, 0, 0, 0, DateTimeKind::Utc); now < DateTime(2029, 1, 1);
         now = now.AddDays(1)) {
        gallery->UpdateDictionary(); // as the gallery's screen does
        auto picture = gallery->CurrentDayArtwork();
        const std::string& name = picture->artwork->Name();
        DateTime today = now.Date();
        if (auto before = last.find(name); before != last.end() && today > DateTime(2026, 12, 29)) {
            EXPECT_GT((today - before->second).Days(), daysBetween) << name << " on " << today.ToText();
            EXPECT_FALSE(before->second >= monday && today < firstAgain) << name << " again on " << today.ToText();
        }
        last[name] = today;
        bool isSunday = (today - monday).Days() % 7 == 6;
        if (today < monday) continue;
        EXPECT_TRUE(isSunday || picture->GetValue<StateData>()->polygonsCount <= largest) << name;
        days.push_back(name);
    }
    for (const auto& entry : gallery->GalleryDescriptions()) {
        if (entry.collectionType != CollectionType::None) continue;
        for (const auto& picture : entry.artworkCollection->Artworks())
            EXPECT_TRUE(last.contains(picture->Name())) << picture->Name() << " has no day in the calendar";
    }

    // Whoever finishes one more each day, of the gallery and then of the days he has missed, finds a new one every week
    // of his first six, whenever he begins.
    std::vector<std::string> others;
    for (const auto& picture : *gallery->GetArtworksByType(CollectionType::AllCategories))
        others.push_back(picture.artwork->Name());
    for (std::size_t begin = 0; begin < 366; begin++) {
        std::set<std::string> finished;
        int daysWithout = 0;
        for (std::size_t day = begin; day < begin + 42; day++) {
            daysWithout = finished.insert(days[day]).second ? 0 : daysWithout + 1;
            EXPECT_LT(daysWithout, 7) << "from day " << begin << " on, on day " << day;
            auto isLeft = [&](const std::string& name) { return !finished.contains(name); };
            auto other = std::find_if(others.begin(), others.end(), isLeft);
            auto missed = std::find_if(days.rend() - static_cast<std::ptrdiff_t>(day), days.rend(), isLeft);
            if (other != others.end())
                finished.insert(*other);
            else if (missed != days.rend())
                finished.insert(*missed);
        }
    }
}

TEST_F(CatalogueTest, APictureIsNewOnItsDayOnly) {
    auto gallery = GalleryManager::Instance();
    now = DateTime(2026, 12, 23, 10, 0, 0, 0, DateTimeKind::Utc); // one of the gallery's own, which nobody looks at
    gallery->CheckNewArtworks();
    auto picture = gallery->CurrentDayArtwork()->artwork;
    EXPECT_TRUE(GalleryManager::IsNew(*picture));
    auto expectNothingNewElsewhere = [&] { // where it has hung all the while
        for (const auto& other : *gallery->GetArtworksByType(CollectionType::Category))
            EXPECT_FALSE(GalleryManager::IsNew(*other.artwork)) << other.artwork->Name();
        EXPECT_EQ(gallery->NewCategoriesIds().size(), 1u);
    };
    expectNothingNewElsewhere();
    now = now.AddDays(1);
    gallery->CheckNewArtworks();
    EXPECT_TRUE(GalleryManager::IsNew(*gallery->CurrentDayArtwork()->artwork));
    expectNothingNewElsewhere();
}

TEST_F(CatalogueTest, ADamagedPictureIsMissedAlone) {
    auto whole = Application::AssetsFolder(), damaged = folder.Path() / "assets";
    std::filesystem::copy(whole, damaged, std::filesystem::copy_options::recursive);
    auto fox = damaged / "Resources/Pictures/Animals/Fox.mesh", owl = damaged / "Resources/Pictures/Animals/Owl.mesh";
    std::string text = Files::ReadText(fox);
    std::filesystem::remove(fox);
    std::filesystem::remove(owl);
    Files::WriteSafely(fox, text.substr(0, text.size() / 2));
    Scene::Clear();
    Application::SetAssetsFolder(damaged);
    Template::LoadScene("Scenes/Stage");
    Begin();
    std::set<std::string> names;
    for (const auto& picture : *GalleryManager::Instance()->GetArtworksByType(CollectionType::Popular))
        names.insert(picture.artwork->Name());
    EXPECT_FALSE(names.contains("Fox"));
    EXPECT_FALSE(names.contains("Owl"));
    EXPECT_TRUE(names.contains("Deer"));
    Application::SetAssetsFolder(whole);
}

// It may hang in two collections whose names have two words, or have only its day.
TEST_F(CatalogueTest, APictureCountsOnceWhereverItHangs) {
    auto gallery = GalleryManager::Instance();
    std::vector<Ref<ArtworkCollection>> collections;
    for (const auto& entry : gallery->GalleryDescriptions())
        if (entry.collectionType == CollectionType::Category) collections.push_back(entry.artworkCollection);
    auto add = [](ArtworkCollection& collection, std::shared_ptr<Artwork> picture) {
        auto pictures = collection.Artworks();
        pictures.push_back(picture);
        collection.SetArtworks(pictures);
    };
    auto picture = collections[0]->Artworks().front();
    std::string id = collections[0]->Tags().CollectionId();
    collections[0]->Tags().Tags().front()->SetName("Tag_" + id.substr(0, 3) + " " + id.substr(3));
    add(*collections[1], picture);
    SerializedStateData::Create(*picture)->lastCompletionDate = now;
    gallery->CheckCategoriesAchievement();
    EXPECT_EQ(Progress("CompleteArtworksOfCategory" + id), 1);
    EXPECT_EQ(Progress("Pictures"), 1);
    EXPECT_EQ(GameStats().CompletedArtworks(), 1);

    MakeSample({0, 0, 0});
    add(*gallery->FirstEntry(CollectionType::Daily)->artworkCollection, sample.artwork);
    sampleRecord->lastCompletionDate = now;
    gallery->CheckCategoriesAchievement();
    EXPECT_EQ(Progress("Pictures"), 2);
}

// Also when whoever hears of one marks the others.
TEST_F(CatalogueTest, EachCollectionIsToldOnceThatAllItsNewPicturesWereSeen) {
    auto gallery = GalleryManager::Instance();
    for (const auto& entry : gallery->GalleryDescriptions())
        if (entry.collectionType == CollectionType::Category)
            entry.artworkCollection->Artworks().front()->GetValue<StateData>()->isNew = true;
    gallery->CheckNewArtworks();
    std::map<int, int> heard;
    Listening listening;
    listening.To(GalleryManager::OnAllNewWatchedInCategory, [&](int collection) {
        heard[collection]++;
        for (int other : std::unordered_set(gallery->NewCategoriesIds())) gallery->MarkAllShown(other);
    });
    gallery->MarkAllShown(*gallery->NewCategoriesIds().begin());
    EXPECT_GT(heard.size(), 2u);
    for (auto [collection, times] : heard) EXPECT_EQ(times, 1);
}

TEST_F(CatalogueTest, WhoeverHoldsTheListOfATypeSeesWhatIsInItNow) {
    auto gallery = GalleryManager::Instance();
    const auto* begun = gallery->GetArtworksByType(CollectionType::MyWorks);
    ASSERT_TRUE(begun);
    SerializedStateData::Create(*gallery->GetArtworksByType(CollectionType::Category)->front().artwork)->isEdited =
        true;
    gallery->UpdateDictionary();
    EXPECT_EQ(begun, gallery->GetArtworksByType(CollectionType::MyWorks));
    EXPECT_EQ(begun->size(), 1u);
}

TEST_F(CatalogueTest, WhoeverHasNoRecordOfAPictureDeletesNone) {
    MakeSample({1, 2, 3});
    GameplayData{sample, {}}.Save();
    EXPECT_TRUE(sample.GetValue<SerializedStateData>());
}

// Pieces of a picture, each a small triangle around its place.
static Ref<Mesh> Draw(const std::vector<Vector2>& places) {
    std::vector<Vector3> corners;
    for (Vector2 place : places)
        for (Vector2 corner : {Vector2(-6, -3), Vector2(6, -3), Vector2(0, 6)}) corners.push_back({place + corner, 0});
    auto mesh = Make<Mesh>();
    mesh->SetVertices(std::move(corners));
    return mesh;
}

TEST(SerializedStateDataTest, APictureDrawnAnewKeepsThePiecesThatItStillHas) {
    const std::vector<Vector2> before{{0, 0}, {50, 0}, {100, 0}, {150, 0}};
    struct Case {
        const char* name;
        bool isCompleted, knowsPlaces;
        std::vector<float> progress;
        std::vector<Vector2> after;
        std::vector<float> fitted;
        std::vector<int> history;
    } cases[] = {
        {"the same", false, true, {1, 0, 1, 0}, before, {1, 0, 1, 0}, {2, 0}},
        {"another order", false, true, {1, 0, 1, 0}, {{101, 1}, {150, 0}, {0, 0}}, {1, 0, 1}, {0, 2}},
        {"one that has gone, and new ones", false, true, {1, 0, 1, 1}, {{0, 0}, {50, 0}, {75, 0}, {120, 0}, {150, 0}},
            {1, 1, 0, 0, 1}, {0, 1}},
        {"finished, with more pieces", true, true, {1, 1, 1, 1}, {{0, 0}, {9, 9}, {20, 20}, {30, 30}, {40, 40}},
            {1, 1, 1, 1, 1}, {}},
        {"another drawing", false, true, {1, 0, 1, 0}, {{9, 9}, {20, 20}, {30, 30}, {100, 0}}, {1, 1, 0, 0}, {0, 1}},
        {"from a time without places", false, false, {1, 0, 1, 0}, {{7, 7}, {8, 8}, {9, 9}}, {1, 0, 1}, {2, 0}},
    };
    for (const auto& test : cases) {
        SerializedStateData record;
        record.FitTo(*Draw(before));
        record.Progress = test.progress;
        record.History = {2, 0};
        record.isCompleted = test.isCompleted;
        if (!test.knowsPlaces) record.Places.clear();
        record.FitTo(*Draw(test.after));
        EXPECT_EQ(record.Progress, test.fitted) << test.name;
        EXPECT_EQ(record.History, test.history) << test.name;
        EXPECT_EQ(record.Places.size(), test.after.size()) << test.name;
    }
}
