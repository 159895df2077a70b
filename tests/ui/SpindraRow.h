#pragma once

#include "engine/core/Json.h"
#include "engine/device/Application.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "tests/engine/device/TemporaryFolder.h"
#include "tests/engine/ui/Interface.h"
#include "ui/scroll/SpindraRect.h"

namespace Game {

using namespace Engine;

// Cells 200 wide in a view of 1000. They are named by their numbers.
struct SpindraRectTest : InterfaceTest, IDataProvider {
    // Its cells may have one more component.
    explicit SpindraRectTest(const std::string& part = "") {
        auto shaders = Application::AssetsFolder() / "Shaders";
        std::filesystem::create_directories(folder.Path() / "Resources");
        std::filesystem::create_directory_symlink(std::filesystem::absolute(shaders), folder.Path() / "Shaders");
        Files::WriteSafely(folder.Path() / "Resources/Cell.json",
            R"({"components":[{"type":"RectTransform","sizeDelta":[200,200]},{"type":"Image"},{"type":"LayoutElement","preferredWidth":200,"preferredHeight":200})" +
                (part.empty() ? "" : R"(,{"type":")" + part + "\"}") + "]}");
        Application::SetAssetsFolder(folder.Path());

        auto view = Add<Image>("view", {0, 0}, {1000, 200});
        row = view->Owner().AddComponent<SpindraHorizontalRect>();
        Json::Fill(TypeOf<SpindraHorizontalRect>(), row.Get(),
            JsonNode::Parse(R"({"prefabSource":{"prefabName":"Cell","poolSize":3},"vertical":false})"));
        auto content = Add<HorizontalLayoutGroup>("content", {0, 0}, {0, 200}, &view->Owner());
        content->SetExpandsChildren(false, false);
        content->SetControlsChildren(true, false);
        content->Owner().AddComponent<ContentSizeFitter>()->SetFit(0, FitMode::PreferredSize);
        auto& rect = RectOf(*content);
        rect.SetAnchors({0, 0.5f}, {0, 0.5f});
        rect.SetPivot({0, 0.5f});
        rect.SetAnchoredPosition({0, 0});
        row->SetContent(&rect);
        row->dataProvider = this;
    }

    void GetElementAtIndex(RectTransform& cell, int index) override {
        cell.Owner().SetName(std::to_string(index));
        if (index == failing) throw std::runtime_error("no such entry");
    }
    void ElementReturnToPool(RectTransform&) override { returned++; }
    std::string Names() const {
        std::string names;
        for (SceneObject* cell : row->Content()->Owner().Children()) names += cell->Name() + " ";
        return names;
    }
    // Which entry lies at the view's middle.
    int Middle() const {
        for (SceneObject* cell : row->Content()->Owner().Children())
            if (RectOf(*cell).Contains({0, 0}))
                return ((std::stoi(cell->Name()) % row->infosCount) + row->infosCount) % row->infosCount;
        return -1;
    }

    TemporaryFolder folder;
    Ref<SpindraHorizontalRect> row;
    int returned = 0;
    std::optional<int> failing; // the entry that can't be shown
};

}
