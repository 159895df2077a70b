#include "platform/device/notifications/DemoNotificationController.h"

#include "engine/device/Application.h"
#include "engine/ui/DebugGui.h"
#include "platform/device/notifications/NotificationManager.h"

namespace Modules::Notification {

DESCRIBED(DemoNotificationController)

void DemoNotificationController::OnStart() { NotificationManager::Instance().Initialize(); }

void DemoNotificationController::OnDebugGui() {
    Engine::Vector2 screen = Engine::Application::ScreenSize();
    float y = screen.y * 0.1f;
    auto button = [&](const char* text) {
        Engine::Rect area{screen.x * 0.1f, y, screen.x * 0.8f, screen.y * 0.06f};
        y += screen.y * 0.08f;
        return Engine::DebugGui::Button(area, text, {.fontSize = static_cast<int>(screen.y * 0.035f)});
    };
    auto send = [](const char* identifier, double minutes, int days) {
        NotificationManager::Instance().RegisterLocalNotification(
            {identifier, "Test notification text", DateTime::Now() + Engine::TimeSpan::FromMinutes(minutes), days, ""});
    };
    if (button("In a minute")) send("testId0", 1, 1);
    if (button("In an hour")) send("testId1", 60, 1);
    if (button("Every day for a week")) send("testId2", 1, 7);
    if (button("Clear all")) NotificationManager::Instance().ClearAllNotifications();
}

}
