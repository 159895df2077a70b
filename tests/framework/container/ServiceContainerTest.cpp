#include "framework/container/ServiceContainer.h"

#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "engine/scene/Scene.h"
#include "framework/container/FluentDescriptor.h"
#include "framework/container/TypeNameHelper.h"

using namespace Modules::Halvex::Ioc;

namespace Workshop {

std::string ended;

struct ITool {
    virtual ~ITool() = default;
    virtual int Use() = 0;
};
struct IBench {
    virtual ~IBench() = default;
};
struct ILamp {
    virtual ~ILamp() = default;
};

struct Hammer : ITool, IDisposable {
    int Use() override { return 1; }
    void Dispose() override { ended += "hammer "; }
    DESCRIBE(Hammer, (ITool, IDisposable))
};
DESCRIBED(Hammer)
struct Saw : ITool, IDisposable {
    int Use() override { return 2; }
    void Dispose() override { ended += "saw "; }
    DESCRIBE(Saw, (ITool, IDisposable))
};
DESCRIBED(Saw)

struct Bench : IBench {
    std::shared_ptr<ITool> tool;
    std::shared_ptr<ILamp> lamp;
    std::string made;
    Bench(std::shared_ptr<ITool> tool) : tool(tool), made("tool") {}
    Bench(std::shared_ptr<ITool> tool, std::shared_ptr<ILamp> lamp) : tool(tool), lamp(lamp), made("both") {}
    DESCRIBE(Bench, (IBench))
    static void DescribeAttributes(Engine::Type& type) {
        type.AddConstructor<Bench, ITool>();
        type.AddConstructor<Bench, ITool, ILamp>();
    }
};
DESCRIBED(Bench)
// Needs a bench whose lamp it would be.
struct Lamp : ILamp {
    explicit Lamp(std::shared_ptr<IBench>) {}
    DESCRIBE(Lamp, (ILamp))
    static void DescribeAttributes(Engine::Type& type) { type.AddConstructor<Lamp, IBench>(); }
};
DESCRIBED(Lamp)
struct Room {
    std::vector<std::shared_ptr<ITool>> tools;
    explicit Room(std::shared_ptr<std::vector<std::shared_ptr<ITool>>> tools) : tools(*tools) {}
    DESCRIBE(Room, ())
    static void DescribeAttributes(Engine::Type& type) {
        type.AddConstructor<Room, std::vector<std::shared_ptr<ITool>>>();
    }
};
DESCRIBED(Room)

std::string MessageOf(const std::function<void()>& action) {
    try {
        action();
    } catch (const std::exception& error) {
        return error.what();
    }
    return "";
}

struct ServiceContainerTest : testing::Test {
    ServiceContainer container;
    ServiceContainerTest() { ended.clear(); }
};

TEST_F(ServiceContainerTest, AnswersTheLastAndAllInOrder) {
    EXPECT_EQ(container.Count(), 3);
    EXPECT_EQ(GetService<IServiceContainer>(container).get(), &container);
    EXPECT_FALSE(GetServices<ITool>(container));
    EXPECT_EQ(
        MessageOf([&] { GetRequiredService<ITool>(container); }), "There is no service of type 'Workshop.ITool'.");
    AddService<Hammer, ITool>(container, ServiceLifetime::Singleton);
    AddService<Saw, ITool>(container, ServiceLifetime::Singleton);
    EXPECT_EQ(GetService<ITool>(container)->Use(), 2);
    auto all = GetRequiredServices<ITool>(container);
    ASSERT_EQ(all.size(), 2u);
    EXPECT_EQ(all[0]->Use(), 1);
    EXPECT_EQ(all[1], GetService<ITool>(container));
    EXPECT_FALSE(GetService<Saw>(container));
    CreateService<Room>(container).BindTo<Room>().AsTransient();
    EXPECT_EQ(GetService<Room>(container)->tools, all);
    EXPECT_EQ(MessageOf([&] { AddService<Saw, IDisposable>(container, ServiceLifetime::Scoped); }),
        "Unable to add a new service of type 'Workshop.Saw'. The service container already contains a service with the "
        "same type.");
}

TEST_F(ServiceContainerTest, ExclusiveBindingsRefuseOthersAndChangeNothing) {
    AddService<Hammer, ITool>(container, ServiceLifetime::Singleton);
    ServiceDescriptor saw(ServiceLifetime::Singleton, &TypeOf<Saw>(),
        {{&TypeOf<IDisposable>()}, {&TypeOf<ITool>(), ServiceBindingOptions::Exclusive}});
    EXPECT_NE(
        MessageOf([&] { container.AddService(saw); }).find("Unable to make an exclusive binding"), std::string::npos);
    EXPECT_EQ(container.Count(), 4);
    EXPECT_FALSE(GetService<IDisposable>(container));
    EXPECT_FALSE(
        container.RemoveService(ServiceDescriptor(ServiceLifetime::Scoped, &TypeOf<Hammer>(), {{&TypeOf<ITool>()}})));
    EXPECT_TRUE(container.RemoveService(
        ServiceDescriptor(ServiceLifetime::Singleton, &TypeOf<Hammer>(), {{&TypeOf<ITool>()}})));
    container.AddService(saw);
    EXPECT_NE(MessageOf([&] {
        AddService<Hammer, ITool>(container, ServiceLifetime::Singleton);
    }).find("marked as exclusive."),
        std::string::npos);
}

TEST_F(ServiceContainerTest, LifetimesDecideWhatIsSharedAndWhenItEnds) {
    AddService<Hammer, ITool>(container, ServiceLifetime::Singleton);
    AddService<Saw, IDisposable>(container, ServiceLifetime::Scoped);
    auto first = container.CreateScope(), second = container.CreateScope();
    EXPECT_EQ(GetService<ITool>(*first), GetService<ITool>(*second));
    EXPECT_EQ(GetService<IDisposable>(*first), GetService<IDisposable>(*first));
    EXPECT_NE(GetService<IDisposable>(*first), GetService<IDisposable>(*second));
    first->Dispose();
    first->Dispose();
    EXPECT_EQ(ended, "saw ");
    EXPECT_THROW(GetService<ITool>(*first), Engine::ObjectDisposedError);
    container.Dispose();
    EXPECT_EQ(ended, "saw hammer ");
    EXPECT_THROW(GetService<ITool>(*second), Engine::ObjectDisposedError);
}

TEST_F(ServiceContainerTest, ChoosesTheRichestConstructorThatCanBeFilled) {
    AddService<Hammer, ITool>(container, ServiceLifetime::Singleton);
    AddService<Bench, IBench>(container, ServiceLifetime::Transient);
    EXPECT_EQ(std::static_pointer_cast<Bench>(GetService<IBench>(container))->made, "tool");
    ServiceContainer lenient({.allowToInjectDefaults = true});
    AddService<Bench, IBench>(lenient, ServiceLifetime::Transient);
    EXPECT_EQ(std::static_pointer_cast<Bench>(GetService<IBench>(lenient))->made, "both");
}

struct HighBench : Bench {
    std::string rail = "oak";
    HighBench() : Bench(nullptr) {}
    DESCRIBE(HighBench, Bench, rail)
};
DESCRIBED(HighBench)
struct FoldingBench : HighBench { // known by its base's description only
    std::string hinge = "brass";
};

TEST_F(ServiceContainerTest, ADerivedClassIsMadeWholeThoughItsBaseHasConstructors) {
    AddService<Hammer, ITool>(container, ServiceLifetime::Singleton);
    AddService<HighBench, IBench>(container, ServiceLifetime::Transient);
    EXPECT_EQ(std::dynamic_pointer_cast<HighBench>(GetService<IBench>(container))->rail, "oak");
    ServiceContainer other;
    AddService<FoldingBench, IBench>(other, ServiceLifetime::Transient);
    EXPECT_EQ(std::dynamic_pointer_cast<FoldingBench>(GetService<IBench>(other))->hinge, "brass");
}

TEST_F(ServiceContainerTest, FindsCirclesAndNamesTheirMembers) {
    AddService<Hammer, ITool>(container, ServiceLifetime::Singleton);
    AddService<Bench, IBench>(container, ServiceLifetime::Singleton);
    AddService<Lamp, ILamp>(container, ServiceLifetime::Singleton);
    EXPECT_EQ(MessageOf([&] { GetService<IBench>(container); }),
        "A circular dependency was detected for the service of type 'Workshop.Bench'.\nWorkshop.Bench "
        "->\nWorkshop.Lamp ->\nWorkshop.Bench");
}

struct Robot : Engine::Component, IDisposable {
    void Dispose() override { ended += "robot "; }
    DESCRIBE(Robot, (Engine::Component, IDisposable))
};
DESCRIBED(Robot)

TEST_F(ServiceContainerTest, AComponentThatTheSceneHasEndedIsPassedOver) {
    auto object = Engine::SceneObject::Create("robot");
    CreateService<Robot>(container)
        .BindTo<Robot>()
        .SetImplementationFactory([&](IServiceProvider&) { return object->AddComponent<Robot>(); })
        .AsSingleton();
    AddService<Hammer, ITool>(container, ServiceLifetime::Singleton);
    EXPECT_TRUE(GetService<Robot>(container));
    EXPECT_TRUE(GetService<ITool>(container));
    Engine::DestroyNow(object);
    EXPECT_FALSE(GetService<Robot>(container));
    container.Dispose();
    EXPECT_EQ(ended, "hammer ");
}

// Offers itself as long as it lives.
struct Helper : Engine::Component {
    static inline ServiceContainer* workshop;
    ServiceDescriptor Description() { return {Engine::Ref(this), {{&TypeOf<Helper>()}}}; }
    void OnAwake() override { workshop->AddService(Description()); }
    void OnDestroy() override { EXPECT_TRUE(workshop->RemoveService(Description())); }
    DESCRIBE(Helper, Engine::Component)
};
DESCRIBED(Helper)

TEST_F(ServiceContainerTest, AComponentTakesItsRegistrationAwayWhenItGoes) {
    Helper::workshop = &container;
    for (int time = 0; time < 2; time++) {
        auto helper = Engine::SceneObject::Create("helper")->AddComponent<Helper>();
        EXPECT_EQ(GetService<Helper>(container).get(), helper.Get());
        Engine::Destroy(&helper->Owner());
        Engine::Scene::Step(0);
    }
}

TEST_F(ServiceContainerTest, AnInstanceIsAnsweredAsItIsAndNeverDisposed) {
    auto hammer = std::make_shared<Hammer>();
    CreateService(container).SetImplementationInstance(hammer).BindTo<ITool>().AsSingleton();
    EXPECT_EQ(GetService<ITool>(*container.CreateScope()), hammer);
    container.Dispose();
    EXPECT_EQ(ended, "");
    EXPECT_THROW(ServiceContainer().AddService(
                     ServiceDescriptor(ServiceObject(std::shared_ptr<Hammer>()), {{&TypeOf<ITool>()}})),
        Engine::ArgumentNullError);
}

TEST_F(ServiceContainerTest, AnInstanceIsFiledUnderTheClassThatItsOwnerNames) {
    struct Sledge : Hammer {};
    auto saw = std::make_shared<Saw>();
    AddService<ITool, ITool>(container, std::shared_ptr<ITool>(saw));
    AddService<Saw, ITool>(container, std::make_shared<Saw>());
    EXPECT_EQ(GetRequiredServices<ITool>(container)[0], saw);
    EXPECT_THROW((AddService<ITool, ITool>(container, std::shared_ptr<ITool>(saw))), Engine::InvalidOperationError);
    EXPECT_THROW((AddService<Hammer, ITool>(container, std::shared_ptr<Hammer>())), Engine::ArgumentNullError);
}

struct Manual : Engine::Asset {
    std::string text;
    std::shared_ptr<Hammer> drawing = std::make_shared<Hammer>();
    DESCRIBE(Manual, Engine::Asset, text, drawing)
};
DESCRIBED(Manual)

TEST_F(ServiceContainerTest, ResourcesServeAsTheyAreOrAsCopies) {
    auto manual = Engine::Make<Manual>();
    manual->text = "measure twice";
    CreateEngineService<Manual>(container).SetReferenceToResource(manual).BindTo<Manual>().AsTransient();
    auto first = GetService<Manual>(container), second = GetService<Manual>(container);
    EXPECT_EQ(first->text, "measure twice");
    EXPECT_NE(first, second);
    EXPECT_NE(first->drawing, second->drawing);
    auto robot = Engine::CreateTemplate("robot")->AddComponent<Robot>();
    CreateEngineService<Robot>(container).SetReferenceToResource(robot).BindTo<Robot>().AsTransient();
    EXPECT_NE(GetService<Robot>(container).get(), robot.Get());
    ServiceContainer shared;
    CreateEngineService<Manual>(shared)
        .SetReferenceToResource(manual)
        .SetInstantiateOnDemand(false)
        .BindTo<Manual>()
        .AsTransient();
    EXPECT_EQ(GetService<Manual>(shared).get(), manual.Get());
}

TEST_F(ServiceContainerTest, AnAssetStaysWithWhoeverHoldsIt) {
    auto manual = Engine::Make<Manual>();
    manual->text = "measure twice";
    CreateEngineService<Manual>(container).SetReferenceToResource(manual).BindTo<Manual>().AsScoped();
    auto scope = container.CreateScope();
    auto copy = GetService<Manual>(*scope);
    scope->Dispose();
    scope.reset();
    ServiceContainer other;
    CreateService<Manual>(other).BindTo<Manual>().AsSingleton(); // made by its type
    auto plain = GetService<Manual>(other);
    other.Dispose();
    for (int i = 0; i < 2; i++, Engine::Scene::Step(0.1f))
        for (Manual* asset : {copy.get(), plain.get()}) EXPECT_TRUE(Engine::Ref(asset));
    EXPECT_EQ(copy->text, "measure twice");
}

TEST_F(ServiceContainerTest, AnEndedContainerKeepsNothingAndIsCalledByNobody) {
    auto brief = std::make_unique<ServiceContainer>();
    AddService<Hammer, ITool>(*brief, ServiceLifetime::Singleton);
    AddService<Saw, IDisposable>(*brief, ServiceLifetime::Scoped);
    std::weak_ptr<ITool> hammer = GetService<ITool>(*brief);
    auto scope = brief->CreateScope();
    GetService<IDisposable>(*scope);
    EXPECT_FALSE(hammer.expired());
    brief->Dispose();
    EXPECT_TRUE(hammer.expired());
    brief.reset();
    EXPECT_THROW(GetService<ITool>(*scope), Engine::ObjectDisposedError);
    EXPECT_THROW(scope->Container(), Engine::ObjectDisposedError);
    scope->Dispose();
    EXPECT_EQ(ended, "hammer saw ");
}

TEST_F(ServiceContainerTest, TheSameFactoryTakesItsRegistrationAway) {
    auto describe = [] {
        return ServiceDescriptor(ServiceLifetime::Singleton, &TypeOf<Hammer>(), {{&TypeOf<ITool>()}},
            [](IServiceProvider&) { return ServiceObject(std::make_shared<Hammer>()); });
    };
    container.AddService(describe());
    EXPECT_TRUE(container.RemoveService(describe()));
    EXPECT_FALSE(GetService<ITool>(container));
}

template <class Plant> struct Shed {
    struct Rake {};
    DESCRIBE_GENERIC(Shed, ())
};

TEST(TypeNameHelperTest, ShowsTypesAsPeopleWriteThem) {
    using Modules::Halvex::TypeNameHelper::GetTypeDisplayName;
    EXPECT_EQ(GetTypeDisplayName<Saw>(), "Workshop.Saw");
    EXPECT_EQ(GetTypeDisplayName<Saw>(false), "Saw");
    EXPECT_EQ(GetTypeDisplayName<Shed<int>>(), "Workshop.Shed<int>");
    EXPECT_TRUE(GetTypeDisplayName<Shed<int>::Rake>().ends_with("Rake"));
    EXPECT_EQ((GetTypeDisplayName<std::array<std::array<int, 2>, 3>>()), "int[][]");
    EXPECT_EQ((GetTypeDisplayName<std::map<std::string, std::vector<int>>>()),
        "System.Collections.Generic.Dictionary<string, System.Collections.Generic.List<int>>");
    EXPECT_EQ((GetTypeDisplayName<std::map<std::string, std::vector<int>>>(false)), "Dictionary<string, List<int>>");
}

}
