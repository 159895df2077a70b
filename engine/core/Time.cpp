#include "engine/core/Time.h"

#include <chrono>

namespace Engine::Time {

namespace {
float delta = 0, unscaledDelta = 0, scale = 1;
double now = 0, unscaledNow = 0;
int frame = 0;
bool isDriven = false;
const auto start = std::chrono::steady_clock::now();
}

float Delta() { return delta; }
float UnscaledDelta() { return unscaledDelta; }
float Now() { return static_cast<float>(now); }
float UnscaledNow() { return static_cast<float>(unscaledNow); }
double PreciseNow() { return now; }
float Scale() { return scale; }
void SetScale(float value) { scale = value; }
int Frame() { return frame; }

float Realtime() {
    if (isDriven) return UnscaledNow();
    return std::chrono::duration<float>(std::chrono::steady_clock::now() - start).count();
}

void Advance(float unscaledStep) {
    unscaledDelta = unscaledStep;
    delta = unscaledStep * scale;
    unscaledNow += unscaledDelta;
    now += delta;
    frame++;
}

void DriveRealtimeByFrames(bool driven) { isDriven = driven; }

}
