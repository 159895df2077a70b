#include "engine/scene/Instantiate.h"
#include "engine/ui/Image.h"
#include "tests/engine/ui/Interface.h"
#include "tests/framework/general/LogLines.h"

using namespace Engine;

namespace {

// Whoever builds a screen adds a component first, also to an object that sleeps, and sets it up later or never.
TEST_F(InterfaceTest, EveryComponentWorksWithNothingSetUp) {
    for (const Type* type : Type::All()) {
        bool isOurs = type->Namespace() == "Engine" || type->Namespace().starts_with("Halvex") ||
            type->Namespace().starts_with("Modules.General") || type->Namespace().starts_with("Modules.Halvex");
        if (!isOurs || !type->IsAssignableTo(TypeOf<Component>()) || type->IsAbstract()) continue;
        LogLines log;
        auto object = SceneObject::Create(type->Name(), &canvas->Owner());
        object->SetActive(false);
        object->AddComponent(*type);
        Add<Image>("touched", {0, 0}, {400, 400}, object);
        object->SetActive(true);
        Step(30); // or a press would count for the one before
        Tap(Middle(0, 0));
        Drag(Middle(0, 0), Middle(100, 150), 3);
        Input::TurnWheel({0, 1});
        Step(2);
        auto copy = Instantiate(*object);
        object->SetActive(false);
        object->SetActive(true);
        Step(2);
        Destroy(object);
        Destroy(copy);
        Step(2);
        for (const std::string& line : log.Take()) // there is one of some, which says so itself
            EXPECT_TRUE(line.starts_with("i:") || line.starts_with("w:More than one awake"))
                << type->FullName() << ": " << line;
    }
}

}
