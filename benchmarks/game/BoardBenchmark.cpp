#include <array>
#include <thread>
#include <utility>

#include "benchmarks/Compare.h"
#include "engine/assets/Resources.h"
#include "engine/assets/Template.h"
#include "engine/core/Json.h"
#include "engine/graphics/Graphics.h"
#include "engine/graphics/Window.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "game/board/Puzzle.h"
#include "game/player/statistics/StatsManager.h"
#include "tests/game/board/SamplePicture.h"
#include "ui/scroll/TorvikScroller.h"

using namespace Engine;
using namespace Game;

namespace {

Ref<Puzzle> MakeBoard(int pieces) {
    auto board = Instantiate(*Resources::Load<SceneObject>("Prefabs/Board"))->GetComponent<Puzzle>();
    board->SetMesh(MakeSamplePicture(pieces, 5));
    board->Postprocess({800, 800});
    board->ApplyProgress(std::make_shared<std::vector<float>>(board->GetPolygonsData().size()));
    return board;
}

// Only one of the two is there.
template <class T> void Show(const std::array<Ref<T>, 2>& two, int shown) {
    for (int i : {0, 1}) two[i]->Owner().SetActive(i == shown);
    Scene::Step(1 / 60.0f);
}

std::array<Ref<Puzzle>, 2> boards;

// The game's singletons live as long as its scene, which is therefore loaded once.
void Prepare() {
    for (auto& board : boards)
        if (board) DestroyNow(&board->Owner());
    // The drawing itself is the graphics device's, and takes long where the processor plays it.
    Graphics::SetDrawsFrames(false);
    static bool isLoaded = false;
    if (std::exchange(isLoaded, true)) return;
    Scene::Clear();
    Window::Open({.isOffscreen = true, .screenSize = {1080, 1920}});
    Template::LoadScene("Scenes/Stage"); // the board lies on its paper, as in the game
    DestroyNow(Scene::Find("LoaderScreen"));
    StatsManager::Instance()->GameStats().IsPolygonPlaceTutorialCompleted = true;
}

const Comparison still(
    "frames with a still board of 5,000 pieces against one of 100, without the drawing", 1.25,
    [] {
        Prepare();
        boards = {MakeBoard(5000), MakeBoard(100)};
    },
    [] {
        Show(boards, 0);
        for (int i = 0; i < 100000; i++) Scene::Step(1 / 60.0f);
    },
    [] {
        Show(boards, 1);
        for (int i = 0; i < 100000; i++) Scene::Step(1 / 60.0f);
    });

Ref<Mesh> picture;
const Comparison setUp(
    "setting up 3,000 pieces in 5 layers against three frames of 1/60 s", 1,
    [] {
        Prepare();
        picture = MakeSamplePicture(3000, 5);
        boards[0] = Instantiate(*Resources::Load<SceneObject>("Prefabs/Board"))->GetComponent<Puzzle>();
    },
    [] {
        boards[0]->SetMesh(picture);
        boards[0]->Postprocess({800, 800});
    },
    [] { std::this_thread::sleep_for(std::chrono::milliseconds(50)); });

struct List : ITorvikScrollerDelegate {
    explicit List(int count) : count(count) {}
    int GetNumberOfCells(TorvikScroller&) override { return count; }
    float GetCellViewSize(TorvikScroller&, int) override { return 100; }
    Ref<TorvikScrollerCellView> GetCellView(TorvikScroller& scroller, int, int) override {
        return scroller.GetCellView(cell);
    }
    Ref<SceneObject> cell;
    int count;
};
List lists[]{List(100000), List(20)};
std::array<Ref<TorvikScroller>, 2> scrollers;

void Scroll(int list) {
    Show(scrollers, list);
    for (int i = 0; i < 40; i++) {
        scrollers[list]->SetScrollPosition(25.0f * static_cast<float>(i % 20));
        Scene::Step(1 / 60.0f);
    }
}
const Comparison scrolling(
    "scrolling a list of 100,000 entries against one of 20, without the drawing", 1.25,
    [] {
        Prepare();
        auto canvas = SceneObject::Create("canvas");
        canvas->AddComponent<RectTransform>();
        canvas->AddComponent<Canvas>();
        auto cell = CreateTemplate("Cell");
        cell->AddComponent<RectTransform>();
        cell->AddComponent<Image>();
        cell->AddComponent<TorvikScrollerCellView>();
        for (int i : {0, 1}) {
            auto view = SceneObject::Create("view", canvas);
            view->AddComponent<RectTransform>()->SetSizeDelta({300, 1000});
            view->AddComponent<ScrollRect>();
            scrollers[i] = view->AddComponent<TorvikScroller>();
            lists[i].cell = cell;
            scrollers[i]->SetDelegate(&lists[i]);
            Scene::Step(1 / 60.0f);
        }
    },
    [] { Scroll(0); }, [] { Scroll(1); });

}
