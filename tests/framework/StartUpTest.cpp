#include <csignal>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/assets/Resources.h"
#include "engine/device/Files.h"
#include "engine/device/Reachability.h"
#include "engine/scene/Scene.h"
#include "framework/general/scheduling/Scheduler.h"
#include "framework/general/start/Services.h"
#include "framework/general/storage/DataStateService.h"
#include "tests/engine/device/TemporaryFolder.h"

using namespace Modules::General;
using Engine::DateTime;

// A small application that starts as the game does.
namespace Harbour {

constexpr const char* Configuration = R"({ "$type": "InitializationQueueConfiguration", "serviceBindings": [
    { "className": "Harbour.Lighthouse, Tests" },
    { "className": "Modules.General.RemoteAvailabilityService, General" },
    { "className": "Modules.Halvex.GeoService, Container" },
    { "className": "Modules.General.StatisticsManager, General" },
    { "className": "Modules.General.Scheduler, General" },
    { "className": "Modules.General.SystemPopupService, Device" },
    { "className": "Modules.General.DataStateService, General" },
    { "className": "Modules.General.CheckServerTimeService, Device" }
] })";

struct ILighthouse {
    virtual ~ILighthouse() = default;
    virtual bool IsLit() const = 0;
};

// Takes a few frames to start.
struct Lighthouse : ILighthouse, IInitializableService {
    bool isLit = false;
    bool IsLit() const override { return isLit; }
    void InitializeService(IServiceContainer&, std::function<void()> onComplete, ErrorCallback) override {
        Scheduler::Instance()->CallMethodWithDelay(
            this,
            [this, onComplete] {
                isLit = true;
                onComplete();
            },
            0.1f);
    }
    DESCRIBE(Lighthouse, (ILighthouse, IInitializableService))
    static void DescribeAttributes(Engine::Type& type) {
        type.AddAttribute(InitQueueServiceAttribute(-20, &Engine::TypeOf<ILighthouse>));
    }
};
DESCRIBED(Lighthouse)

// What happened during the start, in frames as long as a phone's.
std::string Start() {
    std::string story;
    bool isOver = false;
    auto& queue = InitializationQueue::Instance();
    queue.OnServicePreInit += [&](const ServiceObject& service) { story += service.GetType().Name() + " "; };
    queue.OnServicePostInit += [&] { story += "ready, "; };
    queue.SetOnError([&](const ServiceObject&, InitializationStatus status) { story += ToText(status) + " "; });
    queue.SetOnComplete([&] { isOver = true; });

    auto began = std::chrono::steady_clock::now();
    auto elapsed = [&] { return std::chrono::steady_clock::now() - began; };
    queue.Apply(*InitializationQueueConfiguration::Instance());
    while (!isOver && elapsed() < std::chrono::seconds(8)) {
        Engine::Scene::Step(1 / 60.0f);
        std::this_thread::sleep_for(std::chrono::milliseconds(16));
    }
    return story + (elapsed() < std::chrono::seconds(1) ? "in time" : "too late");
}

TEST(StartUpTest, StartsOfflineWithinASecondAndKeepsItsValuesWhenItIsKilled) {
    TemporaryFolder folder;
    std::filesystem::create_directory(folder.Path() / "Resources");
    Engine::Files::WriteSafely(folder.Path() / "Resources/InitializationQueueConfiguration.json", Configuration);
    Engine::Application::SetAssetsFolder(folder.Path());
    Engine::Reachability::Pretend(Engine::NetworkKind::None);
    setenv("FACETS_GEO_ENDPOINT", "https://geo.invalid", 1);
    setenv("FACETS_SERVER_API", "https://time.invalid", 1);
    const DateTime moment(2026, 12, 24, 10, 30, 0, 0, Engine::DateTimeKind::Utc);

    int pipes[2];
    ASSERT_EQ(pipe(pipes), 0);
    pid_t first = fork();
    if (first == 0) {
        std::string story = Start();
        Services::GetRequiredService<IDataStateService>()->Set("harbour.ships", 3, true);
        CustomPreferences::SetDateTime("opened", moment);
        CustomPreferences::SetDouble("depth", 0.1, true);
        story += Services::GetRequiredService<ILighthouse>()->IsLit() ? "\n" : ", but dark\n";
        if (write(pipes[1], story.data(), story.size()) < 0) _exit(1);
        for (;;) pause();
    }
    close(pipes[1]);
    std::string story;
    for (char letter; read(pipes[0], &letter, 1) == 1 && letter != '\n';) story += letter;
    kill(first, SIGKILL);
    waitpid(first, nullptr, 0);
    close(pipes[0]);
    EXPECT_EQ(story,
        "CheckServerTimeService ready, DataStateService ready, SystemPopupService ready, Scheduler ready, Lighthouse "
        "ready, "
        "StatisticsManager ready, GeoService Warning ready, RemoteAvailabilityService ready, in time");

    EXPECT_EQ(Start(), story);
    EXPECT_EQ(Services::GetRequiredService<IDataStateService>()->Get("harbour.ships", 0), 3);
    EXPECT_EQ(CustomPreferences::GetDateTime("opened"), moment);
    EXPECT_EQ(CustomPreferences::GetDouble("depth"), 0.1);
}

}
