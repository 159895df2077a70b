#pragma once

#include "engine/animation/Skeleton.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "ui/scroll/TorvikScroller.h"

namespace Game {

struct FragmentInfo {
    int layerIndex = 0;
    bool isComplete = false;
};

// A layer's number in the strip, or a check mark once it is finished. The one in the middle wears a colour of its own.
class FragmentItem : public TorvikScrollerCellView {
public:
    void Initialize(std::shared_ptr<FragmentInfo> info, std::function<void(int)> onClick);
    int LayerIdx() const { return fragmentInfo->layerIndex; }
    void RefreshCellView() override { ShowState(); }
    // Lets the check mark of a finished layer grow in.
    void SetAnimation();
    // Shows the whole check mark at once.
    void StopAnimation();

    void SetTappable(bool value) { button->SetInteractable(value); }
    // How near to the middle it is goes from 0 to 1.
    void SetLook(float alpha, Engine::Vector3 scale, float nearness);

protected:
    void OnAwake() override;
    Engine::Ref<Engine::Transform> moveTransform;

private:
    void ShowState();

    Engine::Ref<Engine::Button> button;
    Engine::Ref<Engine::TextGraphic> text;
    Engine::Ref<Engine::Graphic> face, completeLabel;
    Engine::Color color, chosenColor;
    Engine::Ref<Engine::SkeletonAnimation> completeAnimation;
    Engine::Ref<Engine::CanvasGroup> group;
    std::shared_ptr<FragmentInfo> fragmentInfo;
    Engine::Callback<void(int)> onPressed;

    DESCRIBE(FragmentItem, TorvikScrollerCellView, button, text, face, completeLabel, color, chosenColor,
        completeAnimation, moveTransform, group)
};

}
