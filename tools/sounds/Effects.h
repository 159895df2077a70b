#pragma once

#include "tools/sounds/Wave.h"

// The short sounds. All of them use the notes D, E, F#, A and B, which agree with each other and with the music's
// chords in any order and at any moment.
namespace Sounds {

Wave Click();
Wave WheelTick();
Wave SetPiece(int variant); // 0 to 5, rising
Wave PieceGoesBack();
Wave ShortFlash1();
Wave ShortFlash2();
Wave LongFlash1();
Wave LongFlash2();
Wave LayerDone();
Wave LayerWave(int layer); // 0 to 5, rising
Wave PictureDone();
Wave PictureDoneFlash();
Wave Fireworks();
Wave Wind();
Wave BoosterStart();
Wave Achievement();

}
