#include <map>

#include "game/gallery/screen/PreviewArtwork.h"
#include "tests/game/GameTest.h"
#include "ui/screens/GuiPopupManager.h"

using namespace Game;
using namespace Engine;

namespace {

// Touches every screen and popup all over, in windows of six shapes: what is seen answers over its whole shape, and
// what isn't seen takes no touch from anything else.
struct TouchMapTest : GameTest {
    struct Part {
        Ref<SceneObject> object;
        Rect area; // on the screen
    };

    // A rectangle of the world, as far as it lies on the screen and within a mask.
    static std::optional<Rect> OnScreen(Vector2 low, Vector2 high, const std::optional<Rect>& clip = {}) {
        Vector2 half = Application::ScreenSize() * 0.5f;
        low = glm::max(low, clip ? glm::max(-half, {clip->x, clip->y}) : -half);
        high = glm::min(high, clip ? glm::min(half, {clip->XMax(), clip->YMax()}) : half);
        if (low.x + 2 > high.x || low.y + 2 > high.y) return {};
        return Rect{low.x + half.x, low.y + half.y, high.x - low.x, high.y - low.y};
    }

    void Look() {
        seen.clear();
        touchable.clear();
        Canvas::UpdateAll();
        for (Canvas* canvas : Canvas::All()) {
            if (!canvas->IsOnItsOwn()) continue;
            for (const auto& element : canvas->Elements()) {
                auto corners = RectOf(*element.graphic).WorldCorners();
                auto area = OnScreen(glm::min(Vector2(corners[0]), Vector2(corners[2])),
                    glm::max(Vector2(corners[0]), Vector2(corners[2])), element.clip);
                if (!area) continue;
                Part part{&element.graphic->Owner(), *area};
                if (element.alpha * element.graphic->Alpha() > 0.05f) seen.push_back(part);
                if (element.graphic->TakesTouches()) touchable.push_back(part);
            }
        }
        for (const auto& renderer : Scene::FindAll<Renderer>()) {
            if (!renderer->IsEnabled() || renderer.As<Canvas>()) continue;
            Bounds bounds = renderer->WorldBounds();
            if (auto area = OnScreen(bounds.min, bounds.max)) seen.push_back({&renderer->Owner(), *area});
        }
    }

    static bool Belongs(const SceneObject& object, const SceneObject& owner) {
        return &object == &owner || object.IsBelow(owner);
    }
    bool IsSeen(const SceneObject& object, Vector2 place, float margin) const {
        return std::any_of(seen.begin(), seen.end(), [&](const Part& part) {
            Rect area{part.area.x - margin, part.area.y - margin, part.area.width + 2 * margin,
                part.area.height + 2 * margin};
            return area.Contains(place) && Belongs(*part.object, object);
        });
    }

    static Ref<SceneObject> HandlerOf(Ref<SceneObject> touched) {
        Ref<SceneObject> nearest;
        for (const auto& handler : {FindHandler<IPressHandler>(touched), FindHandler<IClickHandler>(touched),
                 FindHandler<IDragHandler>(touched), FindHandler<IWheelHandler>(touched)})
            if (handler && (!nearest || handler->IsBelow(*nearest))) nearest = handler;
        return nearest;
    }

    // Who would feel a touch if this one didn't.
    static Ref<SceneObject> NextHandler(const SceneObject& handler, Vector2 place) {
        std::vector<Ref<Graphic>> aside;
        Ref<SceneObject> next;
        while ((next = Pointers::ObjectAt(place)) && Belongs(*next, handler)) {
            aside.push_back(next->GetComponent<Graphic>());
            aside.back()->SetTakesTouches(false);
        }
        for (const auto& graphic : aside) graphic->SetTakesTouches(true);
        return HandlerOf(next);
    }

    void Check(const std::string& state) {
        constexpr float NearEnough = 90; // a finger that misses something by less means it all the same
        Look();
        auto popup = GuiPopupManager::Instance()->ActivePopup();
        std::map<std::string, Vector2> faults; // and the first place where each was met
        auto touch = [&](const Part& part, Vector2 place) {
            auto touched = Pointers::ObjectAt(place), handler = HandlerOf(touched);
            if (handler && !IsSeen(*handler, place, NearEnough))
                if (auto next = NextHandler(*handler, place); next && !handler->IsBelow(*next))
                    faults.emplace(handler->Path() + " isn't seen and takes touches from " + next->Path(), place);
            auto button = part.object->GetComponentAbove<Button>();
            if (!button || !button->CanInteract() || !IsSeen(*part.object, place, 0)) return;
            if (popup && !button->Owner().IsBelow(popup->Owner())) return;
            if (!touched || (!Belongs(*touched, button->Owner()) && !IsSeen(*touched, place, 0)))
                faults.emplace(
                    button->Owner().Path() + " lies below " + (touched ? touched->Path() : "nothing"), place);
        };
        for (const auto* parts : {&seen, &touchable})
            for (const Part& part : *parts)
                for (float x : {0.03f, 0.25f, 0.5f, 0.75f, 0.97f})
                    for (float y : {0.03f, 0.25f, 0.5f, 0.75f, 0.97f})
                        touch(part, {part.area.x + part.area.width * x, part.area.y + part.area.height * y});
        for (const auto& [fault, place] : faults)
            ADD_FAILURE() << state << ", " << place.x << " " << place.y << ": " << fault;
    }

    void CheckShapes(const std::string& state) {
        for (Vector2 size :
            {Vector2(1080, 2592), {1440, 1920}, {1920, 1920}, {3072, 1920}, {4800, 1920}, {2960, 1400}, {1080, 1920}}) {
            Application::SetScreenSize(size);
            Step(30);
            std::string where = state + "-" + std::to_string(int(size.x)) + "x" + std::to_string(int(size.y));
            Shoot(where);
            Check(where);
        }
    }

    std::vector<Part> seen, touchable;
};

TEST_F(TouchMapTest, ThePlayScreen) {
    Play("Fox");
    Step(60);
    CheckShapes("play");
    Tap(Vector2(540, 1000));
    Step(60);
    ASSERT_GT(Board().GetTransform().LocalScale().x, 1.1f);
    CheckShapes("zoomed");
    Tap("Unzoom");
    Step(60);
    ASSERT_LT(Board().GetTransform().LocalScale().x, 1.1f);
    CheckShapes("zoomed-back");
    Tap("Layers");
    Step(40);
    Check("open-strip");
}

TEST_F(TouchMapTest, TheGalleryAndSettings) {
    GuiScreenManager::Instance()->DestroyLoaderScreen();
    Step(40);
    GuiScreenManager::Instance()->Show(GuiScreenType::Gallery);
    Step(60);
    for (const char* page : {"Categories", "Daily", "News", "MyWorks"}) {
        Tap("Main/Screens/Gallery/Footer/" + std::string(page));
        Step(60);
        CheckShapes(page);
    }
    GuiScreenManager::Instance()->Show(GuiScreenType::Settings);
    Step(60);
    CheckShapes("settings");
}

TEST_F(TouchMapTest, TheResult) {
    PlaySample({0, 0, 0});
    Step(600);
    CheckShapes("result");
}

TEST_F(TouchMapTest, EveryPopup) {
    GuiScreenManager::Instance()->DestroyLoaderScreen();
    Step(40);
    GuiScreenManager::Instance()->Show(GuiScreenType::Gallery);
    Step(60);
    auto popups = GuiPopupManager::Instance();
    for (const auto& [name, number] : TypeOf<GuiPopupType>().Values()) {
        auto type = static_cast<GuiPopupType>(number);
        if (type == GuiPopupType::None || type == GuiPopupType::PreviewArtwork) continue;
        popups->ShowNow(type);
        Step(60);
        CheckShapes(name);
        popups->Hide();
        Step(40);
    }
    MakeSample({0, 0, 0});
    PreviewArtwork::Show(std::make_shared<GameplayData>(GameplayData{sample, sampleRecord}));
    Step(60);
    CheckShapes("PreviewArtwork");
    Tap("Main/Popups/PreviewArtwork/Card/Restart");
    Step(60);
    CheckShapes("PreviewArtwork-question");
}

}
