#include "platform/device/SplashHelper.h"

#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "tests/engine/device/TemporaryFolder.h"

using namespace Modules::General::Utilities;
using Engine::Vector2;

namespace {

TEST(SplashHelperTest, ShowsThePictureAsThePhoneDoes) {
    Engine::Application::SetScreenSize({1080, 1920});
    struct {
        Vector2 picture;
        int type;
        Vector2 shown;
    } cases[] = {
        {{1080, 1920}, 0, {1080, 1920}},
        {{1080, 1920}, 2, {1080, 1920}},
        {{2160, 3840}, 0, {1080, 1920}},
        {{540, 960}, 0, {540, 960}},
        {{540, 960}, 1, {1080, 1920}},
        {{540, 960}, 2, {1080, 1920}},
        {{1080, 1080}, 1, {1080, 1080}},
        {{1080, 1080}, 2, {1920, 1920}},
    };
    for (auto& [picture, type, shown] : cases)
        EXPECT_EQ(SplashHelperUtility::CalculateSplashSize(picture, type), shown) << picture.x << " " << type;
    try {
        SplashHelperUtility::CalculateSplashSize({1, 1}, 3);
        FAIL();
    } catch (const Engine::NotImplementedError& error) {
        EXPECT_EQ(error.Message(), "Splash type with value 3 not implemented!");
    }
}

TEST(SplashHelperTest, ReadsItFromThePackage) {
    TemporaryFolder folder;
    Engine::Application::SetScreenSize({1080, 1920});
    Engine::Application::SetAssetsFolder(folder.Path());
    SplashHelper helper;
    EXPECT_FALSE(helper.LoadSplash());
    auto file = folder.Path() / SplashHelperAndroid::FileName;
    Engine::Files::CreateFolder(file.parent_path());
    Engine::Files::WriteSafely(file, "no picture");
    EXPECT_FALSE(helper.LoadSplash());
    Engine::Bytes picture = Engine::Texture(300, 600).EncodePng();
    picture.resize(picture.size() / 2); // its beginning tells a size
    Engine::Files::WriteSafely(file, picture);
    EXPECT_FALSE(helper.LoadSplash());
    EXPECT_EQ(helper.SplashSize(), Vector2(0, 0));

    Engine::Files::WriteSafely(file, Engine::Texture(30, 60).EncodePng());
    auto texture = helper.LoadSplash();
    ASSERT_TRUE(texture);
    EXPECT_EQ(texture->Height(), 60);
    EXPECT_EQ(texture->Wrap(), Engine::WrapMode::Clamp);
    EXPECT_EQ(helper.SplashSize(), Vector2(1080, 2160)); // it fills the screen
}

}
