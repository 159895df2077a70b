// Screens and popups as a player meets them.
#include "engine/assets/Resources.h"
#include "engine/device/Preferences.h"
#include "engine/device/Reachability.h"
#include "framework/general/abstraction/Privacy.h"
#include "game/app/Settings.h"
#include "game/gallery/news/AvailabilityChecker.h"
#include "game/player/RateUs.h"
#include "game/player/statistics/CommonStatistics.h"
#include "tests/game/GameTest.h"
#include "tests/services/ads/Advertising.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"
#include "ui/screens/GuiPopupManager.h"

using namespace Game;
using namespace Engine;

namespace {

struct ScreensTest : GameTest {
    ScreensTest() {
        screens->DestroyLoaderScreen();
        Step(40);
    }
    static void Tap(const std::string& name) {
        GameTest::Tap(name);
        Step(30);
    }

    Ref<GuiScreenManager> screens = GuiScreenManager::Instance();
    Ref<GuiPopupManager> popups = GuiPopupManager::Instance();
};
struct StartTest : GameTest {};

// Knows the address of the terms only when its server has answered.
struct SlowPrivacy : Modules::General::Abstraction::IPrivacyManager {
    std::vector<std::function<void(bool, const std::string&)>> asked;
    bool IsPrivacyButtonAvailable() const override { return true; }
    bool WasPersonalDataDeleted() const override { return false; }
    void SetWasPersonalDataDeleted(bool) override {}
    void GetTermsAndPolicyURI(std::function<void(bool, const std::string&)> callback) override {
        asked.push_back(std::move(callback));
    }
    DESCRIBE(SlowPrivacy, (Modules::General::Abstraction::IPrivacyManager))
};
DESCRIBED(SlowPrivacy)

}

TEST_F(StartTest, PopupsComeWhenTheStartingPictureHasGone) {
    auto popups = GuiPopupManager::Instance();
    popups->Show(GuiPopupType::NoVideo);
    GuiScreenManager::Instance()->DestroyLoaderScreen();
    for (; Scene::Find("LoaderScreen"); Step()) ASSERT_FALSE(popups->IsAnyPopupShowing());
    Step(2);
    EXPECT_TRUE(popups->IsAnyPopupShowing());
}

TEST_F(ScreensTest, TheSettingsSwitchWhatTheyShow) {
    EXPECT_FALSE(Scene::Find("LoaderScreen"));
    screens->Show(GuiScreenType::Settings);
    Step(8);
    Shoot("settings-coming");
    Step(60);
    Shoot("settings");
    auto& common = CommonStats();
    EXPECT_TRUE(common.IsTapticEnabled);
    Tap("Vibration");
    EXPECT_FALSE(common.IsTapticEnabled);
    Tap("Eco");
    EXPECT_TRUE(common.IsEcoMode());
    Tap("Sound");
    EXPECT_EQ(Preferences::GetInt("sounds_key", 1), 0);
    // A double click switches once.
    GameTest::Tap("Vibration");
    Step(6);
    Tap("Vibration");
    EXPECT_TRUE(common.IsTapticEnabled);
    EXPECT_TRUE(Scene::Find("Vibration")->GetComponent<TriggerScaleButton>()->IsOn());
    // A finger that slides off changes nothing.
    auto eco = Scene::Find("Eco")->GetComponent<TriggerScaleButton>();
    Vector2 place = screens->WorldCamera()->WorldToScreen(eco->GetTransform().Position());
    Input::Press(0, place);
    Step(2);
    EXPECT_FALSE(eco->IsOn());
    Input::Move(0, place + Vector2(0, 700));
    Step(2);
    Input::Release(0, place + Vector2(0, 700));
    Step(2);
    EXPECT_TRUE(eco->IsOn());
    EXPECT_TRUE(common.IsEcoMode());
    Step(20);
    EXPECT_NEAR(RectOf(*eco->Owner().Find("On/Knob")).AnchoredPosition().x, 26, 0.01f) << "it stayed halfway";
    EXPECT_NEAR(RectOf(*eco->Owner().Find("Off/Knob")).AnchoredPosition().x, -26, 0.01f);
    Shoot("settings-changed");
    Application::SetScreenSize({1080, 2340});
    Step(2);
    Shoot("settings-tall");
    EXPECT_EQ(screens->ScreenCoords().height, 2340);
}

// Its rows follow each other without a gap that would answer to nobody.
TEST_F(ScreensTest, ACardOfTheSettingsMakesRoomForEverySwitchThatIsOffered) {
    screens->Show(GuiScreenType::Settings);
    auto card = Scene::Find("Switches");
    Instantiate(*Scene::Find("Eco"), card)->SetName("Another");
    Step(60);
    Shoot("settings-another");
    float end = 14;
    for (const char* name : {"Sound", "Music", "Vibration", "Eco", "Another"}) {
        const RectTransform& row = RectOf(*card->Find(name));
        float top = -row.AnchoredPosition().y - row.Size().y * (1 - row.Pivot().y);
        EXPECT_NEAR(top, end, 0.01f) << name;
        EXPECT_EQ(row.Size(), Vector2(1000, 152)) << name;
        end = top + row.Size().y;
    }
    EXPECT_NEAR(RectOf(*card).Size().y, end + 14, 0.01f);
    EXPECT_FALSE(Scene::Find("Links")->IsActive()) << "there is nothing to rate, and there are no terms";
}

TEST_F(ScreensTest, TheTermsOpenOnceAndNobodyWaitsLong) {
    auto privacy = std::make_shared<SlowPrivacy>();
    Modules::General::Services::CreateServiceSingleton<Modules::General::Abstraction::IPrivacyManager>(privacy);
    Reachability::Pretend(NetworkKind::LocalNetwork);
    Application::SetOpensAddresses(false);
    int opened = 0;
    Application::OnAddressOpened += [&](const std::string&) { opened++; };
    auto type = [&] { return popups->IsAnyPopupShowing() ? popups->ActivePopup()->PopupType() : GuiPopupType::None; };
    screens->Show(GuiScreenType::Settings);
    Step(60);
    Vector2 place = ScreenOf(Scene::Find("Terms")->GetTransform().Position()) - Vector2(0, 70); // below its upper edge
    auto press = [&](int times) {
        for (int i = 0; i < times; i++) {
            Input::Press(0, place);
            Step(2);
            Input::Release(0, place);
            Step(30);
        }
    };
    press(3);
    Shoot("settings-terms");
    EXPECT_EQ(type(), GuiPopupType::Loading);
    ASSERT_EQ(privacy->asked.size(), 1u);
    privacy->asked[0](true, "https://terms.example/");
    Step(30);
    EXPECT_EQ(type(), GuiPopupType::None);
    EXPECT_EQ(opened, 1);

    press(1);
    Step(300);
    EXPECT_EQ(type(), GuiPopupType::GdprRequestError);
    popups->Hide();
    Step(60);
    press(1);
    popups->PressBack();
    Step(60);
    for (const auto& answer : privacy->asked) answer(true, "https://terms.example/"); // too late
    Step(300);
    EXPECT_EQ(type(), GuiPopupType::None);
    EXPECT_EQ(opened, 1);
}

// Where the desktop sizes the window itself, its size comes a little later than the picture.
TEST_F(ScreensTest, TheFirstPictureIsSeenWholeInEveryWindow) {
    auto loader = ObjectCreator::CreateObject<LoaderScreen>(
        Resources::Load<SceneObject>("Prefabs/Screens/LoaderScreen"), &screens->Owner());
    loader->Show();
    Step();
    for (Vector2 screen :
        {Vector2(1080, 1920), Vector2(1344, 1920), Vector2(7680, 1920), Vector2(1080, 2592), Vector2(1080, 4860)}) {
        Application::SetScreenSize(screen);
        Step();
        // The tutorial lays its pieces over the drawing. There is a name below it.
        Vector2 drawing = loader->GetPuzzleBounds(screens->ScreenCoords()).Size();
        EXPECT_NEAR(drawing.x, drawing.y, drawing.x / 20);
        float part = drawing.x / std::min(screen.x, screen.y);
        EXPECT_TRUE(part > 0.3f && part < 0.9f && drawing.y < screen.y / 2) << screen.x << " " << part;
        EXPECT_EQ(Look()->Pixels().front(), (Color32{255, 255, 255})) << "the paper goes on beside it";
    }
}

TEST_F(ScreensTest, TheFirstPictureStandsStillWhileTheDeviceGetsReadyForTheNextScreens) {
    auto loader = ObjectCreator::CreateObject<LoaderScreen>(
        Resources::Load<SceneObject>("Prefabs/Screens/LoaderScreen"), &screens->Owner());
    loader->Show();
    Step();
    auto picture = Look()->Pixels();
    Step(4);
    EXPECT_TRUE(loader->Owner().Find("Rehearsal/Letters")->IsActiveInHierarchy());
    EXPECT_EQ(Look()->Pixels(), picture);
    loader->Hide();
    EXPECT_FALSE(loader->Owner().Find("Rehearsal")->IsActive());
}

// A screen that forgets it would be opened again beside itself.
TEST_F(ScreensTest, EveryTemplateNamesTheTypeUnderWhichItIsKept) {
    auto storage = ContentStorage::Instance();
    auto check = [&]<class Control, class Kind>(Kind (Control::*kind)() const) {
        for (const auto& [name, value] : TypeOf<Kind>().Values()) {
            auto type = static_cast<Kind>(value);
            auto prefab = storage->PrefabByType(type);
            if (auto control = prefab ? prefab->template GetComponent<Control>() : Ref<Control>()) {
                EXPECT_EQ((*control.*kind)(), type) << storage->LinkWrapperByType(type)->link.FullPath();
            }
        }
    };
    check(&GuiScreen::ScreenType);
    check(&GuiPopup::PopupType);
}

TEST_F(ScreensTest, OneScreenTurnsIntoTheNext) {
    int shown = 0;
    auto settings = screens->Show(GuiScreenType::Settings, Transition::Covered, [&](EngineUiControl&) { shown++; });
    EXPECT_EQ(shown, 1);
    EXPECT_EQ(screens->Show(GuiScreenType::Settings, Transition::Bare, [&](EngineUiControl&) { shown++; }), settings);
    EXPECT_EQ(shown, 1);
    Step(60);
    auto seen = [] { return Look()->Pixels(); };
    popups->Show(GuiPopupType::NoVideo);
    Step(60);
    auto before = seen();
    screens->Hide(Transition::Covered);
    popups->Hide();
    EXPECT_FALSE(popups->IsAnyPopupShowing()) << "it would be seen twice";
    Step(3);
    EXPECT_FALSE(settings);
    EXPECT_EQ(seen(), before) << "nobody sees that there is nothing";
    screens->Show(GuiScreenType::Gallery, Transition::Covered);
    Step(10);
    Shoot("turning");
    Step(50);
    EXPECT_FALSE(Scene::Find("Main/TransactionScreen/Fade")->IsActive());

    screens->Hide(GuiScreenType::Settings, Transition::Covered); // there is none
    Step(60);
    EXPECT_FALSE(Scene::Find("Main/TransactionScreen/Fade")->IsActive());
}

TEST_F(ScreensTest, AScreenIsHiddenWhileAnotherOneGoes) {
    screens->Show(GuiScreenType::Settings);
    screens->Show(GuiScreenType::VellorResult);
    std::string hidden;
    auto note = [&](GuiScreen& screen) { hidden += Engine::NameOf(screen.ScreenType()) + " "; };
    screens->Hide(Transition::Covered, note);
    screens->Hide(GuiScreenType::Settings, Transition::Bare, note);
    screens->Hide(GuiScreenType::VellorResult, Transition::Covered, note); // on its way already
    Step(60);
    EXPECT_EQ(hidden, "VellorResult Settings ");
    EXPECT_FALSE(screens->ActiveScreen());
}

TEST_F(ScreensTest, AScreenGoesThoughWhoeverHidesItFails) {
    screens->Show(GuiScreenType::Settings);
    Step(60);
    screens->ChangeTo(GuiScreenType::Loader); // has no template
    Step(60);
    EXPECT_FALSE(Scene::Find("Main/Screens/Settings"));
}

TEST_F(ScreensTest, TheResultNamesThePicture) {
    MakeSample({0, 0, 0});
    sample.artwork->SetName("EasterEgg");
    Play(sample, sampleRecord);
    ASSERT_TRUE(IsShown(GuiScreenType::VellorResult));
    EXPECT_EQ(Scene::Find("Main/Screens/Result/Buttons/Name")->GetComponent<TextGraphic>()->GetText(), "Easter egg");
}

TEST_F(ScreensTest, NoBannerFlashesBetweenTwoScreensWithoutOne) {
    using namespace Modules::Advertising;
    auto manager = std::make_shared<AdvertisingManager>();
    auto network = std::make_shared<PaperNetwork>();
    manager->Initialize(
        {network}, std::make_shared<GameFacts>(), {std::make_shared<DefaultAdvertisingTestData>()}, {}, {});
    Modules::General::Services::CreateServiceSingleton<IAdvertisingManager>(manager);
    screens->ChangeTo(GuiScreenType::Settings); // also when no other one is up
    Step(60);
    EXPECT_TRUE(IsShown(GuiScreenType::Settings));
    manager->TryShowAdByModule(AdModule::Banner, "Default");
    screens->ChangeTo(GuiScreenType::Settings);
    Step(120);
    EXPECT_EQ(network->banner->shownAt, "");
    screens->Hide();
    Step(60);
    EXPECT_TRUE(network->banner->isUp);
}

TEST_F(ScreensTest, PopupsWaitForTheirTurnOrTakeThePlace) {
    auto type = [&] { return popups->IsAnyPopupShowing() ? popups->ActivePopup()->PopupType() : GuiPopupType::None; };
    popups->Show(GuiPopupType::NoInternet);
    popups->Show(GuiPopupType::NoVideo);
    popups->Show(GuiPopupType::Loading);
    EXPECT_EQ(type(), GuiPopupType::NoInternet);
    Step(8);
    Shoot("popup-coming");
    GameTest::Tap("Main/Popups/NoInternet/Card/Button"); // he can't have read it yet
    Step(40);
    EXPECT_EQ(type(), GuiPopupType::NoInternet);
    Shoot("popup");
    // A double click is one answer.
    int answers = 0;
    Callback<void(GuiPopupType, PopupAnswer)> count([&](GuiPopupType, PopupAnswer) { answers++; });
    GuiPopup::OnAnswered += count;
    Vector2 button = ScreenOf(Scene::Find("Main/Popups/NoInternet/Card/Button")->GetTransform().Position());
    GameTest::Tap(button);
    GameTest::Tap(button);
    Step(30);
    GuiPopup::OnAnswered -= count;
    EXPECT_EQ(answers, 1);
    EXPECT_EQ(type(), GuiPopupType::NoVideo);
    Step(30);
    Callback<void(GuiPopupType, PopupAnswer)> unexpected([](GuiPopupType, PopupAnswer) { FAIL() << "no click"; });
    GuiPopup::OnAnswered += unexpected;
    EXPECT_TRUE(popups->PressBack());
    EXPECT_TRUE(popups->PressBack()) << "it is still to be seen";
    GuiPopup::OnAnswered -= unexpected;
    Step(30);
    EXPECT_EQ(type(), GuiPopupType::Loading);
    Shoot("popup-loading");

    popups->Hide();
    popups->Show(GuiPopupType::NoVideo);
    Step(40);
    popups->ShowNow(GuiPopupType::NoInternet);
    popups->Hide(); // the one before is on its way already
    Step(60);
    EXPECT_EQ(type(), GuiPopupType::NoInternet);
    popups->Hide();
    popups->ShowNow(GuiPopupType::NoVideo);
    Step(60);
    EXPECT_EQ(type(), GuiPopupType::NoVideo);

    // Nobody is forgotten who can't wait, nor who can.
    popups->Show(GuiPopupType::RateUs);
    popups->Hide();
    popups->ShowNow(GuiPopupType::NoInternet);
    popups->ShowNow(GuiPopupType::Loading);
    for (auto expected : {GuiPopupType::Loading, GuiPopupType::NoInternet, GuiPopupType::RateUs}) {
        Step(60);
        EXPECT_EQ(type(), expected);
        popups->Hide();
    }
    Step(60);
    popups->Show(GuiPopupType::NoVideo);
    popups->Hide({}, Pace::AtOnce);
    EXPECT_EQ(type(), GuiPopupType::None);
    EXPECT_FALSE(Scene::Find("Blocker")->IsActive());
    // Without an animation it may be gone before Show returns.
    popups->RootRectTransform()->Owner().SetActive(false);
    popups->Show(GuiPopupType::NoVideo, [this](EngineUiControl&) { popups->Hide(); });
    EXPECT_EQ(type(), GuiPopupType::None);
    EXPECT_FALSE(Scene::Find("Blocker")->IsActive());
}

TEST_F(ScreensTest, WhoeverWantsAPopupHiddenIsAnsweredOnceItHasGone) {
    std::string answered;
    popups->Show(GuiPopupType::NoInternet);
    Step(60);
    popups->Hide([&](EngineUiControl&) { answered += "first "; });
    Step(2);
    popups->Hide([&](EngineUiControl&) {
        answered += "second ";
        popups->Show(GuiPopupType::NoVideo);
        popups->Hide([&](EngineUiControl&) { answered += "next "; });
    });
    popups->ActivePopup()->Close(PopupAnswer::Refused, [&] { answered += "third "; });
    EXPECT_EQ(answered, "");
    Step(120);
    EXPECT_EQ(answered, "first second third next ");
}

TEST_F(ScreensTest, APopupThatSomebodyDestroysMakesWay) {
    int hidden = 0;
    for (bool isHiding : {true, false}) {
        popups->Show(GuiPopupType::NoInternet);
        Step(40);
        if (isHiding) popups->Hide([&](EngineUiControl&) { hidden++; });
        Step(2);
        Engine::Destroy(&popups->ActivePopup()->Owner());
        Step(2);
        EXPECT_FALSE(Scene::Find("Blocker")->IsActive());
    }
    EXPECT_EQ(hidden, 1) << "whoever waits for it goes on";
    popups->Show(GuiPopupType::NoVideo);
    EXPECT_TRUE(popups->IsAnyPopupShowing());
}

TEST_F(ScreensTest, AScreenThatSomebodyDestroysMakesWay) {
    for (auto next : {GuiScreenType::Gallery, GuiScreenType::Settings}) {
        screens->ChangeTo(next);
        Step(40);
        EXPECT_TRUE(IsShown(next));
        Engine::Destroy(&screens->ActiveScreen()->Owner());
        Step(2);
    }
}

TEST_F(ScreensTest, ARatingIsAskedForWithStars) {
    popups->Show(GuiPopupType::RateUs);
    Step(30);
    Shoot("rate-us");
    EXPECT_FALSE(AvailabilityCheckerRateUs().IsAvailable()) << "there is no shop";
    RateUs::Rate();
    EXPECT_FALSE(GameStats().WasGameRated);
    setenv("FACETS_URLS_ANDROID", "https://shop.example/facets", 1);
    Application::SetOpensAddresses(false);
    EXPECT_TRUE(AvailabilityCheckerRateUs().IsAvailable());
    Tap("Main/Popups/RateUs/Card/Button");
    Step(30);
    EXPECT_FALSE(AvailabilityCheckerRateUs().IsAvailable());
    EXPECT_FALSE(popups->IsAnyPopupShowing());
}
