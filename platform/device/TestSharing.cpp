/*
 * A hand-operated test screen for ZkSharingManager, drawn anew on each debug GUI pass. Its buttons
 * call the manager directly. Results that come back at once go straight into the on-screen log,
 * while the end of a share arrives later through the two events subscribed in OnEnable. Log and
 * OnDebugGui share the text and its line count, from which the scroll height is worked out.
 */
#include "platform/device/TestSharing.h"

#include "engine/core/Log.h"
#include "engine/device/Application.h"
#include "engine/ui/DebugGui.h"
#include "platform/device/ZkSharingManager.h"

namespace Modules::General {

DESCRIBED(TestSharing)

static constexpr const char* ViberScheme = "viber://forward?text=";
static constexpr const char* TelegramScheme = "tg://msg?text=";
static constexpr const char* TestLink = "https://example.com/store/picture-puzzle";

void TestSharing::OnEnable() {
    Listen(ZkSharingManager::OnShareComplete, &TestSharing::OnShareComplete);
    Listen(ZkSharingManager::OnShareDismiss, &TestSharing::OnShareDismiss);
}

// Counts one line per call, whatever the text holds. OnDebugGui sizes the scroll area from this
// count, so a text with line breaks of its own would need more room than it gets.
void TestSharing::Log(const std::string& line) {
    Engine::Log::Information(line);
    log += line + "\n";
    lines++;
}

void TestSharing::OnDebugGui() {
    Engine::Vector2 screen = Engine::Application::ScreenSize();
    Engine::DebugGui::Style style{.fontSize = static_cast<int>(screen.y * 0.035f)};
    float y = screen.y * 0.05f;
    // Places the button at the current y and then moves y down, so the order of the calls is the
    // layout. On a screen 1000 high the first button starts at 50, is 60 high, and the next starts
    // at 130.
    auto button = [&](const std::string& text) {
        Engine::Rect area{screen.x * 0.1f, y, screen.x * 0.8f, screen.y * 0.06f};
        y += screen.y * 0.08f;
        return Engine::DebugGui::Button(area, text, style);
    };

    if (button("Initialize")) {
        ZkSharingManager::Initialize();
        Log("Initialized");
    }
    for (const char* scheme : {ViberScheme, TelegramScheme})
        if (button(scheme))
            Log(std::string(scheme) + " available: " + (ZkSharingManager::AvaliableService(scheme) ? "True" : "False"));
    if (button("Share")) ZkSharingManager::ShareAll("Test", TestLink);
    if (button("Log")) isLogShown = !isLogShown;
    // Leaves before BeginScroll, so that BeginScroll and EndScroll stay paired.
    if (!isLogShown) return;
    style.color = Engine::Color{0, 1, 0, 1};
    // One row more than there are lines keeps the height above zero for an empty log. With 10
    // lines on a screen 1000 high this gives 11 * 45 = 495.
    float height = static_cast<float>(lines + 1) * screen.y * 0.045f;
    Engine::DebugGui::BeginScroll({screen.x * 0.1f, y, screen.x * 0.8f, screen.y - y}, height, scrolled);
    Engine::DebugGui::Label({screen.x * 0.1f, y, screen.x * 0.8f, height}, log, style);
    Engine::DebugGui::EndScroll();
}

}
