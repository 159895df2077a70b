#include "framework/general/start/InitializationQueue.h"

#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Scene.h"
#include "framework/general/scheduling/Scheduler.h"
#include "framework/general/start/InitializationQueueSample.h"
#include "framework/general/start/Services.h"
#include "framework/general/storage/DataStateService.h"
#include "tests/framework/general/LogLines.h"

using namespace Modules::General;

namespace Orchestra {

std::string played;
InitializationStatus bassReports = InitializationStatus::Warning;

struct IViolin {
    virtual ~IViolin() = default;
};
struct IBass {
    virtual ~IBass() = default;
};

struct Violin : IViolin, IInitializableService {
    std::function<void()> ready;
    void InitializeService(IServiceContainer&, std::function<void()> onComplete, ErrorCallback) override {
        played += "violin ";
        ready = onComplete;
    }
    DESCRIBE(Violin, (IViolin, IInitializableService))
    static void DescribeAttributes(Engine::Type& type) {
        type.AddAttribute(InitQueueServiceAttribute(1, &Engine::TypeOf<IViolin>));
    }
};
DESCRIBED(Violin)
struct Bass : IBass, IInitializableService {
    void InitializeService(IServiceContainer& container, std::function<void()>, ErrorCallback onError) override {
        played += Modules::Halvex::Ioc::GetService<IViolin>(container) ? "bass " : "too early ";
        onError(bassReports);
    }
    DESCRIBE(Bass, (IBass, IInitializableService))
    static void DescribeAttributes(Engine::Type& type) {
        type.AddAttribute(InitQueueServiceAttribute(2, &Engine::TypeOf<IBass>));
    }
};
DESCRIBED(Bass)
// Is found as what it is.
struct Drum : Engine::Component {
    void OnAwake() override { played += "drum "; }
    DESCRIBE(Drum, Engine::Component)
    static void DescribeAttributes(Engine::Type& type) {
        type.AddAttribute(InitQueueServiceAttribute(-5, &Engine::TypeOf<Drum>));
    }
};
DESCRIBED(Drum)
// Can't wait for the shared values, which start after it.
struct Usher : IInitializableService {
    void InitializeService(IServiceContainer&, std::function<void()> onComplete, ErrorCallback) override {
        DataStateService::Instance()->Set("seats", 40);
        onComplete();
    }
    DESCRIBE(Usher, (IInitializableService))
    static void DescribeAttributes(Engine::Type& type) { type.AddAttribute(InitQueueServiceAttribute(-1000)); }
};
DESCRIBED(Usher)
struct Broken : IInitializableService {
    void InitializeService(IServiceContainer&, std::function<void()>, ErrorCallback) override {
        throw std::runtime_error("a string has snapped");
    }
    DESCRIBE(Broken, (IInitializableService))
    static void DescribeAttributes(Engine::Type& type) { type.AddAttribute(InitQueueServiceAttribute(0)); }
};
DESCRIBED(Broken)
// Plays the violin's part, too.
struct Fiddle : IViolin, IInitializableService {
    void InitializeService(IServiceContainer&, std::function<void()> onComplete, ErrorCallback) override {
        played += "fiddle ";
        onComplete();
    }
    DESCRIBE(Fiddle, (IViolin, IInitializableService))
    static void DescribeAttributes(Engine::Type& type) {
        type.AddAttribute(InitQueueServiceAttribute(1, &Engine::TypeOf<IViolin>));
    }
};
DESCRIBED(Fiddle)
// Can't even be made.
struct Split : IViolin, IInitializableService {
    Split() { throw std::runtime_error("the wood has split"); }
    void InitializeService(IServiceContainer&, std::function<void()>, ErrorCallback) override {}
    DESCRIBE(Split, (IViolin, IInitializableService))
    static void DescribeAttributes(Engine::Type& type) {
        type.AddAttribute(InitQueueServiceAttribute(0, &Engine::TypeOf<IViolin>));
    }
};
DESCRIBED(Split)
struct Timpani : Drum {
    DESCRIBE(Timpani, Drum)
};
DESCRIBED(Timpani)
struct Silent {
    DESCRIBE(Silent, ())
};
DESCRIBED(Silent)

struct InitializationQueueTest : testing::Test {
    InitializationQueue& queue = InitializationQueue::Instance();
    std::string end;
    std::shared_ptr<Violin> violin;
    InitializationQueueTest() {
        played.clear();
        queue.SetOnComplete([this] { end += "complete"; })
            .SetOnError([this](const ServiceObject&, InitializationStatus status) { end += ToText(status) + " "; });
        queue.OnServicePreInit += [this](const ServiceObject& service) {
            if (auto found = service.As<Violin>()) violin = found;
        };
    }
};

TEST_F(InitializationQueueTest, StartsOneAfterTheOtherAndAWarningLetsItGoOn) {
    queue.AddService<Bass>().AddService<Violin>().AddService<Drum>().Apply();
    EXPECT_EQ(played, "drum violin ");
    EXPECT_TRUE(Services::GetService<Drum>());
    EXPECT_FALSE(Services::GetService<IViolin>());
    violin->ready();
    EXPECT_EQ(played, "drum violin bass ");
    EXPECT_EQ(end, "Warning complete");
    EXPECT_TRUE(Services::GetService<IBass>());
    // Applied again, what has started stays as it is.
    queue.Apply();
    EXPECT_EQ(played, "drum violin bass ");
    EXPECT_EQ(end, "Warning completecomplete");
}

TEST_F(InitializationQueueTest, AFailureStopsIt) {
    LogLines log;
    bassReports = InitializationStatus::Failed;
    queue.AddService<Bass>().AddService<Violin>().Apply();
    violin->ready();
    EXPECT_EQ(end, "Failed ");
    EXPECT_FALSE(Services::GetService<IBass>());
    EXPECT_EQ(log.Take(), Lines{"e:The start ends here, since Bass has failed."});
}

TEST_F(InitializationQueueTest, WhoHearsOfItsEndMayStartItAgain) {
    bassReports = InitializationStatus::Warning;
    bool isFirst = true;
    queue.SetOnError(
        [&, word = std::string("another try, with all that it needs, ")](const ServiceObject& service, auto) {
            if (std::exchange(isFirst, false)) queue.Apply();
            end += word;
            EXPECT_TRUE(service.As<Bass>());
        });
    queue.SetOnComplete([&, word = std::string("complete, whatever comes after it, ")] {
        queue.SetOnComplete([&] { end += "once more"; });
        end += word;
    });
    queue.AddService<Bass>().AddService<Drum>().Apply();
    EXPECT_EQ(played, "drum too early too early ");
    EXPECT_EQ(end,
        "another try, with all that it needs, complete, whatever comes after it, another try, with all that it "
        "needs, ");
    queue.Apply();
    EXPECT_TRUE(end.ends_with("once more"));
}

TEST_F(InitializationQueueTest, AServiceThatThrowsDoesntKeepTheOthersFromStarting) {
    LogLines log;
    queue.AddService<Broken>().AddService<Bass>().Apply();
    EXPECT_EQ(played, "too early ");
    EXPECT_EQ(end, "Failed Warning complete");
    EXPECT_EQ(log.Take(), Lines{"e:Broken can't be started: a string has snapped"});
}

TEST_F(InitializationQueueTest, WhoHearsOfAFailureIsToldWhatHasFailed) {
    LogLines log;
    queue.SetOnError([this](const ServiceObject& service, InitializationStatus status) {
        end += service.GetType().Name() + (service ? " is there, " : " is missing, ") + ToText(status) + " ";
        EXPECT_FALSE(service.As<IViolin>());
    });
    queue.AddService<Split>().AddService<Broken>().AddService<Drum>().Apply();
    EXPECT_EQ(end, "Split is missing, Failed Broken is there, Failed complete");
    EXPECT_EQ(log.Take(),
        (Lines{"e:Split can't be started: the wood has split", "e:Broken can't be started: a string has snapped"}));
}

TEST_F(InitializationQueueTest, ATemplatesServiceIsMadeOnceWhateverClassItHolds) {
    auto prefab = Engine::CreateTemplate("timpani");
    prefab->AddComponent<Timpani>();
    queue.AddService<Drum>(prefab).Apply();
    queue.Apply();
    EXPECT_EQ(played, "drum ");
    EXPECT_TRUE(std::dynamic_pointer_cast<Timpani>(Services::GetService<Drum>()));
    // One that has gone is started anew.
    Engine::Scene::Clear();
    EXPECT_FALSE(Services::GetService<Drum>());
    queue.Apply();
    EXPECT_EQ(played, "drum drum ");
    EXPECT_TRUE(Services::GetService<Drum>());
}

TEST_F(InitializationQueueTest, ServicesThatNobodyHasAskedForArentMade) {
    LogLines log;
    Services::CreateService<IViolin, Violin>()
        .SetImplementationFactory([](auto&) -> ServiceObject { throw std::runtime_error("still at the maker's"); })
        .AsSingleton();
    queue.AddService<Fiddle>().Apply();
    queue.Apply();
    EXPECT_EQ(played, "fiddle ");
    EXPECT_EQ(end, "completecomplete");
    EXPECT_EQ(log.Take(), Lines{});
}

TEST_F(InitializationQueueTest, AServiceThatWasNeededEarlierStaysTheOne) {
    queue.AddService<DataStateService>().AddService<Usher>().Apply();
    EXPECT_EQ(end, "complete");
    EXPECT_EQ(Services::GetService<IDataStateService>()->Get("seats", 0), 40);
}

TEST_F(InitializationQueueTest, ASilentServiceIsSeenInTheLog) {
    std::string log;
    Engine::Log::OnWritten += [&](Engine::Log::Level, std::string_view line) { log += line; };
    queue.AddService<Violin>().Apply();
    for (int i = 0; i < 11; i++) Engine::Scene::Step(1);
    EXPECT_NE(log.find("waits for Violin"), std::string::npos);
}

TEST_F(InitializationQueueTest, AnUnknownClassCostsOnlyItself) {
    LogLines log;
    auto configuration = Engine::Make<InitializationQueueConfiguration>();
    Engine::Json::Fill(*configuration,
        Engine::JsonNode::Parse(
            R"({"serviceBindings":[{"className":"Orchestra.Flute, Winds"},{"className":"Orchestra.Drum"}]})"));
    queue.Apply(*configuration);
    EXPECT_EQ(played, "drum ");
    EXPECT_EQ(end, "complete");
    EXPECT_EQ(log.Take(),
        Lines{"e:Type Orchestra.Flute, Winds doesn't exists. Check your Initialization Queue Configurator"});
}

TEST_F(InitializationQueueTest, AnotherClassUnderTheInterfaceDoesntReplaceAService) {
    Services::CreateServiceSingleton<IViolin>(std::make_shared<Violin>());
    queue.AddService<Fiddle>().Apply();
    queue.Apply();
    EXPECT_EQ(played, "fiddle ");
    EXPECT_TRUE(std::dynamic_pointer_cast<Fiddle>(Services::GetService<IViolin>()));
}

TEST_F(InitializationQueueTest, ClassesMustSayTheirPlace) { EXPECT_ANY_THROW(queue.AddService<Silent>()); }

Engine::Event<> onStroke;
// Works by itself, so nobody needs to find it.
struct Metronome : IInitializableService {
    Engine::Listening listening;
    void InitializeService(IServiceContainer&, std::function<void()> onComplete, ErrorCallback) override {
        listening.To(onStroke, [] { played += "tick "; });
        onComplete();
    }
    DESCRIBE(Metronome, (IInitializableService))
    static void DescribeAttributes(Engine::Type& type) { type.AddAttribute(InitQueueServiceAttribute(1)); }
};
DESCRIBED(Metronome)

TEST_F(InitializationQueueTest, AServiceWithoutAnInterfaceWorksOnAfterTheStart) {
    queue.AddService<Metronome>().Apply();
    queue.Apply();
    onStroke();
    EXPECT_EQ(played, "tick ");
}

TEST(InitializationQueueSampleTest, StartsItsServicesInOrder) {
    LogLines log;
    Engine::SceneObject::Create("sample")->AddComponent<Sample::TestInitializationQueue>();
    EXPECT_EQ(log.Take(),
        (Lines{"i:ServiceA::ctor", "i:ServiceB::ctor", "i:ServiceC::registered", "i:ServiceB:: register",
            "i:ServiceA:: register", "i:ServiceA::Test", "i:ServiceB::Test", "i:ServiceC lives on 'ServiceC'"}));
    Engine::Scene::Clear();
}

struct Sampler : Engine::Component, Abstraction::IEventsSamplingService {
    std::vector<std::string> blocked;
    bool IsBlockingEventsEnabled() const override { return false; }
    const std::vector<std::string>& BlockedEventsList() const override { return blocked; }
    DESCRIBE(Sampler, (Engine::Component, Abstraction::IEventsSamplingService))
};
DESCRIBED(Sampler)

TEST(ServicesTest, AComponentThatHasGoneIsNoServiceAnyMore) {
    auto object = Engine::SceneObject::Create("sampler");
    Services::CreateEngineService<Abstraction::IEventsSamplingService>(object->AddComponent<Sampler>()).AsSingleton();
    EXPECT_TRUE(Services::EventsSamplingService());
    Engine::DestroyNow(object);
    EXPECT_FALSE(Services::EventsSamplingService());
}

TEST(ServicesTest, RegistersAnInstanceOnlyAsWhatItIs) {
    std::shared_ptr<IViolin> violin = std::make_shared<Violin>();
    struct Fiddle : IViolin {};
    int before = Services::Container().Count();
    Services::CreateServiceSingleton<IViolin, Fiddle>(violin);
    EXPECT_EQ(Services::Container().Count(), before);
    Services::CreateServiceSingleton<IViolin, Violin>(violin);
    EXPECT_EQ(Services::GetService<IViolin>(), violin);
}

}
