#include "game/spare/LevelControls.h"

#include <algorithm>

#include "game/play/GameController.h"
#include "game/play/Gameplay.h"
#include "game/spare/BoardQueries.h"
#include "game/spare/HistoryReplay.h"
#include "ui/screens/GuiScreenManager.h"

namespace Game::LevelControls {

static constexpr float LongestFilling = 2; // seconds

void ClearProgress() {
    auto game = GameController::Instance();
    auto& record = *game->GetData()->ArtworkStateData;
    record.History.clear();
    std::fill(record.Progress.begin(), record.Progress.end(), 0.0f);
    game->Puzzle().UpdateProgress();
    Level::Current().Begin(game->Puzzle().GetPolygonsData(), game->GetData()->ArtworkStateData);
    if (auto screen = GuiScreenManager::Instance()->ActiveScreen().As<Gameplay>())
        screen->PolygonsScrollView().FinishInitialize();
}

static Engine::Routine FillAgain(Engine::Ref<Puzzle> board, std::vector<int> history, Engine::Action callback) {
    BoardQueries::HideNumbers(*board->Wireframe);
    {
        HistoryReplay replay(*board);
        if (replay.ApplyHistoryToNumbers(history)) co_await replay.Play(LongestFilling);
    }
    if (callback) callback();
}

void ShowFillingPuzzle(Engine::Action callback) {
    auto game = GameController::Instance();
    game->StartRoutine(FillAgain(&game->Puzzle(), game->GetData()->ArtworkStateData->History, std::move(callback)));
}

}
