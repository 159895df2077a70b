#include "engine/graphics/ParticleSystem.h"
#include "engine/scene/Instantiate.h"
#include "engine/ui/Canvas.h"
#include "framework/general/pool/PoolableObjectInfo.h"
#include "game/player/statistics/CommonStatistics.h"
#include "platform/device/sound/SoundManager.h"
#include "tests/game/GameTest.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"

using namespace Game;
using namespace Engine;

namespace {

struct CelebrationTest : GameTest {
    static int CountParticles(const Ref<SceneObject>& effect) {
        int count = 0;
        for (const auto& system : effect->GetComponentsBelow<ParticleSystem>()) count += system->Count();
        return count;
    }
};

}

TEST_F(CelebrationTest, ConfettiBeginsAnewEveryTime) {
    auto prefab = ContentStorage::Instance()->PrefabByType(EffectType::Confetti);
    std::vector<int> counts;
    for (int time = 0; time < 2; time++) {
        auto confetti = ObjectCreator::TakeFromPool(prefab, Scene::Find("Main"));
        Step();
        counts.push_back(CountParticles(confetti));
        Step(30);
        EXPECT_GT(CountParticles(confetti), counts.back());
        Modules::General::ObjectPoolHelper::ReturnToPool(confetti); // the player has gone on early
        Step(10);
    }
    EXPECT_EQ(counts[0], counts[1]);
}

TEST_F(CelebrationTest, SparkSetsOutWithABurst) {
    auto burst = Instantiate(*ContentStorage::Instance()->PrefabByType(EffectType::BoosterStartBurst));
    Step(15);
    EXPECT_EQ(CountParticles(burst), 26);
}

TEST_F(CelebrationTest, NoClickKeepsACompletePictureFromIt) {
    PlaySample({0, 0, 1});
    int hints = CommonStats().HintsCount();
    PlaceCurrent();
    ASSERT_TRUE(Board().IsFullyPainted());
    for (const char* button : {"HelpButton", "Back"}) {
        Tap("Main/Screens/Gameplay/" + std::string(button));
        Step(5);
    }
    Tap(Vector2(540, 960));
    EXPECT_TRUE(WaitFor([] { return IsShown(GuiScreenType::VellorResult); }, 150));
    EXPECT_EQ(CommonStats().HintsCount(), hints);
}

TEST_F(CelebrationTest, ButtonsFadeAndSoundsFallOnWhatIsSeen) {
    PlaySample({0, 0, 1});
    PlaceCurrent();
    auto wave = Board().GetComponent<GameplayWaveGenerator>();
    std::map<std::string, int> begins;
    for (int frame = 1; frame < 200; frame++) {
        Step();
        auto confetti = Scene::Find("Confetti");
        if (wave->Risen()->VertexCount() > 0) begins.emplace("wave", frame);
        if (confetti && CountParticles(confetti) > 0) begins.emplace("confetti", frame);
        for (auto sound : {"end_collect", "fireworks"})
            if (!Modules::General::SoundManager::Instance()->ActiveSoundsGuidsByKey(sound).empty())
                begins.emplace(sound, frame);
        for (auto name : {"Back", "HelpButton"}) {
            auto button = Scene::Find("Main/Screens/Gameplay/" + std::string(name));
            bool isSeen = button && button->IsActive() && button->GetComponent<CanvasGroup>()->Alpha() >= 0.2f;
            EXPECT_TRUE(!isSeen || button->GetTransform().LocalScale().x > 0.6f) << name << " shrinks in sight";
        }
    }
    ASSERT_EQ(begins.size(), 4u);
    EXPECT_NEAR(begins["end_collect"], begins["wave"], 10);
    EXPECT_NEAR(begins["fireworks"], begins["confetti"], 1);
}
