#include "framework/general/start/ServicesInitializer.h"

#include <gtest/gtest.h>
#include <latch>
#include <thread>

#include "engine/core/MainThread.h"
#include "engine/scene/Scene.h"
#include "framework/general/scheduling/ThreadDispatcher.h"
#include "framework/general/start/Services.h"
#include "phone/Java.h"
#include "tests/framework/general/LogLines.h"

using namespace Modules::General;
using Engine::Scene;

namespace Choir {

struct Singer : IInitializable {
    using IInitializable::Raise;
    enum Way { Reports, Waits, Throws } way = Reports;
    InitializationStatus status = InitializationStatus::Success;
    bool isAsync = false, hasConsent = false, wasOnMain = false;
    int starts = 0, place = 0;
    static inline int begun = 0;  // by all
    std::latch* signal = nullptr; // for which it waits

    bool IsAsyncInitializationEnabled() const override { return isAsync; }
    void PreInitialize() override { wasOnMain = Engine::MainThread::IsCurrent(); }
    void SetUserConsent(bool isGiven) override { hasConsent = isGiven; }
    void Initialize() override {
        starts++;
        place = ++begun;
        if (signal) signal->wait();
        if (way == Throws) throw std::runtime_error("hoarse");
        if (way == Reports) Raise(OnServiceInitialized, *this, status);
    }
    DESCRIBE(Singer, ())
};
DESCRIBED(Singer)

struct Conductor : ServicesInitializer {
    using ServicesInitializer::AvailableServices;
    using ServicesInitializer::Initialize;
    Conductor() {
        OnInitialized += [this](InitializationStatus status) {
            Hear(ToText(status) + (Engine::MainThread::IsCurrent() ? " " : "! "));
        };
    }
    void BeforeInitializationCallback(InitializationStatus) override { Hear("before "); }
    void AfterInitializationCallback(InitializationStatus) override { Hear("after "); }
    void AvailableServices_OnCollectionChanged(const Service&, bool isAdded) override { Hear(isAdded ? "+" : "-"); }

    // Services may report on any thread.
    std::string Heard() {
        std::lock_guard guard(lock);
        return heard;
    }
    void Forget() { heard.clear(); }

private:
    void Hear(const std::string& what) {
        std::lock_guard guard(lock);
        heard += what;
    }
    std::mutex lock;
    std::string heard;
};

void StepUntil(const std::function<bool()>& isDone) {
    for (int i = 0; i < 1000 && !isDone(); i++) {
        Scene::Step(0.01f);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
}

TEST(ServicesInitializerTest, ReportsOnceWhenAllHaveReported) {
    LogLines log;
    Conductor conductor;
    conductor.Initialize({});
    EXPECT_EQ(conductor.Heard(), "before None ");

    auto alto = std::make_shared<Singer>(), bass = std::make_shared<Singer>(), late = std::make_shared<Singer>(),
         hoarse = std::make_shared<Singer>();
    bass->status = InitializationStatus::Failed;
    late->way = Singer::Waits;
    hoarse->way = Singer::Throws;
    conductor.Forget();
    conductor.Initialize({late, bass, hoarse, alto});
    conductor.Initialize({late});
    Scene::Step(0.01f);
    EXPECT_EQ(conductor.Heard(), "+");
    EXPECT_EQ(late->starts, 1);
    EXPECT_TRUE(late->hasConsent);
    late->Raise(late->OnServiceInitialized, *late, InitializationStatus::Warning);
    EXPECT_EQ(conductor.Heard(), "++");
    Scene::Step(0.01f);
    EXPECT_EQ(conductor.Heard(), "++before Failed after ");
    EXPECT_EQ(conductor.AvailableServices(), (std::vector<std::shared_ptr<IInitializable>>{alto, late}));
    EXPECT_EQ(log.Take(),
        (Lines{"e:Service Singer initialized with status Failed", "e:Service Singer initialized with status Failed",
            "e:Task Singer Exception Message hoarse"}));
}

TEST(ServicesInitializerTest, BackgroundStartsComeOneAfterTheOther) {
    Conductor conductor;
    auto first = std::make_shared<Singer>(), second = std::make_shared<Singer>(), third = std::make_shared<Singer>();
    first->isAsync = second->isAsync = true;
    first->way = Singer::Throws;
    conductor.Initialize({first, second, third});
    StepUntil([&] { return conductor.Heard().ends_with("after "); });
    EXPECT_EQ(conductor.Heard(), "++before Failed after ");
    EXPECT_EQ(second->place, first->place + 1);
    EXPECT_EQ(third->place, second->place + 1);
    EXPECT_TRUE(second->wasOnMain);
}

TEST(ServicesInitializerTest, NobodyTellsAManagerThatHasGone) {
    auto bass = std::make_shared<Singer>(), late = std::make_shared<Singer>(), slow = std::make_shared<Singer>();
    late->way = Singer::Waits;
    std::latch gone(1);
    slow->isAsync = true;
    slow->signal = &gone;
    std::make_unique<Conductor>()->Initialize({bass}); // would hear the sum of all in the next frame
    std::make_unique<Conductor>()->Initialize({late, slow, bass});
    gone.count_down();
    late->Raise(late->OnServiceInitialized, *late, InitializationStatus::Success);
    StepUntil([&] { return slow->starts == 1; });
    for (int i = 0; i < 3; i++) Scene::Step(0.01f);
    EXPECT_EQ(bass->starts, 1); // nobody went on with it
}

TEST(ThreadDispatcherTest, AttachesOtherThreadsForOneCall) {
    ThreadDispatcher::CheckThreadAttach([] { EXPECT_FALSE(Phone::Java::IsAttached()); });
    std::thread([] {
        auto call = [] {
            ThreadDispatcher::CheckThreadAttach([] {});
            EXPECT_TRUE(Phone::Java::IsAttached());
            throw std::runtime_error("no oil");
        };
        EXPECT_ANY_THROW(ThreadDispatcher::CheckThreadAttach(call));
        EXPECT_FALSE(Phone::Java::IsAttached());
    }).join();
}

}
