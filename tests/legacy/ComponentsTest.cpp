#include "engine/graphics/ParticleSystem.h"
#include "engine/scene/Instantiate.h"
#include "tests/legacy/LegacyFixture.h"

namespace Modules::Legacy {

namespace {

struct ComponentsTest : LegacyTest {};

// Whoever builds a screen adds a component first and sets it up later.
TEST_F(ComponentsTest, EveryOneLivesBeforeItIsSetUp) {
    int count = 0;
    for (const Type* type : Type::All()) {
        if (type->Namespace() != "Modules.Legacy" || !type->IsAssignableTo(TypeOf<Component>()) || type->IsAbstract())
            continue;
        count++;
        complaints.clear();
        auto object = SceneObject::Create(type->Name());
        // What some of them work on.
        object->AddComponent<Camera>();
        object->AddComponent<ParticleSystem>()->SetSharedMaterial(Make<Material>("Particle"));
        Ref<Component> component = object->AddComponent(*type);
        Step(2);
        if (component) component->SetEnabled(true);
        Step(2);
        auto copy = Instantiate(*object);
        // A screen may be prepared while it sleeps.
        for (const char* name : {"ButtonDown", "ButtonUp", "Hide", "Play", "Reposition", "ResetContentPosition",
                 "Reverse", "SetBeginStateDefault", "SetEndStateDefault", "Show", "SimulateClick", "Stop"}) {
            object->SetActive(false);
            if (auto method = component ? type->FindMethod(name) : nullptr) method(component.Get());
        }
        object->SetActive(true);
        Step(2);
        Destroy(object);
        Destroy(copy);
        Step(2);
        // There is one of some, which says so itself.
        EXPECT_TRUE(complaints.empty() || complaints.starts_with("More than one awake"))
            << type->Name() << ": " << complaints;
    }
    EXPECT_GT(count, 50);
}

}

}
