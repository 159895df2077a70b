#include "game/play/pieces/Tune.h"

#include <gtest/gtest.h>
#include <set>
#include <vector>

namespace Game {

TEST(TuneTest, EachPictureHumsItsOwnAndALayerEndsOnTheHomeNote) {
    std::set<std::vector<int>> tunes;
    for (int picture = 0; picture < 50; picture++) {
        Tune tune;
        std::vector<int> notes;
        for (int i = 0; i < 32; i++) notes.push_back(tune.NextNote(false));
        int returns = 0;
        for (std::size_t i = 2; i < notes.size(); i++) returns += notes[i] == notes[i - 2];
        EXPECT_LT(returns, 12) << "it only goes to and fro";
        EXPECT_EQ(tune.NextNote(true), 2);
        EXPECT_EQ(tune.NextNote(false), notes[0]) << "the next layer takes it up again";
        tunes.insert(notes);
    }
    EXPECT_GT(tunes.size(), 30u);
}

}
