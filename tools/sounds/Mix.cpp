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

// Leaves quiet values alone and keeps loud ones below half of full scale.
static float Bend(float value) {
    constexpr float knee = 0.3f, room = 0.17f;
    float size = std::abs(value);
    return size < knee ? value : std::copysign(knee + room * std::tanh((size - knee) / room), value);
}

Wave FinishEffect(const Wave& wave, double loudness) {
    Samples samples(wave.Length());
    for (std::size_t i = 0; i < samples.size(); i++) samples[i] = (wave.channels[0][i] + wave.channels[1][i]) * 0.5f;
    float peak = 0;
    for (float sample : samples) peak = std::max(peak, std::abs(sample));
    while (!samples.empty() && std::abs(samples.back()) < peak * 0.0012f) samples.pop_back();
    std::size_t rise = ToSamples(0.0004), fall = samples.size() / 7;
    for (std::size_t i = 0; i < std::min(rise, samples.size()); i++) samples[i] *= float(i) / float(rise);
    for (std::size_t i = 0; i < fall; i++) {
        float part = float(i) / float(fall);
        samples[samples.size() - 1 - i] *= part * part * (3 - 2 * part);
    }
    Wave finished{{std::move(samples)}};
    // The first instant of a knock is far louder than what the ear takes it for. Bent down, it leaves room for the
    // rest.
    for (int pass = 0; pass < 3; pass++) {
        Scale(finished, loudness - Measure(finished).greatest);
        for (float& sample : finished.channels[0]) sample = Bend(sample);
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
