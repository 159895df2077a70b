#include "platform/device/DeveloperScreens.h"

#include "engine/core/Log.h"
#include "engine/device/Application.h"
#include "engine/ui/DebugGui.h"
#include "platform/device/ZkSharingManager.h"
#include "platform/device/ZkVibrationManager.h"
#include "platform/device/notifications/NotificationManager.h"

namespace Modules::General {

DESCRIBED(TestSharing)
DESCRIBED(TestVibration)

static constexpr const char* ViberScheme = "viber://forward?text=";
static constexpr const char* TelegramScheme = "tg://msg?text=";
static constexpr const char* TestLink = "https://example.com/store/picture-puzzle";

void TestSharing::OnEnable() {
    Listen(ZkSharingManager::OnShareComplete, &TestSharing::OnShareComplete);
    Listen(ZkSharingManager::OnShareDismiss, &TestSharing::OnShareDismiss);
}

void TestSharing::Log(const std::string& line) {
    Engine::Log::Information(line);
    log += line + "\n";
    lines++;
}

void TestSharing::OnDebugGui() {
    Engine::DebugGui::Column column{0.05f, 0.06f, 0.08f};
    if (column.Button("Initialize")) {
        ZkSharingManager::Initialize();
        Log("Initialized");
    }
    for (const char* scheme : {ViberScheme, TelegramScheme})
        if (column.Button(scheme))
            Log(std::string(scheme) + " available: " + (ZkSharingManager::AvaliableService(scheme) ? "True" : "False"));
    if (column.Button("Share")) ZkSharingManager::ShareAll("Test", TestLink);
    if (column.Button("Log")) isLogShown = !isLogShown;
    if (!isLogShown) return;
    Engine::Vector2 screen = Engine::Application::ScreenSize();
    float y = screen.y * column.top, height = static_cast<float>(lines + 1) * screen.y * 0.045f;
    Engine::DebugGui::BeginScroll({screen.x * 0.1f, y, screen.x * 0.8f, screen.y - y}, height, scrolled);
    Engine::DebugGui::Label(
        {screen.x * 0.1f, y, screen.x * 0.8f, height}, log, {static_cast<int>(screen.y * 0.035f), {0, 1, 0, 1}});
    Engine::DebugGui::EndScroll();
}

void TestVibration::OnDebugGui() {
    Engine::DebugGui::Column column{0.03f, 0.05f, 0.06f};
    for (const auto& [name, value] : Engine::TypeOf<VibrationType>().Values()) {
        auto type = static_cast<VibrationType>(value);
        if (type != VibrationType::None && column.Button("- " + name)) ZkVibrationManager::PlayVibration(type);
    }
}

}

namespace Modules::Notification {

DESCRIBED(DemoNotificationController)

void DemoNotificationController::OnStart() { NotificationManager::Instance().Initialize(); }

void DemoNotificationController::OnDebugGui() {
    Engine::DebugGui::Column column{0.1f, 0.06f, 0.08f};
    auto send = [](const char* identifier, double minutes, int days) {
        NotificationManager::Instance().RegisterLocalNotification(
            {identifier, "Test notification text", DateTime::Now() + Engine::TimeSpan::FromMinutes(minutes), days, ""});
    };
    if (column.Button("In a minute")) send("testId0", 1, 1);
    if (column.Button("In an hour")) send("testId1", 60, 1);
    if (column.Button("Every day for a week")) send("testId2", 1, 7);
    if (column.Button("Clear all")) NotificationManager::Instance().ClearAllNotifications();
}

}
