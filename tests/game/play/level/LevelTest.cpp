#include "game/play/level/Level.h"

#include <gtest/gtest.h>
#include <numeric>
#include <random>

using namespace Game;

namespace {

struct LevelTest : testing::Test {
    int Pick(int count) { return std::uniform_int_distribution(0, count - 1)(random); }

    void Begin(const std::vector<int>& layers) {
        pieces.clear();
        for (int layer : layers)
            pieces.push_back(PolygonData::Create(PieceNumber(static_cast<int>(pieces.size())),
                static_cast<int>(pieces.size()), layer, {}, {0, 0}, {}, 0));
        record = std::make_shared<SerializedStateData>();
        record->Progress.resize(pieces.size());
        level.Begin(pieces, record);
    }

    std::mt19937 random{1};
    Level level;
    PolygonsData pieces;
    std::shared_ptr<SerializedStateData> record;
};

}

// Whatever the player and the booster do, every piece finds its place once, each layer ends once, and the record says
// what is seen. Whoever hears of a change may ask for anything.
TEST_F(LevelTest, EveryPictureComesToItsEnd) {
    std::set<int> placed, completed;
    Engine::Listening listening;
    auto expectTruth = [&] {
        for (const auto& piece : pieces) {
            ASSERT_EQ(record->Progress[piece->PolygonId], placed.count(piece->PolygonId));
            ASSERT_FALSE(placed.count(piece->PolygonId) && level.IsOpen(*piece));
        }
        ASSERT_EQ(level.IsComplete(), placed.size() == pieces.size());
        ASSERT_TRUE(level.BoosterTime() > 0 || !level.IsBoosterPlacing());
    };
    listening.To(Level::OnPolygonPlaced, [&](const PolygonData& piece) {
        EXPECT_TRUE(placed.insert(piece.PolygonId).second);
        expectTruth();
    });
    listening.To(Level::OnLayerCompleted, [&](int layer) {
        EXPECT_TRUE(completed.insert(layer).second);
        EXPECT_FALSE(level.HasOpenPieces(layer));
        EXPECT_FALSE(level.IsBoosterPlacing());
        expectTruth();
    });
    listening.To(Level::OnPolygonTaken, [&](const PolygonData& piece) {
        EXPECT_EQ(level.IsOpen(piece), level.IsPieceTaken());
        EXPECT_TRUE(!level.IsPieceTaken() || level.PlayedLayer() == piece.LayerIndex);
        expectTruth();
    });

    for (int picture = 0; picture < 3000 && !HasFailure(); picture++) {
        std::vector<int> layers(1 + Pick(20));
        for (int& layer : layers) layer = Pick(4);
        placed.clear();
        completed.clear();
        Begin(layers);
        std::vector<std::shared_ptr<PolygonData>> flying;
        std::shared_ptr<PolygonData> taken;
        while (!level.IsComplete()) {
            auto row = level.OpenPieces(level.PlayedLayer());
            int choice = Pick(8);
            if (taken) {
                choice < 5 ? level.Place(*taken) : level.Drop(*taken);
                taken = nullptr;
            } else if (!flying.empty() && choice < 3) {
                level.Place(*flying.front());
                flying.erase(flying.begin());
            } else if (level.IsBoosterPlacing() && !row.empty()) {
                flying.push_back(row[Pick(static_cast<int>(row.size()))]);
                level.SendOff(*flying.back());
            } else if (choice == 3) {
                level.SetBoosterRun(1 + Pick(5));
                level.SetBoosterTime(static_cast<float>(Pick(3)));
            } else if (choice == 4) {
                level.ChooseLayer(Pick(5), LayerChoice::Tap);
            } else if (row.empty()) {
                level.ChooseLayer(level.PlayedLayer(), LayerChoice::Next);
            } else {
                taken = level.OpenPieces()[Pick(static_cast<int>(level.OpenPieces().size()))];
                level.Take(*taken);
            }
        }
        EXPECT_EQ(record->History.size(), pieces.size());
        EXPECT_EQ(completed, std::set(layers.begin(), layers.end()));
    }
}

TEST_F(LevelTest, AFinishedLayerStandsForTheNextOneOrTheHighest) {
    Begin({0, 1, 1, 3});
    EXPECT_EQ(level.PlayedLayer(), 0);
    level.Place(*pieces[0]);
    EXPECT_EQ(level.PlayedLayer(), 0); // until another one is chosen
    for (auto [wanted, played] : {std::pair(0, 1), {2, 3}, {9, 3}, {1, 1}}) {
        level.ChooseLayer(wanted, LayerChoice::Tap);
        EXPECT_EQ(level.PlayedLayer(), played) << wanted;
    }
    for (int piece : {1, 2, 3}) level.Place(*pieces[piece]);
    level.ChooseLayer(1, LayerChoice::Next);
    EXPECT_EQ(level.PlayedLayer(), Level::None);
}

TEST_F(LevelTest, TheBoosterSendsSomePiecesOffAfterEachOfThePlayers) {
    Begin({0, 0, 0, 0, 0, 0, 1});
    level.Place(*pieces[0]);
    EXPECT_FALSE(level.IsBoosterPlacing());
    level.SetBoosterRun(2);
    level.SetBoosterTime(30);
    EXPECT_FALSE(level.IsBoosterPlacing());
    level.Place(*pieces[1]);
    level.SendOff(*pieces[2]);
    EXPECT_TRUE(level.IsBoosterPlacing());
    level.SendOff(*pieces[3]);
    EXPECT_FALSE(level.IsBoosterPlacing());
    level.Place(*pieces[4]);
    level.ChooseLayer(1, LayerChoice::Tap);
    EXPECT_FALSE(level.IsBoosterPlacing());
    level.ChooseLayer(0, LayerChoice::Tap);

    // Its last piece ends the layer when it leaves the tray, and completes it when it arrives.
    for (int piece : {2, 3}) level.Place(*pieces[piece]);
    level.SendOff(*pieces[5]);
    EXPECT_FALSE(level.HasOpenPieces(0));
    EXPECT_FALSE(level.IsComplete(0));
    level.Place(*pieces[5]);
    EXPECT_TRUE(level.IsComplete(0));
}
