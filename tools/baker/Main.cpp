// Makes the game's pictures and collections from the drawings: baker [DRAWINGS RESOURCES]
#include "tools/baker/Baker.h"

int main(int count, char** arguments) {
    bool isTold = count > 2;
    return Baker::Bake(isTold ? arguments[1] : "assets/Drawings", isTold ? arguments[2] : "assets/Resources") ? 0 : 1;
}
