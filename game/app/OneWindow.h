#pragma once

// One player's folder is open in one window only: two would overwrite each other's progress.
namespace Game::OneWindow {

// Takes the folder until this process ends, however it ends. False when another game has it; that one's window then
// comes to the front.
bool Claim();

}
