// Every screen and popup that a template describes, asked in ways that this game doesn't.
#include "engine/assets/Resources.h"
#include "engine/scene/Instantiate.h"
#include "tests/framework/general/LogLines.h"
#include "tests/game/GameTest.h"

using namespace Engine;

namespace Game {

namespace {

struct TemplatesTest : GameTest {
    TemplatesTest() {
        GuiScreenManager::Instance()->DestroyLoaderScreen();
        Wait(1);
    }
    static void Show(EngineUiControl& control, std::string& heard, std::function<void(EngineUiControl&)> then = {}) {
        control.Show([&heard, then](EngineUiControl& shown) {
            heard += "shown ";
            if (then) then(shown);
        });
    }
    static void Hide(EngineUiControl& control, std::string& heard, std::function<void(EngineUiControl&)> then = {}) {
        control.Hide([&heard, then](EngineUiControl& hidden) {
            heard += "hidden ";
            if (then) then(hidden);
        });
    }
};

struct Way {
    const char* name;
    std::function<void(EngineUiControl&, std::string& heard)> go;
    std::string expected;
};

}

TEST_F(TemplatesTest, WhoeverShowsOrHidesSomethingIsAnswered) {
    auto above = SceneObject::Create("above", &GuiScreenManager::Instance()->RootRectTransform()->Owner());
    const Way ways[] = {
        {"asleep",
            [&](EngineUiControl& control, std::string& heard) {
                above->SetActive(false);
                Show(control, heard);
                Hide(control, heard);
            },
            "shown hidden "},
        {"put to sleep on its way",
            [&](EngineUiControl& control, std::string& heard) {
                Show(control, heard);
                above->SetActive(false);
                Wait(2);
                Hide(control, heard);
            },
            "shown hidden "},
        {"from its own answers",
            [](EngineUiControl& control, std::string& heard) {
                Show(control, heard, [&](EngineUiControl& shown) {
                    Hide(shown, heard, [&](EngineUiControl& hidden) {
                        Show(hidden, heard, [&](EngineUiControl& again) { Hide(again, heard); });
                    });
                });
            },
            "shown hidden shown hidden "},
        {"destroyed by its answer",
            [](EngineUiControl& control, std::string& heard) {
                Show(control, heard, [&](EngineUiControl& shown) {
                    Hide(shown, heard, [](EngineUiControl& hidden) { Destroy(&hidden.Owner()); });
                });
            },
            "shown hidden "},
    };
    LogLines log;
    int controls = 0;
    for (const std::string& path : Resources::List("Prefabs")) {
        auto original = Resources::Load<SceneObject>(path);
        bool needsALevel = path == "Prefabs/Screens/Gameplay";
        if (!original || !original->GetComponent<EngineUiControl>() || needsALevel) continue;
        controls++;
        for (const Way& way : ways) {
            above->SetActive(true);
            auto control = Instantiate(*original, above)->GetComponent<EngineUiControl>();
            std::string heard;
            way.go(*control, heard);
            WaitFor([&] { return heard == way.expected; }, 240);
            Step(3);
            EXPECT_EQ(heard, way.expected) << path << " " << way.name;
            if (control) DestroyNow(&control->Owner());
            for (const std::string& line : log.Take())
                EXPECT_NE(line[0], 'e') << path << " " << way.name << ": " << line;
        }
    }
    EXPECT_GT(controls, 10);
}

}
