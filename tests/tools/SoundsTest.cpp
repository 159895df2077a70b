#include <algorithm>
#include <cmath>
#include <complex>
#include <filesystem>
#include <functional>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "tools/sounds/Catalogue.h"
#include "tools/sounds/Measures.h"
#include "tools/sounds/Mix.h"
#include "tools/sounds/OggFile.h"

using namespace Sounds;

namespace {

const std::filesystem::path folder = "assets/Resources/Sounds";

Wave Load(const std::string& key) { return Sounds::Read(folder / (key + ".ogg")); }

const Entry& Find(const std::string& key) {
    return *std::find_if(Catalogue().begin(), Catalogue().end(), [&](auto& entry) { return entry.key == key; });
}

}

TEST(Sounds, EveryFileKeepsToItsRules) {
    std::size_t size = 0;
    for (auto& entry : Catalogue()) {
        EXPECT_THAT(Faults(entry, Load(entry.key)), testing::IsEmpty());
        size += std::filesystem::file_size(folder / (entry.key + ".ogg"));
    }
    EXPECT_LT(size, 4'000'000u);
}

TEST(Sounds, DamageIsNoticed) {
    struct {
        const char* key;
        const char* fault;
        std::function<void(Samples&)> damage;
    } cases[] = {
        {"set_polygon", "silence", [](Samples& samples) { samples.insert(samples.begin(), ToSamples(0.02), 0); }},
        {"set_polygon", "the end", [](Samples& samples) { samples.resize(ToSamples(0.3)); }},
        {"set_polygon", "peak",
            [](Samples& samples) {
                for (float& sample : samples) sample *= 3;
            }},
        {"set_polygon", "loudness",
            [](Samples& samples) {
                for (float& sample : samples) sample *= 0.7f;
            }},
        {"set_polygon", "mean",
            [](Samples& samples) {
                for (float& sample : samples) sample += 0.001f;
            }},
        {"booster", "step at the seam", [](Samples& samples) { samples.back() += 0.1f; }},
    };
    for (auto& [key, fault, damage] : cases) {
        Wave wave = Load(key);
        for (auto& channel : wave.channels) damage(channel);
        EXPECT_THAT(Faults(Find(key), wave), testing::Contains(testing::HasSubstr(fault)));
    }
}

TEST(Sounds, PiecesClickInEverHigher) {
    double last = Centroid(Load("set_polygon"));
    for (int i = 2; i <= 6; i++) {
        double next = Centroid(Load("set_polygon_" + std::to_string(i)));
        EXPECT_GT(next, last * 1.05) << i;
        last = next;
    }
}

// What is turned down sounds as before. Bent waves would add a third note to these two.
TEST(Sounds, ALoudChordStaysClean) {
    constexpr double low = 500, high = 700, between = 2 * low - high;
    Sounds::Samples chord(Rate / 2);
    for (std::size_t i = 0; i < chord.size(); i++) {
        double time = double(i) / Rate;
        chord[i] = float(
            std::exp(-8 * time) * (std::sin(2 * Sounds::Pi * low * time) + std::sin(2 * Sounds::Pi * high * time)));
    }
    Sounds::Samples finished = FinishEffect({{chord, chord}}, -17, false).channels[0];
    auto level = [&](double frequency) {
        std::complex<double> sum = 0;
        std::size_t length = ToSamples(0.2);
        for (std::size_t i = 0; i < length; i++)
            sum += std::polar(finished[i] * (1 - std::cos(2 * Sounds::Pi * double(i) / double(length))),
                2 * Sounds::Pi * frequency * double(i) / Rate);
        return std::abs(sum);
    };
    EXPECT_LT(*std::ranges::max_element(finished), 0.5);
    EXPECT_LT(level(between), level(low) / 100);
}

// The last piece of a layer: it clicks in, the layer is done, light runs over the picture, and the music plays on.
TEST(Sounds, BusiestMomentDoesNotClip) {
    auto peak = [](const Samples& samples) {
        float most = 0;
        for (float sample : samples) most = std::max(most, std::abs(sample));
        return most;
    };
    Wave music = Load("background_sound");
    float musicPeak = std::max(peak(music.channels[0]), peak(music.channels[1]));
    for (auto piece :
        {"set_polygon", "set_polygon_2", "set_polygon_3", "set_polygon_4", "set_polygon_5", "set_polygon_6"}) {
        Samples sum(ToSamples(3));
        for (std::string key : {piece, "fragment", "layer_wave", "light_flash_long_1", "light_flash_short_1"}) {
            Samples samples = Load(key).channels[0];
            std::size_t start = key == "layer_wave" ? ToSamples(0.6) : 0; // the picture comes into view first
            for (std::size_t i = start; i < sum.size() && i - start < samples.size(); i++) sum[i] += samples[i - start];
        }
        EXPECT_LT(peak(sum) + musicPeak, 1) << piece;
    }
}
