// Whoever copies an object in the middle of its life gets one that begins afresh, with all that was set from outside.
#include "engine/core/Json.h"
#include "engine/scene/Instantiate.h"
#include "tests/game/GameTest.h"

using namespace Engine;

namespace Game {

namespace {

struct CopiesTest : GameTest {
    // What others decide for a living component: its switches, and what it is told to show.
    static constexpr const char* Settings[] = {"isEnabled", "interactable", "isOn", "totalCount", "lineWidth",
        "padding", "GestureTarget",
        // What it fills in itself when it wakes.
        "pressCurve", "releaseCurve", "share", "threshold"};

    static std::string Write(const Component& component, const Field& field) {
        JsonOptions options;
        options.nameObject = [](const Object& object) { return JsonNode(object.Name()); };
        return Json::ToNode(field.type(), field.In(dynamic_cast<const void*>(&component)), options).Write();
    }
    void Compare(const Component& copy, const Component& fresh) {
        const Type& type = *Type::Of(fresh);
        for (const Field& field : type.AllFields()) {
            if (std::find(std::begin(Settings), std::end(Settings), field.name) != std::end(Settings)) continue;
            std::string copied = Write(copy, field), usual = Write(fresh, field);
            if (copied != usual) differences[type.Name() + "." + field.name] = usual + " -> " + copied;
        }
    }
    // The interface's own parts have no state but what is seen, which others change.
    void CompareBelow(const SceneObject& copy, const SceneObject& fresh) {
        for (const auto& component : fresh.Components())
            for (const auto& twin : copy.Components())
                if (typeid(*twin) == typeid(*component) && Type::Of(*component)->Namespace() != "Engine")
                    Compare(*twin, *component);
        for (const SceneObject* child : fresh.Children())
            if (auto twin = copy.Find(child->Name())) CompareBelow(*twin, *child);
    }
    // Asleep, so that no second screen or manager comes to life.
    void CopyAll() {
        auto asleep = CreateTemplate("asleep");
        std::map<std::string, Ref<SceneObject>> originals;
        for (const std::string& path : Resources::List("Prefabs"))
            if (auto original = Resources::Load<SceneObject>(path)) originals[original->Name()] = original;
        for (const auto& living : Scene::FindAll<Transform>(true))
            if (auto found = originals.find(living->Name()); found != originals.end())
                CompareBelow(*Instantiate(living->Owner(), asleep), *found->second);
        DestroyNow(asleep);
    }
    void ExpectNoDifferences() {
        for (const auto& [field, difference] : differences)
            ADD_FAILURE() << "A copy goes on with " << field << ": " << difference.substr(0, 200);
    }
    std::map<std::string, std::string> differences;
};

TEST_F(CopiesTest, EveryComponentBeginsAfresh) {
    for (const Type* type : Type::All()) {
        bool needsItsOwnTest = type->Name() == "Helper";
        if (!type->IsAssignableTo(TypeOf<Component>()) || type->IsAbstract() || needsItsOwnTest) continue;
        auto make = [&] {
            auto object = SceneObject::Create(type->Name());
            return Ref(object->AddComponent(*type));
        };
        auto original = make();
        Step(5);
        if (!original) continue;
        auto copy = Instantiate(*original), fresh = make();
        if (copy && fresh) Compare(*copy, *fresh);
        for (auto& each : {original, copy, fresh})
            if (each) Destroy(&each->Owner());
        Step();
    }
    ExpectNoDifferences();
}

TEST_F(CopiesTest, EveryTemplateBeginsAfresh) {
    GuiScreenManager::Instance()->DestroyLoaderScreen();
    Wait(2);
    CopyAll();
    PlaySample({5, 5, 3});
    for (int pieces = 0; pieces < 7; pieces++) {
        ASSERT_TRUE(WaitFor([] { return bool(Screen().PolygonsScrollView().SelectedPolygon()); }));
        PlaceCurrent();
        CopyAll();
    }
    ExpectNoDifferences();
}

}

}
