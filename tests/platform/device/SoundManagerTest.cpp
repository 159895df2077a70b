#include "platform/device/sound/SoundManager.h"

#include <gtest/gtest.h>

#include "engine/animation/Tween.h"
#include "engine/assets/Resources.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Scene.h"
#include "framework/general/storage/CustomPreferences.h"
#include "tests/engine/device/TemporaryFolder.h"
#include "tests/framework/general/LogLines.h"
#include "tools/sounds/Catalogue.h"

using namespace Modules::General;
using Engine::Guid;
using Engine::Scene;

namespace {

// The game's own manager with all its sounds.
class SoundManagerTest : public testing::Test {
protected:
    SoundManagerTest() { Make(); }
    ~SoundManagerTest() override { Scene::Clear(); }
    void Make() {
        sounds = Engine::Instantiate(*Engine::Resources::Load<Engine::SceneObject>("Prefabs/Managers/SoundManager"))
                     ->GetComponent<SoundManager>();
    }
    float VolumeOf(Guid guid) { return sounds->GetSourceByPlaybackGuid(guid)->Volume(); }

    TemporaryFolder folder;
    Engine::Ref<SoundManager> sounds;
};

TEST_F(SoundManagerTest, EverySoundOfTheGameIsThere) {
    for (const auto& entry : Sounds::Catalogue()) {
        auto config = sounds->SoundConfigByKey(entry.key);
        ASSERT_TRUE(config) << entry.key;
        EXPECT_GT(config->Clip()->Length(), 0) << entry.key;
    }
    LogLines log;
    for (int i = 0; i < 2; i++) EXPECT_TRUE(sounds->PlaySound("missing").IsEmpty());
    EXPECT_TRUE(sounds->PlaySound(" ").IsEmpty());
    EXPECT_EQ(log.Take(), (Lines{"e:No sound missing", "e:No sound missing"}));
}

TEST_F(SoundManagerTest, APlaybackIsForgottenWhenItEnds) {
    Guid click = sounds->PlaySound("ui_click"), loop = sounds->PlaySound("booster", true),
         shot = sounds->PlayOneShot("fragment", 0.5f);
    sounds->PlayPauseSound(shot, true);
    for (int i = 0; i < 5; i++) Scene::Step(1);
    EXPECT_FALSE(sounds->IsPlaybackActive(click));
    EXPECT_TRUE(sounds->IsPlaybackActive(loop));
    EXPECT_TRUE(sounds->IsPlaybackActive(shot));
    EXPECT_EQ(sounds->ActiveSoundsGuidsByCategory(MusicCategory::InGame), (std::vector{loop, shot}));
    EXPECT_TRUE(sounds->ActiveSoundsGuidsByKey("ui_click").empty());
    // The next sound takes the source that has become free.
    auto& sources = sounds->Owner().Find("Sounds")->Children();
    EXPECT_EQ(sources.size(), 3u);
    EXPECT_EQ(sources[0]->Name(), "EngineAudioSourceWrapper_AudioSource_0");
    sounds->PlaySound("ui_click");
    EXPECT_EQ(sources.size(), 3u);
    sounds->StopSound(loop);
    sounds->StopSound(loop);
    EXPECT_FALSE(sounds->IsPlaybackActive(loop));
}

TEST_F(SoundManagerTest, TheTwentySixthSoundGetsNothing) {
    for (int i = 0; i < 25; i++) EXPECT_FALSE(sounds->PlaySound("fragment").IsEmpty());
    EXPECT_TRUE(sounds->PlaySound("fragment").IsEmpty());
    EXPECT_TRUE(sounds->PlayOneShot("fragment", 1).IsEmpty());
    EXPECT_FALSE(sounds->PlaySound("fragment", false, true).IsEmpty());
    EXPECT_FALSE(sounds->PlayMusic("background_sound", true).IsEmpty());
    sounds->StopAllSounds();
    EXPECT_TRUE(sounds->ActiveSoundsGuidsByKey("fragment").empty());
    EXPECT_FALSE(sounds->PlaySound("fragment").IsEmpty());
}

TEST_F(SoundManagerTest, MusicTakesThePlaceOfMusicAndObeysItsSwitch) {
    Guid first = sounds->PlayMusic("background_sound", true), aside = sounds->PlaySound("background_sound"),
         click = sounds->PlaySound("ui_click");
    Guid second = sounds->PlayMusic("background_sound", true);
    EXPECT_EQ(sounds->ActiveSoundsGuidsByCategory(MusicCategory::Music), std::vector{second});
    EXPECT_FALSE(sounds->IsPlaybackActive(first) || sounds->IsPlaybackActive(aside));
    sounds->SetIsMusicEnabled(false);
    EXPECT_FALSE(sounds->IsPlaybackActive(second));
    EXPECT_TRUE(sounds->IsPlaybackActive(click));
    EXPECT_TRUE(sounds->PlayMusic("background_sound", true).IsEmpty());
    Engine::Preferences::Reload();
    EXPECT_FALSE(sounds->IsMusicEnabled());
    sounds->SetIsSoundsEnabled(false);
    EXPECT_FALSE(sounds->IsPlaybackActive(click));
    EXPECT_TRUE(sounds->PlaySound("ui_click").IsEmpty());
}

// One piece fades out and the next shall follow it; then the game wants another one at once.
TEST_F(SoundManagerTest, MusicNeverPlaysOverMusic) {
    auto goOn = [&](Guid) { sounds->PlayMusic("background_sound", true); };
    sounds->FadeOutSoundByGuid(sounds->PlayMusic("background_sound", true), 1, goOn);
    Scene::Step(0.5f);
    Guid wanted = sounds->PlayMusic("background_sound", true);
    EXPECT_EQ(sounds->ActiveSoundsGuidsByCategory(MusicCategory::Music), std::vector{wanted});
    for (auto stop : {&SoundManager::StopMusic, &SoundManager::StopAllSounds}) {
        sounds->FadeOutSoundByGuid(sounds->PlayMusic("background_sound", true), 1, goOn);
        (*sounds.*stop)();
        EXPECT_TRUE(sounds->ActiveSoundsGuidsByCategory(MusicCategory::Music).empty());
    }
}

TEST_F(SoundManagerTest, WhatStartsMutedGetsItsVolumeBack) {
    sounds->SetIsSoundsMuted(true);
    Guid loop = sounds->PlaySound("booster", true), shot = sounds->PlayOneShot("fragment", 0.5f),
         music = sounds->PlayMusic("background_sound", true);
    EXPECT_EQ(VolumeOf(loop), 0);
    EXPECT_EQ(VolumeOf(shot), 0);
    EXPECT_EQ(VolumeOf(music), 1);
    sounds->SetIsSoundsMuted(false);
    EXPECT_EQ(VolumeOf(loop), 1);
    EXPECT_EQ(VolumeOf(shot), 0.5f);

    sounds->SetSoundsMutingByCategory(MusicCategory::InGame, true);
    EXPECT_FALSE(sounds->GetSourceByPlaybackGuid(loop)->IsPlaying());
    Guid later = sounds->PlaySound("wind");
    EXPECT_EQ(VolumeOf(later), 0);
    sounds->SetSoundVolume(loop, 0.3f);
    sounds->SetSoundsMutingByCategory(MusicCategory::InGame, false);
    EXPECT_EQ(VolumeOf(later), 1);
    EXPECT_EQ(VolumeOf(loop), 0.3f);
}

TEST_F(SoundManagerTest, APausedCategoryWaitsAndAStoredPauseIsForgottenByTheNextRun) {
    sounds->SetIsSoundsPaused(true);
    Guid wind = sounds->PlaySound("wind"), click = sounds->PlaySound("ui_click");
    EXPECT_FALSE(sounds->GetSourceByPlaybackGuid(wind)->IsPlaying());
    EXPECT_TRUE(sounds->GetSourceByPlaybackGuid(click)->IsPlaying());
    Scene::Step(20);
    Scene::Step(20);
    EXPECT_TRUE(sounds->IsPlaybackActive(wind));
    sounds->SetIsSoundsPaused(false);
    EXPECT_TRUE(sounds->GetSourceByPlaybackGuid(wind)->IsPlaying());
    Scene::Step(20);
    Scene::Step(20);
    EXPECT_FALSE(sounds->IsPlaybackActive(wind));
}

TEST_F(SoundManagerTest, FadesReachTheirEndBeforeASoundStops) {
    std::vector<std::string> heard;
    Guid loop = sounds->PlaySound("booster", true);
    sounds->FadeInSoundByGuid(loop, 0.8f, 1);
    EXPECT_EQ(VolumeOf(loop), 0);
    Scene::Step(0.5f);
    EXPECT_GT(VolumeOf(loop), 0.1f);
    EXPECT_LT(VolumeOf(loop), 0.8f);
    Scene::Step(0.6f);
    EXPECT_FLOAT_EQ(VolumeOf(loop), 0.8f);
    sounds->FadeOutSoundByGuid(loop, 1, [&](Guid guid) {
        heard.push_back("silent " + std::to_string(VolumeOf(guid)));
        sounds->StopSound(guid);
    });
    auto source = sounds->GetSourceByPlaybackGuid(loop);
    sounds->StopAllSounds();
    EXPECT_EQ(heard, (std::vector<std::string>{"silent " + std::to_string(0.0f)}));
    EXPECT_FALSE(sounds->IsPlaybackActive(loop));

    // A change that outlives its sound leaves the next one on the same source alone.
    Guid click = sounds->PlaySound("ui_click");
    sounds->ChangeVolumeSmoothly(click, 0, 10);
    Scene::Step(1);
    Scene::Step(1);
    Guid next = sounds->PlaySound("booster", true);
    EXPECT_EQ(sounds->GetSourceByPlaybackGuid(next), source);
    Scene::Step(5);
    EXPECT_EQ(VolumeOf(next), 1);
}

TEST_F(SoundManagerTest, AnActionMayStopItsOwnSound) {
    Guid loop = sounds->PlaySound("booster", true);
    int steps = 0;
    sounds->RunActionForSoundByGuid(
        loop,
        [&](IAudioSourceWrapper&, double progress) {
            steps++;
            if (progress > 0) sounds->StopSound(loop);
        },
        1);
    for (int i = 0; i < 5; i++) Scene::Step(0.1f);
    EXPECT_FALSE(sounds->IsPlaybackActive(loop));
    EXPECT_LE(steps, 3);
    EXPECT_EQ(Engine::Tween::CountAlive(), 0);
}

}
