// Screens and popups as a player meets them. Run with SHOTS=FOLDER to look at them.
#include "engine/assets/Template.h"
#include "engine/device/Application.h"
#include "engine/device/Preferences.h"
#include "game/app/RateUs.h"
#include "game/app/Settings.h"
#include "game/gallery/news/AvailabilityChecker.h"
#include "game/player/statistics/StatsManager.h"
#include "tests/engine/ui/Interface.h"
#include "ui/screens/GuiPopupManager.h"
#include "ui/screens/GuiScreenManager.h"

using namespace Game;
using namespace Engine;

namespace {

struct ScreensTest : testing::Test {
    ScreensTest() {
        Application::SetDataFolder(folder);
        Window::Open({.isOffscreen = true, .screenSize = {1080, 1920}, .scale = 0.5f});
        Template::LoadScene("Scenes/Stage");
        screens = GuiScreenManager::Instance();
        popups = GuiPopupManager::Instance();
        Step(2);
    }
    ~ScreensTest() override {
        Scene::Clear();
        std::filesystem::remove_all(folder);
    }
    static void Step(int frames = 1) {
        for (int i = 0; i < frames; i++) Scene::Step(1 / 60.0f);
    }
    static void Shoot(const std::string& name) {
        if (const char* shots = std::getenv("SHOTS"))
            Files::WriteSafely(std::string(shots) + "/" + name + ".png", Graphics::Screenshot()->EncodePng());
    }
    void Tap(const std::string& name) {
        auto found = Scene::Find(name);
        ASSERT_TRUE(found) << name;
        auto corners = dynamic_cast<RectTransform&>(found->GetTransform()).WorldCorners();
        Vector2 place = screens->WorldCamera()->WorldToScreen((corners[0] + corners[2]) * 0.5f);
        Input::Press(0, place);
        Step(4);
        Input::Release(0, place);
        Step(30);
    }

    std::filesystem::path folder = std::filesystem::temp_directory_path() / ("screens" + std::to_string(getpid()));
    Ref<GuiScreenManager> screens;
    Ref<GuiPopupManager> popups;
};

}

TEST_F(ScreensTest, TheSettingsSwitchWhatTheyShow) {
    screens->DestroyLoaderScreen();
    Step(40);
    EXPECT_FALSE(Scene::Find("LoaderScreen"));
    screens->Show(GuiScreenType::Settings);
    Step(8);
    Shoot("settings-coming");
    Step(60);
    Shoot("settings");
    auto& common = StatsManager::Instance()->CommonStats();
    EXPECT_TRUE(common.IsTapticEnabled);
    Tap("Vibration");
    EXPECT_FALSE(common.IsTapticEnabled);
    Tap("Eco");
    EXPECT_TRUE(common.IsEcoMode());
    Tap("Sound");
    EXPECT_EQ(Preferences::GetInt("sounds_key", 1), 0);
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
    Shoot("settings-changed");
    Application::SetScreenSize({1080, 2340});
    Step(2);
    Shoot("settings-tall");
}

TEST_F(ScreensTest, OneScreenClosesAtATimeAndTheCoverComesDownAgain) {
    screens->DestroyLoaderScreen();
    int shown = 0, hidden = 0;
    auto settings = screens->Show(GuiScreenType::Settings, Transition::Covered, [&](EngineUiControl&) { shown++; });
    EXPECT_EQ(shown, 1);
    EXPECT_EQ(screens->Show(GuiScreenType::Settings, Transition::Bare, [&](EngineUiControl&) { shown++; }), settings);
    EXPECT_EQ(shown, 1);
    Step(60);
    // Twice, as an impatient player does.
    auto again = [&](GuiScreen&) { hidden++, screens->Show(GuiScreenType::Settings, Transition::Covered); };
    screens->Hide(Transition::Covered, again);
    Step(3);
    screens->Hide(Transition::Covered, again);
    EXPECT_EQ(hidden, 0) << "the cover comes first";
    Step(10);
    Shoot("cover");
    Step(60);
    EXPECT_EQ(hidden, 1);
    EXPECT_TRUE(screens->ActiveScreen());
    EXPECT_NE(screens->ActiveScreen(), settings);
    EXPECT_FALSE(Scene::Find("Fade")->IsActive());

    screens->Hide(GuiScreenType::Gallery, Transition::Covered, again); // there is none
    Step(60);
    EXPECT_EQ(hidden, 1);
    EXPECT_FALSE(Scene::Find("Fade")->IsActive());
}

TEST_F(ScreensTest, PopupsWaitForTheirTurnOrTakeThePlace) {
    screens->DestroyLoaderScreen();
    Step(40);
    auto type = [&] { return popups->IsAnyPopupShowing() ? popups->ActivePopup()->PopupType() : GuiPopupType::None; };
    popups->Show(GuiPopupType::NoInternet);
    popups->Show(GuiPopupType::NoVideo);
    popups->Show(GuiPopupType::Loading);
    EXPECT_EQ(type(), GuiPopupType::NoInternet);
    Step(8);
    Shoot("popup-coming");
    Step(40);
    Shoot("popup");
    Tap("Main/Popups/NoInternet/Card/Button");
    EXPECT_EQ(type(), GuiPopupType::NoVideo);
    Step(30);
    EXPECT_TRUE(popups->PressBack());
    EXPECT_TRUE(popups->PressBack()) << "it is still to be seen";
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
}

TEST_F(ScreensTest, ARatingIsAskedForWithStars) {
    screens->DestroyLoaderScreen();
    Step(40);
    popups->Show(GuiPopupType::RateUs);
    Step(30);
    Shoot("rate-us");
    EXPECT_FALSE(AvailabilityCheckerRateUs().IsAvailable()) << "there is no shop";
    GameStats().Rate();
    EXPECT_FALSE(GameStats().WasGameRated);
    setenv("FACETS_URLS_ANDROID", "https://shop.example/facets", 1);
    Application::SetOpensAddresses(false);
    EXPECT_TRUE(AvailabilityCheckerRateUs().IsAvailable());
    Tap("Main/Popups/RateUs/Card/Button");
    Step(30);
    EXPECT_FALSE(AvailabilityCheckerRateUs().IsAvailable());
    EXPECT_FALSE(popups->IsAnyPopupShowing());
}
