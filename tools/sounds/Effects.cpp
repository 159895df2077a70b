#include "tools/sounds/Effects.h"

#include <algorithm>
#include <cmath>

#include "tools/sounds/Instruments.h"
#include "tools/sounds/Mix.h"

namespace Sounds {

namespace {

constexpr Room box{.seconds = 0.35, .size = 0.16, .treble = 0.3, .distance = 0.003};
constexpr Room chamber{.seconds = 1.1, .size = 0.4, .treble = 0.3, .distance = 0.008};
constexpr Room hall{.seconds = 2.2, .size = 1.3, .treble = 0.3, .distance = 0.014};

// Rises to 1 within `rise` seconds and falls to nothing at `end`.
double Swell(double time, double rise, double end) {
    if (time >= end) return 0;
    double up = std::min(time / rise, 1.0), down = time < rise ? 1 : (end - time) / (end - rise);
    return up * up * (3 - 2 * up) * down * down;
}

// Glass pearls that fall over each other: `count` notes of the list in rising order, a little out of step.
void AddPearls(Mix& mix, const std::vector<const char*>& notes, double start, double gap, double level, unsigned seed) {
    Chance chance(seed);
    for (std::size_t i = 0; i < notes.size(); i++) {
        double at = start + gap * (double(i) + (i ? chance.Between(-0.15, 0.15) : 0));
        mix.Add(Glass(Note(notes[i]), chance.Between(0.9, 1.3), 0.00015), at, level * chance.Between(0.7, 1), 0, 0.5);
    }
}

}

Wave Click() {
    Mix mix(0.16, false);
    mix.Add(Strike({{Note("D5"), 0.095, 0.6}, {Note("A5"), 0.08, 0.5}, {Note("D7"), 0.03, 0.4}}, 0.0004, 0.13), 0, 1, 0,
        0.06);
    mix.Add(Tap(2600, 0.014, 1), 0, 0.5, 0, 0.1);
    return mix.Render(box);
}

Wave WheelTick() {
    Mix mix(0.07, false);
    mix.Add(Strike({{Note("A5"), 0.03, 0.6}, {Note("E7"), 0.02, 0.5}}, 0.0004, 0.05), 0, 1, 0, 0.03);
    mix.Add(Tap(3400, 0.009, 2), 0, 0.5, 0, 0.05);
    return mix.Render(box);
}

Wave SetPiece(int variant) {
    constexpr const char* notes[] = {"A4", "B4", "D5", "E5", "F#5", "A5"};
    double frequency = Note(notes[variant]);
    Mix mix(0.9, false);
    // The edge touches the board, and the piece drops into place; no two pieces are of quite the same size.
    Chance chance(300 + unsigned(variant));
    double size = chance.Between(0.85, 1.18), drop = chance.Between(0.005, 0.014);
    mix.Add(Tap(2900 / size, 0.018, 310 + unsigned(variant)), 0, chance.Between(0.7, 1.1), 0, 0.15);
    mix.Add(Strike({{1270 / size, 0.02, 0.5}, {310 / size, 0.045, 0.5}}, 0.0004, 0.05), 0, 0.45, 0, 0.1);
    mix.Add(Wood(frequency, 0.5, 0.0003), drop, 0.9, 0, 0.22);
    mix.Add(Tap(2100 / size, 0.022, 320 + unsigned(variant)), drop, chance.Between(0.4, 0.7), 0, 0.2);
    mix.Add(Glass(2 * frequency, 0.55, 0.0003), drop + 0.001, 0.34, 0, 0.4);
    return mix.Render(chamber);
}

Wave PieceGoesBack() {
    Mix mix(0.6, false);
    mix.Add(Wood(Note("A4"), 0.16, 0.0008), 0, 0.55, 0, 0.15);
    mix.Add(Wood(Note("D4"), 0.24, 0.0008), 0.075, 0.8, 0, 0.2);
    mix.Add(Breath(
                0.3, [](double time) { return 2400 * std::exp(-time * 5); }, 0.8,
                [](double time) { return Swell(time, 0.03, 0.28); }, 3),
        0, 0.35, 0, 0.2);
    return mix.Render(box);
}

Wave ShortFlash1() {
    Mix mix(1.1, false);
    AddPearls(mix, {"A6", "D7"}, 0, 0.055, 1, 11);
    return mix.Render(chamber);
}

Wave ShortFlash2() {
    Mix mix(1.1, false);
    AddPearls(mix, {"F#6", "B6"}, 0, 0.055, 1, 12);
    return mix.Render(chamber);
}

namespace {

Wave LongFlash(const std::vector<const char*>& notes, unsigned seed) {
    Mix mix(2.6, false);
    AddPearls(mix, notes, 0, 0.085, 1, seed);
    mix.Add(Breath(
                1.3, [](double time) { return 1800 + 3800 * time; }, 0.5,
                [](double time) { return Swell(time, 0.45, 1.25); }, seed),
        0, 0.16, 0, 0.4);
    return mix.Render(hall);
}

}

Wave LongFlash1() { return LongFlash({"D6", "F#6", "A6", "B6", "D7", "F#7", "A7"}, 21); }
Wave LongFlash2() { return LongFlash({"A5", "D6", "E6", "A6", "B6", "E7", "F#7"}, 22); }

Wave LayerDone() {
    Mix mix(2.6, false);
    constexpr double begin = 0.08; // the piece clicks in first
    constexpr const char* notes[] = {"D5", "A5", "D6", "F#6"};
    for (int i = 0; i < 4; i++) {
        mix.Add(Wood(Note(notes[i]), 0.6, 0.0005), begin + 0.085 * i, 0.9 - 0.1 * i, 0, 0.3);
        mix.Add(Glass(Note(notes[i]), 1.3, 0.0005), begin + 0.085 * i + 0.004, 0.4, 0, 0.5);
    }
    for (auto note : {"D4", "A4"})
        mix.Add(Pad(Note(note), 0.35, {.attack = 0.12, .release = 1.1, .brightness = 700}, 31), 0, 0.3, 0, 0.4);
    return mix.Render(hall);
}

Wave LayerWave(int layer) {
    // Each layer leads a step higher, and the last one home.
    constexpr const char* notes[][3] = {{"D5", "F#5", "A5"}, {"E5", "A5", "B5"}, {"F#5", "B5", "D6"},
        {"A5", "D6", "E6"}, {"B5", "E6", "F#6"}, {"D6", "F#6", "A6"}};
    Mix mix(3, false);
    for (int i = 0; i < 3; i++) {
        double at = 0.15 * i, pitch = Note(notes[layer][i]);
        mix.Add(Piano(pitch, i == 2 ? 1.9 : 1, 0.6), at, i == 2 ? 0.7 : 0.5, 0, 0.5);
        mix.Add(Harp(pitch / 2, 1.8, 0.6), at, 0.4, 0, 0.35);
        mix.Add(Glass(2 * pitch, 1, 0.0005), at + 0.004, 0.08, 0, 0.6);
    }
    for (auto note : {"D4", "A4"})
        mix.Add(Pad(Note(note), 0.5, {.attack = 0.2, .release = 1.2, .brightness = 900}, 33), 0, 0.2, 0, 0.4);
    return mix.Render(hall);
}

Wave PictureDone() {
    Mix mix(6.5, false);
    constexpr const char* notes[] = {"D4", "A4", "D5", "E5", "F#5", "A5", "D6"};
    for (int i = 0; i < 7; i++) {
        double at = 0.105 * i + 0.012 * std::max(0, i - 3), side = 0.15 * i - 0.45;
        mix.Add(Harp(Note(notes[i]), 3.4, 0.7), at, 0.75, side, 0.35);
        mix.Add(Glass(Note(notes[i]) * 2, 1.6, 0.0005), at + 0.004, 0.1, -side, 0.5);
    }
    // The confetti flies at this moment.
    mix.Add(Piano(Note("A5"), 2.6, 0.6), 0.85, 0.4, 0, 0.6);
    mix.Add(Piano(Note("F#6"), 3, 0.5), 0.85, 0.28, 0, 0.6);
    AddPearls(mix, {"D7", "F#7", "A7"}, 1.5, 0.3, 0.06, 40);
    unsigned seed = 41;
    for (auto note : {"D3", "A3", "D4", "E4", "F#4", "A4"})
        for (double side : {-0.6, 0.6})
            mix.Add(
                Pad(Note(note), 1.7, {.attack = 0.55, .release = 2.6, .brightness = 900}, seed++), 0, 0.24, side, 0.4);
    return mix.Render(hall);
}

Wave PictureDoneFlash() {
    Mix mix(3.4, false);
    AddPearls(mix, {"D6", "A6", "D7", "F#7"}, 0, 0.035, 0.6, 51);
    mix.Add(Breath(
                1.1, [](double time) { return 5200 - 2600 * time; }, 0.6,
                [](double time) { return Swell(time, 0.12, 1.05); }, 52),
        0, 0.16, 0, 0.5);
    for (auto note : {"D5", "F#5", "A5"})
        mix.Add(Pad(Note(note), 0.2, {.attack = 0.09, .release = 1.5, .brightness = 1500}, 53), 0, 0.3, 0, 0.6);
    return mix.Render(hall);
}

Wave Fireworks() {
    Mix mix(4.2, false);
    Chance chance(61);
    constexpr const char* sparks[] = {"D7", "E7", "F#7", "A7", "B7", "D8", "A6", "B6"};
    constexpr const char* bodies[] = {"A3", "D4", "F#3", "A3"};
    constexpr double bursts[] = {0.0, 0.42, 0.74, 1.3}, sides[] = {-0.6, 0.6, -0.3, 0.1};
    for (int i = 0; i < 4; i++) {
        double start = bursts[i], strength = i == 3 ? 1 : 0.75;
        // A muffled pop, the air around it, and sparks that come down ever more thinly.
        mix.Add(Strike({{Note(bodies[i]), 0.2, 1}, {Note(bodies[i]) / 2, 0.2, 0.7}}, 0.002, 0.3), start, 0.5 * strength,
            sides[i] / 2, 0.3);
        mix.Add(Breath(
                    0.9, [](double time) { return 500 + 2600 * std::exp(-time * 7); }, 1.1,
                    [](double time) { return Swell(time, 0.006, 0.85) * std::exp(-time * 3.5); }, unsigned(62 + i)),
            start, 0.5 * strength, sides[i], 0.5);
        for (int j = 0; j < 16; j++) {
            double at = start + 0.05 + 1.1 * std::pow(chance.Next(), 1.6);
            double level = 0.34 * strength * chance.Between(0.35, 1) * std::exp(-(at - start) * 1.1);
            mix.Add(Glass(Note(sparks[int(chance.Next() * 8)]), chance.Between(0.15, 0.5), 0.0002), at, level, sides[i],
                0.6);
        }
    }
    return mix.Render(hall);
}

Wave Wind() {
    Mix mix(4.2, false);
    auto gust = [](double time) { return Swell(time, 0.6, 3.4) * (0.8 + 0.2 * std::sin(2 * Pi * 1.3 * time)); };
    mix.Add(
        Breath(
            3.5,
            [](double time) { return 260 + 420 * std::sin(Pi * std::min(time / 2.6, 1.0)) + 60 * std::sin(9 * time); },
            0.7, gust, 71),
        0, 1, 0, 0.3);
    mix.Add(Breath(
                3.5, [](double time) { return Note("D5") * (1 + 0.5 * std::sin(Pi * std::min(time / 3, 1.0))); }, 0.09,
                [&](double time) { return gust(time) * std::min(time, 1.0); }, 72),
        0, 0.5, 0, 0.5);
    mix.Add(Breath(
                3.5, [](double time) { return 1900 + 1000 * std::sin(Pi * std::min(time / 2.2, 1.0)); }, 0.9, gust, 73),
        0, 0.1, 0, 0.3);
    // Leaves of the picture that touch as they go.
    Chance chance(74);
    constexpr const char* notes[] = {"A5", "B5", "D6", "E6", "F#6", "A6"};
    for (int i = 0; i < 14; i++)
        mix.Add(Wood(Note(notes[int(chance.Next() * 6)]), 0.12, 0.001), 0.1 + 1.7 * chance.Next(),
            0.07 * chance.Between(0.4, 1), 0, 0.5);
    return mix.Render(hall);
}

Wave BoosterStart() {
    Mix mix(3.4, false);
    constexpr const char* notes[] = {"D5", "F#5", "A5", "B5", "D6", "F#6", "A6"};
    for (int i = 0; i < 7; i++) {
        double at = 0.075 * i * (1 - 0.025 * i);
        mix.Add(Harp(Note(notes[i]), 1.6, 0.8), at, 0.5 + 0.04 * i, 0, 0.4);
        mix.Add(Glass(Note(notes[i]) * 2, 0.9, 0.0005), at + 0.003, 0.12, 0, 0.6);
    }
    mix.Add(Breath(
                1.0, [](double time) { return 500 + 4200 * time * time; }, 0.7,
                [](double time) { return Swell(time, 0.5, 0.95); }, 81),
        0, 0.3, 0, 0.4);
    for (auto note : {"D4", "A4", "F#5"})
        mix.Add(Pad(Note(note), 0.6, {.attack = 0.35, .release = 1.3, .brightness = 1300}, 82), 0, 0.3, 0, 0.5);
    return mix.Render(hall);
}

Wave Achievement() {
    Mix mix(4.6, false);
    struct {
        const char* note;
        double at;
        double level;
    } phrase[] = {{"A5", 0, 0.7}, {"D6", 0.14, 0.75}, {"E6", 0.28, 0.7}, {"F#6", 0.46, 0.9}};
    for (auto& [note, at, level] : phrase) {
        mix.Add(Piano(Note(note), 2.2, 0.8), at, 0.6 * level, 0, 0.4);
        mix.Add(Glass(Note(note), 1.8, 0.0005), at, 0.45 * level, 0, 0.5);
    }
    for (auto note : {"D4", "A4", "D5", "A5"}) mix.Add(Harp(Note(note), 2.6, 0.6), 0.46, 0.5, 0, 0.4);
    for (auto note : {"D4", "F#4", "A4"})
        mix.Add(Pad(Note(note), 0.9, {.attack = 0.3, .release = 1.8, .brightness = 900}, 91), 0.4, 0.3, 0, 0.4);
    return mix.Render(hall);
}

}
