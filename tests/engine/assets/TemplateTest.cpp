/*
 * Reads objects and assets from JSON files in a temporary folder and checks what loading, copying,
 * inheriting and unloading make of them. The fixture writes a Candle template with a nested
 * Chain/Hook and a shared Oil asset; the tests add files that build on these or are faulty.
 * Template::Read reports a fault by throwing, whereas Resources::Load gives an empty result and
 * writes to the log, so both ways are tried.
 */
#include "engine/assets/Template.h"

#include <gtest/gtest.h>

#include "engine/assets/Resources.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "tests/engine/device/TemporaryFolder.h"

using namespace Engine;

namespace {

// An asset that can refer to another of its kind, which lets the tests build chains and circles of
// assets. DESCRIBE lists the members that a file may set.
struct Oil : Asset {
    float burningTime = 1;
    std::vector<std::string> smells;
    Ref<Oil> thinnedWith;
    DESCRIBE(Oil, Asset, burningTime, smells, thinnedWith)
};
DESCRIBED(Oil)

struct Candle : Component {
    // Filled from a path below the object that has the component, such as "Chain/Hook"; a Ref to a
    // component names the object it sits on.
    Ref<Transform> hook;
    Ref<SceneObject> chain;
    // Filled from a resource path instead, so all copies of a template point to the same asset.
    Ref<Oil> oil;
    Ref<Candle> spare;
    float brightness = 1;
    DESCRIBE(Candle, Component, hook, chain, oil, spare, brightness)
};
DESCRIBED(Candle)

class TemplateTest : public testing::Test {
protected:
    TemplateTest() {
        // Comes before the first Write, because Write ends with Resources::Refresh.
        Application::SetAssetsFolder(folder.Path());
        Write("Settings/Oil", R"({ "$type": "Oil", "burningTime": 7, "smells": ["fish"] })");
        Write("Candle", R"({
            "components": [ { "type": "Candle", "hook": "Chain/Hook", "chain": "Chain", "oil": "Settings/Oil", "brightness": 0.8 } ],
            "children": [ { "name": "Chain", "children": [ { "name": "Hook", "components": [ { "type": "Transform", "position": [1, 2, 3] } ] } ] } ]
        })");
    }
    // The body runs before the members are destroyed, so the scene is emptied while the folder
    // still exists.
    ~TemplateTest() override { Scene::Clear(); }
    // Takes a resource path without its ending: "Settings/Oil" becomes Resources/Settings/Oil.json
    // in the folder. The parent folder has to exist before the file is written, and the refresh
    // comes last so that Resources learns of the new file.
    void Write(const std::string& path, std::string_view text) {
        auto file = folder.Path() / "Resources" / (path + ".json");
        Files::CreateFolder(file.parent_path());
        Files::WriteSafely(file, text);
        Resources::Refresh();
    }
    TemporaryFolder folder;
};

TEST_F(TemplateTest, CopiesReferToTheirOwnPartsAndShareAssets) {
    auto original = Resources::Load<SceneObject>("Candle");
    ASSERT_TRUE(original);
    EXPECT_EQ(Resources::Load<SceneObject>("Candle"), original);
    auto first = Instantiate(*original)->GetComponent<Candle>(),
         second = Instantiate(*original)->GetComponent<Candle>();
    EXPECT_EQ(first->brightness, 0.8f);
    EXPECT_EQ(first->hook->LocalPosition(), Vector3(1, 2, 3));
    // The reference must lead into the copy itself, not back to the template it was copied from.
    EXPECT_EQ(&first->hook->Owner(), first->Owner().Find("Chain/Hook").Get());
    EXPECT_NE(first->hook, second->hook);
    EXPECT_EQ(first->oil, second->oil);
    EXPECT_EQ(first->oil->smells, std::vector<std::string>{"fish"});
    // The bare name is enough for Find, without the "Settings" folder.
    EXPECT_EQ(Resources::Find<Oil>("Oil"), first->oil);
}

TEST_F(TemplateTest, ATemplateSaysOnlyWhatDiffersFromItsBase) {
    // Chain exists in the base, so this entry just switches it off and its Hook stays; Shade is
    // new and makes the second child. The base must keep its single child.
    Write("Bright", R"({ "base": "Candle", "components": [ { "type": "Candle", "brightness": 5 } ],
        "children": [ { "name": "Chain", "active": false }, { "name": "Shade" } ] })");
    auto bright = Resources::Load<SceneObject>("Bright");
    ASSERT_TRUE(bright);
    auto lantern = Instantiate(*bright)->GetComponent<Candle>();
    EXPECT_EQ(lantern->brightness, 5);
    EXPECT_EQ(lantern->hook->Owner().Name(), "Hook");
    EXPECT_FALSE(lantern->chain->IsActive());
    EXPECT_EQ(lantern->Owner().Children().size(), 2u);
    EXPECT_EQ(Resources::Load<SceneObject>("Candle")->Children().size(), 1u);
}

TEST_F(TemplateTest, ChildrenOfOneNameStaySeveral) {
    // Gives the x of each child in order and destroys the object again, since Template::Read hands
    // it to the caller.
    auto places = [](const char* text) {
        auto object = Template::Read(JsonNode::Parse(text), "x");
        std::vector<float> found;
        for (SceneObject* child : object->Children()) found.push_back(child->GetTransform().LocalPosition().x);
        Destroy(object);
        return found;
    };
    const char* sky = R"({ "children": [
        { "name": "Star", "components": [ { "type": "Transform", "position": [1, 0, 0] } ] },
        { "name": "Star", "components": [ { "type": "Transform", "position": [2, 0, 0] } ] } ] })";
    EXPECT_EQ(places(sky), (std::vector<float>{1, 2}));
    Write("Sky", sky);
    // Equal names are matched in order: the first Star keeps 1, the second is moved to 3, and the
    // third finds no partner in the base and is added at 0.
    EXPECT_EQ(places(R"({ "base": "Sky", "children": [ { "name": "Star" },
        { "name": "Star", "components": [ { "type": "Transform", "position": [3, 0, 0] } ] }, { "name": "Star" } ] })"),
        (std::vector<float>{1, 3, 0}));
}

TEST_F(TemplateTest, WhatOnlyDestroyedObjectsHeldIsUnloaded) {
    // The lantern holds Mixture, and Mixture alone holds Oil. While the lantern lives both must
    // survive, the second one through the first; after its destruction both go, hence the
    // difference of 2.
    Write("Settings/Mixture", R"({ "$type": "Oil", "thinnedWith": "Settings/Oil" })");
    auto lantern = SceneObject::Create("lantern")->AddComponent<Candle>();
    lantern->oil = Resources::Load<Oil>("Settings/Mixture");
    auto count = [] {
        auto living = LivingObjects();
        return std::count_if(living.begin(), living.end(), [](auto* each) { return dynamic_cast<const Oil*>(each); });
    };
    auto before = count();
    Resources::UnloadUnused();
    // The count is taken after some empty steps, not straight after the call.
    for (int i = 0; i < 5; i++) Scene::Step(0);
    EXPECT_EQ(count(), before);
    Destroy(&lantern->Owner());
    Resources::UnloadUnused();
    for (int i = 0; i < 5; i++) Scene::Step(0);
    EXPECT_EQ(count(), before - 2);
}

TEST_F(TemplateTest, FaultsNameTheFileAndThePlace) {
    // Each message begins with the place in the JSON, written as member names and indexes counted
    // from 0.
    std::pair<const char*, const char*> cases[] = {
        {R"({ "components": [ { "type": "Lamp" } ] })", "at components[0]: there is no component 'Lamp'."},
        {R"({ "components": [ { "type": "Candle", "oil": "Settings/Water" } ] })",
            "at components[0].oil: there is no Oil 'Settings/Water'."},
        {R"({ "children": [ { "name": "a", "components": [ { "type": "Candle", "brightnes": 1 } ] } ] })",
            "at children[0].components[0]: Candle has no member 'brightnes'."},
        {R"({ "components": [ { "type": "Candle", "hook": "Chain" } ] })",
            "at components[0].hook: there is no object 'Chain'."},
        {R"({ "components": [ ], "color": 1 })", "at color: an object has no member 'color'."},
        {R"({ "base": "Candle", "children": [ { "name": "Chain", "base": "Candle" } ] })",
            "at children[0]: 'Chain' is there already, and can't get another base."},
    };
    for (const auto& [text, message] : cases) {
        try {
            Template::Read(JsonNode::Parse(text), "x");
            // Unlike FAIL, this lets the remaining cases run.
            ADD_FAILURE() << text;
        } catch (const FormatError& error) {
            EXPECT_STREQ(error.what(), message);
        }
    }
    Write("Broken", "{ \"components\": [ }");
    std::string logged;
    Log::OnWritten += [&](Log::Level, std::string_view line) { logged += line; };
    EXPECT_FALSE(Resources::Load<SceneObject>("Broken"));
    EXPECT_NE(logged.find("Resources/Broken.json"), std::string::npos) << logged;
}

TEST_F(TemplateTest, WhatCantBeReadLeavesNothingBehind) {
    Write("Settings/A", R"({ "$type": "Oil", "thinnedWith": "Settings/B" })");
    Write("Settings/B", R"({ "$type": "Oil", "thinnedWith": "Settings/A" })");
    Write("Self", R"({ "components": [ { "type": "Candle", "spare": "Self" } ] })");
    Write("Heir", R"({ "base": "Heir" })");
    Write("Half", R"({ "base": "Candle", "children": [ { "name": "a", "components": [ { "type": "Lamp" } ] } ] })");
    // Loaded before counting: Half uses Candle as its base, and would otherwise add the base and
    // its Oil to the living objects.
    ASSERT_TRUE(Resources::Load<SceneObject>("Candle"));
    auto before = LivingObjects().size();
    for (const char* path : {"Heir", "Half"}) {
        std::string logged;
        // Kept in a variable so that the same callback can be taken off again before the string it
        // writes to is gone.
        auto note = Callback<void(Log::Level, std::string_view)>(
            [&](Log::Level, std::string_view line) { logged.append(line).append("; "); });
        Log::OnWritten += note;
        EXPECT_FALSE(Resources::Load<Object>(path));
        Log::OnWritten -= note;
        EXPECT_NE(logged.find(path), std::string::npos) << logged;
        // Lets a step pass before counting, so what the failed load made can be cleared away. Half
        // fails only after its base has been read.
        Scene::Step(0);
        EXPECT_EQ(LivingObjects().size(), before) << path;
    }
    // Others lack only what can't be had.
    EXPECT_FALSE(Resources::Load<SceneObject>("Self")->GetComponent<Candle>()->spare);
    // A needs B and B needs A. Reading A loads B, whose reference back to the unfinished A stays
    // empty, so the circle is cut after one link instead of being followed forever.
    auto first = Resources::Load<Oil>("Settings/A");
    ASSERT_TRUE(first && first->thinnedWith);
    EXPECT_FALSE(first->thinnedWith->thinnedWith);
}

}
