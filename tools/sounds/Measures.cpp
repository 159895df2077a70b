#include "tools/sounds/Measures.h"

#include <algorithm>
#include <cmath>
#include <complex>

namespace Sounds {

namespace {

double ToDecibel(double value) { return 20 * std::log10(std::max(value, 1e-9)); }
double ToLoudness(double power) { return -0.691 + 10 * std::log10(std::max(power, 1e-12)); }

// The two filters that broadcasters weigh loudness with: the head's shadow, and little bass.
class KWeighting {
public:
    KWeighting() {
        double gain = std::pow(10, 3.999843853973347 / 20), middle = std::pow(gain, 0.4996667741545416);
        double k = std::tan(Pi * 1681.974450955533 / Rate), q = 0.7071752369554196;
        double norm = 1 + k / q + k * k;
        shelf = {(gain + middle * k / q + k * k) / norm, 2 * (k * k - gain) / norm,
            (gain - middle * k / q + k * k) / norm, 2 * (k * k - 1) / norm, (1 - k / q + k * k) / norm};
        k = std::tan(Pi * 38.13547087602444 / Rate);
        q = 0.5003270373238773;
        norm = 1 + k / q + k * k;
        bass = {1, -2, 1, 2 * (k * k - 1) / norm, (1 - k / q + k * k) / norm};
    }
    double Step(double value) { return bass.Step(shelf.Step(value)); }

private:
    struct Filter {
        double b0, b1, b2, a1, a2, first = 0, second = 0;
        double Step(double x) {
            double y = b0 * x + first;
            first = b1 * x - a1 * y + second;
            second = b2 * x - a2 * y;
            return y;
        }
    };
    Filter shelf{}, bass{};
};

// Mean power of 400 ms, ten milliseconds apart; a short sound is followed by silence.
std::vector<double> Powers(const Wave& wave) {
    constexpr std::size_t step = Rate / 100, window = 40;
    std::size_t count = (wave.Length() + step - 1) / step;
    std::vector<double> pieces(std::max(count, window));
    for (auto& channel : wave.channels) {
        KWeighting filter;
        for (std::size_t i = 0; i < channel.size(); i++) {
            double value = filter.Step(channel[i]);
            pieces[i / step] += value * value / step;
        }
    }
    std::vector<double> powers;
    for (std::size_t i = 0; i + window <= pieces.size(); i++) {
        double sum = 0;
        for (std::size_t j = 0; j < window; j++) sum += pieces[i + j];
        powers.push_back(sum / window);
    }
    return powers;
}

double MeanAbove(const std::vector<double>& powers, double gate) {
    double sum = 0;
    int count = 0;
    for (double power : powers)
        if (ToLoudness(power) > gate) {
            sum += power;
            count++;
        }
    return count ? sum / count : 0;
}

void Transform(std::vector<std::complex<double>>& values) {
    std::size_t size = values.size();
    for (std::size_t i = 1, j = 0; i < size; i++) {
        std::size_t bit = size >> 1;
        for (; j & bit; bit >>= 1) j ^= bit;
        j ^= bit;
        if (i < j) std::swap(values[i], values[j]);
    }
    for (std::size_t length = 2; length <= size; length *= 2) {
        std::complex<double> turn = std::polar(1.0, -2 * Pi / double(length));
        for (std::size_t start = 0; start < size; start += length) {
            std::complex<double> factor = 1;
            for (std::size_t i = 0; i < length / 2; i++, factor *= turn) {
                auto low = values[start + i], high = values[start + i + length / 2] * factor;
                values[start + i] = low + high;
                values[start + i + length / 2] = low - high;
            }
        }
    }
}

// The largest value of the curve through the samples, looked up at four places between each two.
double Peak(const Samples& channel) {
    constexpr int reach = 8, parts = 4;
    double weights[parts][2 * reach];
    for (int part = 0; part < parts; part++)
        for (int i = 0; i < 2 * reach; i++) {
            double x = i - reach + 1 - double(part) / parts;
            weights[part][i] =
                (x == 0 ? 1 : std::sin(Pi * x) / (Pi * x)) * (0.5 + 0.5 * std::cos(Pi * x / (reach + 1)));
        }
    double peak = 0, near = 0;
    for (float value : channel) near = std::max(near, double(std::abs(value)));
    for (std::size_t at = 0; at < channel.size(); at++) {
        if (std::abs(channel[at]) < near / 2) continue;
        for (auto& weight : weights) {
            double sum = 0;
            for (int i = 0; i < 2 * reach; i++) {
                std::size_t index = at + std::size_t(i) + 1 - reach; // beyond the start it wraps to a huge number
                if (index < channel.size()) sum += channel[index] * weight[i];
            }
            peak = std::max(peak, std::abs(sum));
        }
    }
    return peak;
}

// Lets the end meet the start and compares the place where they meet with the 50 ms around it.
void MeasureSeam(const Samples& channel, Measures& measures) {
    constexpr std::size_t reach = Rate / 20;
    if (channel.size() < 2 * reach) return;
    std::vector<double> around(channel.end() - reach, channel.end());
    around.insert(around.end(), channel.begin(), channel.begin() + reach);
    double step = 0, bend = 0, largestStep = 1e-5, largestBend = 1e-5;
    for (std::size_t i = 2; i < around.size(); i++) {
        double newStep = std::abs(around[i] - around[i - 1]),
               newBend = std::abs(around[i] - 2 * around[i - 1] + around[i - 2]);
        if (i == reach)
            step = newStep;
        else
            largestStep = std::max(largestStep, newStep);
        if (i == reach || i == reach + 1)
            bend = std::max(bend, newBend);
        else
            largestBend = std::max(largestBend, newBend);
    }
    measures.seamJump = std::max(measures.seamJump, step / largestStep);
    measures.seamBend = std::max(measures.seamBend, bend / largestBend);
}

}

Measures Measure(const Wave& wave) {
    Measures measures;
    measures.seconds = wave.Seconds();
    auto powers = Powers(wave);
    double gate = ToLoudness(MeanAbove(powers, -70)) - 10;
    measures.loudness = ToLoudness(MeanAbove(powers, gate));
    measures.greatest = ToLoudness(*std::max_element(powers.begin(), powers.end()));
    double peak = 0, first = 0, last = 0;
    for (auto& channel : wave.channels) {
        peak = std::max(peak, Peak(channel));
        double sum = 0;
        for (float value : channel) sum += value;
        measures.offset = std::max(measures.offset, std::abs(sum / double(std::max<std::size_t>(channel.size(), 1))));
        for (std::size_t i = 0; i < std::min<std::size_t>(Rate / 2000, channel.size()); i++) {
            first = std::max(first, double(std::abs(channel[i])));
            last = std::max(last, double(std::abs(channel[channel.size() - 1 - i])));
        }
        MeasureSeam(channel, measures);
    }
    measures.peak = ToDecibel(peak);
    measures.firstValue = ToDecibel(first);
    measures.lastValue = ToDecibel(last);
    std::size_t start = wave.Length();
    for (auto& channel : wave.channels)
        for (std::size_t i = 0; i < start; i++)
            if (std::abs(channel[i]) >= peak / 10) start = i;
    measures.silence = 1000.0 * double(start) / Rate;
    return measures;
}

double Centroid(const Wave& wave) {
    constexpr std::size_t size = 4096;
    double weighted = 0, sum = 0;
    for (auto& channel : wave.channels)
        for (std::size_t start = 0; start < channel.size(); start += size / 2) {
            std::vector<std::complex<double>> values(size);
            for (std::size_t i = 0; i < size && start + i < channel.size(); i++)
                values[i] = channel[start + i] * (0.5 - 0.5 * std::cos(2 * Pi * double(i) / size));
            Transform(values);
            for (std::size_t i = 1; i < size / 2; i++) {
                double power = std::norm(values[i]);
                weighted += power * double(i) * Rate / size;
                sum += power;
            }
        }
    return sum > 0 ? weighted / sum : 0;
}

}
