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
class Driver {
public:
    static constexpr const char* Orders = R"(
wait FRAMES
until NAME FRAMES          waits for something to be shown, so many frames at most
tap X Y, tap NAME          fails when something else would feel it
down X Y, move X Y FRAMES, up
drag X Y X Y FRAMES        0 is over before the next frame begins
pinch X Y FROM TO FRAMES   two fingers, from one distance to another
wheel X Y NOTCHES          up is more than 0
hand mouse|finger          which one does all this from now on; the mouse, unless told otherwise
place COUNT FRAMES         drags so many pieces to their places, or as many as there are, each within so many frames
press LABEL                a popup's button of the phone
back, quit, kill
background SECONDS
focus on|off, network on|off, answer ads|none
screenshot FILE
tree [NAME]                the scene, or a part of it
show NAME.COMPONENT[.FIELD]
expect NAME.COMPONENT.FIELD VALUE
log                        what the phone was asked for; also after the end

Places are reported pixels from the lower left corner. NAME is an object's name, or its path from the top, such as
Main/Screens/Settings/Bar/Close.
)";

    explicit Driver(std::ostream& out);
    ~Driver();

    void Order(const std::string& line);
    // Follows every line of a text; answers false after writing what went wrong.
    bool Run(std::istream& orders);
    // The game begins on another day than usual, and draws other lots.
    void SetDay(Engine::DateTime day);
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
    void Tap(const std::string& name) { Tap(PlaceToTap(name)); }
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
    Engine::SceneObject& FindShown(const std::string& name) const; // the only one that is called so
    Engine::Vector2 PlaceToTap(const std::string& name) const;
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
