#include "tools/sounds/Catalogue.h"

#include <cmath>
#include <sstream>

#include "tools/sounds/Effects.h"
#include "tools/sounds/Measures.h"
#include "tools/sounds/Music.h"

namespace Sounds {

// The levels are those of the finished game: played at their own volume, the sounds lie right beside each other. One
// channel is heard 1.5 dB softer than two.
const std::vector<Entry>& Catalogue() {
    static const std::vector<Entry> entries = {
        {"ui_click", Entry::Touch, 0.05, 0.2, -30, &Click},
        {"wheel_polygon", Entry::Touch, 0.02, 0.1, -35, &WheelTick},
        {"set_polygon", Entry::Touch, 0.25, 0.9, -21, [] { return SetPiece(0); }},
        {"set_polygon_2", Entry::Touch, 0.25, 0.9, -21, [] { return SetPiece(1); }},
        {"set_polygon_3", Entry::Touch, 0.25, 0.9, -21, [] { return SetPiece(2); }},
        {"set_polygon_4", Entry::Touch, 0.25, 0.9, -21, [] { return SetPiece(3); }},
        {"set_polygon_5", Entry::Touch, 0.25, 0.9, -21, [] { return SetPiece(4); }},
        {"set_polygon_6", Entry::Touch, 0.25, 0.9, -21, [] { return SetPiece(5); }},
        {"back_polygon", Entry::Touch, 0.15, 0.5, -25, &PieceGoesBack},
        {"light_flash_short_1", Entry::Event, 0.3, 1.2, -27, &ShortFlash1},
        {"light_flash_short_2", Entry::Event, 0.3, 1.2, -27, &ShortFlash2},
        {"light_flash_long_1", Entry::Event, 1, 2.6, -24, &LongFlash1},
        {"light_flash_long_2", Entry::Event, 1, 2.6, -24, &LongFlash2},
        {"fragment", Entry::Event, 0.8, 2.6, -20, &LayerDone},
        {"layer_wave", Entry::Event, 1.5, 3, -18, [] { return LayerWave(0); }},
        {"layer_wave_2", Entry::Event, 1.5, 3, -18, [] { return LayerWave(1); }},
        {"layer_wave_3", Entry::Event, 1.5, 3, -18, [] { return LayerWave(2); }},
        {"layer_wave_4", Entry::Event, 1.5, 3, -18, [] { return LayerWave(3); }},
        {"layer_wave_5", Entry::Event, 1.5, 3, -18, [] { return LayerWave(4); }},
        {"layer_wave_6", Entry::Event, 1.5, 3, -18, [] { return LayerWave(5); }},
        {"end_collect", Entry::Wide, 3, 6.5, -15.5, &PictureDone},
        {"end_collect_flash", Entry::Event, 1, 3.4, -20, &PictureDoneFlash},
        {"fireworks", Entry::Wide, 1.5, 4.2, -21.5, &Fireworks},
        {"wind", Entry::Event, 2, 4.2, -20, &Wind},
        {"booster_activation", Entry::Touch, 1, 3.4, -18, &BoosterStart},
        {"achivment", Entry::Event, 1.5, 4.6, -17, &Achievement},
        {"background_sound", Entry::Loop, 240, 360, -23, &Background},
        {"booster", Entry::Loop, 40, 120, -22, &Booster},
    };
    return entries;
}

std::vector<std::string> Faults(const Entry& entry, const Wave& wave) {
    std::vector<std::string> faults;
    auto expect = [&](bool isGood, const char* what, double value) {
        if (!isGood) faults.push_back((std::ostringstream() << entry.key << ": " << what << " is " << value).str());
    };
    bool isLoop = entry.kind == Entry::Loop;
    Measures measures = Measure(wave);
    expect(wave.channels.size() == (isLoop || entry.kind == Entry::Wide ? 2 : 1), "the number of channels",
        double(wave.channels.size()));
    expect(measures.seconds >= entry.shortest && measures.seconds <= entry.longest, "the length in seconds",
        measures.seconds);
    expect(measures.peak <= -6, "the peak in dB", measures.peak);
    double loudness = isLoop ? measures.loudness : measures.greatest;
    expect(std::abs(loudness - entry.loudness) <= 0.5, "the loudness in LUFS", loudness);
    expect(measures.offset <= 0.0005, "the mean value", measures.offset);
    if (entry.kind == Entry::Touch) expect(measures.silence < 5, "the silence at the start in ms", measures.silence);
    if (isLoop) {
        expect(measures.seamJump <= 1, "the step at the seam against the largest nearby", measures.seamJump);
        expect(measures.seamBend <= 1, "the bend at the seam against the largest nearby", measures.seamBend);
        expect(measures.firstValue <= -35, "the start in dB", measures.firstValue);
    } else {
        expect(measures.lastValue <= -60, "the end in dB", measures.lastValue);
    }
    return faults;
}

}
