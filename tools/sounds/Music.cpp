#include "tools/sounds/Music.h"

#include <cmath>
#include <string_view>

#include "tools/sounds/Instruments.h"
#include "tools/sounds/Mix.h"

namespace Sounds {

namespace {

constexpr Room hall{.seconds = 3, .size = 2, .treble = 0.36, .distance = 0.022};

struct Chord {
    const char* bass;
    const char* notes[4];   // held
    const char* strings[5]; // plucked, rising
};

constexpr Chord home{"D2", {"F#3", "A3", "E4", "A4"}, {"D4", "A4", "D5", "E5", "F#5"}};
constexpr Chord first{"F#2", {"A3", "D4", "F#4", "A4"}, {"F#3", "D4", "A4", "D5", "E5"}};
constexpr Chord minor{"B2", {"F#3", "B3", "D4", "A4"}, {"B3", "F#4", "A4", "D5", "E5"}};
constexpr Chord open{"G2", {"B3", "D4", "F#4", "A4"}, {"G3", "D4", "A4", "B4", "F#5"}};
constexpr Chord second{"E2", {"G3", "B3", "D4", "F#4"}, {"E4", "B4", "D5", "F#5", "B5"}};
constexpr Chord waiting{"A2", {"A3", "D4", "A4", "B4"}, {"A3", "E4", "A4", "B4", "E5"}};

// A beat is a whole number of samples, and so is the loop.
constexpr double beat = 0.9;

struct Tone {
    double start, length; // beats from the first
    const char* note;
};

// Adds one pad chord, each note from two sides at once.
void AddChord(
    Mix& mix, const Chord& chord, double start, double seconds, const PadShape& shape, double level, unsigned seed) {
    for (int i = 0; i < 4; i++)
        for (int side = 0; side < 2; side++)
            mix.Add(Pad(Note(chord.notes[i]), seconds, shape, seed + unsigned(2 * i + side)), start,
                level * (i == 3 ? 0.8 : 1), (side ? 1 : -1) * (0.35 + 0.15 * i), 0.7);
    // The upper notes once more, an octave higher and only as the room's answer.
    PadShape air = shape;
    air.attack *= 1.3;
    air.brightness *= 4;
    for (int i = 2; i < 4; i++)
        for (int side = 0; side < 2; side++)
            mix.Add(Pad(2 * Note(chord.notes[i]), seconds, air, seed + 50 + unsigned(2 * i + side)), start,
                0.38 * level, side ? 0.8 : -0.8, 3);
}

}

// Four times eight bars: a theme, the same with more movement, a brighter middle, and the theme again, which comes to
// rest. Eight bars of chords alone. A second theme, slower and in minor, in four times eight bars; and chords again.
Wave Background() {
    constexpr int count = 80;
    constexpr const Chord* bars[count] = {&home, &home, &minor, &minor, &open, &open, &second, &waiting, &first, &open,
        &minor, &waiting, &open, &first, &second, &waiting, &minor, &minor, &open, &open, &first, &second, &open,
        &waiting, &home, &home, &minor, &open, &second, &waiting, &home, &home,
        // chords alone
        &open, &open, &home, &home, &second, &second, &waiting, &waiting,
        // the second theme
        &minor, &minor, &open, &open, &home, &home, &waiting, &waiting, &minor, &second, &open, &home, &second, &open,
        &waiting, &waiting, &open, &open, &first, &first, &second, &minor, &open, &waiting, &minor, &open, &home,
        &waiting, &open, &second, &home, &home,
        // chords alone
        &open, &open, &minor, &minor, &second, &second, &waiting, &waiting};
    // How bright and how loud the chords of eight bars are.
    constexpr double brightness[] = {800, 1000, 1400, 900, 700, 750, 900, 1200, 850, 700},
                     levels[] = {0.075, 0.09, 0.11, 0.08, 0.09, 0.08, 0.09, 0.1, 0.08, 0.09};
    // Which string is plucked on each half beat; a dot is a rest.
    constexpr std::string_view plucks[count] = {"0...2...", "..1...3.", "0...2...", "......1.", "0...3...", "..2.....",
        "0..2..3.", "..1.....", "0.2.3...", "0.1.3.2.", "0.2.4...", "0.1.2.3.", "0.2.3...", "0.1.3.4.", "0.2.3.2.",
        "0.1.2...", "0.2.3.4.", "..3.2.1.", "0.2.3.4.", "..3.4.2.", "0.2.3.4.", "0.1.3.2.", "0.2.3.4.", "3.2.1...",
        "0...2...", "..1...3.", "0...2.3.", "..1.....", "0...3...", "..2.....", "0.1.2.3.", "4.......",
        //
        "........", "....2...", "........", "..3.....", "........", "....1...", "........", "..2...3.",
        //
        "0.....1.", "....2...", "0.....1.", "....3...", "0.....2.", "....3...", "0.....1.", "....2...", "0..1..2.",
        "....3...", "0..1..2.", "....4...", "0..1..3.", "....2...", "0..1..2.", "....3...", "0..2..3.", "1..2..4.",
        "0..2..3.", "1..2..4.", "0..2..3.", "1..3..2.", "0..2..3.", "1..2....", "0.....1.", "....2...", "0.....2.",
        "....3...", "0.....1.", "....2...", "0..1..2.", "4.......",
        //
        "........", "....3...", "........", "..2.....", "........", "....2...", "........", "..1...2."};
    constexpr Tone melody[] = {{8, 1.5, "F#5"}, {9.5, 0.5, "E5"}, {10, 1, "D5"}, {11, 1, "A4"}, {12, 3.5, "B4"},
        {16, 1.5, "D5"}, {17.5, 0.5, "E5"}, {18, 2, "F#5"}, {20, 3.5, "A5"}, {24, 1.5, "F#5"}, {25.5, 0.5, "E5"},
        {26, 2, "D5"}, {28, 3.5, "E5"}, {33, 1, "D5"}, {34, 1, "E5"}, {35, 1, "F#5"}, {36, 3, "B5"}, {40, 1.5, "A5"},
        {41.5, 0.5, "F#5"}, {42, 2, "E5"}, {44, 1, "D5"}, {45, 2.5, "E5"}, {49, 1, "B4"}, {50, 1, "D5"}, {51, 1, "E5"},
        {52, 2, "F#5"}, {54, 1.5, "A5"}, {56, 1.5, "F#5"}, {57.5, 0.5, "D5"}, {58, 2, "B4"}, {60, 3.5, "A4"},
        {64, 2, "D6"}, {66, 2, "B5"}, {68, 3.5, "A5"}, {72, 1.5, "B5"}, {73.5, 0.5, "A5"}, {74, 2, "F#5"},
        {76, 3.5, "D5"}, {80, 1.5, "A5"}, {81.5, 0.5, "F#5"}, {82, 2, "E5"}, {84, 3.5, "F#5"}, {88, 1, "E5"},
        {89, 1, "D5"}, {90, 2, "B4"}, {92, 3.5, "E5"}, {96, 1.5, "F#5"}, {97.5, 0.5, "E5"}, {98, 1, "D5"},
        {99, 1, "A4"}, {100, 3.5, "D5"}, {105, 1, "B4"}, {106, 1, "D5"}, {107, 1, "E5"}, {108, 3, "F#5"},
        {112, 1.5, "F#5"}, {113.5, 0.5, "E5"}, {114, 2, "B4"}, {116, 3, "E5"}, {120, 4, "D5"},
        // the second theme
        {160, 3, "D5"}, {163, 1, "E5"}, {164, 3.5, "F#5"}, {168, 3, "B4"}, {171, 1, "D5"}, {172, 3.5, "E5"},
        {176, 2, "F#5"}, {178, 2, "E5"}, {180, 3.5, "D5"}, {184, 2, "B4"}, {186, 2, "D5"}, {188, 3.5, "E5"},
        {192, 2, "D5"}, {194, 2, "F#5"}, {196, 3.5, "B5"}, {200, 2, "A5"}, {202, 2, "F#5"}, {204, 3.5, "E5"},
        {208, 2, "D5"}, {210, 2, "E5"}, {212, 3.5, "B4"}, {216, 2, "D5"}, {218, 2, "E5"}, {220, 3.5, "A4"},
        {224, 3, "B5"}, {227, 1, "A5"}, {228, 3.5, "F#5"}, {232, 3, "A5"}, {235, 1, "F#5"}, {236, 3.5, "D5"},
        {240, 2, "E5"}, {242, 2, "F#5"}, {244, 3.5, "B5"}, {248, 2, "A5"}, {250, 2, "F#5"}, {252, 3.5, "E5"},
        {256, 3, "D5"}, {259, 1, "E5"}, {260, 3.5, "B4"}, {264, 2, "A4"}, {266, 2, "D5"}, {268, 3.5, "E5"},
        {272, 2, "F#5"}, {274, 2, "D5"}, {276, 3.5, "B4"}, {280, 4, "D5"}};
    // A second voice, hummed below the middle part.
    constexpr Tone hummed[] = {{64, 3.5, "F#4"}, {68, 3.5, "D4"}, {72, 3.5, "D4"}, {76, 3.5, "B4"}, {80, 3.5, "D5"},
        {84, 3.5, "B4"}, {88, 3.5, "B4"}, {92, 3, "A4"}, {112, 3.5, "B4"}, {116, 3.5, "A4"}, {120, 2.5, "F#4"},
        {192, 3.5, "F#4"}, {196, 3.5, "B4"}, {200, 3.5, "D5"}, {204, 3.5, "A4"}, {224, 7, "D5"}, {232, 7, "A4"},
        {240, 3.5, "B4"}, {244, 3.5, "F#4"}, {248, 3.5, "B4"}, {252, 3.5, "A4"}};

    Mix mix(4 * count * beat, true);
    Chance chance(101);
    for (int i = 0; i < count;) {
        int same = i + 1 < count && bars[i + 1] == bars[i] ? 2 : 1;
        double start = 4 * beat * i,
               seconds = 4 * beat * same - (i + same == count ? 1.5 : 0); // breathes before it begins again
        AddChord(mix, *bars[i], start, seconds - 0.6, {.brightness = brightness[i / 8]}, levels[i / 8],
            unsigned(200 + 10 * i));
        mix.Add(Bass(Note(bars[i]->bass), seconds - 0.9, 0.25), start, 0.1, 0, 0.15);
        i += same;
    }
    for (int bar = 0; bar < count; bar++)
        for (int i = 0; i < 8; i++) {
            if (plucks[bar][std::size_t(i)] == '.') continue;
            const char* note = bars[bar]->strings[plucks[bar][std::size_t(i)] - '0'];
            double strength = (i % 4 == 0 ? 0.55 : 0.4) + chance.Between(-0.08, 0.08);
            double at = (4 * bar + 0.5 * i) * beat + chance.Between(0, 0.018);
            mix.Add(Harp(Note(note), 3.6, strength), at, 0.55 * strength, chance.Between(-0.5, 0.5), 0.85);
        }
    for (auto& [start, length, note] : melody) {
        double strength = 0.5 + 0.1 * (int(start) % 4 == 0) + chance.Between(-0.05, 0.05);
        Samples sound = Piano(Note(note), length * beat + 1.4, strength);
        double at = start * beat + chance.Between(0.004, 0.022);
        mix.Add(sound, at, 0.34 * strength, 0.1, 1);
        if (length < 4) mix.Add(sound, at + 1.5 * beat, 0.07 * strength, -0.6, 1.5); // an echo from the far wall
    }
    unsigned seed = 500;
    for (auto& [start, length, note] : hummed)
        mix.Add(Voice(Note(note), length * beat, seed++), start * beat, 0.05, -0.25, 0.9);
    Wave wave = mix.Render(hall);
    // The melody of each part sets in after these beats; music is heard wholly a second after its beginning.
    for (int start : {8, 64, 96, 160, 192, 224}) wave.parts.push_back((start - 1.5) * beat);
    return wave;
}

// The same key and pulse, but awake: strings that run up and down while pieces find their places by themselves. It
// lasts longer than Spark helps at a time, so that its end is seldom heard.
Wave Booster() {
    constexpr int count = 20;
    constexpr const Chord* chords[count] = {&home, &minor, &open, &waiting, &first, &open, &second, &waiting, &minor,
        &open, &home, &waiting, &open, &first, &second, &waiting, &open, &home, &second, &waiting};
    constexpr std::string_view plucks[4] = {"02343212", "02342431", "01342342", "02324321"};
    constexpr Tone melody[] = {{2, 2, "A5"}, {6, 2, "F#5"}, {10, 2, "B5"}, {14, 2, "E5"}, {18, 2, "D6"}, {22, 2, "B5"},
        {26, 2, "F#5"}, {30, 2, "E5"}, {33, 1, "F#5"}, {34, 2, "D6"}, {37, 1, "A5"}, {38, 2, "B5"}, {41, 1, "D6"},
        {42, 2, "F#6"}, {45, 1, "D6"}, {46, 2, "E6"}, {49, 1, "D6"}, {50, 2, "B5"}, {53, 1, "B5"}, {54, 2, "A5"},
        {57, 1, "F#5"}, {58, 2, "B5"}, {61, 1, "A5"}, {62, 2, "E5"}, {65, 1, "F#5"}, {66, 2, "D6"}, {69, 1, "A5"},
        {70, 2, "F#5"}, {73, 1, "D5"}, {74, 2, "B5"}, {76, 3, "E5"}};

    Mix mix(4 * count * beat, true);
    Chance chance(102);
    for (int i = 0; i < count; i++) {
        AddChord(mix, *chords[i], i * 4 * beat, 4 * beat - (i + 1 < count ? 0.4 : 1.2),
            {.attack = 0.9, .release = 1.6, .brightness = i < 8 ? 1200.0 : 1500.0}, 0.085, unsigned(700 + 100 * i));
        for (int j = 0; j < (i + 1 < count ? 4 : 3); j++)
            mix.Add(Bass(Note(chords[i]->bass), 0.2, 0.06), (i * 4 + j) * beat, j % 2 ? 0.05 : 0.08, 0, 0.15);
    }
    for (int i = 0; i < 16 * count - 3; i++) { // a breath before it begins again
        double frequency = Note(chords[i / 16]->strings[plucks[i / 8 % 4][std::size_t(i % 8)] - '0']);
        double strength = (i % 4 == 0 ? 0.7 : i % 2 == 0 ? 0.5 : 0.38) + chance.Between(-0.05, 0.05);
        double at = 0.25 * i * beat + chance.Between(0, 0.008), side = 0.6 * std::sin(2 * Pi * i / 12.8);
        mix.Add(Harp(frequency, 2, strength), at, 0.42 * strength, side, 0.65);
        if (i % 4 == 2) mix.Add(Glass(2 * frequency, 1, 0.0005), at, 0.05, -side, 0.8);
    }
    for (auto& [start, length, note] : melody)
        mix.Add(Piano(Note(note), length * beat + 0.8, 0.6), start * beat, 0.15, 0, 0.8);
    return mix.Render(hall);
}

}
