// A hand that slips, trembles and takes its time, while another finger rests somewhere, means what a steady one means.
// UNSTEADY_ROUNDS=100 tries each gesture more often.
#include <random>

#include "game/gallery/announcer/CircularScrollHorizontal.h"
#include "game/gallery/cells/PreviewButtonNew.h"
#include "game/gallery/scroll/DynamicScroll.h"
#include "game/play/pieces/GameplayInputDefault.h"
#include "tests/game/GameTest.h"
#include "ui/controls/Buttons.h"

using namespace Game;
using namespace Engine;

namespace {

struct UnsteadyHandTest : GameTest {
    using Place = std::function<Vector2()>;
    struct Gesture {
        const char* name;
        Place from;
        std::function<Vector2(int finger)> to; // none for a press
        std::string expected;
        bool isTakenBack = false;
    };
    struct Hand {
        int finger = Input::MouseFinger;
        bool isOtherResting = false;
        float seconds = 0.3f, tremor = 0;
        Vector2 slip{0};
        bool comesBack = false;
    };

    static Place At(const std::string& path) {
        return [=] {
            return ScreenOf(RectOf(*Scene::Find(path)).ToWorld({RectOf(*Scene::Find(path)).GetRect().Center(), 0}));
        };
    }

    float Between(float low, float high) { return std::uniform_real_distribution(low, high)(random); }
    bool Sometimes() { return Between(0, 1) < 0.5f; }
    Hand SomeHand() {
        float angle = Between(0, 2 * Pi), way = Between(0, 0.03f) * Application::ScreenSize().x;
        return {.finger = Sometimes() ? Input::MouseFinger : Input::FirstFinger,
            .isOtherResting = Sometimes(),
            .seconds = Between(0.06f, 1),
            .tremor = Between(0, 5),
            .slip = {way * std::cos(angle), way * std::sin(angle)},
            .comesBack = Sometimes()};
    }

    void Do(const Gesture& gesture, const Hand& hand) {
        constexpr int thumb = Input::FirstFinger + 1;
        if (hand.isOtherResting) {
            Input::Press(thumb, {Between(0, Application::ScreenSize().x), Between(0, Application::ScreenSize().y)});
            Wait(1.5f);
        }
        Vector2 from = gesture.from(), way = gesture.to ? gesture.to(hand.finger) - from : Vector2(0), place = from;
        Input::Press(hand.finger, from);
        int frames = static_cast<int>(hand.seconds * 60);
        for (int i = 1; i <= frames; i++) {
            Step();
            float part = float(i) / float(frames), done = gesture.isTakenBack ? std::sin(part * Pi) : part;
            Vector2 tremor(Between(-hand.tremor, hand.tremor), Between(-hand.tremor, hand.tremor));
            // Whoever goes somewhere ends there.
            place =
                from + way * done + tremor + hand.slip * (hand.comesBack || gesture.to ? std::sin(part * Pi) : part);
            Input::Move(hand.finger, place);
        }
        Step(gesture.to ? 6 : 1);
        Input::Release(hand.finger, place);
        Wait(0.8f);
        if (hand.isOtherResting) Input::Release(thumb, {0, 0});
        Wait(0.2f);
    }

    void Try(const std::vector<Gesture>& gestures, const std::function<void()>& begin,
        const std::function<std::string()>& seen) {
        const char* wanted = std::getenv("UNSTEADY_ROUNDS");
        const int rounds = wanted ? std::atoi(wanted) : 6;
        for (const Gesture& gesture : gestures)
            for (int round = 0; round <= rounds; round++) {
                float width = widths[round % widths.size()];
                Application::SetScreenSize({width, 1920});
                begin();
                Hand hand = round == 0 ? Hand() : SomeHand();
                Do(gesture, hand);
                EXPECT_EQ(seen(), gesture.expected)
                    << gesture.name << ", round " << round << " in a window " << width << " wide, finger "
                    << hand.finger << (hand.isOtherResting ? " beside a resting one, " : ", ") << hand.seconds
                    << " s, slips by " << hand.slip.x << " " << hand.slip.y << (hand.comesBack ? " and comes back" : "")
                    << ", trembles by " << hand.tremor;
            }
    }

    std::vector<float> widths{1080, 1440, 2000, 3413};
    std::mt19937 random{7};
};

}

TEST_F(UnsteadyHandTest, InTheGallery) {
    GuiScreenManager::Instance()->DestroyLoaderScreen();
    auto gallery = GalleryManager::Instance();
    auto begin = [&] {
        GuiScreenManager::Instance()->Hide();
        Wait(0.5f);
        gallery->LastGameInfo.reset();
        gallery->LastGameDescription = nullptr;
        gallery->GalleryStateInfos.clear();
        GuiScreenManager::Instance()->Show(GuiScreenType::Gallery);
        Wait(1);
    };
    const std::string page = "Main/Screens/Gallery/Categories/Frame/";
    auto grid = [=] { return Scene::Find(page + "First")->GetComponent<DynamicScroll>(); };
    auto seen = [&]() -> std::string {
        if (IsShown(GuiScreenType::Settings)) return "settings";
        if (!IsShown(GuiScreenType::Gallery)) return "a picture";
        if (gallery->LastGameInfo->galleryType != GalleryType::Category) return "another page";
        return gallery->LastGameDescription->localizedTagName + (grid()->Offset() > 150 ? ", pulled up" : "");
    };
    auto card = [&] {
        return ScreenOf(grid()->Owner().GetComponentsBelow<PreviewButtonNew>()[1]->GetTransform().Position());
    };
    auto fromCard = [&](Vector2 shares) { return [=](int) { return card() + shares * Application::ScreenSize(); }; };
    const std::string tags = page + "BelowHeader/Tags/";
    Try({{"a card", card, {}, "a picture"}, {"a tab", At(tags + "Strip/Content/Garden"), {}, "Garden"},
            {"a button", At(tags + "Settings"), {}, "settings"},
            {"a page's button", At("Main/Screens/Gallery/Footer/Daily"), {}, "another page"},
            {"a list pulled up", card, fromCard({0, 0.3f}), "All, pulled up"},
            {"a list pulled up and back", card, fromCard({0, 0.1f}), "All", true},
            {"a page turned", card, fromCard({-0.25f, 0}), "Animals"},
            {"a page turned and taken back", card, fromCard({-0.25f, 0}), "All", true}},
        begin, seen);

    auto banner = [] { return Scene::FindAll<CircularScrollHorizontal>().front(); };
    auto middle = [&] { return ScreenOf(banner()->GetTransform().Position()); };
    auto beside = [&](int) { return middle() - Vector2(Application::ScreenSize().x * 0.25f, 0); };
    int before = 0;
    Try(
        {{"a banner turned", middle, beside, "the next one"},
            {"a banner turned and taken back", middle, beside, "the same", true}},
        [&] {
            begin();
            before = banner()->CurrentElement();
        },
        [&]() -> std::string { return banner()->CurrentElement() == before ? "the same" : "the next one"; });
}

TEST_F(UnsteadyHandTest, InTheSettings) {
    GuiScreenManager::Instance()->DestroyLoaderScreen();
    GuiScreenManager::Instance()->Show(GuiScreenType::Settings);
    Wait(1);
    auto sound = Scene::Find("Main/Screens/Settings/Cards/Switches/Sound")->GetComponent<TriggerScaleButton>();
    bool wasOn = false;
    Try(
        {{"a switch", At("Main/Screens/Settings/Cards/Switches/Sound"), {}, "switched"}},
        [&] { wasOn = sound->IsOn(); }, [&] { return sound->IsOn() == wasOn ? "as it was" : "switched"; });
}

TEST_F(UnsteadyHandTest, InAPicture) {
    auto begin = [&] {
        GuiScreenManager::Instance()->Hide();
        Wait(0.5f);
        PlaySample({6, 6, 6});
        Wait(1);
    };
    auto seen = []() -> std::string {
        auto& level = Level::Current();
        return "layer " + std::to_string(level.PlayedLayer() + 1) + ", " + std::to_string(level.OpenPieces().size()) +
            " pieces" + (GameController::Instance()->GestureTarget().Scale() > 1.2f ? ", zoomed" : "");
    };
    auto board = [] { return ScreenOf(Board().GetTransform().Position()); };
    auto beside = [] { return Vector2(Application::ScreenSize().x * 0.05f, 1200); };
    auto number = [] {
        return ScreenOf(Scene::Find("Main/Screens/Gameplay/Layers")->GetTransform().Position()) + Vector2(120, 0);
    };
    auto piece = [] { return ScreenOf(Screen().PolygonsScrollView().CurrentItemPosition()); };
    auto itsPlace = [](int finger) {
        return ScreenOf(Board().GetWorldIncenter(Screen().PolygonsScrollView().SelectedPolygon()->PolygonId()) -
            Vector2(0, GameplayInputDefault::HeightAbove(finger)));
    };
    Try({{"a layer's number", number, {}, "layer 2, 18 pieces"}, {"the board", board, {}, "layer 1, 18 pieces, zoomed"},
            {"a piece taken to its place", piece, itsPlace, "layer 1, 17 pieces"}},
        begin, seen);
    widths = {1600, 2000, 3413}; // which leave some ground there
    Try({{"the ground beside the picture", beside, {}, "layer 1, 18 pieces"}}, begin, seen);
}
