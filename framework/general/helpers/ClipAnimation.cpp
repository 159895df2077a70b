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
    time += Engine::Time::Delta() * speed;
    if (time > duration && isLooping && duration > 0)
        time = std::fmod(time, duration);
    else if (time >= duration)
        time = duration, isPlaying = false;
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
