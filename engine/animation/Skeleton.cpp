/*
 * Plays keyed clips on a copy of a figure template. Build makes the copy below the owner and notes
 * how the parts named in the clips rest; Pose sets them from that rest and the clip's curves, so
 * frames don't add up. Add fills a queue whose front is the clip now playing; Update moves its
 * time on, tells its events and passes to the next. Tracks point into the clips of the data, so
 * SetData empties the queue.
 */
#include "engine/animation/Skeleton.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransform.h"

namespace Engine {

DESCRIBED(BoneTrack)
DESCRIBED(ClipEvent)
DESCRIBED(SkeletonClip)
DESCRIBED(SkeletonData)
DESCRIBED(SkeletonAnimation)

void SkeletonAnimation::OnAwake() {
    Build();
    if (!startClip.empty()) Loop(startClip);
}

void SkeletonAnimation::OnEnable() {
    // A game that rests would miss the first steps of the next run.
    Listen(Scene::OnAskedForNext, [this](float& seconds) {
        // Clip time becomes real time: 0.5 seconds left at a scale of 0.5 take 1 second.
        if (!tracks.empty()) seconds = std::min(seconds, (tracks.front().clip->duration - time) / Time::Scale());
    });
}

void SkeletonAnimation::SetData(Ref<SkeletonData> value) {
    data = value;
    tracks.clear();
    Build();
}

void SkeletonAnimation::Build() {
    if (figure) Destroy(figure);
    figure = {};
    parts.clear();
    if (!data || !data->figure) return;
    figure = Instantiate(*data->figure, &Owner());
    figure->NeedComponent<CanvasGroup>();
    SetAlpha(alpha);
    SetSkin(skin);
    for (const auto& [name, clip] : data->clips)
        for (const auto& track : clip.tracks) {
            if (parts.contains(track.bone)) continue;
            Ref<SceneObject> bone = track.bone.empty() ? figure : figure->Find(track.bone);
            if (!bone) {
                // Pose passes over such a track, since the part never gets into parts.
                Log::Warning(data->Name() + ": the figure has no part " + track.bone);
                continue;
            }
            auto& place = bone->GetTransform();
            auto group = bone->GetComponent<CanvasGroup>();
            parts[track.bone] = {
                &place, place.LocalPosition(), place.LocalScale(), place.LocalEuler().z, group ? group->Alpha() : 1};
        }
}

// Hides the members of all skins first and then shows the chosen ones, so that a part two skins
// share stays visible. An unknown name leaves them hidden. Without a figure the name waits for
// Build.
void SkeletonAnimation::SetSkin(const std::string& name) {
    skin = name;
    if (!figure || !data) return;
    for (const auto& [other, members] : data->skins)
        for (const auto& member : members)
            if (auto part = figure->Find(member)) part->SetActive(false);
    if (auto found = data->skins.find(skin); found != data->skins.end())
        for (const auto& member : found->second)
            if (auto part = figure->Find(member)) part->SetActive(true);
}

void SkeletonAnimation::SetAlpha(float value) {
    alpha = value;
    if (figure) figure->GetComponent<CanvasGroup>()->SetAlpha(value);
}

const SkeletonClip* SkeletonAnimation::Find(const std::string& clip) const {
    if (data)
        if (auto found = data->clips.find(clip); found != data->clips.end()) return &found->second;
    Log::Warning((data ? data->Name() : Name()) + " has no clip " + clip);
    return nullptr;
}

void SkeletonAnimation::Add(Track track) {
    track.clip = Find(track.name);
    if (!track.clip) return;
    // Only an idle figure takes the clip's first pose at once; otherwise Update does it when the
    // clip's turn comes.
    if (tracks.empty()) {
        time = told = 0;
        Pose(*track.clip, 0);
    }
    tracks.push_back(std::move(track));
}

void SkeletonAnimation::Clear() {
    tracks.clear();
    Rest();
}

void SkeletonAnimation::Update() {
    if (tracks.empty()) return;
    time += Time::Delta();
    float before = std::exchange(told, time);
    // Whoever hears of an event may play something else, or the same from its beginning.
    auto isCurrent = [this, now = time] { return !tracks.empty() && time == now; };
    const SkeletonClip& clip = *tracks.front().clip;
    bool ends = time >= clip.duration;
    for (const auto& event : clip.events)
        if (event.time >= before && (event.time < time || ends)) {
            OnEvent(event.name);
            if (!isCurrent()) return;
        }
    if (!ends) return Pose(clip, time / clip.duration);
    Pose(clip, 1);
    std::string name = tracks.front().name;
    // A looping clip gives way after its present run once another waits.
    bool goesOn = tracks.front().loops && tracks.size() == 1;
    // What the step overshot counts for the next run: 1.03 of a 1-second clip leaves 0.03. Its
    // events are still told, as told goes back to 0.
    time = clip.duration > 0 ? std::fmod(time, clip.duration) : 0;
    told = 0;
    if (!goesOn) {
        tracks.pop_front();
        if (!tracks.empty()) {
            // The next clip may not move the parts that this one moved.
            Rest();
            Pose(*tracks.front().clip, 0);
        }
    }
    // Comes last and with a copied name, as a listener may change the queue.
    OnComplete(name);
}

void SkeletonAnimation::Pose(const SkeletonClip& clip, float at) {
    auto value = [at](const Curve& curve, float rest) { return curve.Count() ? curve.Evaluate(at) : rest; };
    for (const auto& track : clip.tracks) {
        auto found = parts.find(track.bone);
        if (found == parts.end() || !found->second.transform) continue;
        const Part& part = found->second;
        part.transform->SetLocalPosition(part.position + Vector3(value(track.x, 0), value(track.y, 0), 0));
        part.transform->SetLocalEuler({0, 0, part.rotation + value(track.rotation, 0)});
        // Multiplies with the factor of the axis: a rest of 2, scaleX 1.5 and scale 0.5 give 1.5.
        float scale = value(track.scale, 1);
        part.transform->SetLocalScale(
            part.scale * Vector3(value(track.scaleX, 1) * scale, value(track.scaleY, 1) * scale, 1));
        if (!track.alpha.Count()) continue;
        auto& object = part.transform->Owner();
        auto group = object.NeedComponent<CanvasGroup>();
        group->SetAlpha(part.alpha * track.alpha.Evaluate(at) * (track.bone.empty() ? alpha : 1));
    }
}

void SkeletonAnimation::Rest() {
    for (const auto& [name, part] : parts) {
        if (!part.transform) continue;
        part.transform->SetLocalPosition(part.position);
        part.transform->SetLocalScale(part.scale);
        part.transform->SetLocalEuler({0, 0, part.rotation});
        // The root, whose name is empty, takes the alpha set last, not the one noted in Build.
        if (auto group = part.transform->Owner().GetComponent<CanvasGroup>())
            group->SetAlpha(name.empty() ? alpha : part.alpha);
    }
}

}
