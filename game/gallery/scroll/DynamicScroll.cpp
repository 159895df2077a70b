#include "game/gallery/scroll/DynamicScroll.h"

#include <algorithm>

#include "ui/screens/GuiScreenManager.h"

namespace Game {

DESCRIBED(DynamicScrollController)
DESCRIBED(DynamicScroll)

void DynamicScrollController::Init(const DynamicScrollInfo& scrollInfo, bool isNeedReload) {
    if (isInitialize && !isNeedReload) return;
    masterScroller->SetDelegate(this);
    pictures = scrollInfo.descriptions;
    CutIntoRows();
    masterScroller->ReloadData();
    isInitialize = true;
}

bool DynamicScrollController::FitColumns() {
    if (!isInitialize || columns == FittingColumns()) return false;
    CutIntoRows();
    masterScroller->ReloadData(0, TorvikScroller::Reload::InPlace);
    return true;
}

int DynamicScrollController::FittingColumns() const {
    float times = std::max(Engine::RectOf(*this).Size().x / UsualWidth, 1.0f);
    return std::max(static_cast<int>(static_cast<float>(itemsPerRow) * times), 1);
}

void DynamicScrollController::CutIntoRows() {
    columns = FittingColumns();
    artworksDescriptions.clear();
    for (const auto& picture : pictures) {
        if (artworksDescriptions.empty() || static_cast<int>(artworksDescriptions.back().size()) == columns)
            artworksDescriptions.emplace_back();
        artworksDescriptions.back().push_back(picture);
    }
}

Ref<TorvikScrollerCellView> DynamicScrollController::GetCellView(TorvikScroller& scroller, int dataIndex, int) {
    auto cell = scroller.GetCellView(masterCellViewPrefab);
    cell->Owner().SetName("Cell " + std::to_string(dataIndex));
    // A few pictures stand in the middle.
    if (auto row = cell->GetComponent<IArtworksRow>())
        row->SetData(artworksDescriptions[dataIndex], std::min(columns, static_cast<int>(pictures.size())));
    return cell;
}

void DynamicScroll::Initialize(const DynamicScrollInfo& scrollInfo) {
    // A page that once had enough pictures keeps its natural height.
    shouldSetScrollMinSize = shouldSetScrollMinSize && scrollInfo.descriptions.size() < 3;
    if (Owner().IsActiveInHierarchy()) StartRoutine(FitBelowTop());
    controller->Init(scrollInfo, std::exchange(isCleared, false) || scrollInfo.isDirty);
    SetOffset(scrollInfo.startDelta.y);
}

void DynamicScroll::Update() {
    float place = Place();
    if (controller->FitColumns()) SetPlace(place);
    TorvikScroller::Update();
}

// What lies above the pictures is as high in every grid.
float DynamicScroll::Place() const {
    float above = PaddingBefore(), below = Offset() - above;
    return below > 0 ? above + below * controller->Columns() / 2 : Offset();
}

void DynamicScroll::SetPlace(float value) {
    float above = PaddingBefore(), below = value - above;
    SetOffset(below > 0 ? std::min(above + below * 2 / controller->Columns(), std::max(ScrollSize(), above)) : value);
}

Engine::Routine DynamicScroll::FitBelowTop() {
    co_await Engine::EndOfFrame();
    auto screens = GuiScreenManager::InstanceIfExist();
    auto root = screens ? screens->RootRectTransform() : Ref<Engine::RectTransform>();
    auto& rect = Engine::RectOf(*this);
    rect.SetPivot({rect.Pivot().x, 1 - topOffset * (root ? root->Scale().x : 1) / 1920});
}

void DynamicScroll::CalculateContainerSize() {
    TorvikScroller::CalculateContainerSize();
    if (customPadder) customPadder->Owner().SetActive(false);
    if (Axis() == 0) return;
    float height = header > 0 ? ScrollRectSize() + header : 0;
    if (shouldSetScrollMinSize) {
        auto screens = GuiScreenManager::InstanceIfExist();
        auto root = screens ? screens->RootRectTransform() : Ref<Engine::RectTransform>();
        height = std::max(height, MinContainerHeight + (root ? root->Size().y * (1 - root->Scale().y) : 0));
    }
    float missing = height - (LastOffset() + PaddingBefore() + PaddingAfter());
    if (missing <= 0) return;
    container->SetSize(1, height);
    if (!customPadder) {
        auto object = Engine::SceneObject::Create("CustomPadder", &container->Owner());
        object->AddComponent<Engine::RectTransform>();
        customPadder = object->AddComponent<Engine::LayoutElement>();
    }
    customPadder->Owner().SetSiblingIndex(static_cast<int>(container->Owner().Children().size()) - 1);
    customPadder->SetMinimumSize(1, missing);
    customPadder->Owner().SetActive(true);
}

}
