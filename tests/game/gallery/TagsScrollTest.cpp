#include "game/gallery/tags/TagsScroll.h"

#include <deque>

#include "engine/assets/Template.h"
#include "engine/scene/Instantiate.h"
#include "tests/game/GameTest.h"
#include "ui/registry/ContentStorage.h"
#include "ui/registry/ObjectCreator.h"

using namespace Game;
using namespace Engine;

namespace {

// A strip in a layout of its own, which has only what it needs.
struct TagsScrollTest : GameTest {
    TagsScrollTest() {
        GuiScreenManager::Instance()->DestroyLoaderScreen();
        Wait(1);
    }
    void Make(
        const std::string& place, int count, const std::string& words = "Number ", const std::string& settings = "") {
        if (tags) DestroyNow(&tags->Owner());
        auto strip = Instantiate(
            *Template::Read(JsonNode::Parse(R"({ "components": [ { "type": "RectTransform", )" + place + R"( },
            { "type": "Image" }, { "type": "RectMask" }, { "type": "ScrollRectEx", "content": "Content", "vertical": false },
            { "type": "ScrollRectHandler" }, { "type": "TagsScroll", "tagsScroll": ".", "tagsScrollHandler": "." )" +
                                settings + R"( } ],
            "children": [ { "name": "Content", "components": [
                { "type": "RectTransform", "anchorMin": [0, 0], "anchorMax": [0, 1], "pivot": [0, 0.5], "sizeDelta": [0, 0] },
                { "type": "HorizontalLayoutGroup", "expandsWidth": false, "expandsHeight": false },
                { "type": "ContentSizeFitter", "horizontal": "PreferredSize" } ] },
                { "name": "Fade", "components": [ { "type": "RectTransform" } ] } ] })"),
                "Strip"),
            Scene::Find("Main/Screens"));
        tags = strip->GetComponent<TagsScroll>();
        tags->SwitchSettings = Engine::Make<CategoriesSwitchSettings>();
        for (int i = 0; i < count; i++) {
            entries.emplace_back().localizedTagName = words + std::to_string(i);
            tags->Tabs.push_back(ObjectCreator::CreateObject<TagButton>(
                ContentStorage::Instance()->PrefabByType(CommonPrefabType::GalleryTagButton),
                strip->Find("Content").Get()));
            tags->Tabs.back()->Initilaize(entries.back());
        }
    }
    float Place() const { return tags->ScrollRect()->Content()->AnchoredPosition().x; }

    Ref<TagsScroll> tags;
    std::deque<GalleryTagDescription> entries;
};

}

TEST_F(TagsScrollTest, AStripStaysWhereItsScreenHasPutItHoweverManyTagsItHas) {
    for (const char* place :
        {R"("sizeDelta": [900, 132])",
            R"("anchorMin": [0, 1], "anchorMax": [1, 1], "pivot": [0.5, 1], "sizeDelta": [-80, 132])",
            R"("anchorMin": [0, 1], "anchorMax": [0, 1], "pivot": [0, 1], "anchoredPosition": [40, -40], "sizeDelta": [800, 132])"})
        for (int count : {2, 12}) {
            Make(place, count);
            auto before = RectOf(*tags).WorldCorners();
            Wait(0.5f);
            EXPECT_EQ(RectOf(*tags).WorldCorners(), before) << count << " tags in " << place;
        }
}

// Some are so wide that there is no room for them between the lines.
TEST_F(TagsScrollTest, TheChosenTagMovesAtMostOnceAfterAStroke) {
    for (const char* words : {"Tag ", "Flowers and butterflies of the garden "}) {
        Make(R"("anchorMin": [0, 0], "anchorMax": [1, 1], "sizeDelta": [0, 0])", 12, words, R"(, "fade": "Fade")");
        Wait(0.3f);
        tags->ActiveTagButton = tags->Tabs[5];
        tags->ChooseElement(5);
        Wait(2);
        Vector2 middle = ScreenOf(tags->GetTransform().Position());
        for (float way : {-120, 300}) {
            Drag(middle, middle + Vector2(way, 0), 20);
            Wait(3);
            float rested = Place();
            for (int i = 0; i < 120; i++) {
                Step();
                ASSERT_NEAR(Place(), rested, 1) << words << way;
            }
        }
    }
}
