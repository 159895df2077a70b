/*
 * Plays sounds made on the spot, and one from the game's resources, and checks state and position
 * of an AudioSource. MakeClip encodes a sine tone as Ogg Vorbis in memory, so clips of chosen
 * length need no files. Playback is followed by the scene's clock: the tests step the scene and
 * compare positions, without waiting for real time to pass.
 */
#include "engine/audio/AudioSource.h"

#include <cmath>
#include <gtest/gtest.h>
#include <set>
#include <vorbis/vorbisenc.h>

#include "engine/assets/Resources.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Scene.h"

using namespace Engine;

namespace {

// A quiet tone of this length.
Ref<AudioClip> MakeClip(float seconds) {
    // Encodes in the order the libraries ask for: set up, three headers, samples, end mark, then
    // clean up from the stream back to the info that the others were built on.
    vorbis_info info;
    vorbis_info_init(&info);
    vorbis_encode_init_vbr(&info, 1, 44100, 0.2f);
    vorbis_comment comment;
    vorbis_comment_init(&comment);
    vorbis_dsp_state state;
    vorbis_analysis_init(&state, &info);
    vorbis_block block;
    vorbis_block_init(&state, &block);
    ogg_stream_state stream;
    ogg_stream_init(&stream, 1);
    ogg_packet header, comments, code, packet;
    vorbis_analysis_headerout(&state, &comment, &header, &comments, &code);
    for (auto* each : {&header, &comments, &code}) ogg_stream_packetin(&stream, each);
    Bytes file;
    ogg_page page;
    // Copies each page at once, because its memory belongs to the stream and is valid only until
    // the next call on it. The flush after the headers makes the sound begin on a page of its own,
    // as Vorbis in Ogg demands.
    auto take = [&] {
        file.insert(file.end(), page.header, page.header + page.header_len);
        file.insert(file.end(), page.body, page.body + page.body_len);
    };
    while (ogg_stream_flush(&stream, &page)) take();
    // Half a second gives 22050 samples, handed to the encoder in one piece.
    int count = int(seconds * 44100);
    float** buffer = vorbis_analysis_buffer(&state, count);
    for (int i = 0; i < count; i++) buffer[0][i] = 0.1f * std::sin(i * 0.06f);
    vorbis_analysis_wrote(&state, count);
    // Zero samples mark the end; without this the encoder would hold back the last blocks.
    vorbis_analysis_wrote(&state, 0);
    while (vorbis_analysis_blockout(&state, &block) == 1) {
        vorbis_analysis(&block, nullptr);
        vorbis_bitrate_addblock(&block);
        while (vorbis_bitrate_flushpacket(&state, &packet)) ogg_stream_packetin(&stream, &packet);
    }
    while (ogg_stream_flush(&stream, &page)) take();
    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&state);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    return Make<AudioClip>(file);
}

TEST(AudioSourceTest, EndsWithTheFrameClock) {
    auto clip = MakeClip(0.5f);
    EXPECT_NEAR(clip->Length(), 0.5f, 0.01f);
    auto source = SceneObject::Create("speaker")->AddComponent<AudioSource>();
    source->SetClip(clip);
    source->Play();
    Scene::Step(0.3f);
    EXPECT_TRUE(source->IsPlaying());
    source->Pause();
    EXPECT_FALSE(source->IsPlaying());
    // The paused second doesn't count: 0.3 played before it and 0.3 after it make 0.6, which is
    // past the end at 0.5.
    Scene::Step(1);
    source->Resume();
    EXPECT_TRUE(source->IsPlaying());
    Scene::Step(0.3f);
    EXPECT_FALSE(source->IsPlaying());
    source->SetLoops(true);
    source->SetPitch(2);
    source->Play();
    source->PlayOnce(clip);
    Scene::Step(0.3f);
    EXPECT_TRUE(source->IsPlaying());
    // At double pitch 0.3 seconds cover 0.6 of the clip, which is one loop of 0.5 and 0.1 of the
    // next. The sound started by PlayOnce doesn't move this position.
    EXPECT_NEAR(source->Position(), 0.1f, 0.01f);
    source->Owner().SetActive(false);
    EXPECT_FALSE(source->IsPlaying());
    source->Owner().SetActive(true);
    EXPECT_TRUE(source->IsPlaying());
    source->Stop();
    EXPECT_FALSE(source->IsPlaying());
    Scene::Clear();
}

TEST(AudioSourceTest, MusicIsUnpackedWhileItPlays) {
    auto clip = MakeClip(25);
    ASSERT_TRUE(clip->IsMusic());
    AudioClip::Reader reader(*clip);
    std::vector<std::int16_t> start(5000), later(5000), rest(44100);
    EXPECT_EQ(reader.Read(start), start.size());
    // Half a second is left from here, so about 22050 samples arrive although 44100 are asked for;
    // Read returns how many it wrote.
    reader.Seek(24.5);
    EXPECT_NEAR(reader.Read(rest), 22050, 100);
    reader.Seek(0);
    EXPECT_EQ(reader.Read(later), later.size());
    // Seeking back must give the very same samples, with no trace of what was unpacked before.
    EXPECT_EQ(start, later);

    auto source = SceneObject::Create("speaker")->AddComponent<AudioSource>();
    source->SetClip(clip);
    source->SetLoops(true);
    source->Play();
    for (int i = 0; i < 30; i++) Scene::Step(1);
    // Thirty seconds in a looping clip of 25.
    EXPECT_NEAR(source->Position(), 5, 0.1f);
    source->Pause();
    source->Resume();
    // Resume goes on from where it paused, Play starts over.
    source->Play();
    EXPECT_EQ(source->Position(), 0);
    Scene::Clear();
}

TEST(AudioSourceTest, MusicBeginsWhereOneOfItsPartsDoes) {
    auto music = Resources::Load<AudioClip>("Sounds/background_sound");
    ASSERT_GT(music->Parts().size(), 3u);
    auto source = SceneObject::Create("speaker")->AddComponent<AudioSource>();
    source->SetClip(music);
    std::set<float> beginnings;
    for (int i = 0; i < 50; i++) {
        source->Play();
        beginnings.insert(source->Position());
    }
    // Comparing whole sets asks for two things: no start outside the parts, and no part left out
    // in fifty plays.
    EXPECT_EQ(beginnings, std::set<float>(music->Parts().begin(), music->Parts().end()));
    Scene::Clear();
}

// Bytes that hold no Ogg stream fail in the constructor, so no unusable clip comes into being.
TEST(AudioSourceTest, RefusesWhatIsNoSound) { EXPECT_THROW(AudioClip(Bytes{1, 2, 3}), FormatError); }

TEST(AudioSourceTest, ASoundMayBeStoppedAsItStartsAndCopiedAsItPlays) {
    auto clip = MakeClip(0.5f);
    auto source = SceneObject::Create("speaker")->AddComponent<AudioSource>();
    source->SetClip(clip);
    // Stops the source from within the event that announces its start, so Play and PlayOnce must
    // cope with a sound that is gone when the listeners return. OnPlayed is shared by all sources,
    // which is why the callback is kept and removed again.
    auto stop = Callback<void(AudioSource&, AudioClip&)>([](AudioSource& started, AudioClip&) { started.Stop(); });
    AudioSource::OnPlayed += stop;
    source->Play();
    source->PlayOnce(clip);
    EXPECT_FALSE(source->IsPlaying());
    AudioSource::OnPlayed -= stop;

    auto original = CreateTemplate("bell")->AddComponent<AudioSource>();
    original->SetClip(clip);
    *static_cast<bool*>(TypeOf<AudioSource>().FindField("playsOnWake")->In(original.Get())) = true;
    // The flag is set on the template; its copy begins to play as it is made, and so does a copy
    // of that playing copy.
    auto first = Instantiate(*original);
    EXPECT_TRUE(first->IsPlaying());
    EXPECT_TRUE(Instantiate(*first)->IsPlaying());
    Destroy(&original->Owner());
    Scene::Clear();
}

}
