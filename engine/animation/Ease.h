#pragma once

#include <cmath>

// The standard easing curves. Each answers with the value at the time t of a change that starts at b, ends at b + c and
// takes d, which must be above 0.
namespace Ease {

inline constexpr float Pi = 3.1415927f, HalfPi = 1.5707964f, TwoPi = 6.2831855f;
using EaseDelegate = float (*)(float t, float b, float c, float d);

struct Linear {
    static float EaseNone(float t, float b, float c, float d) { return c * t / d + b; }
    static constexpr EaseDelegate EaseIn = EaseNone, EaseOut = EaseNone, EaseInOut = EaseNone;
};

// T to a power, and the same mirrored.
template <int Exponent> struct Power {
    static float EaseIn(float t, float b, float c, float d) { return c * Raise(t / d) + b; }
    static float EaseOut(float t, float b, float c, float d) { return c * (Sign * Raise(t / d - 1) + 1) + b; }
    static float EaseInOut(float t, float b, float c, float d) {
        float half = t / (d * 0.5f);
        return half < 1 ? c / 2 * Raise(half) + b : c / 2 * (Sign * Raise(half - 2) + 2) + b;
    }

private:
    static constexpr float Sign = Exponent % 2 ? 1.0f : -1.0f;
    static float Raise(float value) {
        float result = value;
        for (int i = 1; i < Exponent; i++) result *= value;
        return result;
    }
};
using Quad = Power<2>;
using Cubic = Power<3>;
using Quart = Power<4>;
using Quint = Power<5>;
using Strong = Power<5>;

struct Sine {
    static float EaseIn(float t, float b, float c, float d) { return -c * std::cos(t / d * HalfPi) + c + b; }
    static float EaseOut(float t, float b, float c, float d) { return c * std::sin(t / d * HalfPi) + b; }
    static float EaseInOut(float t, float b, float c, float d) { return -c / 2 * (std::cos(Pi * t / d) - 1) + b; }
};

// EaseIn ends a thousandth early.
struct Expo {
    static float EaseIn(float t, float b, float c, float d) {
        return t == 0 ? b : c * std::exp2(10 * (t / d - 1)) + b - c * 0.001f;
    }
    static float EaseOut(float t, float b, float c, float d) {
        return t == d ? b + c : c * (1 - std::exp2(-10 * t / d)) + b;
    }
    static float EaseInOut(float t, float b, float c, float d) {
        if (t == 0) return b;
        if (t == d) return b + c;
        float half = t / (d * 0.5f);
        return half < 1 ? c / 2 * std::exp2(10 * (half - 1)) + b : c / 2 * (2 - std::exp2(-10 * (half - 1))) + b;
    }
};

struct Circ {
    static float EaseIn(float t, float b, float c, float d) { return -c * (std::sqrt(1 - t / d * (t / d)) - 1) + b; }
    static float EaseOut(float t, float b, float c, float d) {
        float k = t / d - 1;
        return c * std::sqrt(1 - k * k) + b;
    }
    static float EaseInOut(float t, float b, float c, float d) {
        float half = t / (d * 0.5f), k = half - 2;
        return half < 1 ? -c / 2 * (std::sqrt(1 - half * half) - 1) + b : c / 2 * (std::sqrt(1 - k * k) + 1) + b;
    }
};

// Swings beyond its ends by s.
struct Back {
    static float EaseIn(float t, float b, float c, float d, float s) {
        float k = t / d;
        return c * k * k * ((s + 1) * k - s) + b;
    }
    static float EaseOut(float t, float b, float c, float d, float s) {
        float k = t / d - 1;
        return c * (k * k * ((s + 1) * k + s) + 1) + b;
    }
    static float EaseInOut(float t, float b, float c, float d, float s) {
        float half = t / (d * 0.5f), k = half - 2;
        s *= 1.525f;
        return half < 1 ? c / 2 * (half * half * ((s + 1) * half - s)) + b
                        : c / 2 * (k * k * ((s + 1) * k + s) + 2) + b;
    }
};

struct Bounce {
    static float EaseOut(float t, float b, float c, float d) {
        float time = t / d;
        auto arc = [&](float middle, float height) {
            return 7.5625f * (time - middle / 2.75f) * (time - middle / 2.75f) + height;
        };
        float value = time < 1 / 2.75f ? arc(0, 0)
            : time < 2 / 2.75          ? arc(1.5f, 0.75f)
            : time < 2.5f / 2.75f      ? arc(2.25f, 0.9375f)
                                       : arc(2.625f, 0.984375f);
        return c * value + b;
    }
    static float EaseIn(float t, float b, float c, float d) { return c - EaseOut(d - t, 0, c, d) + b; }
    static float EaseInOut(float t, float b, float c, float d) {
        return t < d * 0.5f ? (c - EaseOut(d - 2 * t, 0, c, d)) * 0.5f + b
                            : EaseOut(2 * t - d, 0, c, d) * 0.5f + c * 0.5f + b;
    }
};

// Swings with an amplitude a and a period p; 0 stands for the usual ones.
struct Elastic {
    static float EaseIn(float t, float b, float c, float d) { return EaseIn(t, b, c, d, 0, 0); }
    static float EaseOut(float t, float b, float c, float d) { return EaseOut(t, b, c, d, 0, 0); }
    static float EaseInOut(float t, float b, float c, float d) { return EaseInOut(t, b, c, d, 0, 0); }
    static float EaseIn(float t, float b, float c, float d, float a, float p) {
        if (t == 0) return b;
        float time = t / d;
        if (time == 1) return b + c;
        Swing swing(c, d * 0.3f, a, p);
        return -swing.At(time - 1, 10, d) + b;
    }
    static float EaseOut(float t, float b, float c, float d, float a, float p) {
        if (t == 0) return b;
        float time = t / d;
        if (time == 1) return b + c;
        return Swing(c, d * 0.3f, a, p).At(time, -10, d) + c + b;
    }
    static float EaseInOut(float t, float b, float c, float d, float a, float p) {
        if (t == 0) return b;
        float half = t / (d * 0.5f);
        if (half == 2) return b + c;
        Swing swing(c, d * (0.3f * 1.5f), a, p);
        return half < 1 ? -0.5f * swing.At(half - 1, 10, d) + b : swing.At(half - 1, -10, d) * 0.5f + c + b;
    }

private:
    struct Swing {
        float amplitude, period, phase;
        Swing(float c, float usualPeriod, float a, float p) : amplitude(a), period(p == 0 ? usualPeriod : p) {
            bool isUsual = a == 0 || a < std::abs(c);
            if (isUsual) amplitude = c;
            phase = isUsual ? period / 4 : period / TwoPi * std::asin(c / a);
        }
        float At(float time, float speed, float d) const {
            return amplitude * std::exp2(speed * time) * std::sin((time * d - phase) * TwoPi / period);
        }
    };
};

}
