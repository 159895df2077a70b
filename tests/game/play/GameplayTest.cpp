#include "tests/game/play/Level.h"

using namespace Game;
using namespace Engine;

TEST_F(LevelTest, APieceIsDraggedToItsPlace) {
    Play("Fox");
    Step(12);
    Shoot("play-coming");
    Step(90);
    Shoot("play");
    PlaceCurrent();
    EXPECT_EQ(GameController::Instance()->Puzzle().FilledPolygonsCount(), 1);
    Step(4);
    Shoot("play-placed");
    Step(60);
    Shoot("play-after");
}
