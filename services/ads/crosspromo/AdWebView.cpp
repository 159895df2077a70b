#include "services/ads/crosspromo/AdWebView.h"

#include "engine/animation/Tween.h"
#include "engine/assets/Resources.h"
#include "engine/core/Errors.h"
#include "engine/core/Text.h"
#include "engine/device/Files.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "framework/general/scheduling/Scheduler.h"
#include "services/ads/crosspromo/CrossPromoDebug.h"

namespace CrossPromo {

using Engine::Ref;

DESCRIBED(AdWebView)

Ref<AdWebView> AdWebView::Create(Engine::RectTransform& reference) {
    auto made = Engine::Resources::Load<Engine::SceneObject>("WebView/AdWebView");
    return made ? Engine::Instantiate(*made, &reference.Owner())->GetComponent<AdWebView>() : Ref<AdWebView>();
}

void AdWebView::OnAwake() {
    openButton->OnClick += [this] { OnOpenStore(); };
    closeButton->OnClick += [this] { OnClosedWebView(); };
    auto group = Owner().GetComponent<Engine::CanvasGroup>();
    group->SetAlpha(0);
    group->SetBlocksTouches(false);
}

void AdWebView::LoadFromFile(const std::string& path) {
    CrossPromoDebug::Log(CrossPromoDebug::Tags::WebView, "OnPageStarted: file://" + path);
    Modules::General::Scheduler::Instance()->CallMethodWithDelay(
        this, [this, path] { FinishLoading(path); }, 0, true);
}

void AdWebView::FinishLoading(const std::string& path) {
    try {
        std::string page = Engine::Files::ReadText(path);
        auto start = page.find("<title>"), end = page.find("</title>");
        if (start != std::string::npos && end != std::string::npos && end > start)
            title->SetText(Engine::Text::Trim(page.substr(start + 7, end - start - 7)));
    } catch (const Engine::Error& error) {
        CrossPromoDebug::Log(CrossPromoDebug::Tags::WebView, "OnPageErrorReceived: " + error.Message());
        OnErrorReceived();
        Engine::Destroy(&Owner());
        return;
    }
    CrossPromoDebug::Log(CrossPromoDebug::Tags::WebView, "OnPageFinished [200]: file://" + path);
    isShowReady = true;
    if (isShowInvoked) Show(std::exchange(cachedShowCompletionHandler, {}));
}

void AdWebView::Show(std::function<void()> onShown) {
    isShowInvoked = !isShowReady;
    if (isShowReady)
        Fade(1, std::move(onShown));
    else
        cachedShowCompletionHandler = std::move(onShown);
}

void AdWebView::Hide(std::function<void()> onHidden) { Fade(0, std::move(onHidden)); }

void AdWebView::Fade(float alpha, std::function<void()> onEnd) {
    auto group = Owner().GetComponent<Engine::CanvasGroup>();
    group->SetBlocksTouches(alpha > 0);
    auto fade = Engine::Tween::To<float>(
        [group] { return group->Alpha(); }, [group](float value) { group->SetAlpha(value); }, alpha, 0.1f);
    fade.SetUnscaled().SetTarget(group);
    if (onEnd) fade.OnComplete(std::move(onEnd));
}

}
