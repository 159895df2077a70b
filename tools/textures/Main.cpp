// Makes the small pictures that shaders and particles read: textures [FOLDER]
#include <cmath>
#include <cstdio>
#include <functional>

#include "engine/device/Files.h"
#include "engine/graphics/Texture.h"
#include "tools/textures/Figures.h"
#include "tools/textures/Icons.h"

using namespace Engine;

// `alpha` answers for places from -1 to 1.
static void Write(
    const std::filesystem::path& file, int width, int height, const std::function<float(Vector2)>& alpha) {
    Texture texture(width, height);
    std::vector<Color32> pixels;
    for (int y = 0; y < height; y++)
        for (int x = 0; x < width; x++) {
            Vector2 place((x + 0.5f) / width * 2 - 1, (y + 0.5f) / height * 2 - 1);
            pixels.push_back(ToColor32({1, 1, 1, Clamp01(alpha(place))}));
        }
    texture.SetPixels(pixels);
    Files::WriteSafely(file, texture.EncodePng());
    std::printf("%s\n", file.c_str());
}

// Every pixel is the mean of 16 places; those outside a figure don't darken its edge.
static void Write(const std::filesystem::path& file, int size, const std::vector<Textures::Facet>& facets) {
    Texture texture(size, size);
    std::vector<Color32> pixels;
    for (int i = 0; i < size * size; i++) {
        Color sum = Color::Clear;
        for (int part = 0; part < 16; part++) {
            Vector2 pixel(i % size + (part % 4 + 0.5f) / 4, i / size + (part / 4 + 0.5f) / 4);
            Color color = Textures::ColorAt(facets, pixel / static_cast<float>(size) * 2.0f - 1.0f);
            sum = {sum.r + color.r * color.a, sum.g + color.g * color.a, sum.b + color.b * color.a, sum.a + color.a};
        }
        pixels.push_back(sum.a > 0 ? ToColor32({sum.r / sum.a, sum.g / sum.a, sum.b / sum.a, sum.a / 16})
                                   : Color32{255, 255, 255, 0});
    }
    texture.SetPixels(pixels);
    Files::WriteSafely(file, texture.EncodePng());
    std::printf("%s\n", file.c_str());
}

int main(int count, char** arguments) {
    std::filesystem::path folder = count > 1 ? arguments[1] : "assets/Resources/Textures";
    if (!std::filesystem::is_directory(folder)) {
        std::puts("textures [FOLDER]");
        return 2;
    }
    // How a shadow falls off across its edge, which lies in the middle.
    Write(folder / "PolygonShadow.png", 128, 4, [](Vector2 place) { return 0.5f + 0.5f * std::erf(place.x * 1.8f); });
    // A small triangle with soft edges.
    Write(folder / "Shard.png", 64, 64, [](Vector2 place) {
        float distance = 1;
        for (int side = 0; side < 3; side++) {
            float angle = Pi / 2 + side * 2 * Pi / 3;
            distance = std::min(distance, 0.42f + place.x * std::cos(angle) + place.y * std::sin(angle));
        }
        return distance * 14;
    });
    // A star of four rays.
    Write(folder / "Star.png", 128, 128, [](Vector2 place) {
        float round = glm::length(place), rays = 0.012f / (std::abs(place.x) * std::abs(place.y) + 0.01f);
        return (rays * 0.8f + std::exp(-round * round * 22)) * Clamp01((1 - round) * 1.6f);
    });
    for (const auto& icon : Textures::Icons())
        Write(folder / "Icons" / (icon.name + ".png"), 160, 160,
            [&](Vector2 place) { return 0.5f - icon.shape(place) * 80; });
    // The finger of the tutorials, and the line around it, which only just reaches below it: both fade together.
    Write(folder / "Hand.png", 256, 256, [](Vector2 place) { return 0.5f - Textures::Hand()(place) * 128; });
    Write(folder / "HandLine.png", 256, 256, [](Vector2 place) {
        float distance = Textures::Hand()(place);
        return 0.5f + std::min(0.09f - distance, distance + 0.004f) * 128;
    });
    for (const auto& figure : Textures::Figures())
        Write(folder / "Figures" / (figure.name + ".png"), 256, figure.facets);
    return 0;
}
