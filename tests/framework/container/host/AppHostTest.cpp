#include "framework/container/host/AppHost.h"

#include <gtest/gtest.h>

#include "engine/scene/Scene.h"
#include "framework/container/FluentDescriptor.h"
#include "framework/container/storage/FileSystemStorage.h"
#include "framework/container/storage/StorageService.h"
#include "tests/engine/device/TemporaryFolder.h"
#include "tests/framework/general/LogLines.h"

using namespace Modules::Halvex;
using Engine::Task;

namespace Brewery {

std::string story;

template <AppHostLayer layer, char name> struct Plugin : IAppHostPlugin {
    Engine::TaskSource<> slow;
    AppHostLayer Layer() const override { return layer; }
    void Setup(CommonAppHostBuilder&) override { story += std::string("setup ") + name + ", "; }
    Task<> ConfigureAsync(IAppHost&) override {
        story += std::string("configure ") + name + ", ";
        return Task<>::Done();
    }
    Task<> RunAsync(IAppHost&) override {
        story += std::string("run ") + name + ", ";
        return slow.GetTask();
    }
};
using Water = Plugin<AppHostLayer::Internal, 'w'>;
using Malt = Plugin<AppHostLayer::Application, 'm'>;
using Hops = Plugin<AppHostLayer::Application, 'h'>;

struct Handler : IAppLifecycleHandler {
    explicit Handler(std::string name) : name(std::move(name)) {}
    std::string name;
    std::function<void()> onLaunch;
    void OnAppLaunch() override {
        story += name + "launch ";
        if (onLaunch) onLaunch();
    }
    void OnAppResume() override { story += name + "resume "; }
    void OnAppPause() override { story += name + "pause "; }
    void OnAppQuit() override {
        story += name + "quit ";
        throw std::runtime_error(name);
    }
};

struct Recipe : DataModelSingleton<Recipe> {
    int hops = 3;
    static inline bool isBitter = false;
    void OnAfterLoad() override {
        EXPECT_EQ(&Instance(), this);
        if (std::exchange(isBitter, false)) throw std::runtime_error("bitter");
    }
    void OnBeforeSave() override { EXPECT_EQ(&Instance(), this); }
    DESCRIBE(Recipe, (DataModelSingleton<Recipe>), hops)
};
DESCRIBED(Recipe)

struct Yeast : DataModelSingleton<Yeast> {
    int grams = 5;
    DESCRIBE(Yeast, (DataModelSingleton<Yeast>), grams)
};
DESCRIBED(Yeast)

struct AppHostTest : testing::Test {
    AppHostTest() { story.clear(); }
    ~AppHostTest() override { Engine::Scene::Clear(); }
    static std::string Take() { return std::exchange(story, {}); }
};

TEST_F(AppHostTest, EachLayerRunsBeforeTheNextOneIsConfigured) {
    auto water = std::make_shared<Water>();
    auto malt = std::make_shared<Malt>(), hops = std::make_shared<Malt>();
    malt->slow.TrySet();
    CommonAppHostBuilder builder;
    builder.AddPlugin(malt).AddPlugin(water);
    EXPECT_THROW(builder.AddPlugin(hops), Engine::InvalidOperationError);
    EXPECT_EQ(builder.GetPlugin<Water>(), water);
    EXPECT_FALSE(builder.GetPlugin<Hops>());
    Task<> run = builder.BuildAndRunAsync(std::make_shared<Handler>(""));
    EXPECT_EQ(Take(), "setup m, setup w, configure w, run w, ");
    water->slow.TrySet();
    EXPECT_EQ(Take(), "configure m, run m, launch resume ");
    EXPECT_TRUE(run.HasSucceeded());
    EXPECT_EQ(CommonAppHostBuilder().Build()->RunAsync().Status(), Engine::TaskStatus::Failed); // one host at a time
    Engine::Scene::SendPause(true);
    Engine::Scene::SendPause(true);
    Engine::Scene::SendPause(false);
    EXPECT_EQ(Take(), "pause resume ");
    Engine::DestroyNow(Engine::Scene::Find("HalvexAppHost"));
    EXPECT_EQ(Take(), "pause quit ");
    EXPECT_FALSE(AppHost::Instance());
}

TEST_F(AppHostTest, HandlersAreCalledInTheirOrderAndAllHearOfTheEnd) {
    auto early = std::make_shared<Handler>("e-"), late = std::make_shared<Handler>("l-"),
         fresh = std::make_shared<Handler>("f-");
    CommonAppHostBuilder builder;
    auto host = builder.AddAppLifecycleHandler(late).Build();
    host->AppLifecycleDispatcher().Add(early, AppHostLayer::PostInternal, 5);
    host->AppLifecycleDispatcher().Add(early, AppHostLayer::Application, 9); // keeps its place
    early->onLaunch = [&] {
        host->AppLifecycleDispatcher().Add(fresh, AppHostLayer::Internal);
        host->AppLifecycleDispatcher().Remove(late);
    };
    host->AppPause += [] { story += "event "; };
    host->Pause();
    EXPECT_EQ(Take(), "");
    host->Launch();
    EXPECT_EQ(Take(), "e-launch l-launch f-resume e-resume ");
    AppHost::AttachAppHost(host);
    host->AppQuit += [] { throw std::runtime_error("event"); };
    try {
        host->Quit();
        ADD_FAILURE();
    } catch (const Engine::AggregateError& error) {
        EXPECT_EQ(error.Errors().size(), 3u);
    }
    EXPECT_EQ(Take(), "event e-pause f-pause e-quit f-quit ");
    LogLines log;
    AppHost::DetachAppHost(host);
    EXPECT_EQ(log.Take(), (Lines{"w:Failed to detach application host because it is not attached."}));
}

TEST_F(AppHostTest, OnlyUnusedPartsAreReplaced) {
    CommonAppHostBuilder builder;
    auto container = std::make_shared<Ioc::ServiceContainer>();
    builder.SetServiceContainer(container);
    auto host = builder.Build();
    EXPECT_EQ(&host->ServiceContainer(), container.get());
    EXPECT_EQ(Ioc::GetService<IAppHost>(*container), host);
    EXPECT_THROW(builder.SetServiceContainer(std::make_shared<Ioc::ServiceContainer>()), Engine::InvalidOperationError);
    EXPECT_THROW(builder.Build(), Engine::InvalidOperationError); // a second host in the same container
    host.reset();
    EXPECT_FALSE(Ioc::GetService<IAppHost>(*container));
}

struct Taster {
    std::weak_ptr<EventAggregator> bus;
    ~Taster() { story += bus.expired() ? "too late" : "in time"; }
    DESCRIBE(Taster, ())
};
DESCRIBED(Taster)

TEST_F(AppHostTest, TheBusOutlivesTheServices) {
    auto bus = std::make_shared<EventAggregator>();
    auto taster = std::make_shared<Taster>();
    taster->bus = bus;
    {
        CommonAppHostBuilder builder;
        builder.SetEventAggregator(std::move(bus));
        Ioc::CreateService(builder.ServiceContainer())
            .SetImplementationInstance(std::move(taster))
            .BindTo<Taster>()
            .AsSingleton();
        builder.Build();
    }
    EXPECT_EQ(Take(), "in time");
}

TEST_F(AppHostTest, APauseSavesWhatTheProgramKeeps) {
    TemporaryFolder folder;
    EXPECT_TRUE(AppHost::CreateDefault().BuildAndRunAsync().HasSucceeded());
    Recipe::Instance().hops = 8;
    Engine::Scene::SendPause(true);
    EXPECT_TRUE(std::filesystem::exists(folder.Path() / "Roaming/Recipe.dat"));
    Recipe::Instance().hops = 9;
    Recipe::Instance().Close();
    EXPECT_EQ(Recipe::Instance().hops, 9);
    Recipe().Close(); // keeps nothing
    EXPECT_EQ(Recipe::Instance().hops, 9);
    Recipe::Instance().Close();
    auto storage = ActiveStorage();
    // Whoever has loaded it in another way closes it just so.
    auto source = storage->DataSourceFactory().CreateDefaultDataSource(Engine::TypeOf<Yeast>());
    storage->DataSources().Add(source);
    source->Load();
    source->Model<Yeast>()->grams = 7;
    source->Model<Yeast>()->Close();
    EXPECT_FALSE(source->IsLoaded());
    EXPECT_EQ(Yeast::Instance().grams, 7);
    Yeast::Instance().Close();
    EXPECT_EQ(storage->GetScopeLocation(StorageScope::Cache), Engine::Application::CacheFolder());
    EXPECT_THROW(storage->GetScopeLocation(StorageScope::Undefined), Engine::NotImplementedError);
    EXPECT_EQ(StorageServiceGeneric().GetScopeLocation(StorageScope::Local), folder.Path() / "Local");

    CommonFileSystemStorage files;
    auto note = files.GetRootPath(StorageScope::Local) / "notes/first";
    EXPECT_THROW(files.CreateFile(note), Engine::InputOutputError);
    files.CreateDirectory(note.parent_path());
    *files.CreateFile(note) << "kept";
    std::string read;
    *files.OpenFile(note) >> read;
    EXPECT_EQ(read, "kept");
    EXPECT_THROW(files.MoveFile(note, note), Engine::InputOutputError);
    files.DeleteDirectory(note.parent_path());
    EXPECT_FALSE(files.FileExists(note));

    // The program ends, and somebody still has a last word.
    Recipe::Instance().hops = 10;
    Engine::DestroyNow(Engine::Scene::Find("HalvexAppHost"));
    Recipe::Instance().hops = 11;
    Recipe::Instance().Close();
    EXPECT_TRUE(AppHost::CreateDefault().BuildAndRunAsync().HasSucceeded());
    Recipe::isBitter = true;
    EXPECT_THROW(Recipe::Instance(), std::runtime_error);
    EXPECT_EQ(Recipe::Instance().hops, 11);
    EXPECT_TRUE(Recipe::Instance().Save());
    Recipe::Instance().Close();
}

TEST_F(AppHostTest, ASecondStartKeepsTheSameModels) {
    TemporaryFolder folder;
    auto file = folder.Path() / "Roaming/Yeast.dat";
    for (int grams : {1, 2}) {
        EXPECT_TRUE(AppHost::CreateDefault().BuildAndRunAsync().HasSucceeded());
        Yeast::Instance().grams = grams;
        std::filesystem::remove(file);
        Engine::Scene::SendPause(true);
        EXPECT_TRUE(std::filesystem::exists(file)) << grams;
        Engine::DestroyNow(Engine::Scene::Find("HalvexAppHost"));
    }
}

TEST_F(AppHostTest, ALastWordIsKeptThoughTheServicesHaveEnded) {
    TemporaryFolder folder;
    EXPECT_TRUE(AppHost::CreateDefault().BuildAndRunAsync().HasSucceeded());
    Yeast::Instance().grams = 7;
    AppHost::Instance()->ServiceContainer().Dispose();
    EXPECT_NO_THROW(Yeast::Instance().Close());
    EXPECT_TRUE(std::filesystem::exists(folder.Path() / "Roaming/Yeast.dat"));
}

TEST_F(AppHostTest, WhoHearsOfTheEndMayAskForIt) {
    CommonAppHostBuilder builder;
    auto host = builder.AddAppLifecycleHandler(std::make_shared<Handler>("")).Build();
    AppHost::AttachAppHost(host);
    host->Launch();
    host->AppPause += [&] { host->Quit(); };
    host->AppQuit += [&] { host->Quit(); };
    EXPECT_THROW(host->Quit(), Engine::AggregateError); // the handler's own
    EXPECT_EQ(Take(), "launch resume pause quit ");
}

}
