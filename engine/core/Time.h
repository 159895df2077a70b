#pragma once

// The frame's clocks. They stand still within a frame, and only the frame loop moves them, so tests decide how fast
// time goes.
namespace Engine::Time {

float Delta();         // seconds of this frame, scaled
float UnscaledDelta(); // seconds of this frame
float Now();           // scaled seconds since the start
float UnscaledNow();
double PreciseNow(); // as Now, without the loss of a long run
float Scale();
void SetScale(float value); // 0 stands still
int Frame();
// Real seconds since the start, also within a frame. It follows the frames instead when tests drive them.
float Realtime();

// For the frame loop.
void Advance(float unscaledStep);
void DriveRealtimeByFrames(bool driven);

}
