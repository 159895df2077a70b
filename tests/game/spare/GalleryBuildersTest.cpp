#include "game/spare/GalleryBuilders.h"

#include "engine/assets/Resources.h"
#include "engine/core/Json.h"
#include "engine/scene/Instantiate.h"
#include "tests/game/GameTest.h"

using namespace Game;
using namespace Engine;

namespace {

struct GalleryBuildersTest : GameTest {
    GalleryBuildersTest() { element = picture->AddComponent<GalleryPicture>(); }
    ~GalleryBuildersTest() override { DestroyNow(element); }

    Ref<GalleryFillerEngineUI> MakeFiller() {
        auto filler = SceneObject::Create("filler")->AddComponent<GalleryFillerEngineUI>();
        JsonOptions options;
        options.findObject = [&](const Type&, const JsonNode&) { return picture.Get(); };
        Json::Fill(*filler, JsonNode::Parse(R"({"elementPrefab":"x"})"), options);
        return filler;
    }
    static std::string NamesOf(const GalleryManager::Pictures& pictures) {
        std::string names;
        for (const auto& picture : pictures) names += picture.artwork->Name() + " ";
        return names;
    }
    static std::string Cells(const Component& filler) {
        std::string names;
        for (const auto& cell : filler.Owner().GetComponentsBelow<PreviewButtonNew>()) names += cell->Name() + " ";
        return names;
    }

    Ref<SceneObject> picture = Resources::Load<SceneObject>("Prefabs/Gallery/Picture");
    Ref<GalleryPicture> element;
};

}

TEST_F(GalleryBuildersTest, AFillerShowsWhatItsMatcherAccepts) {
    auto filler = MakeFiller();
    auto gallery = GalleryManager::Instance();
    const auto& all = *gallery->GetArtworksByType(CollectionType::Category);
    int categories = 0;
    for (const auto& entry : gallery->GalleryDescriptions()) {
        if (entry.collectionType != CollectionType::Category) continue;
        filler->SetMatcher(entry.galleryMatcher);
        filler->Fill(all);
        Step(2);
        EXPECT_EQ(Cells(*filler), NamesOf(gallery->GetArtworksByMatcher(entry.galleryMatcher)));
        categories++;
    }
    EXPECT_GT(categories, 1);
}

// Another page may be made from one that is filled already.
TEST_F(GalleryBuildersTest, TheCopyOfAFillerShowsOnlyItsOwnPictures) {
    auto filler = MakeFiller();
    auto pictures = *GalleryManager::Instance()->GetArtworksByType(CollectionType::Category);
    pictures.resize(3);
    filler->Fill(pictures);
    Step(2);
    std::string before = Cells(*filler);
    auto copy = Instantiate(filler->Owner())->GetComponent<GalleryFillerEngineUI>();
    pictures.resize(1);
    copy->Fill(pictures);
    Step(2);
    EXPECT_EQ(Cells(*copy), NamesOf(pictures));
    EXPECT_EQ(Cells(*filler), before);
}

TEST_F(GalleryBuildersTest, ElementsAreUsedAgain) {
    auto pools = SceneObject::Create("pools")->AddComponent<DynamicScrollPoolHelper>();
    pools->Init({{0, CommonPrefabType::PreviewButtonNew}});
    auto element = pools->GetElementFromPool(0);
    ASSERT_TRUE(element);
    element->SetArtwork(*GalleryManager::Instance()->CurrentDayArtwork());
    auto preview = element->Owner().GetComponentsBelow<PreviewPuzzle>().front();
    EXPECT_TRUE(preview->IsMeshValid());
    pools->ReturnToPool(*element);
    EXPECT_FALSE(element->Owner().IsActive());
    EXPECT_FALSE(preview->IsMeshValid());
    EXPECT_EQ(pools->GetElementFromPool(0), element);
    EXPECT_FALSE(pools->GetElementFromPool(7));
    // Whoever knows no such type keeps nothing.
    SceneObject::Create("no pools")->AddComponent<DynamicScrollPoolHelper>()->ReturnToPool(*element);
    EXPECT_FALSE(element);
}

TEST_F(GalleryBuildersTest, APictureThatWasSeenIsntNewAnyMore) {
    auto filler = MakeFiller();
    filler->Fill({*GalleryManager::Instance()->CurrentDayArtwork()});
    int seen = 0;
    Callback<void(Artwork&)> listener([&](Artwork&) { seen++; });
    GalleryPicture::OnNewArtworkShown += listener;
    Instantiate(*picture)->GetComponent<GalleryPicture>()->ShowInCamera(); // which has none yet
    for (int i = 0; i < 2; i++) {
        filler->Owner().GetComponentsBelow<GalleryPicture>().front()->ShowInCamera();
        Wait(0.8f);
        EXPECT_EQ(seen, i);
        Wait(0.4f);
        EXPECT_EQ(seen, 1);
    }
    GalleryPicture::OnNewArtworkShown -= listener;
}

TEST(GalleryElementTest, TheSameEndsAreTheSameList) {
    auto pictures = [](const std::string& names) {
        DynamicScrollInfo info;
        for (char name : names) info.descriptions.push_back({std::make_shared<Artwork>(std::string(1, name)), {}});
        return info;
    };
    EXPECT_TRUE(pictures("abc") == pictures("axc"));
    EXPECT_FALSE(pictures("abc") == pictures("ab"));
    EXPECT_TRUE(pictures("") == pictures(""));
}
