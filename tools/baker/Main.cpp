// Makes the game's pictures and collections from the drawings.
#include "tools/baker/Baker.h"

int main() { return Baker::Bake() ? 0 : 1; }
