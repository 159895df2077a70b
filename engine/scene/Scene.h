#pragma once

#include <vector>

#include "engine/core/Event.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

// Owns every scene object and runs the frames. All of it belongs to the main thread.
class Scene {
public:
    // The moments of a frame at which other parts of the engine do their work, in this order. Between them the scene
    // makes its own calls: starts after Input, updates before Tweens, routines and late updates after them.
    static inline EventOf<Scene> OnInput, OnTweens, OnLateTweens, OnLayout, OnDraw, OnFrameEnded;

    // One frame that takes this many seconds.
    static void Step(float seconds);
    // The seconds until a routine goes on, a delayed destruction is due or somebody else has something to do.
    static float SecondsToNext();
    // Asked before a rest; whoever waits for a moment lowers the seconds until then.
    static inline EventOf<Scene, float&> OnAskedForNext;

    static const std::vector<SceneObject*>& Roots();
    static Ref<SceneObject> Find(std::string_view name);
    // Every live component of a type, in the order of the tree.
    template <class T> static std::vector<Ref<T>> FindAll(bool alsoInactive = false) {
        std::vector<Ref<T>> result;
        for (SceneObject* root : Roots())
            for (const auto& found : root->GetComponentsBelow<T>(alsoInactive)) result.push_back(found);
        return result;
    }

    static void SendPause(bool isPaused);
    static void SendFocus(bool hasFocus);
    static void SendQuit();
    static void TellRectChanged(Component& component);
    // Destroys everything, at the end of the program or of a test.
    static void Clear();

private:
    friend class SceneObject;
    friend class Component;
    friend void Destroy(Ref<Object> object, float afterSeconds);
    friend void DestroyNow(Ref<Object> object);

    static void Raise(const EventOf<Scene>& moment);
    static int NextWakeNumber();
    static bool MayWake();
    static void List(Component& component);
    static RoutineHandle Start(Component& component, Routine routine);
    static void StopRoutines(const Component& component, int number = 0);
    static void RunStarts();
    enum class Call { Update, LateUpdate, DebugGui };
    template <Call call> static void RunUpdates();
    template <Call call> static bool Needs(const Component& component);
    template <Call call> static void Join(std::vector<Component*>& fresh);
    static void RunRoutines(bool atEndOfFrame);

    static void Doom(Object& object);
    static void MakeLastCalls(Object& object);
    // Keeps the memory until the end of the frame.
    static void Bury(std::unique_ptr<Component> component);
    static void BuryDoomed();
};

// Handles on the object, and on everything below it, answer "missing" from this call on. Its memory and its last calls
// (OnDisable, OnDestroy) wait for the end of the frame. Does nothing for a missing object.
void Destroy(Ref<Object> object, float afterSeconds = 0);
// Makes the last calls inside this one.
void DestroyNow(Ref<Object> object);

}
