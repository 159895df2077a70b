#pragma once

#include "engine/animation/Curve.h"
#include "engine/animation/Tween.h"
#include "engine/assets/Asset.h"
#include "engine/ui/ScrollRect.h"
#include "game/gallery/tags/TagButton.h"
#include "ui/controls/EngineUiControl.h"
#include "ui/scroll/DragWidgets.h"

namespace Game {

// How the gallery goes from one collection to the next.
class CategoriesSwitchSettings : public Engine::Asset {
public:
    float SwitchDuration() const { return switchDuration; } // seconds
    const Engine::Curve& SwitchCurve() const { return switchCurve; }

private:
    float switchDuration = 0.35f;
    Engine::Curve switchCurve = Engine::Curve::Smooth();
    DESCRIBE(CategoriesSwitchSettings, Engine::Asset, switchDuration, switchCurve)
};

// Moves the strip of tags so that the chosen one is never cut by an edge: a new choice comes to the middle, and after
// the strip has moved, by a finger, the wheel or a new window, it glides on until the tag is all in or all out.
class TagsScroll : public Engine::Component {
public:
    std::vector<Engine::Ref<TagButton>> Tabs;
    Engine::Ref<TagButton> ActiveTagButton;
    Engine::Ref<CategoriesSwitchSettings> SwitchSettings;

    void ChooseElement(int index, Pace pace = Pace::Animated);
    Engine::Ref<Engine::ScrollRect> ScrollRect() const { return tagsScroll; }

protected:
    void OnEnable() override;
    void Update() override;

private:
    void TagsScrollHandler_OnDragStateChanged(bool isDragging);
    void AskForTagCheck(Engine::Vector2);
    void CenterStrip();
    void ShowWhetherMoreFollow();
    void CheckActiveTagPosition();
    void MoveTo(float normalizedPosition, float seconds, const Engine::Curve& curve);

    Engine::Ref<Engine::ScrollRect> tagsScroll;
    Engine::Ref<ScrollRectHandler> tagsScrollHandler;
    Engine::Ref<Engine::SceneObject> fade; // over the strip's end, where more tags follow; may be missing
    bool centersFewTags = false;           // for a strip that shares a bar with a button at its right
    float maxVelocityToCHeckPosition = 60; // units a second; a faster strip isn't judged yet
    float activeTagOffset = 200;           // from the strip's edges to the lines that may cut the tag
    float tagsMovementTime = 0.5f;         // seconds
    Engine::Curve tagsMovementCurve = Engine::Curve::Smooth();

    Engine::Tween movement;
    bool shouldCheckActiveTagPosition = false, isGliding = false; // in this frame
    DESCRIBE(TagsScroll, Engine::Component, tagsScroll, tagsScrollHandler, fade, centersFewTags,
        maxVelocityToCHeckPosition, activeTagOffset, tagsMovementTime, tagsMovementCurve)
};

}
