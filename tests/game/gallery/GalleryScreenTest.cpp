#include "game/gallery/screen/VelloraGalleryScreen.h"

#include "game/gallery/cells/GalleryScrollCellView.h"
#include "tests/game/play/Level.h"
#include "ui/screens/GuiPopupManager.h"

using namespace Game;
using namespace Engine;

namespace {

struct GalleryScreenTest : LevelTest {
    GalleryScreenTest() {
        DateTime::SetClock([] { return DateTime(2026, 12, 24, 10, 0, 0, 0, DateTimeKind::Utc); });
        GuiScreenManager::Instance()->DestroyLoaderScreen();
        Step(40);
        GuiScreenManager::Instance()->Show(GuiScreenType::Gallery);
        Step(30);
    }
    ~GalleryScreenTest() override { DateTime::SetClock({}); }

    void Tap(const std::string& name) {
        auto found = Scene::Find("Main/Screens/Gallery/" + name);
        if (!found) found = Scene::Find(name);
        ASSERT_TRUE(found) << name;
        auto corners = dynamic_cast<RectTransform&>(found->GetTransform()).WorldCorners();
        Vector2 place = ScreenOf((corners[0] + corners[2]) * 0.5f);
        Input::Press(0, place);
        Step(4);
        Input::Release(0, place);
        Step(1);
    }
    static void Drag(Vector2 from, Vector2 to, int frames) {
        Input::Press(0, from);
        Step();
        for (int i = 1; i <= frames; i++) Input::Move(0, from + (to - from) * (float(i) / frames)), Step();
        Input::Release(0, to);
        Step();
    }
};

}

TEST_F(GalleryScreenTest, Shows) {
    Shoot("gallery");
    Drag({540, 900}, {540, 1400}, 20);
    Step(60);
    Shoot("gallery-scrolled");
    Tap("Footer/Daily");
    Step(10);
    Shoot("gallery-sliding");
    Step(60);
    Shoot("gallery-daily");
}
