#pragma once

#include <memory>
#include <string>

#include "engine/core/Event.h"
#include "engine/graphics/Texture.h"
#include "engine/media/Codecs.h"
#include "engine/scene/Component.h"

namespace Engine {

// Plays a video file without its sound, frame by frame into a texture. Its clock runs with the frames, unscaled.
class VideoPlayer : public Component {
public:
    VideoPlayer();
    ~VideoPlayer() override;

    // In a later frame than Prepare; one of the two always comes, unless it is stopped before.
    EventOf<VideoPlayer> OnPrepared;
    EventOf<VideoPlayer, const std::string&> OnError;
    // The last frame has had its time; also when it starts again.
    EventOf<VideoPlayer> OnEndReached;

    // The path of an MP4, WebM or Matroska file.
    void SetSource(std::string path);
    const std::string& Source() const { return source; }
    void SetLooping(bool value) { isLooping = value; }
    // How many pixels of the screen it covers; its pictures are made no larger.
    void SetShownSize(Vector2 pixels) { shownSize = glm::clamp(pixels, 1.0f, float(LargestSide)); }
    // While it can't be seen it stands still.
    void SetSeen(bool value) { isSeen = value; }

    void Prepare();
    // Does nothing until it is prepared. After the end it starts from the beginning.
    void Play();
    void Pause() { isPlaying = false; }
    // Closes the file; the texture keeps its last frame.
    void Stop();
    bool IsPrepared() const { return isPrepared; }
    bool IsPlaying() const { return isPlaying && IsActiveAndEnabled(); }

    int Width() const;
    int Height() const;
    int Frame() const;
    int FrameCount() const; // 0 when the file doesn't tell
    Ref<Texture> GetTexture() const { return texture; }

protected:
    void Update() override;
    void OnDestroy() override { Stop(); }

private:
    void ShowFrame();

    std::string source;
    bool isLooping = false, isPrepared = false, isPlaying = false, hasEnded = false, isSeen = true;
    double time = 0;
    Vector2 shownSize{LargestSide};
    std::shared_ptr<void> preparation; // while the file is being opened
    std::shared_ptr<Film> film;
    Ref<Texture> texture;
    DESCRIBE(VideoPlayer, Component, source, isLooping)
};

}
