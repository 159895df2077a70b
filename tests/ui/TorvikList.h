#pragma once

#include "engine/core/Json.h"
#include "engine/scene/Instantiate.h"
#include "engine/ui/Image.h"
#include "tests/engine/ui/Interface.h"
#include "ui/scroll/TorvikScroller.h"

namespace Game {

using namespace Engine;

struct TorvikScrollerTest : InterfaceTest, ITorvikScrollerDelegate {
    TorvikScrollerTest() {
        prefab = CreateTemplate("Cell");
        prefab->AddComponent<RectTransform>();
        prefab->AddComponent<Image>();
        prefab->AddComponent<TorvikScrollerCellView>();
    }
    // A view of 300 units; cells are 100 long with 10 between them.
    template <class T = TorvikScroller> void Make(int cells, const char* settings) {
        count = cells;
        auto view = Add<Image>("view", {0, 0}, {300, 300});
        view->Owner().AddComponent<ScrollRect>();
        auto object = CreateTemplate("scroller");
        auto original = object->AddComponent<T>();
        Json::Fill(TypeOf<T>(), original.Get(), JsonNode::Parse(settings));
        view->Owner().SetActive(false);
        auto added = view->Owner().AddComponent<T>();
        Json::Fill(TypeOf<T>(), added.Get(), JsonNode::Parse(settings));
        view->Owner().SetActive(true);
        scroller = added;
        scroller->SetDelegate(this);
        Step(2);
    }
    int GetNumberOfCells(TorvikScroller&) override { return count; }
    float GetCellViewSize(TorvikScroller&, int) override { return 100; }
    Ref<TorvikScrollerCellView> GetCellView(TorvikScroller& from, int dataIndex, int) override {
        auto cell = from.GetCellView(prefab);
        cell->Owner().SetName(std::to_string(dataIndex));
        return cell;
    }
    std::string Shown() const {
        std::string names;
        for (SceneObject* cell : scroller->ScrollRect()->Content()->Owner().Children())
            if (!cell->Name().ends_with("Padder")) names += cell->Name() + " ";
        return names;
    }

    Ref<SceneObject> prefab;
    Ref<TorvikScroller> scroller;
    int count = 0;
};

}
