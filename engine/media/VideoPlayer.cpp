/*
 * Keeps a film's current picture in a texture, at the pace of a clock of its own. Prepare opens
 * the file on a worker and finishes on the main thread; only then does Play take effect and Update
 * read frames. Both rely on isPrepared or isPlaying to mean that film is there, so Stop clears
 * them together.
 */
#include "engine/media/VideoPlayer.h"

#include "engine/core/Task.h"
#include "engine/core/Time.h"
#include "engine/scene/Scene.h"

namespace Engine {

DESCRIBED(VideoPlayer)

VideoPlayer::VideoPlayer() = default;
VideoPlayer::~VideoPlayer() = default;

void VideoPlayer::SetSource(std::string path) {
    Stop();
    source = std::move(path);
}

void VideoPlayer::Prepare() {
    Stop();
    // Once Prepare has returned, only preparation keeps this alive. Stop or another Prepare lets
    // it expire, and finish then drops the late result.
    auto opening = std::make_shared<int>();
    // The worker gets its own copy of the path, since SetSource may change source meanwhile.
    auto task = Workers::Run([path = source] { return Codecs::Get().openFilm(path); });
    preparation = opening;
    auto finish = [self = Ref<VideoPlayer>(this), weak = std::weak_ptr(opening)](
                      const Task<std::shared_ptr<Film>>& done) {
        if (!self || weak.expired()) return;
        self->preparation.reset();
        if (!done.HasSucceeded()) return self->OnError(DescribeError(done.Error()));
        self->film = done.Result();
        self->isPrepared = true;
        self->ShowFrame();
        self->OnPrepared();
    };
    // A file may be open, or refused, before this returns; its caller hears of that later all the same.
    task.OnWorker(
        [finish](const Task<std::shared_ptr<Film>>& done) { MainThread::Post([finish, done] { finish(done); }); });
}

void VideoPlayer::Play() {
    if (!isPrepared || isPlaying) return;
    isPlaying = true;
    if (!hasEnded) return;
    hasEnded = false;
    time = 0;
    film->Rewind();
    ShowFrame();
}

void VideoPlayer::Stop() {
    preparation.reset();
    film.reset();
    isPrepared = isPlaying = hasEnded = false;
    time = 0;
}

void VideoPlayer::Update() {
    if (!isPlaying || !isSeen) return;
    time += Time::UnscaledDelta();
    bool isNew = false;
    double rate = film->FrameRate();
    // A film that asks for more runs slower, and the game doesn't.
    int pixelsLeft = MostPixels;
    // At 25 frames a second, frame 10 has had its time at 0.44 seconds.
    while (time >= film->FrameNumber() / rate + 1 / rate) {
        // At 1920 by 1080 five frames may be read: after four, 94208 pixels are still left.
        // Setting the clock back then keeps the delay from piling up.
        if (pixelsLeft <= 0) {
            time = film->FrameNumber() / rate;
            break;
        }
        pixelsLeft -= Width() * Height();
        if (film->ReadFrame()) {
            isNew = true;
            continue;
        }
        if (isLooping) {
            // A long frame doesn't play it many times.
            time = 0;
            film->Rewind();
            isNew = true;
        } else {
            isPlaying = false;
            hasEnded = true;
        }
        if (isNew) ShowFrame();
        // Comes last, as a listener may call Stop and so take the film away.
        return OnEndReached();
    }
    if (isNew) ShowFrame();
}

// A shown width of 500 becomes 504, unless the film is narrower. A change of size makes a new
// texture, so whoever holds the former one must ask GetTexture again.
void VideoPlayer::ShowFrame() {
    // Pictures are made fastest in widths of eights.
    int width = std::min(Width(), (static_cast<int>(shownSize.x) + 7) / 8 * 8),
        height = std::min(Height(), static_cast<int>(shownSize.y));
    if (!texture || texture->Width() != width || texture->Height() != height) texture = Make<Texture>(width, height);
    if (auto pixels = film->Pixels(width, height); !pixels.empty()) texture->SetPixels(pixels);
}

int VideoPlayer::Width() const { return film ? film->Width() : 0; }
int VideoPlayer::Height() const { return film ? film->Height() : 0; }
int VideoPlayer::Frame() const { return film ? film->FrameNumber() : 0; }
int VideoPlayer::FrameCount() const { return film ? film->FrameCount() : 0; }

}
