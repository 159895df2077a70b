/*
 * Draws one button for each named value of VibrationType except None and plays that type when its
 * button is pressed. The list comes from the enumeration's own description, so a new type appears
 * here without a change.
 */
#include "platform/device/TestVibration.h"

#include "engine/device/Application.h"
#include "engine/ui/DebugGui.h"
#include "platform/device/ZkVibrationManager.h"

namespace Modules::General {

DESCRIBED(TestVibration)

void TestVibration::OnDebugGui() {
    Engine::Vector2 screen = Engine::Application::ScreenSize();
    Engine::DebugGui::Style style{.fontSize = static_cast<int>(screen.y * 0.035f)};
    float y = screen.y * 0.03f;
    for (const auto& [name, value] : Engine::TypeOf<VibrationType>().Values()) {
        auto type = static_cast<VibrationType>(value);
        // Skipped before y moves on, so None leaves no gap. The other 14 types end at 0.03 + 14 *
        // 0.06 = 0.87 of the screen's height.
        if (type == VibrationType::None) continue;
        if (Engine::DebugGui::Button({screen.x * 0.1f, y, screen.x * 0.8f, screen.y * 0.05f}, "- " + name, style))
            ZkVibrationManager::PlayVibration(type);
        y += screen.y * 0.06f;
    }
}

}
