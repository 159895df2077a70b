#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/board/PreviewPuzzle.h"
#include "game/gallery/news/News.h"

namespace Game {

// One news item with its picture and its button.
class GUINewsItem : public Engine::Component {
public:
    // Raised when the item's news has nothing to say any more.
    Engine::EventOf<GUINewsItem, GUINewsItem&> OnHideRequest;
    void Initialize(const News& value);

protected:
    void OnEnable() override;

private:
    void Button_OnClick();

    Engine::Ref<Engine::TextGraphic> name, description;
    Engine::Ref<Engine::Button> button;
    Engine::Ref<Engine::RawImage> image;  // for news without a picture of their own
    Engine::Ref<Engine::SceneObject> art; // what lies around it
    Engine::Ref<PreviewPuzzle> picture;
    float pictureSize = 320;
    const News* news = nullptr;
    DESCRIBE(GUINewsItem, Engine::Component, name, description, button, image, art, picture, pictureSize)
};

}
