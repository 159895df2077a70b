#include "tools/sounds/Room.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace Sounds {

namespace {

constexpr std::size_t lineCount = 16;

class Delay {
public:
    explicit Delay(std::size_t length = 1) : values(length + 1) {}
    void Write(double value) {
        at = at + 1 == values.size() ? 0 : at + 1;
        values[at] = value;
    }
    // The value written `steps` writes ago, 0 being the last one.
    double Read(double steps) const {
        auto whole = std::size_t(steps);
        double part = steps - double(whole);
        return Value(whole) * (1 - part) + (part > 0 ? Value(whole + 1) * part : 0);
    }

private:
    double Value(std::size_t steps) const { return values[at >= steps ? at - steps : at + values.size() - steps]; }
    std::vector<double> values;
    std::size_t at = 0;
};

// Smears a sound over time without changing its colour.
class Diffuser {
public:
    explicit Diffuser(std::size_t length) : delay(length), length(length) {}
    double Step(double value) {
        double old = delay.Read(double(length - 1)), kept = value + 0.6 * old;
        delay.Write(kept);
        return old - 0.6 * kept;
    }

private:
    Delay delay;
    std::size_t length;
};

// One path between the walls: it takes its time, loses treble and sways a little.
struct Line {
    Delay delay;
    double length, gain, damping, cycles, phase;
    double dull = 0;

    double Read(double turn) {
        double value = delay.Read(length + 5 * std::sin(cycles * turn + phase));
        dull = value * (1 - damping) + dull * damping;
        return dull * gain;
    }
};

// Every line's sound goes to all lines, and none is lost or gained.
void Spread(std::array<double, lineCount>& values) {
    for (std::size_t half = 1; half < lineCount; half *= 2)
        for (std::size_t i = 0; i < lineCount; i++)
            if (!(i & half)) {
                double a = values[i], b = values[i + half];
                values[i] = a + b;
                values[i + half] = a - b;
            }
    for (double& value : values) value /= 4;
}

}

Wave Reverberate(const Wave& wave, const Room& room, bool loops) {
    constexpr std::array<int, lineCount> lengths = {
        1009, 1187, 1361, 1523, 1693, 1847, 2027, 2203, 2381, 2557, 2729, 2903, 3079, 3259, 3433, 3607};
    std::vector<Line> lines;
    std::size_t length = wave.Length();
    double seconds = double(length) / Rate;
    for (std::size_t i = 0; i < lineCount; i++) {
        double steps = lengths[i] * room.size;
        double gain = std::pow(10, -3 * steps / (room.seconds * Rate)),
               high = std::pow(10, -3 * steps / (room.seconds * room.treble * Rate));
        double ratio = high / gain;
        // A loop holds whole sways, so that it can go on where it began.
        double cycles = std::max(1.0, std::round(seconds * (0.23 + 0.05 * double(i))));
        lines.push_back(
            {Delay(std::size_t(steps) + 8), steps, gain, (1 - ratio) / (1 + ratio), cycles, double(i) * 2.4});
    }
    std::vector<Diffuser> diffusers[2];
    for (int steps : {142, 107, 379, 277}) {
        diffusers[0].emplace_back(std::size_t(steps * room.size) + 3);
        diffusers[1].emplace_back(std::size_t(steps * room.size * 1.07) + 5);
    }
    Delay before[2] = {Delay(ToSamples(room.distance) + 1), Delay(ToSamples(room.distance) + 1)};
    Wave answer{{Samples(length), Samples(length)}};
    for (int pass = loops ? 0 : 1; pass < 2; pass++)
        for (std::size_t i = 0; i < length; i++) {
            double turn = 2 * Pi * double(i) / double(length), entering[2];
            for (std::size_t side = 0; side < 2; side++) {
                before[side].Write(wave.channels[side][i]);
                entering[side] = before[side].Read(double(ToSamples(room.distance)));
                for (auto& diffuser : diffusers[side]) entering[side] = diffuser.Step(entering[side]);
            }
            std::array<double, lineCount> values;
            double leaving[2] = {0, 0};
            for (std::size_t j = 0; j < lineCount; j++) {
                values[j] = lines[j].Read(turn);
                leaving[j % 2] += (j / 2) % 2 ? -values[j] : values[j];
            }
            Spread(values);
            for (std::size_t j = 0; j < lineCount; j++) lines[j].delay.Write(values[j] + entering[j % 2] * 0.35);
            for (std::size_t side = 0; side < 2; side++) answer.channels[side][i] = float(leaving[side] * 0.35);
        }
    return answer;
}

}
