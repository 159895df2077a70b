#pragma once

#include <string>

#include "engine/core/Math.h"

// Controls for the game's makers, drawn where they are asked for: call these from Component::OnDebugGui. Places are
// reported pixels from the upper left corner.
namespace Engine::DebugGui {

struct Style {
    int fontSize = 36;
    Color color = Color::White;
};

void Label(Rect area, const std::string& text, Style style = {});
// True in the frame in which a press that began on it is released there.
bool Button(Rect area, const std::string& text, Style style = {});
// Buttons below each other, the first one at `top`. All are parts of the screen's height.
struct Column {
    float top, height, step;
    bool Button(const std::string& text);
};
// What is drawn until EndScroll moves under the finger; `height` is the room it needs.
void BeginScroll(Rect area, float height, float& position);
void EndScroll();
// A finger is on one of the controls.
bool IsUsed();

}
