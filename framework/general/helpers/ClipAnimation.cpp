#include "framework/general/helpers/ClipAnimation.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace Modules::General {

DESCRIBED(ClipAnimation::Track)
DESCRIBED(ClipAnimation)

void ClipAnimation::Update() {
    if (!isPlaying) return;
    float duration = 0;
    for (const Track& track : tracks) duration = std::max(duration, track.curve.Duration());
    bool isBackwards = speed < 0;
    if (isBackwards && time <= 0) time = duration;
    time += Engine::Time::Delta() * speed;
    if (isBackwards ? time <= 0 : time >= duration) {
        isPlaying = isLooping && duration > 0;
        time = isPlaying ? time - duration * std::floor(time / duration) : isBackwards ? 0 : duration;
    }
    Sample();
    if (!isPlaying) Rewind(); // to play it again
}

void ClipAnimation::Sample() {
    for (const Track& track : tracks) {
        auto object = track.path.empty() ? Engine::Ref(&Owner()) : Owner().Find(track.path);
        if (!object) continue;
        Engine::Transform& transform = object->GetTransform();
        int part = static_cast<int>(track.property) % 3, kind = static_cast<int>(track.property) / 3;
        Engine::Vector3 value = kind == 0 ? transform.LocalPosition()
            : kind == 1                   ? transform.LocalEuler()
                                          : transform.LocalScale();
        value[part] = track.curve.Evaluate(time);
        kind == 0       ? transform.SetLocalPosition(value)
            : kind == 1 ? transform.SetLocalEuler(value)
                        : transform.SetLocalScale(value);
    }
}

}
