#pragma once

#include "engine/core/Event.h"

// The advertising network behind the plug-in. Its pictures are plain panels, and nothing leaves the machine.
namespace Phone::Advertising {

enum Module { RewardedVideo = 1, Interstitial = 2, Banner = 4 };
enum Result { Error = 0, Success = 1, Skip = 2, NoInternet = 3, NotAvailable = 4 };

// What the network has to show; everything unless somebody says otherwise.
void SetInventory(int modules);

// The full-screen advertisement that is shown; 0 when there is none.
int Shown();
bool IsBannerShown();
// Closes it: watched to the end, or skipped.
void Close(bool isWatched);
// Tests and the driver have every advertisement close by itself at once.
void SetClosesByItself(bool value);

inline Engine::EventOf<struct Raiser> OnChanged;

}
