#include "game/play/pieces/Tune.h"

#include <algorithm>
#include <numeric>

#include "engine/core/Random.h"

namespace Game {

static constexpr int HomeNote = 2, PhraseLength = 8;
static constexpr int Phrases[][PhraseLength] = {{2, 3, 4, 5, 4, 3, 2, 1}, {0, 2, 3, 4, 3, 2, 1, 0},
    {4, 5, 4, 3, 2, 3, 1, 2}, {2, 1, 0, 1, 2, 3, 4, 3}, {5, 4, 3, 2, 3, 4, 2, 1}, {3, 4, 2, 3, 1, 2, 0, 1},
    {2, 4, 5, 3, 4, 2, 3, 1}, {1, 2, 3, 5, 4, 3, 4, 2}};

// One phrase comes back between two others, which is what makes a tune of them.
Tune::Tune() {
    std::array<int, std::size(Phrases)> drawn{};
    std::iota(drawn.begin(), drawn.end(), 0);
    for (int i = 0; i < 3; i++) std::swap(drawn[i], drawn[Engine::Random::Range(i, static_cast<int>(drawn.size()))]);
    phrases = {drawn[0], drawn[1], drawn[0], drawn[2]};
}

int Tune::NextNote(bool endsLayer) {
    int note = Phrases[phrases[place / PhraseLength]][place % PhraseLength];
    place = endsLayer ? 0 : (place + 1) % (PhraseLength * static_cast<int>(phrases.size()));
    return endsLayer ? HomeNote : note;
}

}
