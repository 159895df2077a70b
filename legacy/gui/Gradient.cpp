#include "legacy/gui/Gradient.h"

#include <set>

namespace Modules::Legacy {

DESCRIBED(GradientColorKey)
DESCRIBED(GradientAlphaKey)
DESCRIBED(Gradient)

// Mixes the two keys around a time by how far it lies on the way from one to the other. They may come in any order.
template <class Key, class Mix> static auto Between(const std::vector<Key>& keys, float time, Mix mix) {
    const Key *before = nullptr, *after = nullptr;
    for (const Key& key : keys)
        if (key.time < time)
            before = before && before->time > key.time ? before : &key;
        else
            after = after && after->time <= key.time ? after : &key;
    if (!before || !after) return mix(before ? *before : *after, before ? *before : *after, 0.0f);
    return mix(*before, *after, (time - before->time) / (after->time - before->time));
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
