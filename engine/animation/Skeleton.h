#pragma once

#include <deque>
#include <map>

#include "engine/animation/Curve.h"
#include "engine/assets/Asset.h"
#include "engine/core/Event.h"
#include "engine/scene/Component.h"

namespace Engine {

// How one part of a figure moves during a clip, measured from where it rests. Times of the curves run from 0 to 1; a
// curve without keys leaves its value alone.
struct BoneTrack {
    std::string bone;                   // the part's path in the figure
    Curve x, y, rotation;               // units and degrees that are added
    Curve scaleX, scaleY, scale, alpha; // factors
    DESCRIBE(BoneTrack, (), bone, x, y, rotation, scaleX, scaleY, scale, alpha)
};

struct ClipEvent {
    std::string name;
    float time = 0; // seconds
    DESCRIBE(ClipEvent, (), name, time)
};

struct SkeletonClip {
    float duration = 1; // seconds
    std::vector<BoneTrack> tracks;
    std::vector<ClipEvent> events;
    DESCRIBE(SkeletonClip, (), duration, tracks, events)
};

// A figure made of parts, with the clips that move them. A skin names the parts that only figures in this skin have.
class SkeletonData : public Asset {
public:
    Ref<SceneObject> figure; // an object template
    std::map<std::string, SkeletonClip> clips;
    std::map<std::string, std::vector<std::string>> skins;
    DESCRIBE(SkeletonData, Asset, figure, clips, skins)
};

// Shows a figure below its object and plays its clips, one after the other.
class SkeletonAnimation : public Component {
public:
    EventOf<SkeletonAnimation, const std::string&> OnComplete; // the clip, after each of its runs
    EventOf<SkeletonAnimation, const std::string&> OnEvent;

    Ref<SkeletonData> Data() const { return data; }
    // Builds the figure anew; nothing plays until a clip is asked for.
    void SetData(Ref<SkeletonData> value);
    void SetSkin(const std::string& name);

    // These put a clip in the place of everything that plays or waits, once or for ever. Unknown clips are named in the
    // log.
    void Play(const std::string& clip) {
        Clear();
        Queue(clip);
    }
    void Loop(const std::string& clip) {
        Clear();
        QueueLoop(clip);
    }
    // These let a clip follow when the one before it has finished its run.
    void Queue(const std::string& clip) { Add({.name = clip}); }
    void QueueLoop(const std::string& clip) { Add({.name = clip, .loops = true}); }
    // Brings the figure back to rest.
    void Clear();

    float Alpha() const { return alpha; }
    void SetAlpha(float value);

protected:
    void OnAwake() override;
    void OnEnable() override;
    void Update() override;

private:
    struct Part {
        Ref<Transform> transform;
        Vector3 position, scale;
        float rotation, alpha;
    };
    struct Track {
        std::string name;
        const SkeletonClip* clip = nullptr;
        bool loops = false;
    };
    void Add(Track track);
    void Build();
    void Pose(const SkeletonClip& clip, float at);
    void Rest();
    const SkeletonClip* Find(const std::string& clip) const;

    Ref<SkeletonData> data;
    std::string startClip, skin;
    float alpha = 1;
    Ref<SceneObject> figure; // described, so that a copy knows the one it was copied with
    std::map<std::string, Part> parts;
    std::deque<Track> tracks;
    float time = 0, told = 0; // up to where the present run's events have been told
    DESCRIBE(SkeletonAnimation, Component, data, startClip, skin, alpha, figure)
};

}
