#pragma once

#include <functional>

// One thread owns the scene. Everybody else hands work over to it here.
namespace Engine::MainThread {

// Makes the calling thread the main one.
void Adopt();
// True on the main thread, and on a thread that RunParked has let in.
bool IsCurrent();

// Runs the action on the main thread in a later frame step, never inside this call; in the order of posting.
void Post(std::function<void()> action);
// Runs the action at once when this is the main thread, else posts it.
void Run(std::function<void()> action);

// Runs the action at once on the calling thread while the main thread waits between two frames. Until it returns, that
// thread may use everything the main thread may. The action must not wait for the main thread.
void RunParked(const std::function<void()>& action);

// For the frame loop: runs what was posted before this call, and what that posts in turn not until the next call.
void RunPosted();
// Ends a rest of the frame loop, on any thread.
void Wake();
// For the frame loop: what Wake calls.
void SetWaker(void (*waker)());
// For the frame loop, between two frames: lets threads in that wait in RunParked.
void LetOthersIn();

}
