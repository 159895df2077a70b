#pragma once

// Reports the sessions of the game, and that a player came back on the first and the second day.
namespace Modules::Analytics::CommonGameAnalyticsTracker {

// To be called once, when the analytics services have started.
void Initialize();

}
