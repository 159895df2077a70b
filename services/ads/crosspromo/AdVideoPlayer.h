#pragma once

#include "engine/media/VideoPlayer.h"
#include "engine/ui/Image.h"

namespace CrossPromo {

// Plays a promotion's film in the picture of the same object, with a player and a fitter beside it.
class AdVideoPlayer : public Engine::Component {
public:
    Engine::EventOf<AdVideoPlayer> LoopPointReached, PrepareCompleted, VideoPlayStarted, VideoPlayPaused,
        VideoPlayStopped;
    Engine::EventOf<AdVideoPlayer, const std::string&> ErrorReceived;

    void OpenUrl(const std::string& path);
    // Starts the film as soon as it is ready.
    void Play();
    void Pause();
    void Stop();
    void SetLooping(bool value) { player->SetLooping(value); }

    bool IsPlaying() const { return player && player->IsPlaying(); }
    bool IsReady() const { return player && player->IsPrepared(); }
    float Progress() const; // from 0 to 1
    // Whether this film has reached its end since it was started.
    bool IsWatched() const { return isWatched; }

protected:
    void OnAwake() override;
    void LateUpdate() override;
    void OnDestroy() override;

private:
    void BeginFilm();
    void Fail(const std::string& message);
    void NoteWatched();

    Engine::Ref<Engine::VideoPlayer> player; // destroyed before this component when the whole object is
    bool isPlayInvoked = false, isWatched = false;
    DESCRIBE(AdVideoPlayer, Engine::Component)
};

}
