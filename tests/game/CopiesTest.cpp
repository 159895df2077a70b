// Whoever copies an object in the middle of its life gets one that begins afresh, with all that was set from outside.
#include "engine/core/Json.h"
#include "engine/scene/Instantiate.h"
#include "tests/game/GameTest.h"

using namespace Engine;

namespace Game {

namespace {

struct CopiesTest : GameTest {
    static std::string Write(const Component& component, const Field& field) {
        JsonOptions options;
        options.nameObject = [](const Object& object) { return JsonNode(object.Name()); };
        return Json::ToNode(field.type(), field.In(dynamic_cast<const void*>(&component)), options).Write();
    }
    void Compare(const Component& copy, const Component& fresh) {
        const Type& type = *Type::Of(fresh);
        for (const Field& field : type.AllFields()) {
            std::string copied = Write(copy, field), usual = Write(fresh, field);
            if (copied != usual) differences[type.Name() + "." + field.name] = usual + " -> " + copied;
        }
    }
    void ExpectNoDifferences() {
        for (const auto& [field, difference] : differences) ADD_FAILURE() << field << ": " << difference.substr(0, 200);
    }
    std::map<std::string, std::string> differences;
};

TEST_F(CopiesTest, EveryComponentBeginsAfresh) {
    for (const Type* type : Type::All()) {
        if (!type->IsAssignableTo(TypeOf<Component>()) || type->IsAbstract() || type->Name() == "Helper") continue;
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

}

}
