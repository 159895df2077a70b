#include "game/spare/Scalers.h"

#include "engine/device/Application.h"

namespace Game {

using Engine::Vector2;

DESCRIBED(BoxScaler)
DESCRIBED(BoxCollider2dScaler)
DESCRIBED(BehaviourWrapper)

void BoxScaler::OnAwake() {
    if (!Box || !rect) return;
    OnRectChanged();
    Box->SetLocalPosition({0, 0, Box->LocalPosition().z});
}

void BoxScaler::OnRectChanged() {
    if (Box && rect) Box->SetLocalScale({rect->Size(), Depth});
}

void BoxCollider2dScaler::OnRectChanged() {
    if (!rect || !boxCollider) return;
    Engine::Rect area = rect->GetRect();
    boxCollider->Cover({area.x + left, area.y + bottom, area.width - left - right, area.height - bottom - top});
}

bool DisplayNotch::IsExist() { return Engine::Application::SafeArea().height < Engine::Application::ScreenSize().y; }

static Vector2 FirstSize() {
    static const Vector2 size = Engine::Application::ScreenSize();
    return size;
}
int ScreenSizeHelper::Width() { return static_cast<int>(FirstSize().x); }
int ScreenSizeHelper::Height() { return static_cast<int>(FirstSize().y); }

}
