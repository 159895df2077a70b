#include "legacy/gui/Gradient.h"

#include <algorithm>
#include <set>

namespace Modules::Legacy {

DESCRIBED(GradientColorKey)
DESCRIBED(GradientAlphaKey)
DESCRIBED(Gradient)

// Mixes the two keys around a time by how far it lies on the way from one to the other. They may come in any order.
template <class Key, class Mix> static auto Between(std::vector<Key> keys, float time, Mix mix) {
    std::stable_sort(keys.begin(), keys.end(), [](const Key& a, const Key& b) { return a.time < b.time; });
    std::size_t next = 0;
    while (next < keys.size() && keys[next].time < time) next++;
    if (next == 0) return mix(keys.front(), keys.front(), 0.0f);
    if (next == keys.size()) return mix(keys.back(), keys.back(), 0.0f);
    const Key &before = keys[next - 1], &after = keys[next];
    return mix(before, after, (time - before.time) / (after.time - before.time));
}

Color Gradient::Evaluate(float time) const {
    Color color = Color::White;
    if (!colorKeys.empty())
        color =
            Between(colorKeys, time, [](const auto& a, const auto& b, float t) { return Lerp(a.color, b.color, t); });
    if (!alphaKeys.empty())
        color.a =
            Between(alphaKeys, time, [](const auto& a, const auto& b, float t) { return Lerp(a.alpha, b.alpha, t); });
    return color;
}

std::vector<float> Gradient::Times() const {
    std::set<float> times;
    for (const auto& key : colorKeys) times.insert(key.time);
    for (const auto& key : alphaKeys) times.insert(key.time);
    if (times.size() < 2) return {0, 1};
    return {times.begin(), times.end()};
}

}
