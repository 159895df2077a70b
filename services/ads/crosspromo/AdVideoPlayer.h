#pragma once

#include "engine/media/VideoPlayer.h"
#include "engine/ui/Image.h"

namespace CrossPromo {

// Plays a promotion's film in the picture of the same object, with a player and a fitter beside it.
class AdVideoPlayer : public Engine::Component {
public:
    Engine::Event<> LoopPointReached, PrepareCompleted, VideoPlayStarted;
    Engine::Event<const std::string&> ErrorReceived;

    void OpenUrl(const std::string& path);
    // As soon as the film is ready.
    void Play();
    void Pause();
    void Stop();

    bool IsPlaying() { return Player().IsPlaying(); }
    bool IsReady() { return Player().IsPrepared(); }
    float Progress(); // from 0 to 1
    // It has reached its end since it was started.
    bool IsWatched() const { return isWatched; }

protected:
    void OnAwake() override;
    void OnDestroy() override;

private:
    Engine::VideoPlayer& Player();
    void OnPrepared();
    void OnError(const std::string& message);
    void OnEnd();

    Engine::Ref<Engine::VideoPlayer> player;
    bool isPlayInvoked = false, isWatched = false;
    DESCRIBE(AdVideoPlayer, Engine::Component)
};

}
