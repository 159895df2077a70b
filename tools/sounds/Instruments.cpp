#include "tools/sounds/Instruments.h"

#include <algorithm>
#include <cmath>

namespace Sounds {

namespace {

// Rises from 0 to 1 without a corner.
double Smooth(double x) {
    x = std::clamp(x, 0.0, 1.0);
    return x * x * (3 - 2 * x);
}

// Lets through what lies below or around a frequency that may change at every step.
class Filter {
public:
    void Set(double frequency, double width) {
        double g = std::tan(Pi * std::clamp(frequency, 10.0, 0.45 * Rate) / Rate);
        damping = width;
        a1 = 1 / (1 + g * (g + damping));
        a2 = g * a1;
        a3 = g * a2;
    }
    void Step(double value) {
        double high = value - second;
        band = a1 * first + a2 * high;
        low = second + a2 * first + a3 * high;
        first = 2 * band - first;
        second = 2 * low - second;
    }
    double Low() const { return low; }
    double Band() const { return band * damping; }

private:
    double damping = 1, a1 = 0, a2 = 0, a3 = 0, first = 0, second = 0, band = 0, low = 0;
};

// A saw wave whose corner is rounded, so that nothing folds back from above the highest frequency.
class Saw {
public:
    explicit Saw(double phase) : phase(phase) {}
    double Step(double step) {
        phase += step;
        if (phase >= 1) phase -= 1;
        double value = 2 * phase - 1;
        if (phase < step) {
            double x = phase / step;
            value -= 2 * x - x * x - 1;
        } else if (phase > 1 - step) {
            double x = (phase - 1) / step;
            value -= x * x + 2 * x + 1;
        }
        return value;
    }

private:
    double phase;
};

// Ends a note that still rings.
void FadeOut(Samples& samples, double seconds) {
    std::size_t count = std::min(ToSamples(seconds), samples.size());
    for (std::size_t i = 0; i < count; i++) samples[samples.size() - 1 - i] *= float(Smooth(double(i) / double(count)));
}

}

double Chance::Next() {
    state = state * 747796405u + 2891336453u;
    unsigned word = ((state >> ((state >> 28) + 4)) ^ state) * 277803737u;
    return ((word >> 22) ^ word) / 4294967296.0;
}

double Note(std::string_view name) {
    constexpr int steps[] = {9, 11, 0, 2, 4, 5, 7}; // A to G, counted from C
    int step = steps[name[0] - 'A'] + (name[1] == '#' ? 1 : 0);
    int octave = name.back() - '0';
    return 440 * std::pow(2, (step - 9) / 12.0 + octave - 4);
}

Samples Strike(const std::vector<Mode>& modes, double contact, double seconds) {
    Samples samples(ToSamples(seconds));
    for (auto& mode : modes) {
        if (mode.frequency > 0.42 * Rate) continue;
        double turn = 2 * Pi * mode.frequency / Rate, shrink = std::pow(10, -3 / (mode.decay * Rate));
        // While the mallet lies on it, a mode that swings to and fro several times is braked as much as driven.
        double level = mode.level / (1 + std::pow(1.6 * mode.frequency * contact, 2));
        for (std::size_t i = 0; i < samples.size(); i++, level *= shrink)
            samples[i] += float(level * Smooth(double(i) / (contact * Rate)) * std::sin(turn * double(i)));
    }
    FadeOut(samples, seconds / 4);
    return samples;
}

Samples Tap(double frequency, double decay, unsigned seed) {
    return Breath(
        decay * 1.3, [=](double) { return frequency; }, 0.9,
        [=](double time) { return Smooth(time / 0.0004) * std::pow(10, -3 * time / decay); }, seed);
}

Samples Wood(double frequency, double decay, double contact) {
    return Strike({{frequency, decay, 0.9}, {frequency * 1.003, decay * 0.3, 0.15},
                      {frequency * 3.93, decay * 0.32, 0.42}, {frequency * 9.3, decay * 0.12, 0.3}},
        contact, decay * 1.2);
}

Samples Glass(double frequency, double decay, double contact) {
    return Strike({{frequency, decay, 0.55}, {frequency * 1.0016, decay * 0.7, 0.16}, // beats slowly with the first
                      {frequency * 0.999, decay * 0.2, 0.45}, {frequency * 2.76, decay * 0.35, 0.3},
                      {frequency * 5.4, decay * 0.16, 0.2}, {frequency * 8.93, decay * 0.08, 0.12}},
        contact, decay * 1.1);
}

Samples Harp(double frequency, double seconds, double strength) {
    std::vector<Mode> modes;
    double decay = 4.2 * std::pow(220 / frequency, 0.45);
    for (int i = 1; i <= 18; i++) {
        double stretch = i * std::sqrt(1 + 0.00012 * i * i);
        double level = std::abs(std::sin(Pi * i * 0.29)) / std::pow(i, 1.5 - 0.5 * strength);
        modes.push_back({frequency * stretch, decay / (1 + 0.3 * (i - 1)), level});
    }
    return Strike(modes, 0.0005, seconds);
}

Samples Piano(double frequency, double seconds, double strength) {
    Samples samples(ToSamples(seconds));
    double fall = 1.5 * std::pow(440 / frequency, 0.5);
    for (std::size_t i = 0; i < samples.size(); i++) {
        double time = double(i) / Rate, turn = 2 * Pi * frequency * time;
        double colour = (0.3 + strength) * (0.8 * std::exp(-time / 0.4) + 0.25);
        double reed = std::sin(turn + colour * std::sin(turn)) + 0.18 * std::exp(-time / 0.5) * std::sin(2.002 * turn);
        double tine = strength *
            (0.09 * std::exp(-time / 0.25) * std::sin(4.003 * turn) +
                0.07 * std::exp(-time / 0.07) * std::sin(7.01 * turn));
        double level = Smooth(time / 0.007) * (0.75 * std::exp(-time / fall) + 0.25 * std::exp(-time / (fall * 0.3)));
        samples[i] = float(level * (reed + tine) * (1 + 0.06 * std::sin(2 * Pi * 3.1 * time)));
    }
    FadeOut(samples, std::min(0.6, seconds / 2));
    return samples;
}

Samples Voice(double frequency, double seconds, unsigned seed) {
    constexpr double attack = 0.45, release = 0.9;
    Samples samples(ToSamples(seconds + release));
    Chance chance(seed);
    Filter breath;
    breath.Set(frequency * 2, 0.15);
    double phase = 0;
    for (std::size_t i = 0; i < samples.size(); i++) {
        double time = double(i) / Rate;
        double sway = 0.0035 * Smooth((time - 0.5) / 1.2) * std::sin(2 * Pi * 4.6 * time);
        phase += frequency * (1 + sway) / Rate;
        double turn = 2 * Pi * phase;
        breath.Step(chance.Next() - 0.5);
        double level = Smooth(time / attack) * Smooth((seconds + release - time) / release);
        samples[i] = float(
            level * (std::sin(turn) + 0.16 * std::sin(2 * turn) + 0.07 * std::sin(3 * turn) + 0.5 * breath.Band()));
    }
    return samples;
}

Samples Bass(double frequency, double seconds, double attack) {
    constexpr double release = 1.2;
    Samples samples(ToSamples(seconds + release));
    for (std::size_t i = 0; i < samples.size(); i++) {
        double time = double(i) / Rate, turn = 2 * Pi * frequency * time;
        double level =
            Smooth(time / attack) * Smooth((seconds + release - time) / release) * (0.6 + 0.4 * std::exp(-time / 1.5));
        samples[i] = float(level *
            (std::sin(turn) + 0.45 * std::sin(2 * turn) + 0.18 * std::sin(3 * turn) + 0.06 * std::sin(4 * turn)));
    }
    return samples;
}

Samples Pad(double frequency, double seconds, const PadShape& shape, unsigned seed) {
    Samples samples(ToSamples(seconds + shape.release));
    Chance chance(seed);
    struct String {
        Saw saw;
        double detune, drift, start;
    };
    std::vector<String> strings;
    for (double detune : {-0.0034, -0.0013, 0.0009, 0.0031})
        strings.push_back(
            {Saw(chance.Next()), detune + chance.Between(-0.0005, 0.0005), chance.Between(0.07, 0.23), chance.Next()});
    Filter first, second;
    double wander = chance.Between(0.05, 0.12), start = chance.Next();
    for (std::size_t i = 0; i < samples.size(); i++) {
        double time = double(i) / Rate;
        if (i % 32 == 0) {
            double open =
                0.75 + 0.25 * Smooth(time / (2 * shape.attack)) + 0.18 * std::sin(2 * Pi * (wander * time + start));
            double centre = (shape.brightness + 0.8 * frequency) * open;
            first.Set(centre, 1.6);
            second.Set(centre, 1.2);
        }
        double sum = 0;
        for (auto& string : strings)
            sum += string.saw.Step(frequency *
                (1 + string.detune + 0.0008 * std::sin(2 * Pi * (string.drift * time + string.start))) / Rate);
        first.Step(sum / 4);
        second.Step(first.Low());
        samples[i] = float(
            second.Low() * Smooth(time / shape.attack) * Smooth((seconds + shape.release - time) / shape.release));
    }
    return samples;
}

Samples Breath(double seconds, const std::function<double(double)>& centre, double width,
    const std::function<double(double)>& level, unsigned seed) {
    Samples samples(ToSamples(seconds));
    Chance chance(seed);
    Filter first, second;
    double loudness = 0;
    for (std::size_t i = 0; i < samples.size(); i++) {
        double time = double(i) / Rate;
        if (i % 16 == 0) {
            double frequency = centre(time);
            first.Set(frequency, width);
            second.Set(frequency, width * 1.4);
        }
        loudness = level(time);
        first.Step(2 * chance.Next() - 1);
        second.Step(first.Band());
        samples[i] = float(second.Band() * loudness);
    }
    return samples;
}

}
