#include "engine/device/Analytics.h"
#include "engine/ui/Facets.h"
#include "game/common/TapticManager.h"
#include "game/gallery/cells/GalleryScrollCellView.h"
#include "game/gallery/cells/PreviewButtonNew.h"
#include "game/gallery/screen/PreviewArtwork.h"
#include "game/gallery/screen/VelloraGalleryScreen.h"
#include "phone/Calls.h"
#include "tests/game/GameTest.h"
#include "ui/screens/ApplicationEvents.h"
#include "ui/screens/GuiPopupManager.h"

using namespace Game;
using namespace Engine;

namespace {

struct GalleryScreenTest : GameTest, ApplicationEvents {
    GalleryScreenTest() {
        GuiScreenManager::Instance()->DestroyLoaderScreen();
        Step(40);
        GuiScreenManager::Instance()->Show(GuiScreenType::Gallery);
        Step(30);
    }

    static void Tap(const std::string& name) {
        std::string onPage = "Main/Screens/Gallery/" + name;
        GameTest::Tap(Scene::Find(onPage) ? onPage : name);
    }
    static void ReturnLater() {
        GuiScreenManager::Instance()->Hide();
        Wait(0.2f);
        GuiScreenManager::Instance()->Show(GuiScreenType::Gallery);
        Wait(0.5f);
    }
    // The pictures of a grid, row by row.
    static std::string Shown(const std::string& grid) {
        std::string names;
        for (const auto& cell : Scene::Find("Main/Screens/Gallery/" + grid)->GetComponentsBelow<PreviewButtonNew>())
            names += cell->Name() + " ";
        return names;
    }
    static std::string FirstShown() {
        std::string names = Shown("Categories");
        return names.substr(0, names.find(' '));
    }
    // Whatever pictures there are.
    static std::string FirstOf(const std::string& tag) {
        for (const auto& entry : GalleryManager::Instance()->GalleryDescriptions())
            if (entry.localizedTagName == tag)
                return GalleryManager::Instance()->GetArtworksByMatcher(entry.galleryMatcher).front().artwork->Name();
        return "no picture";
    }
    static std::string SmallestOfAll() {
        const auto& all = *GalleryManager::Instance()->GetArtworksByType(CollectionType::AllCategories);
        return std::min_element(all.begin(), all.end(), [](const auto& a, const auto& b) {
            return a.template GetValue<StateData>()->polygonsCount < b.template GetValue<StateData>()->polygonsCount;
        })->artwork->Name();
    }
    // Notes the collections that such reports tell of, from now on.
    void Note(const std::string& report) {
        reports.To(Analytics::OnSent, [=, this](const std::string& name, const Analytics::Parameters& parameters) {
            if (name == report) collections += parameters.at("collection_id") + " ";
        });
    }

    std::string collections;
    Listening reports;
};

}

// Nothing is placed yet, and still they aren't grey.
TEST_F(GalleryScreenTest, PicturesShowTheirColoursFromTheStart) {
    auto shot = Look();
    for (const auto& cell : Scene::Find("Main/Screens/Gallery/Categories")->GetComponentsBelow<PreviewButtonNew>()) {
        Vector2 middle = ScreenOf(cell->GetTransform().Position());
        if (middle.y < 400) continue; // behind the footer
        int strongest = 0;
        for (float x = -150; x <= 150; x += 20)
            for (float y = -150; y <= 150; y += 20) {
                Color32 color = shot->Pixel(static_cast<int>(middle.x + x) / 2, static_cast<int>(middle.y + y) / 2);
                auto [low, high] = std::minmax({color.r, color.g, color.b});
                strongest = std::max(strongest, high - low);
            }
        EXPECT_GT(strongest, 40) << cell->Name();
    }
}

TEST_F(GalleryScreenTest, TheWheelLeadsOnWhereverThePointerIs) {
    const struct {
        const char* what;
        Vector2 pointer;
    } cases[] = {{"pictures", {540, 700}}, {"announcements", {540, 1700}}, {"tags", {540, 1350}}};
    for (const auto& each : cases) {
        auto grid = Scene::Find("Main/Screens/Gallery/Categories/Frame/First")->GetComponent<DynamicScroll>();
        auto turn = [&](int notches) {
            Input::PointMouse(each.pointer);
            Input::TurnWheel({0, static_cast<float>(notches)});
            Wait(1);
            return grid->Offset();
        };
        EXPECT_GT(turn(-1), 100) << each.what;
        EXPECT_NEAR(turn(50), 0, 1) << each.what << ": it ends at the edge";
    }
}

// However quick the finger is, and though it leans.
TEST_F(GalleryScreenTest, AFingerThatGoesUpScrollsWhereverItBegins) {
    auto grid = Scene::Find("Main/Screens/Gallery/Categories/Frame/First")->GetComponent<DynamicScroll>();
    const Vector2 way(-200, 260);
    for (Vector2 start : {Vector2(700, 600), Vector2(540, 1650), Vector2(500, 1350)})
        for (int frames : {0, 1, 2, 60}) {
            SCOPED_TRACE(testing::Message() << "from " << start.y << " in " << frames << " frames");
            grid->SetOffset(0);
            Step();
            Drag(start, start + way, frames);
            EXPECT_GE(grid->Offset(), way.y - 1);
            Step(60);
            EXPECT_TRUE(IsShown(GuiScreenType::Gallery));
            EXPECT_EQ(GalleryManager::Instance()->LastGameDescription->localizedTagName, "All");
        }
}

TEST_F(GalleryScreenTest, ATapThatStopsTheGlideOpensNothing) {
    Drag({540, 500}, {540, 800}, 5);
    Step(10);
    GameTest::Tap(Vector2(300, 700));
    Step(30);
    EXPECT_TRUE(IsShown(GuiScreenType::Gallery));
    GameTest::Tap(Vector2(300, 700));
    Wait(2);
    EXPECT_FALSE(IsShown(GuiScreenType::Gallery));
}

TEST_F(GalleryScreenTest, TheChosenCategoryIsSeenWhollyOrNotAtAll) {
    const std::string strip = "Main/Screens/Gallery/Categories/Frame/BelowHeader/Tags/Strip";
    auto& view = RectOf(*Scene::Find(strip));
    Tap("Garden");
    Wait(1);
    auto& tag = RectOf(*Scene::Find(strip + "/Content/Garden"));
    auto expectUncut = [&](const std::string& what) {
        auto edges = view.WorldCorners(), corners = tag.WorldCorners();
        for (int edge : {0, 2})
            EXPECT_FALSE(corners[0].x < edges[edge].x - 1 && corners[2].x > edges[edge].x + 1) << what;
    };
    for (float left : {200, 120, 40}) { // of the tag, when the finger lets go
        float way = view.WorldCorners()[0].x + left - tag.WorldCorners()[2].x;
        driver->Order("down 800 1350");
        driver->Order("move " + std::to_string(800 + way) + " 1350 40");
        Step(40);
        driver->Order("up");
        Wait(2);
        expectUncut(std::to_string(left));
    }
    for (float notches : {0.4f, 0.4f, 0.4f, -0.4f, -0.4f, -0.4f, -0.4f}) {
        Input::PointMouse({500, 1350});
        Input::TurnWheel({0, notches});
        Wait(2);
        expectUncut("the wheel");
    }
    for (float width = 1600; width >= 1080; width -= 65) {
        Application::SetScreenSize({width, 1920});
        Wait(1);
        expectUncut("a window of " + std::to_string(width));
        if (width < 1600) continue;
        EXPECT_NEAR(RectOf(*Scene::Find(strip + "/Content")).Position().x, 0, 1) << "in the middle";
    }
}

TEST_F(GalleryScreenTest, TheWheelScrollsTheAchievementsFromTheirTabsToo) {
    Tap("Footer/MyWorks");
    Wait(1);
    Tap("MyWorks/Frame/Tabs/Strip/Achievements");
    Wait(1);
    auto list = Scene::Find("Main/Screens/Gallery/MyWorks/Frame/Achievements/List")->GetComponent<ScrollRect>();
    Input::PointMouse({540, 1800});
    Input::TurnWheel({0, -1});
    Wait(1);
    EXPECT_GT(list->Content()->AnchoredPosition().y, 100);
}

TEST_F(GalleryScreenTest, TheWheelDoesNothingWhereAllIsSeen) {
    const std::string picture = FirstShown();
    Tap(picture);
    Wait(2);
    driver->PlaceNextPiece(4);
    Screen().Close();
    Wait(2);
    Tap("Footer/MyWorks");
    Wait(1);
    EXPECT_EQ(Shown("MyWorks/Frame/Works"), picture + " ");
    for (float height : {1400, 1800}) {
        Input::PointMouse({540, height});
        Input::TurnWheel({0, -1});
        Wait(0.5f);
    }
}

TEST_F(GalleryScreenTest, AWindowThatHasGrownShowsMorePictures) {
    std::string before = Shown("Categories/Frame/First");
    Application::SetScreenSize({1080, 2592});
    Step(3);
    EXPECT_GT(Shown("Categories/Frame/First").size(), before.size());
}

TEST_F(GalleryScreenTest, ThePlayersPlaceStaysWhenTheWindowChangesItsShape) {
    auto grid = Scene::Find("Main/Screens/Gallery/Categories/Frame/First")->GetComponent<DynamicScroll>();
    grid->SetOffset(3100);
    Step(2);
    std::string seen = Shown("Categories/Frame/First");
    std::string middle = Engine::Text::Split(seen, ' ')[5] + " ";
    for (float width : {1600, 3413, 2200}) {
        Application::SetScreenSize({width, 1920});
        Step(2);
        std::string now = Shown("Categories/Frame/First");
        EXPECT_NE(now.find(middle), std::string::npos) << width << ": " << now;
    }
    // Also while another screen was shown.
    GuiScreenManager::Instance()->Hide();
    Application::SetScreenSize({1080, 1920});
    GuiScreenManager::Instance()->Show(GuiScreenType::Gallery);
    Step(2);
    EXPECT_TRUE(Shown("Categories/Frame/First").starts_with(seen));
}

TEST_F(GalleryScreenTest, WhatSlidesFillsAWindowThatGrowsMeanwhile) {
    const struct {
        std::string button, leaving, coming;
    } cases[] = {{"Garden", "Categories/Frame/First", "Categories/Frame/Second"},
        {"Footer/MyWorks", "Categories/Frame", "MyWorks/Frame"},
        {"MyWorks/Frame/Tabs/Strip/Achievements", "MyWorks/Frame/Works", "MyWorks/Frame/Achievements"}};
    auto x = [](const std::string& name) {
        return Scene::Find("Main/Screens/Gallery/" + name)->GetTransform().Position().x;
    };
    for (const auto& each : cases) {
        Tap(each.button);
        Step(8);
        Application::SetScreenSize({1600, 1920});
        Step(2);
        float apart = x(each.coming) - x(each.leaving);
        EXPECT_NEAR(std::abs(apart), 1600, 1) << each.button;
        Application::SetScreenSize({1080, 1920});
        Wait(1);
        EXPECT_NEAR(x(each.coming), 0, 1) << each.button;
    }
}

// A second click at the same height hits another tag, not what the header shows.
TEST_F(GalleryScreenTest, TheTagsStayWhereTheyAreHoweverFewPicturesTheyBring) {
    for (Vector2 size : {Vector2(1080, 1960), Vector2(1080, 2592), Vector2(3413, 1920)}) {
        Application::SetScreenSize(size);
        Step(3);
        Drag({540, 500}, {540, 1500}, 10);
        Wait(2);
        auto& tags = Scene::Find("Main/Screens/Gallery/Categories/Frame/BelowHeader/Tags")->GetTransform();
        float height = tags.Position().y;
        for (std::string tag : {"Places", "Animals", "All"}) {
            Tap(tag);
            for (int i = 0; i < 60; i++) {
                Step();
                ASSERT_NEAR(tags.Position().y, height, 1) << tag << " in " << size.x << " x " << size.y;
            }
        }
    }
}

TEST_F(GalleryScreenTest, ALonePictureStandsBelowTheOthersInAWideWindow) {
    Application::SetScreenSize({1600, 1920});
    Step(3);
    auto rows = Scene::Find("Main/Screens/Gallery/Categories/Frame/First")->GetComponentsBelow<GalleryScrollCellView>();
    rows[1]->SetData({GalleryManager::Instance()->GetArtworksByType(CollectionType::Category)->front()}, 3);
    Step(2);
    auto left = [&](int row) {
        return rows[row]->Owner().GetComponentsBelow<PreviewButtonNew>()[0]->GetTransform().Position().x;
    };
    EXPECT_EQ(left(0), left(1));
}

TEST_F(GalleryScreenTest, ThePlayerFindsItAsHeLeftIt) {
    Shoot("gallery");
    EXPECT_TRUE(Shown("Categories/Frame/First").starts_with(SmallestOfAll() + " "));
    Tap("Garden");
    Step(6);
    Shoot("gallery-next-tag");
    Wait(0.6f);
    EXPECT_TRUE(Shown("Categories/Frame/Second").starts_with(FirstOf("Garden") + " "));
    Drag({800, 900}, {300, 880}, 6); // to the next tag
    Wait(0.6f);
    EXPECT_TRUE(Shown("Categories/Frame/First").starts_with(FirstOf("Places") + " "));
    Drag({300, 900}, {800, 880}, 6);
    Wait(0.6f);
    Drag({540, 700}, {540, 1300}, 10);
    Wait(1.2f);
    Shoot("gallery-scrolled");

    Tap("Footer/Daily");
    Tap("Footer/Categories"); // too early
    Step(5);
    Shoot("gallery-sliding");
    std::set<int> heights; // of both pages' tags
    for (const SceneObject* tag : Scene::Find("Main/Screens/Gallery/Announcers/TagsSwitcher/Strip")->Children())
        heights.insert(static_cast<int>(std::round(tag->GetTransform().Position().y)));
    EXPECT_EQ(heights.size(), 1u);
    Wait(1);
    Shoot("gallery-daily");
    EXPECT_EQ(Scene::Find("Main/Screens/Gallery/Categories/Frame")->IsActive(), false);
    EXPECT_EQ(GalleryManager::Instance()->LastGameInfo->galleryType, GalleryType::Daily);
    Tap("Footer/Categories");
    Wait(1);
    float offset = GalleryManager::Instance()->GalleryStateInfos[GalleryType::Category].scrollOffset;
    std::string seen = Shown("Categories/Frame/Second");
    EXPECT_NE(seen, "");

    GuiScreenManager::Instance()->Hide();
    Wait(0.2f);
    GuiScreenManager::Instance()->Show(GuiScreenType::Gallery);
    Wait(0.2f);
    EXPECT_EQ(GalleryManager::Instance()->LastGameInfo->galleryTagDescription->localizedTagName, "Garden");
    EXPECT_NEAR(GalleryManager::Instance()->LastGameInfo->scrollOffset, offset, 1);
    EXPECT_EQ(Shown("Categories/Frame/First"), seen);
}

TEST_F(GalleryScreenTest, APageKeepsItsPlaceWhileAPictureOfAnotherIsPlayed) {
    Drag({540, 700}, {540, 1500}, 10);
    Wait(2);
    Tap("Footer/MyWorks");
    Wait(1);
    float place = GalleryManager::Instance()->GalleryStateInfos[GalleryType::Category].scrollOffset;
    EXPECT_GT(place, 500);
    ReturnLater();
    Tap("Footer/Categories");
    Wait(1);
    EXPECT_NEAR(GalleryManager::Instance()->LastGameInfo->scrollOffset, place, 1);
}

// The first picture of all hangs there like every other.
TEST_F(GalleryScreenTest, MyPicturesShowWhateverWasBegunAndAnnounceWhatWasReachedThere) {
    const GalleryArtwork gem = GalleryManager::Instance()->GetArtworksByType(CollectionType::Tutorial)->front();
    SerializedStateData::Create(*gem.artwork)->isEdited = true;
    ReturnLater();
    Tap("Footer/MyWorks");
    Wait(1);
    EXPECT_EQ(Shown("MyWorks/Frame/Works"), gem.artwork->Name() + " ");
    EXPECT_FALSE(GuiPopupManager::Instance()->IsAnyPopupShowing());
    AchievementsManager::Instance()->RaiseProgress(AchievementCategory::Share, 10);
    Step(2);
    ASSERT_TRUE(GuiPopupManager::Instance()->IsAnyPopupShowing());
    EXPECT_EQ(GuiPopupManager::Instance()->ActivePopup()->PopupType(), GuiPopupType::Achievements);
}

TEST_F(GalleryScreenTest, WhoeverLeavesWhileAPageComesFindsThatPage) {
    auto leave = [] {
        Step(3);
        ReturnLater();
        return *GalleryManager::Instance()->LastGameInfo;
    };
    Tap("Garden");
    EXPECT_EQ(leave().galleryTagDescription->localizedTagName, "Garden");
    Tap("Footer/Daily");
    EXPECT_EQ(leave().galleryType, GalleryType::Daily);
}

TEST_F(GalleryScreenTest, EveryPageLeadsToTheSettingsAndBack) {
    const std::pair<std::string, std::string> buttons[] = {{"Daily", "BelowHeader/Tags/Settings"},
        {"MyWorks", "Tabs/Settings"}, {"News", "Bar/Settings"}, {"Categories", "BelowHeader/Tags/Settings"}};
    for (const auto& [page, button] : buttons) {
        Tap("Footer/" + page);
        Wait(1);
        Tap(page + "/Frame/" + button);
        Wait(1);
        EXPECT_TRUE(IsShown(GuiScreenType::Settings)) << page;
        Raise(OnEscapeButtonClicked);
        Wait(1);
        EXPECT_TRUE(Scene::Find("Main/Screens/Gallery/" + page + "/Frame")->IsActive()) << page;
    }
}

TEST_F(GalleryScreenTest, WhoeverReadsHisAchievementsComesBackToThem) {
    Tap("Footer/MyWorks");
    Wait(1);
    Tap("MyWorks/Frame/Tabs/Strip/Achievements");
    Wait(1);
    ReturnLater();
    EXPECT_TRUE(Scene::Find("Main/Screens/Gallery/MyWorks/Frame/Achievements")->IsActive());
    EXPECT_FALSE(Scene::Find("Main/Screens/Gallery/MyWorks/Frame/Works")->IsActive());
}

TEST_F(GalleryScreenTest, NothingElseSlidesWhilePagesDo) {
    Note("collection_enter");
    Tap("Garden");
    Step(3);
    Tap("Footer/Daily");
    Drag({900, 800}, {200, 800}, 4);
    Wait(1);
    const auto& tags = Scene::Find("Main/Screens/Gallery/Daily/Frame/BelowHeader/Tags/Strip/Content")->Children();
    Tap("Daily/Frame/BelowHeader/Tags/Strip/Content/" + tags.front()->Name()); // is shown already
    Wait(1);
    EXPECT_EQ(collections, "Garden ");

    Tap("Footer/MyWorks");
    Wait(1);
    Tap("MyWorks/Frame/Tabs/Strip/Achievements");
    Step(3);
    Tap("Footer/News");
    Step(3);
    EXPECT_EQ(RectOf(*Scene::Find("Main/Screens/Gallery/MyWorks/Frame/Achievements")).AnchoredPosition().x, 0);
}

TEST_F(GalleryScreenTest, NobodyMeansACardThatSlidesBy) {
    for (int frames : {2, 4, 6, 8, 10, 12})
        for (const char* page : {"Footer/Daily", "Footer/Categories"}) {
            Tap(page);
            Step(frames);
            GameTest::Tap(Vector2(300, 1000));
            Wait(1);
            EXPECT_TRUE(IsShown(GuiScreenType::Gallery)) << frames << page;
            EXPECT_FALSE(GuiPopupManager::Instance()->IsAnyPopupShowing()) << frames << page;
            if (HasFailure()) return;
        }
    GameTest::Tap(Vector2(300, 1000));
    Wait(1);
    EXPECT_FALSE(IsShown(GuiScreenType::Gallery));
}

// Only the rest of a double click isn't meant for what has come to light.
TEST_F(GalleryScreenTest, WhoeverComesBackPressesWhatHeSeesAtOnce) {
    const Vector2 back(80, 1780), calendar(435, 100);
    auto page = [] {
        return IsShown(GuiScreenType::Gallery) ? GalleryManager::Instance()->LastGameInfo->galleryType
                                               : GalleryType::None;
    };
    for (int frames : {6, 12, 18, 24})
        for (bool isKey : {true, false}) {
            SCOPED_TRACE(std::to_string(frames) + " frames after the " + (isKey ? "key" : "click"));
            Tap("Footer/Categories");
            Wait(1);
            PlaySample({6, 6, 6});
            Wait(1);
            if (isKey) {
                GameTest::Tap(calendar); // the tray is there
                driver->Order("back");
                Raise(OnEscapeButtonClicked);
                Step(frames);
            } else {
                GameTest::Tap(back);
                Step(frames);
                for (float slip : {0, 8, 30}) GameTest::Tap(back - Vector2(0, slip));
            }
            EXPECT_EQ(page(), GalleryType::Category);
            GameTest::Tap(calendar);
            Wait(1);
            EXPECT_EQ(page(), GalleryType::Daily);
            if (HasFailure()) return;
        }
    GameTest::Tap(back);
    Wait(1);
    EXPECT_EQ(page(), GalleryType::None) << "there is something that could have been pressed";
}

TEST_F(GalleryScreenTest, TheMakersHearOfTheCollectionWhoseEndWasReached) {
    Note("collection_scroll");
    auto pull = [] { Drag({500, 300}, {500, 1800}, 5); };
    auto scroll = [&pull](const char* collection) {
        Tap(collection);
        Wait(0.6f);
        for (int i = 0; i < 4; i++) {
            pull();
            Wait(1);
        }
    };
    scroll("Garden");
    pull();
    Tap("Places"); // as long as the old list still moves
    Wait(2);
    EXPECT_EQ(collections, "Garden ");
    scroll("Places");
    EXPECT_EQ(collections, "Garden Places ");
    // Whoever comes back to the end hasn't reached it again.
    scroll("Garden");
    GuiScreenManager::Instance()->ChangeTo(GuiScreenType::Settings);
    Wait(1);
    GuiScreenManager::Instance()->ChangeTo(GuiScreenType::Gallery);
    Wait(1);
    for (const char* page : {"Footer/Daily", "Footer/Categories"}) {
        Tap(page);
        Wait(1);
    }
    EXPECT_EQ(collections, "Garden Places Garden ");
}

// The player's own page has none but begun ones. The Back key leads back to where he was.
TEST_F(GalleryScreenTest, MorePicturesAreThereWhereNewOnesHang) {
    const struct {
        GalleryType from;
        bool isBackKey;
        GalleryType to;
    } cases[] = {{GalleryType::MyWorks, false, GalleryType::Category},
        {GalleryType::MyWorks, true, GalleryType::MyWorks}, {GalleryType::Daily, false, GalleryType::Daily}};
    const auto& works = *GalleryManager::Instance()->GetArtworksByType(CollectionType::MyWorks);
    GameStats().WasGameRated = true;
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        auto picture = GalleryManager::Instance()->CurrentDayArtwork()->artwork;
        auto record = SerializedStateData::Create(*picture);
        record->isEdited = true;
        ReturnLater();
        Tap("Footer/" + NameOf(each.from));
        Wait(1);
        ASSERT_EQ(works.size(), 1u);
        Vector2 place(0);
        for (const auto& cell : Scene::FindAll<PreviewButtonNew>())
            if (cell->Name() == picture->Name() && cell->Owner().IsActiveInHierarchy())
                place = ScreenOf(cell->GetTransform().Position());
        GameTest::Tap(place);
        Wait(2);
        ASSERT_TRUE(IsShown(GuiScreenType::VellorGameplay));
        GameController::Instance()->ShowDebugResult();
        auto buttons = [] { return Scene::Find("Main/Screens/Result/Buttons")->GetComponent<CanvasGroup>(); };
        ASSERT_TRUE(WaitFor([&] { return IsShown(GuiScreenType::VellorResult) && buttons()->IsInteractable(); }));
        if (each.isBackKey)
            Raise(OnEscapeButtonClicked);
        else
            Tap("Main/Screens/Result/Buttons/Close");
        Wait(2);
        GuiScreenManager::Instance()->Show(GuiScreenType::Gallery);
        Wait(1);
        EXPECT_EQ(GalleryManager::Instance()->LastGameInfo->galleryType, each.to);
        for (; GuiPopupManager::Instance()->IsAnyPopupShowing(); Wait(1)) GuiPopupManager::Instance()->Hide();
    }
}

TEST_F(GalleryScreenTest, WhoeverWantsMoreSeesTheFirstOneThatHeHasNotFinished) {
    auto cards = [] { return Scene::Find("Main/Screens/Gallery/Categories")->GetComponentsBelow<PreviewButtonNew>(); };
    for (const auto& card : cards()) {
        Artwork picture(card->Name());
        SerializedStateData::Create(picture)->isCompleted = true;
    }
    auto isInView = [&] {
        auto all = cards();
        return std::any_of(all.begin(), all.end(), [](const auto& card) {
            float y = ScreenOf(card->GetTransform().Position()).y;
            auto state = Artwork(card->Name()).template GetValue<SerializedStateData>();
            return y > 200 && y < 1700 && !(state && state->isCompleted);
        });
    };
    ReturnLater();
    EXPECT_FALSE(isInView()) << "whoever only comes back is where he was";
    GalleryManager::Instance()->IsLookingForMore = true;
    ReturnLater();
    EXPECT_TRUE(isInView());
}

TEST_F(GalleryScreenTest, APictureIsPlayedFinishedSharedAndPlayedAgain) {
    const std::string picture = FirstShown();
    std::string starts;
    Callback<void(const std::string&, const Analytics::Parameters&)> listener(
        [&](const std::string& name, const Analytics::Parameters&) {
            if (name == "picture_start" || name == "picture_continue") starts += name + " ";
        });
    Analytics::OnSent += listener;
    SerializedStateData::Create(
        *GalleryManager::Instance()
             ->GetArtworksByMatcher(GalleryManager::Instance()->FirstEntry(CollectionType::Popular)->galleryMatcher)
             .front()
             .artwork);
    TapticManager::IsEnabled = false;
    Phone::Calls::Take();
    Tap(picture);
    Wait(2);
    ASSERT_EQ(GuiScreenManager::Instance()->ActiveScreen()->ScreenType(), GuiScreenType::VellorGameplay);
    GameController::Instance()->ShowDebugResult();
    Wait(0.5f);
    Raise(OnEscapeButtonClicked); // the celebration isn't over
    auto buttons = [] { return Scene::Find("Main/Screens/Result/Buttons")->GetComponent<CanvasGroup>(); };
    ASSERT_TRUE(WaitFor([&] { return IsShown(GuiScreenType::VellorResult) && buttons()->IsInteractable(); }));
    EXPECT_EQ(Phone::Calls::Count("ZkVibrationManagerPlayVibration"), 0);
    Shoot("result");
    auto take = [] { return Scene::Find("Main/Screens/Result/Photo")->GetComponent<Screenshoter>()->Take(); };
    Tap("Main/Screens/Result/Buttons/Share"); // takes one, too
    auto photo = take();
    auto underConfetti = photo->EncodePng();
    EXPECT_NE(photo->Pixel(540, 540), photo->Pixel(540, 1060)) << "there is only paper";
    for (int x = 0; x < 1080; x += 20) ASSERT_EQ(photo->Pixel(x, 1060), photo->Pixel(0, 540)) << "paper has an edge";
    Wait(4);
    EXPECT_EQ(underConfetti, take()->EncodePng());
    EXPECT_EQ(photo->Width(), 1080);
    Tap("Main/Screens/Result/Buttons/Close");
    Wait(2);
    EXPECT_FALSE(GuiScreenManager::Instance()->ActiveScreen());

    GameStats().WasGameRated = true;
    GuiScreenManager::Instance()->Show(GuiScreenType::Gallery, Transition::Covered);
    Wait(1.5f);
    Shoot("gallery-after");
    for (; GuiPopupManager::Instance()->IsAnyPopupShowing(); Wait(1))
        GuiPopupManager::Instance()->Hide(); // the first achievements
    // Whoever double-clicks everything keeps his picture, wherever on it he does so.
    const std::string card = "Main/Popups/PreviewArtwork/Card/";
    auto doubleClick = [](const std::string& name) {
        Vector2 place = ScreenOf(Scene::Find(name)->GetTransform().Position());
        for (int click = 0; click < 2; click++) {
            GameTest::Tap(place);
            Step(10);
        }
        Wait(1);
    };
    Tap(picture);
    Wait(1);
    Shoot("preview");
    ASSERT_TRUE(GuiPopupManager::Instance()->ActivePopup().As<PreviewArtwork>());
    for (int time = 0; time < 2; time++) {
        doubleClick(card + "Restart");
        Shoot("preview-question");
        EXPECT_EQ(Scene::Find(card + "Question")->IsActive(), time == 0) << "the second one keeps it";
    }
    doubleClick(card + "Close");
    EXPECT_FALSE(GuiPopupManager::Instance()->IsAnyPopupShowing());
    EXPECT_TRUE(IsShown(GuiScreenType::Gallery));
    doubleClick(picture);
    ASSERT_TRUE(GuiPopupManager::Instance()->ActivePopup().As<PreviewArtwork>());
    Tap(card + "Restart");
    Wait(0.5f);
    Tap(card + "Question/BeginAgain");
    Wait(2);
    EXPECT_EQ(GuiScreenManager::Instance()->ActiveScreen()->ScreenType(), GuiScreenType::VellorGameplay);
    EXPECT_EQ(GameController::Instance()->Puzzle().FilledPolygonsCount(), 0);
    EXPECT_FALSE(GameController::Instance()->GetData()->ArtworkStateData->isCompleted);
    EXPECT_GT(GameController::Instance()->GetData()->ArtworkStateData->startedDate, DateTime(2026, 1, 1));
    EXPECT_EQ(starts, "picture_start picture_continue ");
    Analytics::OnSent -= listener;
}

// Large in every window, and still there when the board has taken its place.
TEST_F(GalleryScreenTest, AFinishedPictureIsShownWhereItsBoardWillBe) {
    GalleryArtwork picture = GalleryManager::Instance()->GetArtworksByType(CollectionType::Category)->front();
    auto record = SerializedStateData::Create(*picture.artwork);
    std::fill(record->Progress.begin(), record->Progress.end(), 1.0f);
    picture.artwork->SetValueDynamic(record);
    PreviewArtwork::Show(std::make_shared<GameplayData>(GameplayData{picture, record}));
    Bounds shown;
    for (Vector2 window : {Vector2(1080, 1920), {3413, 1920}, {1708, 1920}}) {
        Application::SetScreenSize(window);
        Step(60);
        auto preview = Scene::Find("Main/Popups/PreviewArtwork/Card/Picture/Preview");
        ASSERT_TRUE(preview);
        shown = preview->GetComponent<MeshRenderer>()->WorldBounds();
        EXPECT_NEAR(shown.Size().x, window.x < 1200 ? 1000 : 1255, 1);
        auto frame = RectOf(*preview->Parent()).WorldCorners();
        EXPECT_NEAR(shown.min.x, frame[0].x, 1);
        EXPECT_NEAR(shown.max.y, frame[2].y, 1);
    }
    Tap("Main/Popups/PreviewArtwork/Card/Button");
    Wait(0.5f);
    Bounds board = Board().GetComponent<MeshRenderer>()->WorldBounds();
    for (int axis : {0, 1}) {
        EXPECT_NEAR(board.min[axis], shown.min[axis], 2) << axis;
        EXPECT_NEAR(board.max[axis], shown.max[axis], 2) << axis;
    }
}

TEST_F(GalleryScreenTest, TheGroundOfTheAnnouncersFillsAWideWindow) {
    Application::SetScreenSize({3413, 1920});
    Step(3);
    for (int swipe = 0; swipe < 7; swipe++) {
        float left = 0, right = 0;
        for (const auto& part :
            Scene::Find("Main/Screens/Gallery/Announcers/Cards/Back")->GetComponentsBelow<Facets>()) {
            auto corners = RectOf(*part).WorldCorners();
            left = std::min(left, corners[0].x);
            right = std::max(right, corners[2].x);
        }
        EXPECT_LT(left, -3413 / 2 - 50) << swipe; // its edge is jagged
        EXPECT_GT(right, 3413 / 2 + 50) << swipe;
        Drag({2000, 1700}, {1500, 1700}, 10);
        Step(60);
    }
}
