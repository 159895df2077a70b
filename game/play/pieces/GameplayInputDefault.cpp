#include "game/play/pieces/GameplayInputDefault.h"

#include <algorithm>
#include <cmath>

#include "engine/core/MainThread.h"
#include "engine/core/Random.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Pointers.h"
#include "framework/general/helpers/ArrayExtension.h"
#include "framework/general/pool/PoolableObjectInfo.h"
#include "framework/general/scheduling/Scheduler.h"
#include "game/common/CustomAdvertisingManager.h"
#include "game/common/GameNames.h"
#include "game/common/TapticManager.h"
#include "game/play/level/Level.h"
#include "game/play/pieces/BoosterFlight.h"
#include "game/play/pieces/PolygonGlowHint.h"
#include "game/player/statistics/StatsManager.h"
#include "platform/device/ZkApplicationStateRegister.h"
#include "platform/device/sound/SoundManager.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"
#include "ui/screens/GuiScreenManager.h"

namespace Game {

using Engine::Bind;
using Engine::Ref;
using Engine::Tween;
using Engine::Vector2;
using Engine::Vector3;
using Modules::General::Scheduler;

DESCRIBED(PolygonsScrollBlickSettings)
DESCRIBED(GameplayInputDefault)

static constexpr float SettleDuration = 0.1f, TakeDuration = 0.2f, MinimumBlickVelocity = 700;
// Who finds the place by himself is quicker; who still looks for it gets the hint, and keeps it for a while.
static constexpr float SearchDuration = 4, HintRest = 4;
static constexpr float GrowthWay = 160; // units, from the tray's middle to its edge
static constexpr int PlacedSortingOrder = 3, MaximumBlicksOfLayer = 20;

void GameplayInputDefault::OnEnable() {
    GameplayInputBase::OnEnable();
    Listen(PolygonsScrollViewDrag::OnTouched, &GameplayInputDefault::Land);
    Listen(PolygonsScrollViewDrag::OnDraggedFromScroll, &GameplayInputDefault::HearDraggedFromScroll);
    Listen(PolygonsScrollView::OnCellAppeared, &GameplayInputDefault::HearCellAppeared);
    Listen(Modules::General::ZkApplicationStateRegister::OnApplicationEnteredBackground,
        &GameplayInputDefault::HearBackground);
    Listen(CustomAdvertisingManager::OnAdvertismentShowStarted, &GameplayInputDefault::Release);
    Listen(GameplayEvents::OnSideHintPressed, &GameplayInputDefault::KeepHint);
}

void GameplayInputDefault::OnDisable() {
    settling.Complete();
    FinishFlights();
    GameplayInputBase::OnDisable();
    Release();
}

void GameplayInputDefault::Deinitialize() { DestroyGlowHint(); }

void GameplayInputDefault::HearDraggedFromScroll(Engine::PointerEvent& event) {
    auto piece = ActivePolygon();
    if (!piece) return;
    Tween::KillTarget(piece.Get()); // it may still be seen flying home
    polygonParent = piece->Owner().Parent();
    homeCell = magneticScrollView->CurrentItem();
    TakeOut(*piece);
    sizeInTray = piece->ScaleAnimationRoot().LocalScale().x;
    growth = 0;
    takeSequence =
        Tween::Progress([this](float t) { growth = t; }, TakeDuration).SetEase(Engine::Ease::InOutSine).SetTarget(this);
    takenPolygon = piece;
    finger = event.pointer;
    puzzle->Wireframe->MarkNumber(piece->PolygonData(), puzzle->GetIncenter(piece->PolygonId()));
    search.Kill();
    if (isHintOnDragOnly)
        search = Engine::Sequence()
                     .AppendInterval(SearchDuration)
                     .AppendCallback(Bind(this, &GameplayInputDefault::CreatePolygonHintAction))
                     .SetTarget(this);
    Level::Current().Take(*piece->PolygonData());
    magneticScrollView->SetTouchEnabled(false);
    AnalyticsStats().TrackPicture("poly_choose", {{"poly_id", piece->PolygonId()}});
}

// What the cell scales goes into the piece's own scale, so that nothing jumps.
void GameplayInputDefault::TakeOut(Polygon& piece) {
    auto& root = piece.ScaleAnimationRoot();
    piece.Owner().SetParent(&Owner());
    piece.FlightAnimationRoot().SetLocalPosition({0, 0, 0});
    root.SetLocalScale(root.LocalScale() * piece.GetTransform().LocalScale());
    piece.GetTransform().SetLocalScale(1);
    piece.Take();
}

void GameplayInputDefault::Update() {
    // A row that is built anew takes the piece out of its flight home.
    if (finger == NoFinger && takenPolygon && !flightHome.IsAlive()) Land();
    if (finger == NoFinger) return;
    if (IsDragSuccess()) return InsertByUser();
    if (auto touch = Engine::Pointers::Current(finger)) return FollowFinger(touch->position);
    // A quick hand lets go before the piece has followed it. However else the touch has ended, the piece goes back.
    for (const Engine::Touch& touch : Engine::Input::Touches())
        if (touch.finger == finger && touch.phase == Engine::TouchPhase::Ended) FollowFinger(touch.position);
    IsDragSuccess() ? InsertByUser() : Release();
}

void GameplayInputDefault::FollowFinger(Vector2 screenPosition) {
    Vector2 place = GuiScreenManager::Instance()->WorldCamera()->ScreenToWorld({screenPosition, 0});
    takenPolygon->GetTransform().SetPosition({place + Vector2(0, HeightAbove(finger)), 0});
    takenPolygon->ScaleAnimationRoot().SetLocalScale(HeldSize());
    UpdatePuzzlePosition();
}

// It grows on its way out of the tray, to its size on the board, which may be zooming.
float GameplayInputDefault::HeldSize() const {
    float way = takenPolygon->GetTransform().Position().y - magneticScrollView->GetTransform().Position().y;
    return Engine::Lerp(sizeInTray, puzzle->GetTransform().Scale().x, std::min(growth, way / GrowthWay));
}

bool GameplayInputDefault::IsDragSuccess() {
    if (!takenPolygon) return false;
    float distance = glm::length(
        Vector2(takenPolygon->GetTransform().Position()) - puzzle->GetWorldIncenter(takenPolygon->PolygonId()));
    const auto& board = puzzle->GetTransform();
    float zoom = board.LocalScale().x, size = std::sqrt(takenPolygon->PolygonData()->Square()) * board.Scale().x / zoom;
    return distance <= polygonCheckInsertionSettings->GetTargetInsertDistanceValue(zoom, size);
}

void GameplayInputDefault::InsertByUser() {
    auto piece = std::exchange(takenPolygon, {});
    finger = NoFinger;
    EndSearch();
    takeSequence.Kill();
    Vector3 from = piece->GetTransform().Position();
    PlayPolygonPlaceEffect(piece);
    magneticScrollView->SetTouchEnabled(true);
    InsertPolygon(piece, PlacedBy::Player);
    if (IsActiveAndEnabled()) Settle(piece, from);
}

// It counts as placed already; what is seen slides the last bit of the way.
void GameplayInputDefault::Settle(Ref<Polygon> piece, Vector3 from) {
    settling.Complete();
    puzzle->HidePolygon(piece->PolygonId());
    piece->MeshRenderer()->SetEnabled(true);
    settling = Tween::Move(&piece->GetTransform(), puzzle->GetTransform().ToLocal(from), SettleDuration)
                   .From()
                   .SetEase(Engine::Ease::OutCubic)
                   .OnComplete([this, piece] {
                       piece->MeshRenderer()->SetEnabled(false);
                       puzzle->ShowPolygon(piece->PolygonId());
                   });
}

// The view lies exactly on its place and carries the sparkles. From now on the picture shows the piece, or as soon as
// the player's has slid there.
void GameplayInputDefault::PlayPolygonPlaceEffect(Ref<Polygon> piece) {
    piece->LetGo();
    auto effect = piece->PlayInsertEffect();
    piece->Owner().SetParent(&puzzle->Owner());
    piece->GetTransform().SetLocalPosition({puzzle->GetIncenter(piece->PolygonId()), 0});
    piece->GetTransform().SetLocalScale(1);
    piece->FlightAnimationRoot().SetLocalPosition({0, 0, 0});
    piece->ScaleAnimationRoot().SetLocalScale(1);
    piece->SortingGroup().SetSortingOrder(PlacedSortingOrder);
    piece->MeshRenderer()->SetEnabled(false);
    if (!effect) return;
    Scheduler::Instance()->CallMethodWithDelay(
        effect,
        [effect] {
            for (auto& system : effect->GetComponentsBelow<Engine::ParticleSystem>())
                if (auto shape = system->ShapeMesh()) Engine::Destroy(shape);
            Modules::General::ObjectPoolHelper::ReturnToPool(effect);
        },
        0.95f); // before the piece itself goes back to its pool
}

void GameplayInputDefault::Release() {
    if (std::exchange(finger, NoFinger) == NoFinger || !takenPolygon) return;
    auto piece = takenPolygon;
    KeepHint();
    magneticScrollView->SelectCenter();
    takeSequence.Kill();
    piece->TurnSideFade(true);
    Modules::General::SoundManager::Instance()->PlaySound(AudioKeys::Gameplay::BACK_POLYGON);
    TapticManager::Instance()->PlayTaptic(TapticEventType::ReleasePolygon);
    puzzle->StopShifting();
    magneticScrollView->SetTouchEnabled(true);
    if (!Owner().IsActiveInHierarchy()) return Land();
    // When the row has changed meanwhile, it shows the piece anew, and this view of it isn't needed any more.
    if (!polygonParent || !homeCell || homeCell->Polygon() != piece) {
        Land();
        return Modules::General::ObjectPoolHelper::ReturnToPool(&piece->Owner());
    }

    piece->Owner().SetParent(polygonParent);
    auto &place = piece->GetTransform(), &flight = piece->FlightAnimationRoot(), &root = piece->ScaleAnimationRoot();
    root.SetLocalScale(root.LocalScale() * place.LocalScale());
    place.SetLocalScale(1);
    Vector3 start = place.LocalPosition(), end(piece->StartScrollPosition, 0), startScale = root.LocalScale(),
            endScale = piece->Scale();
    auto settings = releaseSettings;
    const auto& swing = start.x > end.x ? settings->MovementFromRightXCurve() : settings->MovementFromLeftXCurve();
    flightHome = Tween::Progress(
        [=, &place, &flight, &root](float t) {
            place.SetLocalPosition(start + (end - start) * settings->MovementCurve().Evaluate(t));
            flight.SetLocalPosition({settings->MaxXFlightOffset() * swing.Evaluate(t), 0, 0});
            root.SetLocalScale(startScale + (endScale - startScale) * settings->ScaleCurve().Evaluate(t));
        },
        settings->FlightTime())
                     .SetEase(Engine::Ease::Linear)
                     .SetTarget(piece)
                     .OnComplete([this, piece] {
                         if (piece == takenPolygon) Land();
                     });
}

// The hint outlasts the piece's way home, so that the arrow to a place out of sight can be pressed, and the place is
// seen when the board has come there.
void GameplayInputDefault::KeepHint() {
    if (finger != NoFinger) return;
    if (!polygonGlowHint) return EndSearch();
    search.Kill();
    search = Engine::Sequence()
                 .AppendInterval(HintRest)
                 .AppendCallback(Bind(this, &GameplayInputDefault::EndSearch))
                 .SetTarget(this);
}

void GameplayInputDefault::EndSearch() {
    search.Kill();
    if (!puzzle) return;
    puzzle->Wireframe->UnmarkNumber();
    if (isHintOnDragOnly) DestroyGlowHint();
}

// The piece that was let go counts as back in the tray, at the latest when the tray is touched again.
void GameplayInputDefault::Land() {
    if (finger != NoFinger || !takenPolygon) return;
    auto piece = std::exchange(takenPolygon, {});
    piece->LetGo();
    Level::Current().Drop(*piece->PolygonData());
    GetNextPolygon();
}

void GameplayInputDefault::HearBackground(bool isEntered) {
    if (isEntered)
        Engine::MainThread::Run([self = Ref(this)] {
            if (!self) return;
            self->Release();
            self->FinishFlights();
        });
}

// What the booster has sent is in its place before the player leaves.
void GameplayInputDefault::FinishFlights() {
    for (const auto& piece : std::vector(puzzlePolygons)) Tween::KillTarget(piece.Get(), true);
}

void GameplayInputDefault::GetNextPolygon() {
    // The row may change below a held piece, and a piece may land when the level has ended.
    if (takenPolygon || !IsActiveAndEnabled()) return;
    if (auto piece = ActivePolygon(); !piece || piece->PolygonId() != hintIndex) EndSearch();
    GameplayInputBase::GetNextPolygon();
    PlanPlacement();
}

void GameplayInputDefault::PlanPlacement() {
    nextPlacement.Kill();
    if (Level::Current().IsBoosterPlacing())
        nextPlacement = Engine::Sequence()
                            .AppendInterval(helperBoosterSettings->delayBeforeNext)
                            .AppendCallback(Bind(this, &GameplayInputDefault::AutoPlacePolygon))
                            .SetTarget(this);
}

void GameplayInputDefault::AutoPlacePolygon() {
    // The player may have taken a piece meanwhile, chosen another layer, or left the picture.
    auto piece = magneticScrollView->SelectedPolygon();
    if (!piece || takenPolygon || !Level::Current().IsBoosterPlacing() || !IsActiveAndEnabled()) return;
    // What he has pressed is his.
    if (magneticScrollView->IsPressed(*piece->PolygonData())) return PlanPlacement();
    Tween::KillTarget(piece.Get());
    TakeOut(*piece);
    piece->Owner().SetParent(&puzzle->Owner());
    puzzlePolygons.push_back(piece);
    // While it flies, the player may move the board and take another piece.
    Level::Current().SendOff(*piece->PolygonData());
    FlyToPlace(*piece, *puzzle, helperBoosterSettings).OnComplete([this, piece] {
        PlayPolygonPlaceEffect(piece);
        InsertPolygon(piece, PlacedBy::Booster);
    });
}

void GameplayInputDefault::CreatePolygonHintAction() {
    auto piece = ActivePolygon();
    if (polygonGlowHint && hintIndex == piece->PolygonId()) return;
    DestroyGlowHint();
    if (Level::Current().IsBoosterPlacing()) return;
    puzzle->Wireframe->Material()->SetInt("_CurrentPolygonIdx", static_cast<int>(piece->PolygonData()->Idx));
    auto prefab = ContentStorage::Instance()->PrefabByType(CommonPrefabType::PolygonGlowHint);
    polygonGlowHint = ObjectCreator::TakeFromPool<PolygonGlowHint>(prefab, &puzzle->Owner());
    hintIndex = piece->PolygonId();
    polygonGlowHint->Initialize(*piece, puzzle->GetWorldIncenter(hintIndex));
    if (!GameStats().IsPolygonPlaceTutorialCompleted && std::exchange(isFirstHintShow, false))
        ChangeGridHintVisibility(false);
}

void GameplayInputDefault::DestroyGlowHint() {
    if (puzzle) puzzle->Wireframe->Material()->SetInt("_CurrentPolygonIdx", -2);
    if (polygonGlowHint) polygonGlowHint->Hide();
    polygonGlowHint = {};
}

bool GameplayInputDefault::IsPlaceLit() const { return polygonGlowHint && polygonGlowHint->IsActiveAndEnabled(); }

void GameplayInputDefault::ChangeGridHintVisibility(bool isVisible) {
    if (polygonGlowHint) polygonGlowHint->Owner().SetActive(isVisible);
}

// The largest pieces of every layer, a third of them at most.
const std::vector<int>& GameplayInputDefault::BlicksPolygonsIdx() {
    if (!indexesForBlicks.empty()) return indexesForBlicks;
    std::map<int, PolygonsData> layers;
    for (const auto& piece : puzzle->GetPolygonsData()) layers[piece->LayerIndex].push_back(piece);
    for (auto& [layer, pieces] : layers) {
        std::sort(pieces.begin(), pieces.end(), [](const auto& a, const auto& b) { return a->Square() > b->Square(); });
        std::size_t count = std::min<std::size_t>(pieces.size() / 3, MaximumBlicksOfLayer);
        for (std::size_t i = 0; i < count; i++) indexesForBlicks.push_back(pieces[i]->PolygonId);
    }
    return indexesForBlicks;
}

// Only on placed pieces: elsewhere it would hide a number.
void GameplayInputDefault::HearCellAppeared(PolygonScrollItemDrag&, float velocity) {
    if (std::abs(velocity) <= MinimumBlickVelocity || !magneticScrollView->IsScrolling() ||
        Engine::Random::Value() >= polygonsScrollBlickSettings->blickAppearChance)
        return;
    int chosen = Modules::General::ArrayExtension::RandomObject(BlicksPolygonsIdx());
    for (const auto& piece : puzzle->GetPolygonsData())
        if (piece->PolygonId == chosen && !Level::Current().IsOpen(*piece)) return CreatePuzzlePolygonGlare(*piece);
}

}
