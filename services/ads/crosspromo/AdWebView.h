#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"

namespace CrossPromo {

// Stands for a promotion's page. Nothing of the page is run: its title is shown, and two buttons tell what the page
// could ask for, to be closed or to open the store.
class AdWebView : public Engine::Component {
public:
    // Covers a rectangle; hidden at first.
    static Engine::Ref<AdWebView> Create(Engine::RectTransform& reference);

    Engine::Event<> OnErrorReceived, OnClosedWebView, OnOpenStore;

    // A missing page is an error, after which the view destroys itself.
    void LoadFromFile(const std::string& path);
    // Once the page has been read. The callback comes when it can be seen.
    void Show(std::function<void()> onShown = {});
    void Hide(std::function<void()> onHidden = {});

protected:
    void OnAwake() override;

private:
    void Fade(float alpha, std::function<void()> onEnd);
    void FinishLoading(const std::string& path);

    Engine::Ref<Engine::TextGraphic> title;
    Engine::Ref<Engine::Button> openButton, closeButton;
    bool isShowReady = false, isShowInvoked = false;
    std::function<void()> cachedShowCompletionHandler;
    DESCRIBE(AdWebView, Engine::Component, title, openButton, closeButton)
};

}
