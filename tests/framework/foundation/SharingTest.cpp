#include "framework/foundation/Sharing.h"

#include "engine/core/Errors.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "framework/foundation/HalvexFoundation.h"
#include "framework/foundation/HalvexHostBuilder.h"
#include "tests/platform/device/Phone.h"

using namespace Halvex;

namespace {

class SharingTest : public PhoneTest {
protected:
    SharingTest() {
        HalvexFoundation::CreateHost()->BuildAndRun();
        Phone::Calls::Take();
    }
    // What has been answered since the last call.
    std::string Heard() {
        Answer();
        return std::exchange(heard, {});
    }

    Engine::Ref<Engine::Texture> texture = Engine::Make<Engine::Texture>(2, 2);
    std::string heard;
    SharingResultDelegate listener = [this](SharingResult result) {
        heard += std::to_string(static_cast<int>(result)) + (std::this_thread::get_id() == main ? " " : "! ");
    };
};

// Has to come before the foundation starts.
TEST(SharingStartTest, NeedsTheFoundation) { EXPECT_THROW(Sharing::Supported(), Engine::InvalidOperationError); }

TEST_F(SharingTest, SharesOnlyWhatIsThere) {
    Sharing::ShowDialog("", Engine::Ref<Engine::Texture>(), ShareDialogOptions::None, listener);
    Sharing::ShowDialog("", std::string(), ShareDialogOptions::None, listener);
    EXPECT_EQ(Phone::Calls::Take(), Lines());
    Sharing::ShowDialog("Look", Engine::Ref<Engine::Texture>(), ShareDialogOptions::None, listener);
    Sharing::ShowDialog("Look", std::string(), ShareDialogOptions::None, listener);
    EXPECT_EQ(Heard(), "1 1 ");
    auto nothing = Sharing::CreateSharingImage({}, "Album");
    nothing->Share(listener);
    nothing->SaveToGallery(listener);
    nothing->ShareToInstagram(listener);
    EXPECT_EQ(Heard(), "3 3 3 ");
    EXPECT_FALSE(Engine::Files::FolderExists(folder.Path() / "shared"));

    Phone::Calls::Take();
    for (const char* name : {"a.mp4", "a.JPG", "a"})
        Sharing::ShowDialog("", std::string(name), ShareDialogOptions::None, {});
    Lines calls = Phone::Calls::Take();
    ASSERT_EQ(calls.size(), 3u);
    EXPECT_NE(calls[0].find("\"video/mp4\""), std::string::npos) << calls[0];
    EXPECT_NE(calls[1].find("\"*/*\""), std::string::npos) << calls[1];
    EXPECT_NE(calls[2].find("\"*/*\""), std::string::npos) << calls[2];
}

TEST_F(SharingTest, TellsTheRealResultInALaterFrame) {
    auto image = Sharing::CreateSharingImage(texture, "Album");
    image->Share(ShareDialogOptions::ExcludeLocalServices, listener);
    EXPECT_EQ(heard, "");
    EXPECT_EQ(Heard(), "1 ");
    auto kept = Engine::Files::List(folder.Path() / "shared");
    ASSERT_EQ(kept.size(), 1u);
    Engine::Texture read;
    EXPECT_TRUE(read.Decode(Engine::Files::Read(kept[0])));

    // A full disk, say.
    Engine::Files::DeleteFolder(folder.Path() / "shared");
    Engine::Files::WriteSafely(folder.Path() / "shared", "no folder");
    image->Share(listener);
    EXPECT_EQ(Heard(), "3 ");
}

TEST_F(SharingTest, EveryPictureLandsOnceAmongThePlayersOwn) {
    setenv("HOME", folder.Path().c_str(), 1);
    setenv("XDG_CONFIG_HOME", "", 1);
    setenv("XDG_DATA_HOME", (folder.Path() / "data").c_str(), 1);
    Engine::Application::SetDataFolder(folder.Path() / "data/facets");
    auto other = Engine::Make<Engine::Texture>(3, 3);
    for (const auto& picture : {texture, other, texture})
        Sharing::CreateSharingImage(picture, "Album")->Share(listener);
    EXPECT_EQ(Heard(), "1 1 1 ");
    EXPECT_EQ(Engine::Files::List(folder.Path() / "Pictures/Facets").size(), 2u);
}

TEST_F(SharingTest, SavesToTheGalleryOnce) {
    auto image = Sharing::CreateSharingImage(texture, "Album");
    auto lost = Sharing::CreateSharingVideo("nowhere.mp4", "Album");
    for (int i = 0; i < 2; i++) {
        image->SaveToGallery(listener);
        heard += Heard();
    }
    EXPECT_EQ(std::exchange(heard, {}), "1 1 ");
    EXPECT_EQ(Phone::Calls::Count("saveImageDataToGallery"), 1);
    for (int i = 0; i < 2; i++) {
        lost->SaveToGallery(listener);
        heard += Heard();
    }
    EXPECT_EQ(std::exchange(heard, {}), "3 3 ");

    auto last = Sharing::CreateSharingImage(texture, "Album");
    Phone::Calls::Take();
    SharingAssetsBatch batch({nullptr, image, lost, last});
    batch.SaveToGallery(listener);
    batch.SaveToGallery(listener);
    EXPECT_EQ(heard, "3 ");
    EXPECT_EQ(Heard(), "3 3 ");
    EXPECT_EQ(Phone::Calls::Take().size(), 1u);
    SharingAssetsBatch({nullptr, nullptr}).SaveToGallery(listener);
    SharingAssetsBatch({}).SaveToGallery(listener);
    SharingAssetsBatch({image, last}).SaveToGallery(listener);
    EXPECT_EQ(heard, "101 101 ");
    EXPECT_EQ(Heard(), "101 101 1 ");
}

TEST_F(SharingTest, ShowsTheStoreOnlyWhereInstagramIsMissing) {
    Engine::Application::SetOpensAddresses(false);
    std::string opened;
    Engine::Application::OnAddressOpened += [&](const std::string& address) { opened += address; };
    Sharing::CreateSharingImage(texture, "Album")->ShareToInstagram(true, listener);
    EXPECT_EQ(std::exchange(opened, ""), "https://www.instagram.com/") << "which takes the saved picture";
    auto lost = Sharing::CreateSharingVideo("nowhere.mp4", "Album");
    lost->ShareToInstagram(listener);
    EXPECT_EQ(opened, "");
    lost->ShareToInstagram(true, listener);
    EXPECT_EQ(opened, "market://details?id=com.instagram.android");
    EXPECT_EQ(heard, "1 3 3 ");
}

TEST_F(SharingTest, APlatformThatCantShareSaysSo) {
    Sharing::SetInstance(std::make_shared<Sharing_Dummy>());
    EXPECT_FALSE(Sharing::Supported());
    Sharing::ShowDialog("Look", std::string(), ShareDialogOptions::None, listener);
    Sharing::CreateSharingImage(texture, "Album")->SaveToGallery(listener);
    EXPECT_EQ(heard, "100 100 ");
    Sharing::SetInstance({});
    EXPECT_TRUE(Sharing::Supported());
}

}
