#pragma once

#include <vector>

#include "engine/graphics/Renderer.h"
#include "engine/ui/Graphic.h"

namespace Engine {

// Sets how much everything below it is seen, and whether it can be touched.
class CanvasGroup : public Component {
public:
    float Alpha() const { return alpha; }
    void SetAlpha(float value) { alpha = value; }
    bool IsInteractable() const { return interactable; }
    void SetInteractable(bool value) { interactable = value; }
    bool BlocksTouches() const { return blocksTouches; }
    void SetBlocksTouches(bool value) { blocksTouches = value; }

private:
    float alpha = 1;
    bool interactable = true, blocksTouches = true;
    DESCRIBE(CanvasGroup, Component, alpha, interactable, blocksTouches)
};

// Shows what lies below it only inside its rectangle.
class RectMask : public Component {
    DESCRIBE(RectMask, Component)
};

// Shows the interface elements below it. One without another above it covers the whole screen: its units are the
// reported pixels, and the middle of the screen lies at the world's origin. One below another is a part of it, unless
// it has an order of its own.
class Canvas : public Renderer {
public:
    static const std::vector<Canvas*>& All();
    // Brings everything up to date now: rectangles, layout, and what cameras get to draw.
    static void UpdateAll();

    void SetOwnOrder(bool value) { hasOwnOrder = value; }
    bool IsOnItsOwn() const;

    // A touchable or visible element with all that it gets from above, in the order of drawing.
    struct Element {
        Graphic* graphic;
        float alpha;
        bool isTouchable;
        std::optional<Rect> clip;
    };
    const std::vector<Element>& Elements();

    Bounds WorldBounds() const override;
    void Collect(DrawList& list, const Camera& camera) override;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    struct Batch {
        Ref<Mesh> mesh;
        Ref<Material> plain;    // the canvas's own
        Ref<Material> material; // the same, or an element's own
        std::optional<Rect> clip;
        ShaderValueSet values; // of this batch alone, where others share the material
        std::vector<DrawItem::Part> parts;
    };
    void FitScreen();
    void CollectElements(SceneObject& object, Element inherited);
    void BuildBatches();

    bool hasOwnOrder = false;
    bool fitsScreen = true;
    std::vector<Element> elements;
    std::vector<Batch> batches;
    std::size_t usedBatches = 0;
    std::uint64_t builtState = 0;
    bool isCollected = false; // since the last update
    DESCRIBE(Canvas, Renderer, hasOwnOrder, fitsScreen)
};

}
