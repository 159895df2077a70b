#pragma once

#include <optional>

#include "engine/scene/Component.h"

namespace Phone {

// Shows a few words below what was pressed for them, until they are read or something else is pressed.
class Toast : public Engine::Component {
protected:
    void OnEnable() override;
    void Update() override;

private:
    using Place = std::optional<Engine::Vector2>; // none for the Back key
    void NoteInput();
    void NotePress(Place place);
    void Show(const std::string& text);

    Place pressed;
    Engine::Ref<Engine::SceneObject> shown;
    DESCRIBE(Toast, Engine::Component)
};

}
