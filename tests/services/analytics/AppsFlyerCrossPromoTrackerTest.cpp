#include "services/analytics/AppsFlyerCrossPromoTracker.h"

#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "framework/general/start/Services.h"
#include "services/ads/crosspromo/AdData.h"
#include "services/analytics/ZkAppsFlyerManager.h"
#include "tests/engine/device/LocalServer.h"
#include "tests/platform/device/Frames.h"
#include "tests/platform/device/Phone.h"

namespace Modules::Analytics {

struct KnownIdentifier : General::IAdvertisingIdentifier {
    void GetAdvertisingIdentifier(Callback callback, bool) override { callback("id-5"); }
    Engine::Task<std::string> GetAdvertisingIdentifierAsync(int, bool) override {
        return Engine::Task<std::string>::From("id-5");
    }
    DESCRIBE(KnownIdentifier, (General::IAdvertisingIdentifier))
};
DESCRIBED(KnownIdentifier)

TEST_F(PhoneTest, PromotedGamesAreCreditedToThisOne) {
    std::mutex lock;
    std::string asked;
    LocalServer server; // ends first, before what its answers use
    server->Get("/click/com.lantern", [&](const httplib::Request& request, httplib::Response&) {
        std::lock_guard guard(lock);
        asked = request.target;
    });
    server.Start();
    setenv("FACETS_APPSFLYER_CLICK", server.Address("/click").c_str(), 1);
    General::Services::CreateServiceSingleton<General::IAdvertisingIdentifier>(std::make_shared<KnownIdentifier>());
    Engine::Application::SetOpensAddresses(false);
    std::string opened;
    Engine::Application::OnAddressOpened += [&](const std::string& address) { opened = address; };

    CrossPromo::AdData data;
    data.storeId = "com.lantern";
    data.mediaSource = "facets";
    data.promotionName = "a & b";
    data.appId = "lantern";
    AppsFlyerCrossPromoTracker tracker;
    ZkAppsFlyerManager::SetUserConsent(true);
    std::atomic<bool> isAttributed = false;
    tracker.OnConversionDataReceived += [&] { isAttributed = true; };
    tracker.Initialize();
    tracker.TrackClickAndOpenStore(data, "Door", "1.0");
    EXPECT_EQ(opened, "market://details?id=com.lantern");
    auto answer = [&] {
        std::lock_guard guard(lock);
        return asked;
    };
    Frames::PlayUntil([&] { return !answer().empty() && isAttributed; });
    EXPECT_EQ(answer(), "/click/com.lantern?pid=facets&af_ad=a%20%26%20b&af_sub1=1.0&af_sub2=Door&advertising_id=id-5");

    EXPECT_TRUE(isAttributed);

    // A desktop without a store has a browser, or nothing, which credits nothing.
    auto install = [&](const char* program, const std::string& script) {
        Engine::Files::WriteSafely(folder.Path() / program, "#!/bin/sh\n" + script + "\n");
        std::filesystem::permissions(folder.Path() / program, std::filesystem::perms::owner_all);
    };
    Engine::Application::SetOpensAddresses(true);
    setenv("PATH", folder.Path().c_str(), 1);
    data.storeUrl = "https://lantern.example/";
    int clicks = 0;
    for (bool hasBrowser : {false, true}) {
        if (hasBrowser) {
            install("xdg-mime", "");
            install("xdg-open", "echo \"$1\" > \"$0.said\"");
        }
        {
            std::lock_guard guard(lock);
            asked.clear();
        }
        opened.clear();
        tracker.TrackClickAndOpenStore(data, "Door", "1.0");
        for (int i = 0; i < 20; i++) Frames::Play();
        EXPECT_EQ(!answer().empty(), hasBrowser);
        clicks += !answer().empty();
    }
    EXPECT_EQ(opened, data.storeUrl);
    EXPECT_EQ(clicks, 1);

    Phone::Calls::Take();
    tracker.TrackAdShow("XPROMO_WINDOW_SHOW", "video_shown", data, "");
    EXPECT_EQ(Phone::Calls::Count("ZkAppsFlyerLogRichEvent(\"XPROMO_WINDOW_SHOW\", 5"), 1)
        << testing::PrintToString(Phone::Calls::All());
}

}
