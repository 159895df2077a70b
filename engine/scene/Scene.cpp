/*
 * Runs the frames of the scene and keeps the lists behind them: root objects, the components that
 * each call goes to, routines, and what is to be destroyed. Step leads through a frame in a fixed
 * order. Components that were switched on wait in `unlisted` until RunStarts merges them into the
 * call lists. Destroyed objects are marked at once but freed only by BuryDoomed, so the plain
 * pointers in the lists hold for the whole frame. The state has no lock and belongs to the main
 * thread; only the routine counter is atomic.
 */
#include "engine/scene/Scene.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <utility>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/core/Time.h"
#include "engine/device/Application.h"
#include "engine/scene/Transform.h"

namespace Engine {

namespace {

// Held by shared pointers, so that a pass over the routines can go on while the list changes. A
// routine stopped in the middle of its own step is only marked, and leaves the list after the step
// has returned.
struct RunningRoutine {
    int number;
    Ref<Component> owner;
    Routine routine;
    int frame = 0;    // of the last step
    double since = 0; // time of the last step, on the clock that the wait follows
    bool isStepping = false, isStopped = false;
};

struct DelayedDestruction {
    Ref<Object> object;
    double due;
};

struct State {
    std::vector<SceneObject*> roots;
    // Those that each call goes to, in the order of waking.
    std::array<std::vector<Component*>, 3> called;
    bool hasIdle = false;             // some of them don't need it any more
    std::vector<Component*> unlisted; // enabled since the last frame began
    // False only in the late rounds of Clear.
    bool mayWake = true;
    int lastWakeNumber = 0;
    std::atomic<int> lastRoutineNumber = 0; // routines are started from any thread
    std::vector<std::shared_ptr<RunningRoutine>> routines;
    std::vector<DelayedDestruction> delayed;
    // Marked as destroyed, with their last calls still to come.
    std::vector<Object*> doomed;
    // Have had their last calls or need none; they own their memory until BuryDoomed frees it.
    std::vector<std::unique_ptr<Object>> buried;
};

// Never destroyed: the last objects may go after every static.
State& state = *new State;

// `since` means something only on the clock it was taken from, so both sides of a wait must ask
// here.
double ClockOf(const RoutineWait& wait) {
    return wait.kind == RoutineWait::Kind::RealSeconds ? Time::UnscaledNow() : Time::PreciseNow();
}

bool IsDue(const RunningRoutine& run, bool atEndOfFrame) {
    const RoutineWait& wait = run.routine.Wait();
    // Each frame has two passes. Waits for the end of the frame are due only in the second, all
    // others only in the first.
    if (wait.kind == RoutineWait::Kind::EndOfFrame || atEndOfFrame)
        return wait.kind == RoutineWait::Kind::EndOfFrame && atEndOfFrame;
    // A routine that has already stepped in this frame, such as one started in Update, waits for
    // the next.
    if (run.frame == Time::Frame()) return false;
    switch (wait.kind) {
    case RoutineWait::Kind::Seconds:
    // The small allowance takes up rounding: a wait of 0.1 seconds measured as 0.09999999 would
    // otherwise last a frame longer.
    case RoutineWait::Kind::RealSeconds: return ClockOf(wait) - run.since >= wait.seconds - 1e-6;
    case RoutineWait::Kind::Until: return wait.until();
    default: return true;
    }
}

// One step; an error ends the routine.
void StepRoutine(RunningRoutine& run) {
    run.isStepping = true;
    run.frame = Time::Frame();
    try {
        if (!run.routine.MoveNext()) run.isStopped = true;
    } catch (...) {
        run.isStopped = true;
        Log::Exception(std::current_exception(), run.owner ? run.owner->Name() : "");
    }
    run.isStepping = false;
    // The next wait counts from the end of this step, on the clock of the new wait. An ended
    // routine has nothing to wait for.
    if (!run.isStopped) run.since = ClockOf(run.routine.Wait());
}

template <class Visit> void ForEachAwake(Visit visit) {
    // An earlier visit may have destroyed this one, so it is tested just before its turn.
    for (const auto& component : Scene::FindAll<Component>(true))
        if (component) Log::Guard([&] { visit(*component); }, component->Name());
}

}

const std::vector<SceneObject*>& Scene::Roots() { return state.roots; }

// With "A/B/C" every root named A is asked in turn for "B/C", until one has it. A name without a
// slash is looked for among the roots first and then in the trees below them.
Ref<SceneObject> Scene::Find(std::string_view path) {
    auto slash = path.find('/');
    for (SceneObject* root : state.roots) {
        if (!root->IsAlive()) continue;
        if (root->Name() == path.substr(0, slash)) {
            if (slash == std::string_view::npos) return root;
            if (auto found = root->Find(path.substr(slash + 1))) return found;
        }
    }
    if (slash != std::string_view::npos) return {};
    Ref<SceneObject> found;
    for (SceneObject* root : state.roots) {
        root->ForEachBelow(true, [&](SceneObject& object) {
            if (object.Name() == path) found = &object;
            return !found;
        });
        if (found) break;
    }
    return found;
}

template <Scene::Call call> bool Scene::Needs(const Component& component) {
    return call == Call::Update    ? component.needsUpdate
        : call == Call::LateUpdate ? component.needsLateUpdate
                                   : component.needsDebugGui;
}

template <Scene::Call call> void Scene::RunUpdates() {
    // Components that join now wait in `unlisted`, and none leaves before the next frame begins.
    auto& called = state.called[static_cast<int>(call)];
    Component** next = called.data();
    Component** const end = next + called.size();
    auto runNext = [&] {
        // Moves on before the call, so after an error the loop continues with the next component,
        // and next[-1] is the one that failed.
        Component& component = **next++;
        // It may have been switched off or destroyed since the list was made. It keeps its place
        // for now, and the flag makes RunStarts remove it.
        if (!component.isRunning || !Needs<call>(component)) {
            state.hasIdle = true;
            return;
        }
        if constexpr (call == Call::Update) component.Update();
        if constexpr (call == Call::LateUpdate) component.LateUpdate();
        if constexpr (call == Call::DebugGui) component.OnDebugGui();
    };
    // The try surrounds the inner loops and is entered again only after an error. Of 20 components
    // the first 8 run with a look ahead; the last 12 have nothing 12 places further on.
    while (next != end) {
        try {
            // Components lie anywhere in memory; asking early for those to come halves the time of a large scene.
            for (constexpr int ahead = 12; end - next > ahead; runNext()) __builtin_prefetch(next[ahead]);
            while (next != end) runNext();
        } catch (...) {
            Log::Exception(std::current_exception(), next[-1]->Name());
        }
    }
}

// A listener that fails costs neither the rest of the frame nor the program.
void Scene::Raise(const EventOf<Scene>& moment) {
    Log::Guard([&] { moment(); }, "frame");
}

void Scene::Step(float seconds) {
    MainThread::LetOthersIn();
    Time::Advance(seconds);
    Raise(OnInput);
    // Before the updates, so that OnStart comes ahead of a component's first Update.
    RunStarts();
    RunUpdates<Call::Update>();
    // Routines started on other threads take their first step here. RunRoutines then passes over
    // them, because they have had their step in this frame.
    MainThread::RunPosted();
    Raise(OnTweens);
    RunRoutines(false);
    RunUpdates<Call::LateUpdate>();
    Raise(OnLateTweens);
    Raise(OnLayout);
    if (Application::IsDebugBuild()) RunUpdates<Call::DebugGui>();
    Raise(OnDraw);
    RunRoutines(true);
    Raise(OnFrameEnded);
    // Comes last, because everything above may still hold pointers to what this frame has
    // destroyed.
    BuryDoomed();
}

// Tells how long the loop may rest before a timed wait or a delayed destruction is due. With
// nothing pending the answer is the largest float, with something overdue it is 0.
float Scene::SecondsToNext() {
    double seconds = std::numeric_limits<float>::max();
    for (const auto& run : state.routines) {
        if (run->isStopped) continue;
        const RoutineWait& wait = run->routine.Wait();
        bool isReal = wait.kind == RoutineWait::Kind::RealSeconds;
        if (!isReal && wait.kind != RoutineWait::Kind::Seconds) continue;
        double left = wait.seconds - (ClockOf(wait) - run->since);
        // Game time is turned into real time: 1.5 seconds left at half speed take 3. While the
        // game time stands still, such a wait never ends and doesn't count.
        if (isReal || Time::Scale() > 0) seconds = std::min(seconds, isReal ? left : left / Time::Scale());
    }
    for (const auto& destruction : state.delayed) seconds = std::min(seconds, destruction.due - Time::PreciseNow());
    auto next = static_cast<float>(seconds);
    OnAskedForNext(next);
    return std::max(next, 0.0f);
}

int Scene::NextWakeNumber() { return ++state.lastWakeNumber; }
bool Scene::MayWake() { return state.mayWake; }

void Scene::List(Component& component) {
    // Switching a component off and on several times within a frame lists it once.
    if (std::exchange(component.isListed, true)) return;
    state.unlisted.push_back(&component);
}

// The old part is in order already, so only the new one is sorted and the two are merged. A
// component that was switched off and on may be in both, and the duplicate goes at the end: 1, 4,
// 9 and 4, 6 become 1, 4, 4, 6, 9 and then 1, 4, 6, 9.
template <Scene::Call call> void Scene::Join(std::vector<Component*>& fresh) {
    auto byWaking = [](const Component* a, const Component* b) { return a->wakeNumber < b->wakeNumber; };
    auto& called = state.called[static_cast<int>(call)];
    if (state.hasIdle)
        std::erase_if(
            called, [](const Component* component) { return !component->isRunning || !Needs<call>(*component); });
    std::size_t before = called.size();
    for (Component* component : fresh)
        if (component->isRunning && Needs<call>(*component)) called.push_back(component);
    std::sort(called.begin() + before, called.end(), byWaking);
    std::inplace_merge(called.begin(), called.begin() + before, called.end(), byWaking);
    called.erase(std::unique(called.begin(), called.end()), called.end());
}

void Scene::RunStarts() {
    // OnStart may switch on further components; they get their own round here, still before the
    // first Update.
    while (!state.unlisted.empty() || state.hasIdle) {
        // Taken out whole, so that what OnStart adds goes into a new list and doesn't disturb the
        // loops below.
        auto fresh = std::exchange(state.unlisted, {});
        for (Component* component : fresh) component->isListed = false;
        Join<Call::Update>(fresh);
        Join<Call::LateUpdate>(fresh);
        Join<Call::DebugGui>(fresh);
        state.hasIdle = false;
        std::sort(fresh.begin(), fresh.end(),
            [](const Component* a, const Component* b) { return a->wakeNumber < b->wakeNumber; });
        for (Component* component : fresh) {
            // An earlier OnStart may have switched this one off. It then counts as not started and
            // gets its call when it is listed again.
            if (component->hasStarted || !component->isRunning || !component->IsAlive()) continue;
            // Set before the call, so an OnStart that fails isn't repeated.
            component->hasStarted = true;
            Log::Guard([&] { component->OnStart(); }, component->Name());
        }
    }
}

RoutineHandle Scene::Start(Component& component, Routine routine) {
    // Taken at once, so that another thread gets its handle although the routine starts later.
    int number = ++state.lastRoutineNumber;
    auto run = std::make_shared<RunningRoutine>(RunningRoutine{number, &component, std::move(routine)});
    if (!MainThread::IsCurrent()) {
        MainThread::Post([run] {
            // Asked on the main thread when the turn comes, since the owner may have gone or
            // become inactive meanwhile. The routine then never starts.
            if (!run->owner || !run->owner->Owner().IsActiveInHierarchy()) return;
            state.routines.push_back(run);
            StepRoutine(*run);
        });
        return {number};
    }
    if (!component.Owner().IsActiveInHierarchy()) {
        Log::Error("A routine can't start on the inactive object '" + component.Name() + "'.");
        return {};
    }
    // Listed before its first step, so that it can be stopped from within that step.
    state.routines.push_back(run);
    StepRoutine(*run);
    // A routine that ended in its first step leaves nothing to stop, hence the empty handle.
    return run->isStopped ? RoutineHandle{} : RoutineHandle{number};
}

void Scene::StopRoutines(const Component& component, int number) {
    std::vector<Routine> ended; // what they hold ends inside this call, and may stop others
    for (const auto& run : state.routines) {
        if (run->owner.InstanceId() != component.InstanceId() || (number != 0 && run->number != number)) continue;
        run->isStopped = true;
        // A routine can't be freed in the middle of its own step, so that one is only marked. The
        // others are freed when `ended` goes, after the loop, because what they hold may change
        // the list when it ends.
        if (!run->isStepping) ended.push_back(std::move(run->routine));
    }
}

void Scene::RunRoutines(bool atEndOfFrame) {
    // A copy, because a step may start routines and so lengthen the list.
    auto current = state.routines;
    for (const auto& run : current) {
        if (run->isStopped || run->isStepping || !run->owner) continue;
        bool isDue = false;
        // StopRoutines then only marks it and leaves the condition that is just being asked in
        // memory.
        run->isStepping = true; // what it waits for may stop it
        try {
            isDue = IsDue(*run, atEndOfFrame);
        } catch (...) {
            run->isStopped = true;
            Log::Exception(std::current_exception(), "routine");
        }
        run->isStepping = false;
        if (isDue && !run->isStopped) StepRoutine(*run);
    }
    std::erase_if(state.routines, [](const auto& run) { return run->isStopped && !run->isStepping; });
}

// An object can't be without a place.
static bool CanGo(const Ref<Object>& object) {
    // A second request for the same object is passed over, so it gets into `doomed` only once.
    if (!object || object->IsDoomed()) return false;
    if (!object.As<Transform>()) return true;
    Log::Error("The transform of '" + object->Name() + "' can't be destroyed alone.");
    return false;
}

void Destroy(Ref<Object> object, float afterSeconds) {
    if (!CanGo(object)) return;
    // A delay counts on the game's clock. Without one the object is marked now, and its last calls
    // follow at the end of the frame.
    if (afterSeconds > 0)
        state.delayed.push_back({object, Time::PreciseNow() + afterSeconds});
    else
        Scene::Doom(*object);
}

void DestroyNow(Ref<Object> object) {
    if (!CanGo(object)) return;
    Scene::Doom(*object);
    // Left in the list, it would get its last calls and be buried a second time by BuryDoomed.
    std::erase(state.doomed, object.operator->());
    Scene::MakeLastCalls(*object);
}

// Marks a scene object with all below it, a component alone, or anything else by itself. The last
// calls come later from MakeLastCalls.
void Scene::Doom(Object& object) {
    if (auto* tree = dynamic_cast<SceneObject*>(&object))
        tree->MarkTreeDestroyed();
    else if (auto* component = dynamic_cast<Component*>(&object))
        component->Doom();
    else
        object.MarkDestroyed();
    state.doomed.push_back(&object);
}

// Runs the disable and destroy calls, takes the object out of the scene and leaves its memory to the end of the frame.
void Scene::MakeLastCalls(Object& object) {
    auto guardedDestroy = [](Component& component) {
        StopRoutines(component);
        // Only what has woken gets OnDestroy, and clearing the mark first means that it gets it
        // once.
        if (std::exchange(component.isAwake, false)) Log::Guard([&] { component.OnDestroy(); }, component.Name());
    };
    if (auto* tree = dynamic_cast<SceneObject*>(&object)) {
        tree->TakeLeave([&] {
            tree->Refresh();
            std::vector<SceneObject*> open{tree};
            while (!open.empty()) {
                SceneObject* next = open.back();
                open.pop_back();
                // Counts by index because OnDestroy may add components and so move the list in
                // memory.
                for (std::size_t i = 0; i < next->components.size(); i++) guardedDestroy(*next->components[i]);
                // Put on in reverse, so that the first child is taken next. For children A and B,
                // with A1 below A, the order is the root, A, A1, B.
                open.insert(open.end(), next->children.rbegin(), next->children.rend());
            }
        });
        // Kept beforehand, because Attach takes the object away from it.
        SceneObject* parent = tree->parent;
        tree->Attach(nullptr);
        if (parent && parent->IsAlive()) parent->TellChildrenChanged();
        std::erase(state.roots, tree);
        state.buried.emplace_back(tree);
    } else if (auto* component = dynamic_cast<Component*>(&object)) {
        SceneObject& owner = component->Owner();
        owner.TakeLeave([&] {
            owner.Refresh();
            // Doom has marked it as destroyed; it counts as alive again just for its own
            // OnDestroy.
            component->SetAlive(true);
            guardedDestroy(*component);
            component->SetAlive(false);
        });
        auto place = std::find_if(owner.components.begin(), owner.components.end(),
            [&](const auto& entry) { return entry.get() == component; });
        if (place == owner.components.end()) return;
        // Moved out before the entry is erased, which would otherwise free it while the call lists
        // still point to it.
        auto memory = std::move(*place);
        owner.components.erase(place);
        state.buried.push_back(std::move(memory));
    } else {
        state.buried.emplace_back(&object);
    }
}

// Takes over a component without making any last calls. Doom marks it, so that BuryDoomed finds it
// in the call lists.
void Scene::Bury(std::unique_ptr<Component> component) {
    component->Doom();
    state.buried.push_back(std::move(component));
}

void Scene::BuryDoomed() {
    // The list is taken out and filled anew with what isn't due yet. What is due gets its last
    // calls just below, in this same frame.
    for (auto& [object, due] : std::exchange(state.delayed, {})) {
        if (due <= Time::PreciseNow())
            Destroy(object);
        else
            state.delayed.push_back({object, due});
    }
    // An OnDestroy may destroy more, which goes in this frame too.
    while (!state.doomed.empty())
        for (Object* object : std::exchange(state.doomed, {})) MakeLastCalls(*object);
    for (Object* asset : TakeUnheldObjects()) state.buried.emplace_back(asset);
    if (state.buried.empty()) return;
    auto isGone = [](const Component* component) { return !component->IsAlive(); };
    // Pointers to what is about to be freed must leave every list first; the next frame would call
    // into freed memory.
    for (auto& called : state.called) std::erase_if(called, isGone);
    std::erase_if(state.unlisted, isGone);
    std::erase_if(state.routines, [](const auto& run) { return run->isStopped && !run->isStepping; });
    // Freeing may destroy handles whose owners free more.
    while (!state.buried.empty()) {
        // `buried` is empty before anything is freed, so destructors can add to it without
        // touching the list being cleared.
        std::exchange(state.buried, {}).clear();
        for (Object* asset : TakeUnheldObjects()) state.buried.emplace_back(asset);
    }
}

void Scene::SendPause(bool isPaused) {
    ForEachAwake([&](Component& component) {
        // A component that hasn't had its OnAwake yet hears nothing of pause, focus or quitting.
        if (component.isAwake) component.OnApplicationPause(isPaused);
    });
}
void Scene::SendFocus(bool hasFocus) {
    ForEachAwake([&](Component& component) {
        if (component.isAwake) component.OnApplicationFocus(hasFocus);
    });
}
void Scene::SendQuit() {
    ForEachAwake([&](Component& component) {
        if (component.isAwake) component.OnApplicationQuit();
    });
}

void Scene::TellRectChanged(Component& component) {
    if (component.isAwake) Log::Guard([&] { component.OnRectChanged(); }, component.Name());
}

void Scene::Clear() {
    // What goes may make something new, which goes in the next round; should that never end, the last ones stay asleep.
    for (int round = 0; !state.roots.empty() || !state.doomed.empty(); round++) {
        // New objects may wake in rounds 0 to 9 and no longer from round 10 on, so their code
        // can't go on making others.
        state.mayWake = round < 10;
        for (SceneObject* root : std::vector(state.roots)) Destroy(root);
        BuryDoomed();
    }
    // What is created after clearing wakes as usual.
    state.mayWake = true;
}

}
