#include "engine/media/VideoPlayer.h"

#include <gtest/gtest.h>
#include <random>
#include <thread>

#include "engine/device/Files.h"
#include "engine/scene/Scene.h"
#include "tests/engine/device/TemporaryFolder.h"
#include "tests/engine/media/VideoFile.h"

using namespace Engine;

namespace {

class VideoPlayerTest : public testing::Test {
protected:
    VideoPlayerTest() {
        player->OnPrepared += [this] { heard += "prepared "; };
        player->OnError += [this](const std::string&) { heard += "error "; };
        player->OnEndReached += [this] { heard += "end "; };
    }
    ~VideoPlayerTest() override { Scene::Clear(); }

    void Open(const std::filesystem::path& path) {
        player->SetSource(path);
        player->Prepare();
        for (int i = 0; i < 3000 && heard.empty(); i++, std::this_thread::sleep_for(std::chrono::milliseconds(1)))
            Scene::Step(0);
    }
    // Of the frame that is shown, from 0 to 10.
    int Brightness() { return (player->GetTexture()->Pixel(3, 3).r + 12) / 25; }

    TemporaryFolder folder;
    Ref<VideoPlayer> player = SceneObject::Create("player")->AddComponent<VideoPlayer>();
    std::string heard;
};

TEST_F(VideoPlayerTest, ShowsEveryFrameInItsTime) {
    WriteVideo(folder.Path() / "film", {16, 60, 104, 148, 192});
    Open(folder.Path() / "film");
    EXPECT_EQ(std::exchange(heard, {}), "prepared ");
    EXPECT_EQ(player->Width(), 64);
    EXPECT_EQ(player->Height(), 32);
    EXPECT_EQ(player->FrameCount(), 5);
    auto watch = [&](int steps) {
        std::string shown;
        for (int i = 0; i < steps; i++, Scene::Step(0.05f)) shown += std::to_string(Brightness());
        return shown;
    };
    EXPECT_EQ(watch(2), "00");
    player->Play();
    EXPECT_EQ(watch(8), "00224466");
    player->Pause();
    EXPECT_EQ(watch(2), "88");
    player->Play();
    EXPECT_EQ(watch(4), "8888");
    EXPECT_EQ(std::exchange(heard, {}), "end ");
    EXPECT_FALSE(player->IsPlaying());
    player->SetLooping(true);
    player->Play();
    EXPECT_EQ(watch(14), "00224466880022");
    EXPECT_EQ(heard, "end ");
    player->SetEnabled(false);
    EXPECT_FALSE(player->IsPlaying());
}

TEST_F(VideoPlayerTest, ReadsNoMoreThanIsSeen) {
    WriteVideo(folder.Path() / "film", {16, 60, 104, 148, 192});
    Open(folder.Path() / "film");
    player->Play();
    player->SetShownSize({20.5f, 10});
    Scene::Step(0.15f);
    EXPECT_EQ(player->Frame(), 1);
    EXPECT_EQ(player->GetTexture()->Width(), 24);
    EXPECT_EQ(player->GetTexture()->Height(), 10);
    EXPECT_EQ(Brightness(), 2);
    player->SetSeen(false);
    Scene::Step(0.2f);
    EXPECT_EQ(player->Frame(), 1);
    player->SetSeen(true);
    player->SetShownSize({500, 500});
    Scene::Step(0.1f);
    EXPECT_EQ(player->Frame(), 2);
    EXPECT_EQ(player->GetTexture()->Width(), 64);
}

TEST_F(VideoPlayerTest, FillsPicturesOfAnyWidth) {
    for (int width : {180, 320, 360, 600, 1080}) {
        heard.clear();
        WriteVideo(folder.Path() / "film", {200}, width, 20);
        Open(folder.Path() / "film");
        EXPECT_GT(player->GetTexture()->Pixel(width - 1, 10).r, 190) << width;
    }
}

// The last bytes are often tables that say where everything lies.
TEST_F(VideoPlayerTest, DamagedFilesDoNoHarm) {
    auto damage = [random = std::mt19937(1)](Bytes file) mutable {
        for (unsigned i = 0, count = 1 + random() % 8; i < count; i++)
            file[random() % 3 ? random() % file.size()
                              : file.size() - 1 - random() % std::min<std::size_t>(800, file.size())] =
                std::uint8_t(random() % 4 ? random() : 255);
        if (random() % 5 == 0) file.resize(1 + random() % file.size());
        return file;
    };
    std::vector<Color32> pixels;
    for (int i = 0; i < 40 * 30; i++)
        pixels.push_back({std::uint8_t(i * 7), std::uint8_t(i % 40 * 6), std::uint8_t(i)});
    Texture picture(40, 30);
    picture.SetPixels(pixels);
    Bytes png = picture.EncodePng(), jpeg = EncodeJpeg(40, 32);
    ASSERT_TRUE(picture.Decode(png) && picture.Decode(jpeg));
    int good = 0;
    for (int i = 0; i < 3000; i++) good += Texture(1, 1).Decode(damage(i % 2 ? png : jpeg));
    EXPECT_GT(good, 0);
    EXPECT_LT(good, 3000);

    WriteVideo(folder.Path() / "film", {16, 60, 104}, 72, 40);
    Bytes film = Files::Read(folder.Path() / "film");
    for (int i = 0; i < 300; i++) {
        heard.clear();
        Files::WriteSafely(folder.Path() / "damaged", damage(film));
        Open(folder.Path() / "damaged");
        player->Play();
        Scene::Step(0.15f);
        EXPECT_FALSE(heard.empty());
    }
}

TEST_F(VideoPlayerTest, RefusesWhatIsNoFilm) {
    Files::WriteSafely(folder.Path() / "list", "#EXTM3U\n#EXTINF:1,\n/etc/passwd\n");
    for (const char* name : {"list", "missing"}) {
        heard.clear();
        Open(folder.Path() / name);
        EXPECT_EQ(heard, "error ") << name;
    }
    player->Play();
    EXPECT_FALSE(player->IsPlaying());
}

TEST_F(VideoPlayerTest, NothingThatIsTooLargeOrTooFastStopsTheGame) {
    EXPECT_FALSE(Texture(1, 1).Decode(EncodeJpeg(4096, 2064)));
    EXPECT_FALSE(Texture(1, 1).Decode(EncodeJpeg(4112, 16)));
    EXPECT_TRUE(Texture(1, 1).Decode(EncodeJpeg(4096, 16)));
    WriteVideo(folder.Path() / "large", {200}, 4096, 4096);
    WriteVideo(folder.Path() / "fast", {200, 200, 200}, 64, 32, 1000);
    for (const char* name : {"large", "fast"}) {
        heard.clear();
        Open(folder.Path() / name);
        EXPECT_EQ(heard, "error ") << name;
    }
    // One that asks for more than a frame of the game can give runs slower.
    heard.clear();
    WriteVideo(folder.Path() / "film", std::vector(12, 100), 2048, 2048);
    Open(folder.Path() / "film");
    player->Play();
    Scene::Step(1);
    EXPECT_EQ(player->Frame(), 2);
    Scene::Step(0.1f);
    EXPECT_EQ(player->Frame(), 3);
}

}
