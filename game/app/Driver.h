#pragma once

#include <functional>
#include <istream>
#include <map>
#include <ostream>
#include <string>
#include <vector>

#include "engine/core/DateTime.h"
#include "engine/core/Event.h"
#include "engine/core/JsonNode.h"
#include "engine/scene/SceneObject.h"

namespace Game {

// Plays the game by written orders, one a line, with steps of 1/60 s, and tells what it sees. A wrong order, a missing
// object and an unfulfilled expectation throw Error with the reason.
//
//   wait FRAMES                      tap X Y, tap NAME              down X Y, move X Y FRAMES, up
//   until NAME FRAMES (waits for something to be shown, so many frames at most)
//   drag X Y X Y FRAMES (0 is over before the next frame begins)
//   pinch X Y FROM TO FRAMES         back
//   wheel X Y NOTCHES (up is more than 0)
//   hand mouse|finger (which one does all this from now on; the mouse, unless told otherwise)
//   background SECONDS               focus on|off                   quit, kill
//   screenshot FILE                  tree [NAME]                    show NAME.COMPONENT[.FIELD]
//   log (also after the end)         expect NAME.COMPONENT.FIELD VALUE
//   press LABEL (a popup's button)   network on|off                 answer ads|none
//   place COUNT FRAMES (drags the next pieces to their places, as many as there are; each takes a finger so many
//   frames)
//
// Places are reported pixels from the lower left corner. NAME is an object's name, or its path from the top:
// Main/Screens/Settings/Close.
class Driver {
public:
    explicit Driver(std::ostream& out);
    ~Driver();

    void Order(const std::string& line);
    // Follows every line of a text; answers false after writing what went wrong.
    bool Run(std::istream& orders);
    // Real time for each frame, as a part of its length; 0 doesn't wait.
    void SetSpeed(float value) { speed = value; }
    // The phone and the workers answer at the same frame every time, however busy the machine is; or when they can.
    void SetSteady(bool value) { isSteady = value; }
    bool HasQuit() const { return hasQuit; }

    // The number of the finger that does what follows; 0 is the mouse.
    void SetHand(int value) { hand = value; }
    void Wait(int frames);
    void Tap(Engine::Vector2 place);
    void Drag(Engine::Vector2 from, Engine::Vector2 to, int frames);
    // Taps the place where an object's middle is seen; names and paths find it.
    void Tap(const std::string& name) { Tap(CenterOf(name)); }
    // Drags the tray's current piece to its place on the board, once.
    void DragPiece(int frames);
    bool PlaceNextPiece(int frames); // false when the picture is complete

private:
    using Words = std::vector<std::string>;
    void Press(Engine::Vector2 place);
    void Release();
    void MoveTo(Engine::Vector2 place, int frames);
    void WaitUntilShown(const std::string& name, int frames);
    void PlacePieces(int count, int frames);
    // Two fingers beside a point go from one distance to another.
    void Pinch(Engine::Vector2 middle, float from, float to, int frames);
    void StayInBackground(float seconds);
    void TurnWheel(Engine::Vector2 place, float notches);
    void PressButton(const std::string& label);
    void GoBack();
    void Quit();
    void Kill();
    void TakeScreenshot(const std::string& file) const;
    // A path and what its value should be.
    void Expect(const std::string& expectation) const;
    void WriteTrees(const std::string& name) const; // every one without a name
    void WriteLog() const;
    Engine::Ref<Engine::SceneObject> Find(const std::string& name) const;
    Engine::Vector2 CenterOf(const std::string& name) const;
    // A described value by "Object.Component.member"; members may go deeper.
    Engine::JsonNode Look(const std::string& path) const;
    void WriteTree(const Engine::SceneObject& object, int depth) const;

    std::ostream& out;
    Engine::Listening listening;
    int hand = 0;
    Engine::Vector2 finger{0};
    Engine::DateTime start;
    Engine::TimeSpan passed;
    float speed = 0;
    bool isSteady = true, hasQuit = false;
};

}
