#include "engine/core/Json.h"
#include "services/ads/mediation/AdvertisingEditorCanvas.h"
#include "services/ads/mediation/EditorAdvertisingServiceImplementor.h"
#include "tests/engine/ui/Interface.h"
#include "tests/services/ads/Advertising.h"

namespace Modules::Advertising {

TEST(BannerViewTest, LiesInsideTheScreenPastNotchAndHomeButton) {
    using Settings = CustomBannerSettings;
    using Orientation = Engine::DeviceOrientation;
    struct Case {
        const char* settings;
        Orientation orientation;
        float width, height, anchorX, anchorY, x, y;
    } cases[] = {
        {"{}", Orientation::Portrait, 960, 150, 0.5f, 0, 0, 119},
        {R"({"position":"Top"})", Orientation::Portrait, 960, 150, 0.5f, 1, 0, -138},
        {R"({"position":"Top","useNotchArea":false})", Orientation::Portrait, 960, 150, 0.5f, 1, 0, -75},
        {R"({"currentDeviceDPI":"Custom"})", Orientation::Portrait, 960, 150, 0.5f, 0, 0, 119},
        {R"({"currentDeviceDPI":"Custom","customDeviceDPI":240,"useHomeButtonArea":false})", Orientation::Portrait, 640,
            100, 0.5f, 0, 0, 50},
        {R"({"currentDeviceDPI":"Custom","customDeviceDPI":400,"position":"TopLeft"})", Orientation::LandscapeLeft, 640,
            100, 0, 1, 320, -50},
        {R"({"sizeType":"BannerType_Custom","customBannerSize":{"x":100.5,"y":20},"position":"BottomRight"})",
            Orientation::LandscapeLeft, 301.5f, 60, 1, 0, -213.75f, 74},
        {R"({"position":"BottomLeft"})", Orientation::PortraitUpsideDown, 960, 150, 0, 0, 480, 182},
    };
    for (const Case& each : cases) {
        auto view = BannerView::GetBannerSettings(Engine::Json::Read<Settings>(each.settings), each.orientation);
        EXPECT_EQ(view.size, Engine::Vector2(each.width, each.height)) << each.settings;
        EXPECT_EQ(view.anchor, Engine::Vector2(each.anchorX, each.anchorY)) << each.settings;
        EXPECT_EQ(view.positionShift, Engine::Vector2(each.x, each.y)) << each.settings;
    }
}

class EditorAdvertisingTest : public InterfaceTest {
protected:
    EditorAdvertisingTest() {
        for (const auto& module : service->SupportedAdsModules()) {
            auto* ads = dynamic_cast<ModuleImplementor*>(module.get());
            modules[ads->Module()] = ads;
            ads->OnAdShow += [this, ads](const AdReport& report) {
                heard.push_back("show " + Engine::NameOf(ads->Module()) + " " + Engine::NameOf(report.result));
            };
            ads->OnAdHide += [this, ads](const AdReport& report) {
                heard.push_back("hide " + Engine::NameOf(ads->Module()) + " " + Engine::NameOf(report.result));
            };
        }
        service->Initialize();
    }
    void TapClose() {
        Tap(camera->WorldToScreen(
            Engine::Scene::Find("AdvertisingEditorCanvas/FullScreen/Close")->GetTransform().Position()));
    }

    std::shared_ptr<EditorAdvertisingServiceImplementor> service =
        std::make_shared<EditorAdvertisingServiceImplementor>(AdvertisingEditorSettings::Instance());
    std::map<AdModule, ModuleImplementor*> modules;
    Lines heard;
};

TEST_F(EditorAdvertisingTest, LoadsShowsClosesAndLoadsAgain) {
    auto& video = *modules[AdModule::RewardedVideo];
    auto& interstitial = *modules[AdModule::Interstitial];
    EXPECT_FALSE(video.IsAvailable());
    Engine::Scene::Step(1);
    EXPECT_TRUE(video.IsAvailable());

    video.Show("Booster");
    EXPECT_EQ(heard, Lines{});
    Step(2);
    Shoot("editor-video");
    EXPECT_FALSE(video.IsAvailable());
    TapClose();
    Step();
    EXPECT_EQ(std::exchange(heard, {}), (Lines{"show RewardedVideo Success", "hide RewardedVideo Skip"}));
    Engine::Scene::Step(2);
    EXPECT_TRUE(video.IsAvailable());

    interstitial.Show("BeforeResult");
    Engine::Scene::Step(4.9f);
    TapClose();
    EXPECT_EQ(heard.size(), 1u);
    Engine::Scene::Step(10.2f);
    TapClose();
    Step();
    EXPECT_EQ(std::exchange(heard, {}), (Lines{"show Interstitial Success", "hide Interstitial Success"}));

    modules[AdModule::Banner]->Show("Default");
    Step(2);
    Shoot("editor-banner");
    Engine::Input::PressKey(Engine::Key::Back);
    Step(3);
    EXPECT_EQ(heard, (Lines{"show Banner Success", "hide Banner Success"}));
}

// The close button and the keys belong to what fills the screen.
TEST_F(EditorAdvertisingTest, AVideoCanBeClosedThoughABannerCameMeanwhile) {
    modules[AdModule::RewardedVideo]->Show("Booster");
    modules[AdModule::Banner]->Show("Default");
    Step(2);
    TapClose();
    EXPECT_FALSE(Engine::Scene::Find("AdvertisingEditorCanvas/FullScreen")->IsActive());
    EXPECT_TRUE(Engine::Scene::Find("AdvertisingEditorCanvas/Banner")->IsActive());
}

}
