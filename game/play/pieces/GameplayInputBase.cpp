#include "game/play/pieces/GameplayInputBase.h"

#include <algorithm>

#include "framework/general/helpers/ArrayExtension.h"
#include "framework/general/pool/PoolableObjectInfo.h"
#include "framework/general/scheduling/Scheduler.h"
#include "game/board/PolygonGlare.h"
#include "game/common/GameNames.h"
#include "game/common/TapticManager.h"
#include "game/common/VariedSound.h"
#include "game/play/level/Level.h"
#include "game/play/level/LevelEvents.h"
#include "game/player/statistics/StatsManager.h"
#include "platform/device/sound/SoundManager.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"
#include "ui/screens/GuiScreenManager.h"

namespace Game {

using Engine::Ref;
using Engine::Vector2;
using Engine::Vector3;
using Modules::General::Scheduler;

DESCRIBED(GameplayInputBase)

namespace Sounds = AudioKeys::Gameplay;

// From low to high.
static const std::vector<std::string> PlacePolygonsSounds{Sounds::SET_POLYGON, Sounds::SET_POLYGON_2,
    Sounds::SET_POLYGON_3, Sounds::SET_POLYGON_4, Sounds::SET_POLYGON_5, Sounds::SET_POLYGON_6},
    PolygonsWaveSounds{Sounds::LIGHT_FLASH_LONG_1, Sounds::LIGHT_FLASH_LONG_2},
    PolygonGlareSounds{Sounds::LIGHT_FLASH_SHORT_1, Sounds::LIGHT_FLASH_SHORT_2};

static void PlaySound(const std::string& key) { Modules::General::SoundManager::Instance()->PlaySound(key); }
static void PlayOneOf(const std::vector<std::string>& keys) {
    PlaySound(Modules::General::ArrayExtension::RandomObject(keys));
}

void GameplayInputBase::OnAwake() {
    isHintOnDragOnly =
        CommonStats().GetInGameAbTestData()->isHintOnDragOnly && GameStats().IsPolygonPlaceTutorialCompleted;
}

void GameplayInputBase::OnEnable() {
    Listen(GameplayEvents::OnSideHintPressed, &GameplayInputBase::HearSideHint);
    Listen(PolygonsScrollView::OnCurrentItemChanged, &GameplayInputBase::HearCurrentItem);
}

void GameplayInputBase::OnDisable() {
    for (const auto& piece : std::exchange(puzzlePolygons, {})) {
        if (piece) Modules::General::ObjectPoolHelper::ReturnToPool(&piece->Owner());
    }
}

void GameplayInputBase::Initialize(Game::Puzzle& board) {
    puzzle = &board;
    currentGlarePeriod = placeEffectSettings->GlarePeriod();
}

void GameplayInputBase::GetNextPolygon() {
    if (!isHintOnDragOnly && ActivePolygon()) CreatePolygonHintAction();
}

void GameplayInputBase::InsertPolygon(Ref<Polygon> piece, PlacedBy whom) {
    if (whom == PlacedBy::Player) puzzlePolygons.push_back(piece); // the booster's is there since it set out
    Level::Current().Place(*piece->PolygonData());
    if (!IsActiveAndEnabled()) return; // whoever heard it has ended the level
    bool endsLayer = Level::Current().IsComplete(piece->Layer());
    PlayVaried(PlacePolygonsSounds[tune.NextNote(endsLayer)], 0.004f);
    TapticManager::Instance()->PlayTaptic(TapticEventType::InsertPolygon);
    insertPolygonsCount++;

    // When a piece that the booster places is due to shine, the player's next one shines instead.
    shouldHighlightNextPolygon |= insertPolygonsCount % currentGlarePeriod == 0;
    if (whom == PlacedBy::Player && shouldHighlightNextPolygon) {
        CreatePolygonGlare(*piece);
        currentGlarePeriod = placeEffectSettings->GlarePeriod();
        shouldHighlightNextPolygon = false;
    }
    if (endsLayer) CompleteLayerWave(*piece);
    // From then on only the picture shows it.
    Scheduler::Instance()->CallMethodWithDelay(
        this,
        [this, piece] {
            if (!piece || std::erase(puzzlePolygons, piece) == 0) return;
            Modules::General::ObjectPoolHelper::ReturnToPool(&piece->Owner());
        },
        1);
    puzzle->StopShifting();
}

void GameplayInputBase::CompleteLayerWave(Polygon& piece) {
    PlaySound(Sounds::FRAGMENT);
    TapticManager::Instance()->PlayTaptic(TapticEventType::FillFragment);
    PlayOneOf(PolygonsWaveSounds);
    puzzle->InvokeWave(piece.PolygonId(), placeEffectSettings->WaveSpeed(), placeEffectSettings->WaveDelay());
}

void GameplayInputBase::UpdatePuzzlePosition() {
    auto corners = fingerOffsetRect->WorldCorners();
    Engine::Rect safe{corners[0].x, corners[0].y, corners[2].x - corners[0].x, corners[2].y - corners[0].y};
    Vector2 place = takenPolygon->GetTransform().Position();
    // A corner of its place isn't enough: the rest may lie below the tray, where no piece can be put.
    bool isInSight = safe.Contains(puzzle->GetWorldIncenter(takenPolygon->PolygonId()));
    using Horizontal = Puzzle::Horizontal;
    using Vertical = Puzzle::Vertical;
    puzzle->HorizontaShift = isInSight ? Horizontal::None
        : place.x < safe.x             ? Horizontal::Left
        : place.x > safe.XMax()        ? Horizontal::Right
                                       : Horizontal::None;
    puzzle->VerticalShift = isInSight ? Vertical::None
        : place.y < safe.y            ? Vertical::Down
        : place.y > safe.YMax()       ? Vertical::Up
                                      : Vertical::None;
}

static Ref<PolygonGlare> GlareAt(Puzzle& board, int piece, float z) {
    auto glare = ObjectCreator::TakeFromPool<PolygonGlare>(
        ContentStorage::Instance()->PrefabByType(CommonPrefabType::PolygonGlare), &board.Owner());
    glare->GetTransform().SetPosition({board.GetWorldIncenter(piece), z});
    return glare;
}

void GameplayInputBase::CreatePolygonGlare(Polygon& piece) {
    PlayOneOf(PolygonGlareSounds);
    GlareAt(*puzzle, piece.PolygonId(), -1)->Initialize(piece);
}

void GameplayInputBase::CreatePuzzlePolygonGlare(const PolygonData& data) {
    GlareAt(*puzzle, data.PolygonId, 100)->Initialize(data);
}

void GameplayInputBase::HearSideHint() {
    auto piece = ActivePolygon();
    if (!piece) return;
    Vector3 way(
        GuiScreenManager::Instance()->ScreenCoords().Center() - puzzle->GetWorldIncenter(piece->PolygonId()), 0);
    auto& board = puzzle->GetTransform();
    Engine::Tween::KillTarget(&board); // another press leads on from here
    Engine::Tween::Progress(
        [&board, way, done = 0.0f](float t) mutable {
            board.SetPosition(board.Position() + way * (t - done));
            done = t;
        },
        0.5f)
        .SetEase(Engine::Ease::InSine)
        .SetTarget(&board);
}

}
