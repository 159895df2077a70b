#include "engine/assets/Resources.h"
#include "engine/core/Random.h"
#include "engine/scene/Instantiate.h"
#include "framework/general/debug/CustomGUI.h"
#include "framework/general/storage/CustomPreferences.h"
#include "game/gallery/achievements/AchievementPopup.h"
#include "game/gallery/announcer/AnnouncerScroll.h"
#include "game/gallery/cells/GalleryScrollCellView.h"
#include "game/gallery/news/VelloraGalleryNews.h"
#include "game/gallery/pages/VelloraGalleryCategories.h"
#include "game/gallery/pages/VelloraGalleryMyWorks.h"
#include "game/gallery/screen/PreviewArtwork.h"
#include "game/gallery/screen/VelloraGalleryScreen.h"
#include "tests/game/GameTest.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"
#include "ui/screens/GuiPopupManager.h"

using namespace Game;
using namespace Engine;
namespace Stored = Modules::General::CustomPreferences;

namespace {

struct GalleryPagesTest : GameTest {
    GalleryPagesTest() {
        DateTime::SetClock([this] { return now; });
        Random::Seed(7);
        GuiScreenManager::Instance()->DestroyLoaderScreen();
        Wait(1);
    }
    ~GalleryPagesTest() override { DateTime::SetClock({}); }

    void Open() {
        GuiScreenManager::Instance()->Show(GuiScreenType::Gallery);
        Wait(1);
    }
    static void Tap(const std::string& name) {
        std::string onPage = "Main/Screens/Gallery/" + name;
        GameTest::Tap(Scene::Find(onPage) ? onPage : "Main/Popups/" + name);
        Wait(1);
    }
    // The achievement's next step, however far it is.
    static const AchievementData& Reach(int index) {
        auto achievements = AchievementsManager::Instance();
        const AchievementData& data = *achievements->AchievementDatas()[index];
        for (int state = data.CurrentState(); data.CurrentState() == state;)
            achievements->ApplyProgress(data.CachedAchievement().category);
        return data;
    }
    template <class T> static Ref<T> Find() {
        auto all = Scene::FindAll<T>();
        return all.empty() ? Ref<T>() : all.front();
    }

    DateTime now{2026, 12, 24, 10, 0, 0, 0, DateTimeKind::Utc};
};

}

TEST_F(GalleryPagesTest, AnnouncersKeepTheirPicturesForSomeHours) {
    Open();
    Shoot("announcers");
    auto announcers = Find<AnnouncerScroll>();
    ASSERT_TRUE(announcers);
    auto chosen = [&](AnnouncerItemType type) { return announcers->GetArtwork(type)->artwork->Name(); };
    std::string week = chosen(AnnouncerItemType::ArtOfTheWeek), favourite = chosen(AnnouncerItemType::EditorChoice);
    EXPECT_EQ(Stored::GetString("SetPuzzleArtOfTheWeek"), week);
    EXPECT_EQ(Stored::GetString("current_editors_artwork_name"), favourite);
    now = now.AddDays(0.55); // late in the evening
    EXPECT_EQ(chosen(AnnouncerItemType::EditorChoice), favourite);
    for (int day = 0; day < 30; day++) { // something else each day, and no picture on two cards
        now = now.AddDays(1);
        GalleryManager::Instance()->UpdateDictionary(); // as the gallery does when it opens
        week = chosen(AnnouncerItemType::ArtOfTheWeek);
        std::string yesterday = std::exchange(favourite, chosen(AnnouncerItemType::EditorChoice));
        EXPECT_FALSE(favourite == yesterday || favourite == week || favourite == chosen(AnnouncerItemType::Daily));
        GalleryManager::Instance()->ForEachDay([&](const Artwork& picture, const CalendarData& date) {
            for (int later = 0; later < 7; later++)
                EXPECT_FALSE(picture.Name() == favourite && date.CompareDates(now.AddDays(later)) == 0)
                    << favourite << " has its day soon";
        });
    }
    // Pictures that were begun don't come again while there are others, also among the days that were missed. A picture
    // of the day has a record all the same.
    for (const char* left : {"Fox", "Burger"}) {
        for (auto type : {CollectionType::AllCategories, CollectionType::Daily})
            for (const auto& picture : *GalleryManager::Instance()->GetArtworksByType(type))
                SerializedStateData::Create(*picture.artwork)->isEdited = picture.artwork->Name() != left;
        Stored::SetDateTime("SetPuzzleTimeEditorChoice", now.AddDays(1000)); // on a day with a wrong clock
        EXPECT_EQ(chosen(AnnouncerItemType::EditorChoice), left);
        auto inNews = ButtonActionEditorArtwork().Picture();
        EXPECT_EQ(inNews ? inNews->artwork->Name() : "none", left);
    }
    // Today's picture has its own card, also when no other is left, and a feast's would look odd on any other day.
    for (const std::string& left : {chosen(AnnouncerItemType::Daily), std::string("ChristmasTree")}) {
        for (const auto& picture : *GalleryManager::Instance()->GetArtworksByType(CollectionType::Daily))
            SerializedStateData::Create(*picture.artwork)->isEdited = picture.artwork->Name() != left;
        Stored::SetDateTime("SetPuzzleTimeEditorChoice", now.AddDays(1000));
        EXPECT_NE(chosen(AnnouncerItemType::EditorChoice), left);
    }
    EXPECT_EQ(chosen(AnnouncerItemType::ArtOfTheWeek), week);
    Wait(2);

    Tap("Announcers/Cards/Cards");
    Wait(2);
    EXPECT_EQ(GuiScreenManager::Instance()->ActiveScreen()->ScreenType(), GuiScreenType::VellorGameplay);
}

// Who has finished nearly everything isn't asked to like the same two pictures for weeks.
TEST_F(GalleryPagesTest, NoPictureIsTheFavouriteTwiceInAWeek) {
    Open();
    for (auto type : {CollectionType::AllCategories, CollectionType::Daily})
        for (const auto& picture : *GalleryManager::Instance()->GetArtworksByType(type)) {
            auto state = SerializedStateData::Create(*picture.artwork);
            const std::string& name = picture.artwork->Name();
            state->isEdited = state->isCompleted = name != "Fox" && name != "Owl";
        }
    auto announcers = Find<AnnouncerScroll>();
    std::vector<std::string> favourites;
    for (int day = 0; day < 40; day++, now = now.AddDays(1)) {
        announcers->GetArtwork(AnnouncerItemType::ArtOfTheWeek);
        favourites.push_back(announcers->GetArtwork(AnnouncerItemType::EditorChoice)->artwork->Name());
        auto week = favourites.end() - std::min(day + 1, 7);
        EXPECT_EQ(std::count(week, favourites.end(), favourites.back()), 1) << day << " " << favourites.back();
    }
    // What isn't finished has its turn again.
    EXPECT_GE(std::count(favourites.begin(), favourites.end(), "Fox"), 3);

    // Version 1.0 kept only what stands on the cards.
    Stored::SetString("SetPuzzleArtOfTheWeek", "Fox");
    for (int time = 0; time < 10; time++) {
        for (const char* key : {"SetPuzzlesBefore", "SetPuzzleEditorChoice"}) Stored::DeleteKey(key);
        EXPECT_NE(announcers->GetArtwork(AnnouncerItemType::EditorChoice)->artwork->Name(), "Fox");
    }
}

TEST_F(GalleryPagesTest, SomebodyNewIsShownPicturesThatHeCanFinish) {
    Open();
    auto largest = [] {
        int pieces = 0;
        for (int time = 0; time < 30; time++) {
            Stored::DeleteKey("SetPuzzleEditorChoice");
            auto chosen = Find<AnnouncerScroll>()->GetArtwork(AnnouncerItemType::EditorChoice);
            pieces = std::max(pieces, chosen->GetValue<StateData>()->polygonsCount);
        }
        return pieces;
    };
    GameStats().SessionsAfterFirstTutorial = 0;
    EXPECT_LE(largest(), 200);
    GameStats().SessionsAfterFirstTutorial = 1;
    EXPECT_GT(largest(), 200);
}

TEST_F(GalleryPagesTest, ADotLeadsToItsAnnouncer) {
    Open();
    auto scroll = Find<CircularScrollHorizontal>();
    for (int dot : {2, 0, 1}) {
        auto dots = scroll->Owner().Find("Dots")->Children();
        std::erase_if(dots, [](const auto& each) { return each->Name() == "Marker"; });
        GameTest::Tap(ScreenOf(dots[dot]->GetTransform().Position()));
        Wait(1);
        EXPECT_EQ(scroll->CurrentElement(), dot);
    }
    EXPECT_EQ(GuiScreenManager::Instance()->ActiveScreen()->ScreenType(), GuiScreenType::Gallery);
}

TEST_F(GalleryPagesTest, AnnouncersRestBehindAPopupAndUnderTheMouse) {
    Open();
    auto scroll = Find<CircularScrollHorizontal>();
    int first = scroll->CurrentElement();
    GuiPopupManager::Instance()->Show(GuiPopupType::NoVideo);
    Wait(8);
    EXPECT_EQ(scroll->CurrentElement(), first);
    Tap("NoVideo/Card/Button");
    Wait(8);
    int second = scroll->CurrentElement();
    EXPECT_NE(second, first);
    Engine::Input::PointMouse(ScreenOf(scroll->GetTransform().Position()));
    Wait(8);
    EXPECT_EQ(scroll->CurrentElement(), second);
}

// A window that stays open over night has the new picture in the morning, in the next month too.
TEST_F(GalleryPagesTest, EveryDayHasAPicture) {
    Open();
    std::string yesterday;
    for (int day = 0; day < 400; day++, now = now.AddDays(1)) {
        GalleryManager::Instance()->UpdateDictionary();
        auto picture = GalleryManager::Instance()->CurrentDayArtwork();
        ASSERT_TRUE(picture);
        ASSERT_TRUE(picture->GetValue<CalendarData>());
        EXPECT_EQ(picture->GetValue<CalendarData>()->CompareDates(now), 0) << day;
        EXPECT_NE(picture->artwork->Name(), yesterday);
        yesterday = picture->artwork->Name();
    }
    Wait(2);
    Tap("Footer/Daily");
    Wait(1);
    Shoot("calendar");
    // Today's is there, though the same picture has had an earlier day of this month.
    std::set<std::string> days;
    for (const auto& label : Scene::Find("Main/Screens/Gallery/Daily/Frame")->GetComponentsBelow<TextGraphic>())
        days.insert(label->GetText());
    for (const char* day : {"28", "27", "26"}) EXPECT_TRUE(days.contains(day)) << day;
}

// Most pictures of the gallery have a day to come. Only one that starts out as new hides until then.
TEST_F(GalleryPagesTest, WhatHangsInTheGalleryStaysThereBeforeItsDay) {
    struct Page : VelloraGalleryCategories {
        using VelloraGalleryCategories::CreateScrollFillInfo;
    };
    Open();
    now = DateTime(2027, 2, 1, 10, 0, 0, 0, DateTimeKind::Utc);
    GalleryManager::Instance()->UpdateDictionary();
    const auto& all = *GalleryManager::Instance()->GetArtworksByType(CollectionType::AllCategories);
    const auto& entry = *GalleryManager::Instance()->FirstEntry(CollectionType::AllCategories);
    auto shown = [&] {
        return (Find<VelloraGalleryCategories>().Get()->*&Page::CreateScrollFillInfo)(entry).descriptions.size();
    };
    EXPECT_EQ(shown(), all.size());
    for (const auto& picture : all)
        if (picture.artwork->Name() == "Otter") picture.GetValue<StateData>()->isNew = true;
    EXPECT_EQ(shown(), all.size() - 1);
    now = now.AddDays(27);
    EXPECT_EQ(shown(), all.size());
}

TEST_F(GalleryPagesTest, APictureShowsHowMuchOfItLies) {
    struct Case {
        int quarters;
        const char* mark;
        float share;
    } cases[] = {{0, "", 0}, {1, "Begun", 0.25f}, {4, "Done", 0}};
    const auto& days = *GalleryManager::Instance()->GetArtworksByType(CollectionType::Daily);
    auto cell = Instantiate(*Resources::Load<SceneObject>("Prefabs/Gallery/Picture"), Scene::Find("Main/Screens"));
    for (const Case& test : cases) {
        const GalleryArtwork& picture = days.at(&test - cases);
        auto state = SerializedStateData::Create(*picture.artwork);
        for (std::size_t piece = 0; piece < state->Progress.size(); piece++)
            state->Progress[piece] = static_cast<int>(piece % 4) < test.quarters ? 1.0f : 0.0f;
        state->isCompleted = test.quarters == 4;
        cell->GetComponent<PreviewButtonNew>()->SetArtwork(picture);
        for (std::string mark : {"Begun", "Done"})
            EXPECT_EQ(cell->Find("Labels/" + mark)->IsActive(), mark == test.mark) << test.quarters;
        EXPECT_NEAR(cell->Find("Labels/Begun/Share")->GetComponent<Image>()->FillAmount(), test.share, 0.01f);
    }
}

// The mark leads to what is new, and goes when the player has been there.
TEST_F(GalleryPagesTest, TodaysPictureIsMarkedUntilItWasSeen) {
    auto isMarked = [](const std::string& page) {
        return Scene::Find("Main/Screens/Gallery/Footer/" + page + "/Scale/Badge")->IsActive();
    };
    auto newLabels = [] {
        int count = 0;
        for (const auto& cell : Scene::FindAll<PreviewButtonNew>())
            count += cell->Owner().IsActiveInHierarchy() && cell->Owner().Find("Labels/New")->IsActive();
        return count;
    };
    now = DateTime(2026, 11, 1, 10, 0, 0, 0, DateTimeKind::Utc);
    for (int day : {0, 27}) { // the same picture, twice in a month
        now = now.AddDays(day);
        Open();
        EXPECT_TRUE(isMarked("Daily")) << day;
        Tap("Footer/Daily");
        EXPECT_EQ(newLabels(), 1) << day;
        Wait(2);
        EXPECT_FALSE(isMarked("Daily")) << day;
        GuiScreenManager::Instance()->Hide();
        Wait(0.5f);
        Open(); // after a picture, say
        EXPECT_FALSE(isMarked("Daily")) << day;
        Tap("Footer/Categories");
        Wait(1);
        EXPECT_FALSE(isMarked("Daily")) << day;
        GuiScreenManager::Instance()->Hide();
        Wait(0.5f);
    }
}

TEST_F(GalleryPagesTest, ARatingIsAskedForInEveryYear) {
    setenv("FACETS_URLS_ANDROID", "https://shop.example/facets", 1);
    now = DateTime(2040, 1, 1, 10, 0, 0, 0, DateTimeKind::Utc);
    auto isAsked = [this] {
        GameStats().ArtworksSinceRateUsShown = 3;
        Open();
        bool isShown = GuiPopupManager::Instance()->IsAnyPopupShowing();
        if (isShown) GuiPopupManager::Instance()->Hide();
        GuiScreenManager::Instance()->Hide();
        Wait(1);
        return isShown;
    };
    EXPECT_TRUE(isAsked());
    EXPECT_FALSE(isAsked()); // on the same day
    now = DateTime(2027, 1, 1, 10, 0, 0, 0, DateTimeKind::Utc);
    EXPECT_TRUE(isAsked());
}

TEST_F(GalleryPagesTest, NewsLeaveWhenTheyAreDone) {
    setenv("FACETS_URLS_ANDROID", "https://shop.example/facets", 1);
    Open();
    Tap("Footer/News");
    Shoot("news");
    EXPECT_EQ(Scene::FindAll<GUINewsItem>().size(), 3u);
    Application::SetOpensAddresses(false);
    auto press = [](int item) {
        auto corners = RectOf(*Scene::FindAll<GUINewsItem>()[item]).WorldCorners();
        GameTest::Tap(ScreenOf((corners[0] + corners[2]) * 0.5f));
    };
    press(1);
    Step(4);
    EXPECT_TRUE(GameStats().WasGameRated);
    EXPECT_EQ(Scene::FindAll<GUINewsItem>().size(), 2u);
    Tap("Footer/Categories");
    SerializedStateData::Create(*ButtonActionEditorArtwork().Picture()->artwork)->isCompleted = true;
    Tap("Footer/News");
    EXPECT_EQ(Scene::FindAll<GUINewsItem>().size(), 1u);
    int chosenPages = 0;
    Callback<void()> listener([&] { chosenPages++; });
    VelloraGalleryScreen::OnGallerySwitched += listener;
    press(0);
    Wait(1);
    EXPECT_EQ(Scene::FindAll<GUINewsItem>().size(), 0u);
    EXPECT_EQ(chosenPages, 0) << "the news opened it, not the footer";
    Tap("Footer/Categories");
    EXPECT_EQ(chosenPages, 1);
    VelloraGalleryScreen::OnGallerySwitched -= listener;
}

// Whatever becomes of the record that it was given.
TEST_F(GalleryPagesTest, AnItemShowsAndOpensItsOwnNews) {
    auto item = ObjectCreator::CreateObject<GUINewsItem>(
        ContentStorage::Instance()->PrefabByType(CommonPrefabType::NewsItem), SceneObject::Create("news"));
    auto preview = item->Owner().GetComponentsBelow<PreviewPuzzle>().front();
    auto opened = GalleryType::None;
    Listening listening;
    listening.To(ButtonsActionGallery::OnNewsButtonOpenGallery, [&](GalleryType type) { opened = type; });
    for (News news : Resources::Load<NewsScriptable>("Settings/News")->GetAllNews()) {
        item->Initialize(news);
        EXPECT_EQ(preview->IsMeshValid(), news.buttonAction->Picture().has_value()) << news.name;
        if (news.id != NewsId::NeverMiss) continue;
        news = {};
        PointerEvent click;
        click.canClick = true;
        item->GetComponent<Button>()->OnPointerDown(click);
        item->GetComponent<Button>()->OnPointerClick(click);
        EXPECT_EQ(opened, GalleryType::Daily);
    }
}

// Asked for at once, the last one comes first, and then the others.
TEST_F(GalleryPagesTest, EachPopupShowsItsOwnPicture) {
    std::vector<int> asked, shown;
    for (const auto& picture : *GalleryManager::Instance()->GetArtworksByType(CollectionType::Category)) {
        if (asked.size() == 3) break;
        int pieces = static_cast<int>(SerializedStateData::Create(*picture.artwork)->Progress.size());
        if (!asked.empty() && asked.back() == pieces) continue;
        asked.push_back(pieces);
        PreviewArtwork::Show(std::make_shared<GameplayData>(GameplayData{picture, {}}));
    }
    Wait(1);
    while (auto popup = GuiPopupManager::Instance()->ActivePopup()) {
        shown.push_back(popup->Owner().GetComponentsBelow<PreviewPuzzle>(true).front()->Mesh()->VertexCount() / 3);
        GuiPopupManager::Instance()->Hide();
        Wait(1);
    }
    EXPECT_EQ(shown, (std::vector<int>{asked[2], asked[1]}));
}

TEST_F(GalleryPagesTest, ATabThatIsChosenAgainOnItsWayOutTurnsRound) {
    Open();
    Tap("Footer/MyWorks");
    const std::string page = "Main/Screens/Gallery/MyWorks/Frame/";
    auto place = [&] { return RectOf(*Scene::Find(page + "Works")).AnchoredPosition().x; };
    driver->Tap(page + "Tabs/Strip/Achievements");
    Step(8);
    float before = place();
    EXPECT_LT(before, -200);
    driver->Tap(page + "Tabs/Strip/Works");
    EXPECT_NEAR(place(), before, 200); // some frames on
    Wait(0.5f);
    EXPECT_EQ(place(), 0);
}

TEST_F(GalleryPagesTest, AShineRunsOverAPictureThatIsThere) {
    Open();
    auto row = Find<GalleryScrollCellView>();
    row->SetData({GalleryManager::Instance()->GetArtworksByType(CollectionType::AllCategories)->front()}, 2);
    for (int time = 0; time < 8; time++) {
        row->PlayShineEffect();
        ASSERT_FALSE(row->IsShineEffectAvailable());
        Wait(1.1f);
    }
}

// Nothing moves for ever where nobody would see it.
TEST_F(GalleryPagesTest, WhatNobodyTouchesLiesStill) {
    Reach(0);
    Open();
    GuiPopupManager::Instance()->PressBack();
    Wait(1);
    for (const char* page : {"Footer/News", "Footer/MyWorks", "MyWorks/Frame/Tabs/Strip/Achievements"}) {
        Tap(page);
        Wait(5); // for what is celebrated
        Graphics::DrawFrame();
        int version = Graphics::ScreenVersion();
        for (int frame = 0; frame < 200; frame++) {
            Step();
            Graphics::DrawFrame();
        }
        EXPECT_EQ(Graphics::ScreenVersion(), version) << page;
    }
}

TEST_F(GalleryPagesTest, BackDoesntWaitForAnAchievementsShine) {
    Reach(1);
    Open();
    ASSERT_TRUE(Find<AchievementPopup>());
    GuiPopupManager::Instance()->PressBack();
    Wait(1);
    EXPECT_FALSE(Find<AchievementPopup>());
}

TEST_F(GalleryPagesTest, APressBesideAnAchievementClosesItOnceItShines) {
    Reach(1);
    Open();
    ASSERT_TRUE(Find<AchievementPopup>());
    Wait(2);
    GameTest::Tap(Vector2(540, 960)); // its card
    Wait(1);
    EXPECT_TRUE(Find<AchievementPopup>());
    GameTest::Tap(Vector2(540, 200));
    Wait(1);
    EXPECT_FALSE(Find<AchievementPopup>());
}

TEST_F(GalleryPagesTest, AchievementsAreCelebratedOnceInThePopupAndOnceInTheList) {
    const AchievementData &data = Reach(0), &second = Reach(1);
    // It comes after another popup, and tells everything at once.
    GuiPopupManager::Instance()->Show(GuiPopupType::NoVideo);
    Open();
    Wait(1);
    EXPECT_FALSE(data.WasPopupShown());
    Tap("NoVideo/Card/Button");
    Wait(2);
    EXPECT_TRUE(second.WasPopupShown());
    Shoot("achievement");
    EXPECT_TRUE(data.WasPopupShown());
    EXPECT_FALSE(data.WasShownInGallery());
    Tap("Achievement/Card/Button");
    Shoot("achievements");
    EXPECT_TRUE(data.WasShownInGallery());
    EXPECT_FALSE(Find<AchievementPopup>());

    // The makers can have the first one celebrated anew.
    Application::SetDebugBuild(true);
    auto controls = SceneObject::Create("Makers")->AddComponent<Modules::General::CustomGUI>();
    Input::PressKey(Key::RightMouseButton);
    Wait(0.2f);
    GameTest::Tap(Vector2(870, 1920 - 150));
    Step(4);
    EXPECT_EQ(Find<GUIAchievementItem>()->CachedAchievementData()->CurrentState(), 2);
    Wait(0.1f);
    Input::PressKey(Key::RightMouseButton); // puts the controls away
    Wait(0.1f);
    Destroy(&controls->Owner());

    Tap("MyWorks/Frame/Tabs/Strip/Works");
    Shoot("first-picture");
    EXPECT_TRUE(Find<MyWorksAnnouncer>());
    EXPECT_FALSE(Find<AchievementsScrollController>());
    Tap("MyWorks/Frame/Works/FirstPicture/Card");
    Wait(2);
    EXPECT_EQ(GuiScreenManager::Instance()->ActiveScreen()->ScreenType(), GuiScreenType::VellorGameplay);
}

TEST_F(GalleryPagesTest, AnOpenListOfAchievementsTellsWhatIsReachedMeanwhile) {
    Open();
    auto achievements = AchievementsManager::Instance();
    for (const char* name : {"Footer/MyWorks", "MyWorks/Frame/Tabs/Strip/Achievements"}) Tap(name);
    Reach(1);
    Wait(1);
    EXPECT_FALSE(Find<AchievementPopup>());
    EXPECT_EQ(Find<GUIAchievementItem>()->CachedAchievementData(), achievements->AchievementDatas()[1]);
    EXPECT_TRUE(achievements->AchievementDatas()[1]->WasShownInGallery());

    // A popup that lies over it leads to the list as it is now.
    GuiPopupManager::Instance()->Show(GuiPopupType::Achievements);
    Wait(1);
    Reach(0);
    Tap("Achievement/Card/Button");
    EXPECT_EQ(Find<GUIAchievementItem>()->CachedAchievementData(), achievements->AchievementDatas()[0]);

    auto list = Find<AchievementsScrollController>();
    list->Initialize({achievements->AchievementDatas()[0]});
    Wait(0.1f);
    EXPECT_EQ(Scene::FindAll<GUIAchievementItem>().size(), 1u);
}

TEST_F(GalleryPagesTest, AnAchievementIsAnnouncedOnceInItsPopup) {
    auto achievements = AchievementsManager::Instance();
    achievements->ApplyProgress(AchievementCategory::Artwork);
    auto data = achievements->AchievementDatas()[1];
    GuiPopupManager::Instance()->Show(GuiPopupType::Achievements)->GetComponent<AchievementPopup>()->Initialize(data);
    auto words = Scene::Find("Main/Popups/Achievement/Card/Message")->GetComponent<TextGraphic>();
    EXPECT_EQ(words->GetText(), data->CachedAchievement().GetDescriptionForState(0));
}

// What the player had scrolled away is there again.
TEST_F(GalleryPagesTest, HisPicturesComeBackFromAchievementsFromTheTop) {
    for (const auto& picture : *GalleryManager::Instance()->GetArtworksByType(CollectionType::AllCategories))
        SerializedStateData::Create(*picture.artwork)->isEdited = true;
    Open();
    Tap("Footer/MyWorks");
    auto grid = Scene::Find("Main/Screens/Gallery/MyWorks/Frame/Works/Frame/Grid")->GetComponent<DynamicScroll>();
    grid->SetOffset(3000);
    Wait(0.2f);
    ASSERT_FALSE(grid->GetCellViewAtDataIndex(0));
    for (const char* tab : {"Achievements", "Works"}) Tap(std::string("MyWorks/Frame/Tabs/Strip/") + tab);
    EXPECT_TRUE(grid->GetCellViewAtDataIndex(0));
}

TEST_F(GalleryPagesTest, TagsStandWhereTheirCopiesHaveArrived) {
    Open();
    Wait(2);
    driver->Tap("Main/Screens/Gallery/Footer/Daily");
    const auto& strip = RectOf(*Scene::Find("Main/Screens/Gallery/Daily/Frame/BelowHeader/Tags/Strip"));
    float start = strip.OffsetMin().x;
    Wait(1);
    EXPECT_EQ(strip.OffsetMin().x, start);
}

// The places in the list are used again, in another order.
TEST_F(GalleryPagesTest, ABadgeThatWasntEarnedDoesntShine) {
    Open();
    for (int i = 0; i < 50; i++) AchievementsManager::Instance()->ApplyProgress(AchievementCategory::Polygon);
    AchievementsManager::Instance()->AchievementDatas()[0]->SetWasPopupShown(true);
    Tap("Footer/MyWorks");
    const std::string tabs = "Main/Screens/Gallery/MyWorks/Frame/Tabs/Strip/";
    driver->Tap(tabs + "Achievements");
    AchievementsManager::Instance()->ApplyProgress(AchievementCategory::Share);
    for (const char* tab : {"Works", "Achievements"}) driver->Tap(tabs + tab);
    Wait(2);
    for (const auto& item : Scene::FindAll<GUIAchievementItem>()) {
        const auto& data = *item->CachedAchievementData();
        EXPECT_EQ(item->Owner().Find("Badge/Badge/Locked")->IsActive(), !data.IsFirstStateComplete())
            << data.CachedAchievement().name;
    }
}

// The first touch of a day may be what completes an achievement.
TEST_F(GalleryPagesTest, APopupDoesntComeUnderAFingerAndIsThereAfterwards) {
    Open();
    Wait(2);
    Vector2 picture = ScreenOf(Scene::Find("Main/Screens/Gallery/Categories/Frame/First/Container/Cell 0/Columns")
                                   ->Children()[1]
                                   ->GetTransform()
                                   .Position());
    Input::Press(0, picture);
    Step();
    AchievementsManager::Instance()->RaiseProgress(AchievementCategory::Share, 10);
    Step(20);
    EXPECT_FALSE(GuiPopupManager::Instance()->IsAnyPopupShowing());
    Input::Release(0, picture);
    Wait(2);
    ASSERT_TRUE(IsShown(GuiScreenType::VellorGameplay));
    GuiScreenManager::Instance()->Hide(Transition::Covered);
    GuiScreenManager::Instance()->Show(GuiScreenType::Gallery, Transition::Covered);
    EXPECT_FALSE(GuiPopupManager::Instance()->IsAnyPopupShowing()) << "nobody can read it yet";
    Wait(1.5f);
    EXPECT_TRUE(Find<AchievementPopup>());
}
