#include <gtest/gtest.h>

#include "game/spare/HSLColor.h"
#include "game/spare/Texture2DExtensions.h"

using namespace Game::Texture2DExtensions;
using Engine::Color32;

namespace {

TEST(HSLColorTest, GoesThereAndBack) {
    for (Color32 color :
        {Color32{255, 0, 0}, Color32{10, 200, 90}, Color32{128, 128, 128}, Color32{0, 0, 0}, Color32{255, 255, 255}})
        EXPECT_EQ(Halvex::HSLColor(color).ToColor32(), color);
    EXPECT_EQ(Halvex::HSLColor(Engine::Color{0, 0.5f, 0}).ToText(), "H: 80 S: 240 L: 60");
    EXPECT_EQ(Halvex::HSLColor(80.0f, 500.0f, 60.0f).ToRGBText(), "R: 0 G: 0.5 B: 0");
    EXPECT_EQ(Halvex::HSLColor(255, 0, 0).ToRGBText(), "R: 1 G: 0 B: 0");
}

TEST(Texture2DExtensionsTest, ResizesAndCrops) {
    Picture wide{4, 2, {}};
    for (std::uint8_t i = 0; i < 8; i++) wide.pixels.push_back({std::uint8_t(i * 10), 0, 0, 255});
    auto reds = [](const Picture& picture) {
        std::vector<int> values;
        for (Color32 pixel : picture.pixels) values.push_back(pixel.r);
        return values;
    };
    EXPECT_EQ(reds(CropToSquare(wide)), (std::vector{10, 20, 50, 60}));
    EXPECT_EQ(reds(ResizeTexture(wide, ImageFilterMode::Nearest, 2, 1)), (std::vector{0, 20}));
    EXPECT_EQ(reds(ResizeTexture(wide, ImageFilterMode::Average, 2, 1)), (std::vector{0, 15}));
    EXPECT_TRUE(ResizeTexture(wide, ImageFilterMode::Bilinear, 8, 2).pixels.empty());
    auto texture = Engine::Make<Engine::Texture>(4, 2);
    texture->SetPixels(wide.pixels);
    EXPECT_EQ(ResizeAndCrop(texture, ImageFilterMode::Nearest, 1)->Pixel(0, 0).r, 10);
    EXPECT_EQ(RealResize(texture, ImageFilterMode::Bilinear, 8, 2), texture);
    // What can't be enlarged is cropped all the same.
    auto cropped = ResizeAndCrop(texture, ImageFilterMode::Bilinear, 8);
    EXPECT_EQ(cropped->Width(), 2);
    EXPECT_EQ(cropped->Pixel(0, 0).r, 10);
}

}
