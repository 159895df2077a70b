#include "tools/sounds/Mix.h"

#include <algorithm>
#include <cmath>

#include "tools/sounds/Measures.h"

namespace Sounds {

namespace {

// Takes away what lies below `frequency`. A loop goes round once before it counts.
void RemoveBass(Samples& samples, double frequency, bool loops) {
    double keep = std::exp(-2 * Pi * frequency / Rate);
    double low[2] = {0, 0};
    for (int pass = loops ? 0 : 1; pass < 2; pass++)
        for (float& sample : samples) {
            double value = sample;
            for (double& part : low) {
                part = part * keep + value * (1 - keep);
                value -= part;
            }
            if (pass == 1) sample = float(value);
        }
}

void Scale(Wave& wave, double decibel) {
    double factor = std::pow(10, decibel / 20);
    for (auto& channel : wave.channels)
        for (float& sample : channel) sample = float(sample * factor);
}

}

Mix::Mix(double seconds, bool loops)
    : near{{Samples(ToSamples(seconds)), Samples(ToSamples(seconds))}}, far(near), loops(loops) {}

void Mix::Add(const Samples& sound, double start, double level, double side, double room) {
    double angle = (side + 1) * Pi / 4, left = std::cos(angle) * level, right = std::sin(angle) * level;
    AddTo(near, sound, start, left, right);
    AddTo(far, sound, start, left * room, right * room);
}

void Mix::AddTo(Wave& wave, const Samples& sound, double start, double left, double right) const {
    std::size_t length = wave.Length(), at = ToSamples(start < 0 && loops ? start + wave.Seconds() : start);
    for (std::size_t i = 0; i < sound.size(); i++, at++) {
        if (at >= length) {
            if (!loops) return;
            at %= length;
        }
        wave.channels[0][at] += float(sound[i] * left);
        wave.channels[1][at] += float(sound[i] * right);
    }
}

Wave Mix::Render(const Room& room) const {
    Wave sent = far;
    for (auto& channel : sent.channels) RemoveBass(channel, 140, loops);
    Wave wave = Reverberate(sent, room, loops);
    for (std::size_t side = 0; side < 2; side++)
        for (std::size_t i = 0; i < wave.Length(); i++) wave.channels[side][i] += near.channels[side][i];
    for (auto& channel : wave.channels) RemoveBass(channel, 28, loops);
    return wave;
}

// Turns the sound down around every place that would pass the ceiling. The volume changes more slowly than the waves
// do, so that a chord stays clean; bending the waves themselves would add notes that nobody has played.
static void Limit(Wave& wave, float ceiling) {
    const std::size_t reach = ToSamples(0.003), length = wave.Length();
    std::vector<double> volumes(length, 1);
    for (auto& channel : wave.channels)
        for (std::size_t i = 0; i < length; i++) {
            float size = std::abs(channel[i]);
            if (size <= ceiling) continue;
            for (std::size_t j = i - std::min(i, 2 * reach); j < std::min(i + 2 * reach + 1, length); j++)
                volumes[j] = std::min(volumes[j], double(ceiling / size));
        }
    for (int pass = 0; pass < 2; pass++) { // the mean of what lies within reach, twice, has no corners
        std::vector<double> sums(length + 1);
        for (std::size_t i = 0; i < length; i++) sums[i + 1] = sums[i] + volumes[i];
        for (std::size_t i = 0; i < length; i++) {
            std::size_t from = i - std::min(i, reach), to = std::min(i + reach + 1, length);
            volumes[i] = (sums[to] - sums[from]) / double(to - from);
        }
    }
    for (auto& channel : wave.channels)
        for (std::size_t i = 0; i < length; i++) channel[i] = float(channel[i] * volumes[i]);
}

Wave FinishEffect(const Wave& wave, double loudness, bool isWide) {
    Wave finished = wave;
    if (!isWide) {
        finished.channels.pop_back();
        for (std::size_t i = 0; i < wave.Length(); i++) finished.channels[0][i] += wave.channels[1][i];
    }
    float peak = 0;
    for (auto& channel : finished.channels)
        for (float sample : channel) peak = std::max(peak, std::abs(sample));
    std::size_t length = 0;
    for (auto& channel : finished.channels)
        for (std::size_t i = length; i < channel.size(); i++)
            if (std::abs(channel[i]) >= peak * 0.0012f) length = i + 1;
    std::size_t rise = ToSamples(0.0004), fall = length / 7;
    for (auto& channel : finished.channels) {
        channel.resize(length);
        for (std::size_t i = 0; i < std::min(rise, length); i++) channel[i] *= float(i) / float(rise);
        for (std::size_t i = 0; i < fall; i++) {
            float part = float(i) / float(fall);
            channel[length - 1 - i] *= part * part * (3 - 2 * part);
        }
    }
    // The first instant of a knock is far louder than what the ear takes it for. Turned down, it leaves room for the
    // rest.
    for (int pass = 0; pass < 3; pass++) {
        Scale(finished, loudness - Measure(finished).greatest);
        Limit(finished, 0.45f);
    }
    return finished;
}

Wave FinishLoop(const Wave& wave, double loudness) {
    std::size_t length = wave.Length(), around = std::min(ToSamples(0.02), length);
    std::vector<double> sizes(length);
    for (auto& channel : wave.channels)
        for (std::size_t i = 0; i < length; i++) sizes[i] += std::abs(channel[i]);
    // The quietest stretch of the whole loop, and the quietest place between two samples in it.
    double sum = 0, least = 1e9;
    for (std::size_t i = 0; i < around; i++) sum += sizes[i];
    std::size_t quiet = 0;
    for (std::size_t i = 0; i < length; i++) {
        if (sum < least) {
            least = sum;
            quiet = i;
        }
        sum += sizes[(i + around) % length] - sizes[i];
    }
    std::size_t start = quiet;
    least = 1e9;
    for (std::size_t i = quiet + 1; i < quiet + around; i++)
        if (double both = sizes[i % length] + sizes[(i - 1) % length]; both < least) {
            least = both;
            start = i % length;
        }
    Wave finished = wave;
    for (auto& channel : finished.channels) std::rotate(channel.begin(), channel.begin() + long(start), channel.end());
    for (double& part : finished.parts) part = std::fmod(part - double(start) / Rate + wave.Seconds(), wave.Seconds());
    Scale(finished, loudness - Measure(finished).loudness);
    return finished;
}

}
