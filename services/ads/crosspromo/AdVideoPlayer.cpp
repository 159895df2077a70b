#include "services/ads/crosspromo/AdVideoPlayer.h"

#include "engine/device/Application.h"
#include "engine/graphics/Graphics.h"
#include "engine/scene/SceneObject.h"
#include "services/ads/crosspromo/CrossPromoDebug.h"

namespace CrossPromo {

using Engine::Bind;

DESCRIBED(AdVideoPlayer)

void AdVideoPlayer::OnAwake() {
    player = Owner().GetComponent<Engine::VideoPlayer>();
    player->OnPrepared += Bind(this, &AdVideoPlayer::BeginFilm);
    player->OnError += Bind(this, &AdVideoPlayer::Fail);
    player->OnEndReached += Bind(this, &AdVideoPlayer::NoteWatched);
}

void AdVideoPlayer::LateUpdate() {
    auto image = Owner().GetComponent<Engine::RawImage>();
    if (!image) return;
    player->SetSeen(image->IsInSight());
    player->SetShownSize(RectOf(*this).Size() * Engine::Graphics::ScreenPixels() / Engine::Application::ScreenSize());
    image->SetTexture(player->GetTexture());
}

void AdVideoPlayer::OnDestroy() {
    if (player) player->Stop();
}

void AdVideoPlayer::OpenUrl(const std::string& path) {
    Stop();
    isWatched = false;
    CrossPromoDebug::Log(CrossPromoDebug::Tags::VideoPlayer, "OpenUrl: " + path);
    player->SetSource(path);
    player->Prepare();
}

void AdVideoPlayer::Play() {
    if (IsPlaying()) return;
    isPlayInvoked = !IsReady();
    if (isPlayInvoked) return;
    isWatched = false;
    if (auto image = Owner().GetComponent<Engine::RawImage>()) image->SetEnabled(true);
    player->Play();
    CrossPromoDebug::Log(CrossPromoDebug::Tags::VideoPlayer, "PLAY");
    VideoPlayStarted();
}

void AdVideoPlayer::Pause() {
    player->Pause();
    CrossPromoDebug::Log(CrossPromoDebug::Tags::VideoPlayer, "PAUSE");
    VideoPlayPaused();
}

void AdVideoPlayer::Stop() {
    isPlayInvoked = false;
    if (auto image = Owner().GetComponent<Engine::RawImage>()) image->SetEnabled(false);
    if (player) player->Stop();
    CrossPromoDebug::Log(CrossPromoDebug::Tags::VideoPlayer, "STOP");
    VideoPlayStopped();
}

float AdVideoPlayer::Progress() const {
    int count = IsReady() ? player->FrameCount() : 0;
    return count > 0 ? static_cast<float>(player->Frame()) / static_cast<float>(count) : 0;
}

void AdVideoPlayer::BeginFilm() {
    CrossPromoDebug::Log(CrossPromoDebug::Tags::VideoPlayer,
        "OnVideoPrepareCompleted: resolution " + std::to_string(player->Width()) + "x" +
            std::to_string(player->Height()));
    if (auto fitter = Owner().GetComponent<Engine::AspectRatioFitter>())
        fitter->SetAspectRatio(static_cast<float>(player->Width()) / static_cast<float>(player->Height()));
    if (isPlayInvoked) Play();
    PrepareCompleted();
}

void AdVideoPlayer::Fail(const std::string& message) {
    CrossPromoDebug::Warn(CrossPromoDebug::Tags::VideoPlayer, "OnErrorReceived: " + message);
    Stop();
    ErrorReceived(message);
}

void AdVideoPlayer::NoteWatched() {
    isWatched = true;
    LoopPointReached();
}

}
