#include "game/spare/ContentFilter.h"

#include <gtest/gtest.h>

#include "engine/assets/Resources.h"
#include "tests/engine/device/TemporaryFolder.h"

using namespace Game;

namespace {

GalleryArtwork MakePicture(const std::string& name, int pieces) {
    auto artwork = std::make_shared<Artwork>(name);
    auto state = std::make_shared<StateData>();
    state->polygonsCount = pieces;
    artwork->AddValue(state);
    return {artwork, {}};
}

std::string Names(const std::vector<GalleryArtwork>& artworks) {
    std::string names;
    for (const auto& each : artworks) names += each.artwork->Name();
    return names;
}

}

TEST(ContentFilterTest, RemovesWhatIsSwitchedOff) {
    TemporaryFolder folder;
    auto filter = Engine::Resources::Load<ContentFilter>("Settings/Filters/All");
    std::vector<GalleryArtwork> artworks{MakePicture("a", 100), MakePicture("b", 200), MakePicture("c", 300)};
    auto done = std::make_shared<SerializedStateData>();
    done->isCompleted = true;
    artworks[2].artwork->AddValue(done);
    filter->Filter(artworks);
    EXPECT_EQ(Names(artworks), "abc");
    filter->SetFilterActive("filter_middle", false);
    filter->SetFilterActive("unknown", false);
    EXPECT_TRUE(filter->IsFilterActive("filter_complete"));
    filter->Filter(artworks);
    EXPECT_EQ(Names(artworks), "ac");
    filter->SetFilterActive("filter_complete", false);
    filter->Filter(artworks);
    EXPECT_EQ(Names(artworks), "a");
}
