#pragma once

namespace Baker {

// Makes the game's pictures and collections from the drawings in the assets' folder, in place of those that are there.
// False when a drawing can't be used, whose picture then stays as it was, and when there is none or two have the same
// name, which changes nothing. The log says why.
bool Bake();

}
